#include <algorithm>
#include <array>

#include "core/numbers.h"
#include "core/split.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/all_star/all_star_data_center.h"
#include "data/all_star/cross_all_star_data_center.h"
#include "data/club/club_data_center.h"
#include "data/cross_alliance/cross_alliance_data_center.h"
#include "data/cross_arena/cross_arena_data_center.h"
#include "data/festival_board/zillionaire_data_center.h"
#include "data/go_to.h"
#include "data/items/item_helpers.h"
#include "data/plane_war/plane_war_data_center.h"
#include "data/recruit/newbie_up.h"
#include "data/recruit/recruit_events.h"
#include "data/role/role_data_center.h"
#include "data/world_boss/world_boss_data_center.h"
#include "features/city/button_rules.h"
#include "features/city/entries.h"
#include "framework/dots/dot_widgets.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "panels/AllStarLastRankPanel.h"
#include "panels/WorldBossEntencePanel.h"
#include "protocol/activity.h"
#include "protocol/allstar.h"
#include "protocol/chessplay.h"
#include "shell/format_time.h"
#include "shell/script_entries.h"
#include "shell/server_clock.h"
#include "shell/toast.h"
#include "tables/rows/tasks.h"
#include "widgets/grid/super_grid.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::city {
namespace {

using Row = timeLimitedTemplateVO;
enum Kind : int32_t { kFunction, kActivity };

constexpr std::string_view kScript = "ILRTimeLimitEntryItemCtrl";
constexpr int32_t kWorldBoss = 143, kAllStar = 197, kWorldAllStar = 206, kFestivalBoard = 223,
                  kWorldArena = 232, kAllianceWar = 243, kRiftWar = 258, kBeginnersLuck = 280;
constexpr int32_t kMineBonus = 450, kRecruitRace = 473, kHeroTrial = 474, kNewRecruitRace = 483,
                  kGathering = 489;

int64_t LeftOfActivity(int32_t type) {
  const auto activity = ListedActivities::GetActivityByTYpe(type);
  return activity ? activity->activityListData->endTime - ServerNow() : 0;
}

// What the list knows of an entry. `seen` are dots that go out when the screen behind the entry closes, and
// `served` those that only the server puts out; each names its keys with commas between them.
struct Entry {
  Kind kind;
  int32_t id;
  int64_t (*left)() = nullptr;  // milliseconds; without it a script says
  std::string_view seen = {}, served = {};
  void (*ended)() = nullptr;    // asks for what comes next
  bool (*between)() = nullptr;  // two editions, so that the time is that until the next one
};

template <int32_t kType>
int64_t Left() {
  return LeftOfActivity(kType);
}

constexpr Entry kEntries[] = {
    {kActivity, kMineBonus, nullptr, "MineralDoubleRedPoint"},
    {kActivity, 458, nullptr, "NewHeroRecruitRedPoint", "NewHeroRecruitActivity"},
    {kActivity, 27, Left<27>, "", "Lottery"},
    {kActivity, 387, Left<387>, "", "PropSmash"},
    {kActivity, 378, Left<378>, "", "ChaosBelle"},
    {kActivity, 459, Left<459>, "", "GIFTSLIMIT_ACTIVITY"},
    {kActivity, 463, Left<463>, "", "LETTER,WishingWell"},
    {kActivity, 465, Left<465>, "", "WishingWell"},
    {kActivity, 466, nullptr, "", "GROWUPTASK"},
    {kActivity, 472, nullptr, "",
     "CHRISTMA_FirstOpen,CHRISTMA_UnusedItem,CHRISTMA_PerUnreceived,CHRISTMA_allSerUnreceived"},
    {kActivity, kRecruitRace, CrossRecruitRankControl::GetActivityEndTime, "CrossRecruitRankPerDay",
     "CrossRecruitRank"},
    {kActivity, kHeroTrial, Left<kHeroTrial>, "", "HERO_TRIAL"},
    {kActivity, 478, Left<478>, "",
     "SpringFestival_FirstOpen,SpringFestival_UnusedItem,SpringFestival_PerUnreceived,"
     "SpringFestival_allSerUnreceived"},
    {kActivity, kNewRecruitRace, CrossRecruitRankControlNew::GetActivityEndTime, "",
     "CrossRecruitRankNew,CrossRecruitRankPerDayNew"},
    {kActivity, 487, Left<487>, "", "Advert_Roulette"},
    {kActivity, 488, Left<488>, "", "Advert_TreasureBox"},
    {kActivity, kGathering, Left<kGathering>, "", "Hero_Gather"},
    {kActivity, 499, Left<499>, "", "Anniversary2ndSevenActivity"},
    {kActivity, 508, Left<508>, "", "Survey,SurveyNew"},
    {kFunction, kWorldBoss, [] { return WorldBossDataCenter::State().activityCountDown.Left(); },
     "WorldBossCanFight", "", [] { WorldBossDataCenter::RequestData(); }},
    {kFunction, kAllStar, AllStarDataCenter::GetAllStarCountdown, "AllStarOpen", "",
     [] { AllstarCGMessage::CG_AllStar_GetStep(); },
     [] { return AllStarDataCenter::GetAllStarIsOpen() == 1; }},
    {kFunction, kWorldAllStar, [] { return CrossServAllStarDataCenter::State().activityEndCountDown.Left(); },
     "CrossServAllStar_Prebattle_FightTimes,CrossServAllStar_prebattle_ChallengeBox,"
     "CrossServAllStar_CanBetTimes,CrossServAllStar_CanEncourageTimes,"
     "CrossServAllStar_EncourageReward,CrossServAllStar_FansSomeone,CrossServAllStar_FinalReward",
     "",
     [] { CrossServAllStarDataCenter::RequestDataByStatus(CrossServAllStarDataCenter::State().crtStatus); },
     [] {
       return CrossServAllStarDataCenter::State().crtStatus ==
              EmCrossServAllStarStatus::CSASS_Championbattle_Over;
     }},
    {kFunction, kFestivalBoard, [] { return ZillionaireDataCenter::State().ZillionaireCountdown.Left(); },
     "ZillionaireRedPoint", "Zillionaire", [] { ChessplayCGMessage::CG_ChessPlay(); }},
    {kFunction, kWorldArena, [] { return CrossArenaDataCenter::State().endTime - ServerNow(); }, "",
     "CrossArenaFirstLogin,CrossArenaDailyCanAward,CrossArenaDanCanAward"},
    {kFunction, kAllianceWar, [] { return CrossAllianceDataCenter::State().activityEndTime - ServerNow(); },
     "", "CrossAlliance_FirstLogin,CrossAlliance_LoseFort,CrossAlliance_DailyReward"},
    {kFunction, kRiftWar, [] { return PlaneWarDataCenter::State().endActivityTime - ServerNow(); }, "",
     "CrossPlane_DailyChallenges,CrossPlane_ChallengesReward,CrossPlane_Equipment,CrossAlliance_"
     "LoseFortQipao"},
    {kFunction, kBeginnersLuck, NewbieUpControl::GetCountdown}};

// Dots of a first visit, which are out once the player has gone there.
constexpr std::pair<int32_t, std::string_view> kFirstVisits[] = {
    {kMineBonus, "MineralDoubleRedPoint"},
    {kAllStar, "AllStarOpen"},
    {kFestivalBoard, "ZillionaireRedPoint"},
    {kAllianceWar, "CrossAlliance_FirstLogin"},
    {472, "CHRISTMA_FirstOpen"},
    {kRecruitRace, "CrossRecruitRankPerDay"},
    {kNewRecruitRace, "CrossRecruitRankPerDayNew"},
    {478, "SpringFestival_FirstOpen"}};

const Entry* Find(const Row& row) {
  const auto entry = std::ranges::find_if(
      kEntries, [&](const Entry& one) { return one.kind == row.activityType && one.id == row.functionId; });
  return entry == std::end(kEntries) ? nullptr : &*entry;
}

// The remaining time, and the caption before it. Below 1 there is none to show.
struct Remaining {
  int64_t left = 0;
  std::string_view key = "worldBossTips55";
  int32_t bonus = 0;  // hundredths of a percent
};

// The bonus of the mines runs by its own clock, or without an end.
Remaining OfMineBonus(const OperationActiviyData& activity) {
  const ProgressParts parts(activity.Items().front()->param, '|');
  if (parts.size() < 3) return {0, "DoubleGoldEvent_countdown"};
  const int64_t left = parts.Long(2);
  if (left > 0) return {left, "DoubleGoldEvent_countdown", parts.Int(3)};
  return {activity.activityListData->endTime - ServerNow(), "worldBossTips40", parts.Int(3)};
}

Remaining RemainingOf(const Row& row) {
  const auto activity =
      row.activityType == kActivity ? ListedActivities::GetActivityByTYpe(row.functionId) : nullptr;
  if (activity && row.functionId == kMineBonus && !activity->Items().empty()) return OfMineBonus(*activity);
  const Entry* entry = Find(row);
  if (entry && entry->left)
    return {entry->left(), entry->between && entry->between() ? "Timed_NextBegins" : Remaining().key};
  return {
      ILRContext::CallStaticFunc<int64_t>(kScript, "GetActivityEndTime", {row.activityType, row.functionId})};
}

std::string Description(const Row& row, int32_t bonus) {
  if (row.activityType == kFunction)
    return row.functionId == kBeginnersLuck ? TextOf(row.text, NewbieUpControl::GetDay()) : TextOf(row.text);
  switch (row.functionId) {
    case kRecruitRace: return CrossRecruitRankControl::GetCurrentActivityGivePoint();
    case kNewRecruitRace: return CrossRecruitRankControlNew::GetCurrentActivityGivePoint();
    case kMineBonus: return TextOf(row.text, Join(bonus / 100.0, "%"));
    default: return TextOf(row.text);
  }
}

// Whether the player may go there; a refusal is shown.
bool MayGo(const Row& row) {
  const auto or_toast = [](bool allowed, std::string_view key) { return allowed || (Toast(key), false); };
  if (row.activityType == kFunction) {
    if (row.functionId == kAllianceWar && !or_toast(ClubDataCenter::State().isHaveClub, "crossAlliance81"))
      return false;
    if (row.functionId == kRiftWar && !PlaneWarDataCenter::IsActivityEnd()) return false;
    if (row.functionId == kBeginnersLuck && !or_toast(NewbieUpControl::CheckNewbieUpIsOpen(), "airShip62"))
      return false;
  } else if (row.functionId == kGathering && !or_toast(LeftOfActivity(kGathering) >= 1, "heroGethering17")) {
    return false;
  }
  return ILRContext::CallStaticFunc<bool>(kScript, "CheckOnGoto", {row.activityType, row.functionId});
}

class TimeLimitEntryItemCtrl : public UISuperGridItemCtrl {
 public:
  void OnEnable() override {
    subscriptions_.Listen(EmDataType::OperationActivityShowItemDetail, this,
                          &TimeLimitEntryItemCtrl::ShowTime);
  }
  void OnDisable() override { subscriptions_.End(); }

  void SetInfo() override {
    const Row& row = *Data<Row>();
    const bool race = row.activityType == kActivity && row.functionId == kRecruitRace;
    const bool new_race = row.activityType == kActivity && row.functionId == kNewRecruitRace;
    funcName->SetText(race       ? CrossRecruitRankControl::GetCurrentActivityTitle()
                      : new_race ? CrossRecruitRankControlNew::GetCurrentActivityTitle()
                                 : TextOf(row.title));
    icon->SetImage(race       ? CrossRecruitRankControl::GetCurrentActivityIcon()
                   : new_race ? CrossRecruitRankControlNew::GetCurrentActivityIcon()
                              : row.icon);
    ShowTime();
    ShowDots(row);
    const auto activity =
        row.activityType == kActivity ? ListedActivities::GetActivityByTYpe(row.functionId) : nullptr;
    if (activity) ActivityCGMessage::CG_Show_ActivityDetail(activity->activityListData->activityId, false);
  }

  void OnGoto() {
    const Row& row = *Data<Row>();
    if (row.goTo.starts_with("ILR_")) {
      ILRContext::CallStaticFunc(kScript, "OnGoto",
                                 {row.activityType, row.functionId, std::string(row.goTo)});
      return;
    }
    if (!MayGo(row)) return;
    GoTo(row.goTo);
    const auto visit =
        std::ranges::find(kFirstVisits, row.functionId, &std::pair<int32_t, std::string_view>::first);
    if (visit == std::end(kFirstVisits)) return;
    UiContext::Current().redPoints.eventDispatcher.SetData(std::string(visit->second),
                                                           MakeShared<List<Value>>(List<Value>{0}));
  }

 private:
  void ShowTime() {
    if (!info) return;
    const Row& row = *Data<Row>();
    const Remaining remaining = RemainingOf(row);
    funcdesc->SetText(Description(row, remaining.bonus));
    timeDescription->SetText(TextOf(remaining.key));
    countDownRoot->SetActive(remaining.left > 0);
    if (remaining.left <= 0) return;
    countDown->AskAtEnd(Deadline::In(remaining.left), {this, &TimeLimitEntryItemCtrl::ActivityEnd});
  }

  void ActivityEnd() {
    countDownRoot->SetActive(false);
    const Entry* entry = Find(*Data<Row>());
    if (entry && entry->ended) entry->ended();
  }

  void ShowDots(const Row& row) {
    std::vector<FollowedDot> dots;
    const Entry* entry = Find(row);
    if (entry) {
      for (const std::string_view key : Split(entry->seen, ',', EmptyPieces::Dropped))
        dots.push_back({std::string(key), std::string(row.goTo)});
      for (const std::string_view key : Split(entry->served, ',', EmptyPieces::Dropped))
        dots.push_back({std::string(key)});
    }
    FollowDots(node(), dots);
    if (!entry) {
      ILRContext::CallStaticFunc(kScript, "RegisterRedPoint",
                                 {row.activityType, row.functionId, Ref<Node>(&node())});
    }
  }

  Field<UIImageCtrl> icon{"icon"};
  Field<UILabel> funcName{"funcName"};
  Field<UILabel> funcdesc{"funcdesc"};
  Field<UILabel> timeDescription{"timeDescription"};
  Field<Node> countDownRoot{"countDownRoot"};
  Field<UICountDownTimer> countDown{"countDown"};
  Subscriptions subscriptions_;
};

// What runs for a limited time and is open now.
class TimeLimitEntryPanel : public PanelOf<panels::WorldBossEntencePanel> {
 public:
  void OnOpen() override {
    Listen(EmDataType::TimeLimitEntryUpdate, &TimeLimitEntryPanel::UpdateData);
    UpdateData(true);
  }
  void OnClose() override { CrossAllianceDataCenter::RequestMainPanelData(); }

 private:
  void UpdateData(bool reset) {
    grid->SetInfoList(TimedEntries(IsDotLit("HERO_TRIAL")), item, {.bResetPos = reset});
  }

  static bool IsDotLit(const std::string& key) {
    const auto payload = UiContext::Current().redPoints.eventDispatcher.GetData(key);
    const auto entries = payload && !payload->empty() ? payload->At(0).Or(Shared<RedPointList>()) : nullptr;
    return entries && !entries->empty() && entries->At(0)->isLight == 1;
  }

  Field<UISuperGrid> grid{"grid"};
  Field<TimeLimitEntryItemCtrl> item{"item"};
};

const ScriptEntry kEndOfActivity(kScript, "GetActivityEndTime", [](const Args& args) -> Value {
  return args.at(0).As<int32_t>() == kActivity ? LeftOfActivity(args.at(1).As<int32_t>()) : int64_t{0};
});
const ComponentClass<TimeLimitEntryItemCtrl, &TimeLimitEntryItemCtrl::OnGoto> kEntryClass;
const PanelClass<TimeLimitEntryPanel> kTimedPanel(panels::WorldBossEntencePanel);
const PanelSample kTimedSample(panels::WorldBossEntencePanel, {.player = "reveller"});

}  // namespace

// The trial of a hero comes first while its dot is lit, and last otherwise.
std::vector<Ptr<const Row>> TimedEntries(bool trialIsLit) {
  std::vector<Ptr<const Row>> entries;
  for (const Row& row : timeLimitedTemplateVODataCenter::All()) {
    if (IsTimedEntryOpen(row)) entries.push_back(&row);
  }
  std::ranges::stable_sort(entries, {}, [=](const auto& row) {
    const bool trial = row->activityType == kActivity && row->functionId == kHeroTrial;
    return !trial ? 0 : trialIsLit ? -1 : 1;
  });
  return entries;
}

}  // namespace game::city

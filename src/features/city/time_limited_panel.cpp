#include <algorithm>
#include <array>

#include "core/deadline.h"
#include "core/numbers.h"
#include "core/split.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/all_star/all_star_data_center.h"
#include "data/all_star/cross_all_star_data_center.h"
#include "data/club/club_data_center.h"
#include "data/cross_alliance/cross_alliance_data_center.h"
#include "data/cross_arena/cross_arena_data_center.h"
#include "data/dots/dots.h"
#include "data/festival_board/zillionaire_data_center.h"
#include "data/go_to.h"
#include "data/plane_war/plane_war_data_center.h"
#include "data/recruit/newbie_up.h"
#include "data/recruit/recruit_events.h"
#include "data/role/role_data_center.h"
#include "data/world_boss/world_boss_data_center.h"
#include "enums/activities.h"
#include "enums/data_types.h"
#include "enums/modes.h"
#include "enums/red_points.h"
#include "features/city/button_rules.h"
#include "features/city/entries.h"
#include "features/city/public/timed_event.h"
#include "framework/dots/dot_widgets.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/panels/screen_part.h"
#include "framework/ui_context.h"
#include "panels/AllStarLastRankPanel.h"
#include "panels/WorldBossEntencePanel.h"
#include "protocol/activity.h"
#include "protocol/chessplay.h"
#include "shell/format_time.h"
#include "shell/percent.h"
#include "shell/script_entries.h"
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
// The functions and activities of which something more than their time is known.
constexpr int32_t kWorldBoss = 143, kAllStar = 197, kWorldAllStar = 206, kFestivalBoard = 223,
                  kWorldArena = 232, kAllianceWar = 243, kRiftWar = 258, kBeginnersLuck = 280;
constexpr int32_t kAllStarRests = 1;  // the step between two championships
constexpr ActivityType kMineBonus = ActivityType::MINERALDOUBLEAWARD,
                       kRecruitRace = ActivityType::CrossRecruitRank,
                       kHeroTrial = ActivityType::HeroContractActivity,
                       kNewRecruitRace = ActivityType::CrossRecruitRankNew,
                       kGathering = ActivityType::HeroGatheringActivitiy;

// NONE for the row of a function.
ActivityType ActivityOf(const Row& row) {
  return row.activityType == kActivity ? ActivityType{row.functionId} : ActivityType::NONE;
}

auto ListedOf(const Row& row) {
  return row.activityType == kActivity ? ListedActivities::GetActivityByTYpe(ActivityOf(row)) : nullptr;
}

int64_t LeftOfActivity(ActivityType type) {
  const auto activity = ListedActivities::GetActivityByTYpe(type);
  return activity ? activity->activityListData->endTime - ServerNow() : 0;
}

template <ActivityType kType>
int64_t Left() {
  return LeftOfActivity(kType);
}

constexpr TimedEvent kEvents[] = {
    {.activity = kMineBonus, .visited = "MineralDoubleRedPoint"},
    {.activity = ActivityType::NEW_HERORECRUITACTIVITY,
     .visited = "NewHeroRecruitRedPoint",
     .served = "NewHeroRecruitActivity"},
    {.activity = ActivityType::Roulette, .left = Left<ActivityType::Roulette>, .served = "Lottery"},
    {.activity = ActivityType::HITPLANNNER_YEARBOSS,
     .left = Left<ActivityType::HITPLANNNER_YEARBOSS>,
     .served = "PropSmash"},
    {.activity = ActivityType::STAR_PACKET,
     .left = Left<ActivityType::STAR_PACKET>,
     .served = "StarEnvelopes"},
    {.activity = ActivityType::ACTIVITY_EGG,
     .left = Left<ActivityType::ACTIVITY_EGG>,
     .served = "GoldenEggs"},
    {.activity = ActivityType::LIMITTIMEOFFER,
     .left = Left<ActivityType::LIMITTIMEOFFER>,
     .served = "FlashOffers"},
    {.activity = ActivityType::HAPPYGO, .left = Left<ActivityType::HAPPYGO>, .served = "HappyGo"},
    {.activity = ActivityType::CHAOSBELLE, .left = Left<ActivityType::CHAOSBELLE>, .served = "ChaosBelle"},
    {.activity = ActivityType::GIFTLIMIT_ACTIVITY, .left = Left<ActivityType::GIFTLIMIT_ACTIVITY>},
    {.activity = ActivityType::ANNIVERSARYENTRY,
     .left = Left<ActivityType::ANNIVERSARYENTRY>,
     .served = "LETTER,WishingWell"},
    {.activity = ActivityType::WishingWell, .left = Left<ActivityType::WishingWell>, .served = "WishingWell"},
    {.activity = ActivityType::Anniversary2ndEntrance,
     .left = Left<ActivityType::Anniversary2ndEntrance>,
     .served = "WishingWell,CrossPlane_DailyChallenges,CrossPlane_ChallengesReward,CrossPlane_Equipment,"
               "CrossPlane_Talent"},
    {.activity = ActivityType::ACIEVETASK, .served = "GROWUPTASK"},
    {.activity = ActivityType::THORPOWERACTIVITY, .served = "VadiActivity"},
    {.activity = ActivityType::HERO_GIFT, .served = "HeroGifts"},
    {.activity = ActivityType::ChristmasWishActivity,
     .visited = "CHRISTMA_FirstOpen",
     .served = "CHRISTMA_UnusedItem,CHRISTMA_PerUnreceived,CHRISTMA_allSerUnreceived"},
    {.activity = kRecruitRace,
     .left = CrossRecruitRankControl::TimeLeft,
     .visited = "CrossRecruitRankPerDay",
     .served = "CrossRecruitRank"},
    {.activity = kHeroTrial, .left = Left<kHeroTrial>, .served = "HERO_TRIAL"},
    {.activity = ActivityType::SpringFestivalActivity,
     .left = Left<ActivityType::SpringFestivalActivity>,
     .visited = "SpringFestival_FirstOpen",
     .served = "SpringFestival_UnusedItem,SpringFestival_PerUnreceived,"
               "SpringFestival_allSerUnreceived"},
    {.activity = kNewRecruitRace,
     .left = CrossRecruitRankControlNew::TimeLeft,
     .visited = "CrossRecruitRankPerDayNew",
     .served = "CrossRecruitRankNew"},
    {.activity = ActivityType::AdvertRouletteActivity,
     .left = Left<ActivityType::AdvertRouletteActivity>,
     .served = "Advert_Roulette"},
    {.activity = ActivityType::AdvertBaoxiangActivity,
     .left = Left<ActivityType::AdvertBaoxiangActivity>,
     .served = "Advert_TreasureBox"},
    {.activity = kGathering, .left = Left<kGathering>, .served = "Hero_Gather"},
    {.activity = ActivityType::Anniversary2ndSevenDay,
     .left = Left<ActivityType::Anniversary2ndSevenDay>,
     .served = "Anniversary2ndSevenActivity"},
    {.activity = ActivityType::SurveyList,
     .left = Left<ActivityType::SurveyList>,
     .served = "Survey,SurveyNew"},
    {.function = kWorldBoss,
     .left = [] { return WorldBossDataCenter::State().activityCountDown.Left(); },
     .served = "WorldBossCanFight",
     .between = [] { return WorldBossDataCenter::State().IsBetweenSieges(); }},
    {.function = kAllStar,
     .left = AllStarDataCenter::GetAllStarCountdown,
     .visited = "AllStarOpen",
     .between = [] { return AllStarDataCenter::CurrentStep() == kAllStarRests; }},
    {.function = kWorldAllStar,
     .left = [] { return CrossServAllStarDataCenter::State().activityEndCountDown.Left(); },
     .served = "CrossServAllStar_Prebattle_FightTimes,CrossServAllStar_prebattle_ChallengeBox,"
               "CrossServAllStar_CanBetTimes,CrossServAllStar_CanEncourageTimes,"
               "CrossServAllStar_EncourageReward,CrossServAllStar_FansSomeone,CrossServAllStar_FinalReward",
     .ended =
         [] {
           CrossServAllStarDataCenter::RequestDataByStatus(CrossServAllStarDataCenter::State().crtStatus);
         },
     .between =
         [] {
           return CrossServAllStarDataCenter::State().crtStatus ==
                  EmCrossServAllStarStatus::CSASS_Championbattle_Over;
         }},
    {.function = kFestivalBoard,
     .left = [] { return ZillionaireDataCenter::State().ZillionaireCountdown.Left(); },
     .visited = "ZillionaireRedPoint",
     .served = "Zillionaire"},
    {.function = kWorldArena,
     .left = [] { return CrossArenaDataCenter::State().endTime - ServerNow(); },
     .served = "CrossArenaFirstLogin,CrossArenaDailyCanAward,CrossArenaDanCanAward"},
    {.function = kAllianceWar,
     .left = [] { return CrossAllianceDataCenter::State().activityEndTime - ServerNow(); },
     .visited = "CrossAlliance_FirstLogin",
     .served = "CrossAlliance_LoseFort,CrossAlliance_DailyReward"},
    {.function = kRiftWar,
     .left = [] { return PlaneWarDataCenter::State().endActivityTime - ServerNow(); },
     .served = "CrossPlane_DailyChallenges,CrossPlane_ChallengesReward,CrossPlane_Equipment,"
               "CrossPlane_Talent"},
    {.function = kBeginnersLuck, .left = NewbieUpControl::GetCountdown}};
const TimedEvents kOwnEvents(kEvents);

// Outlives the login: what is known of an event does not depend on the player.
auto& Events() {
  static auto* events = new std::vector<Ptr<const TimedEvent>>;
  return *events;
}

Ptr<const TimedEvent> Find(const Row& row) {
  const ActivityType activity = ActivityOf(row);
  const auto event = std::ranges::find_if(Events(), [&](const auto& one) {
    return activity != ActivityType::NONE ? one->activity == activity : one->function == row.functionId;
  });
  return event == Events().end() ? nullptr : *event;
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
  constexpr size_t kLeft = 2, kBonus = 3;
  if (parts.size() <= kLeft) return {0, "DoubleGoldEvent_countdown"};
  const int64_t left = parts.Long(kLeft);
  if (left > 0) return {left, "DoubleGoldEvent_countdown", parts.Int(kBonus)};
  return {activity.activityListData->endTime - ServerNow(), "worldBossTips40", parts.Int(kBonus)};
}

Remaining RemainingOf(const Row& row) {
  const auto activity = ListedOf(row);
  if (activity && ActivityOf(row) == kMineBonus && !activity->Items().empty()) return OfMineBonus(*activity);
  const auto event = Find(row);
  if (event && event->left)
    return {event->left(), event->between && event->between() ? "Timed_NextBegins" : Remaining().key};
  return {
      ILRContext::CallStaticFunc<int64_t>(kScript, "GetActivityEndTime", {row.activityType, row.functionId})};
}

std::string Description(const Row& row, int32_t bonus) {
  if (row.activityType == kFunction)
    return row.functionId == kBeginnersLuck ? TextOf(row.text, NewbieUpControl::LengthInDays())
                                            : TextOf(row.text);
  switch (ActivityOf(row)) {
    case kRecruitRace: return CrossRecruitRankControl::PointsText();
    case kNewRecruitRace: return CrossRecruitRankControlNew::PointsText();
    case kMineBonus: return TextOf(row.text, PercentText(bonus));
    default: return TextOf(row.text);
  }
}

// The key of what keeps the player from going there; empty if there is nothing.
std::string_view ObstacleOf(const Row& row) {
  if (ActivityOf(row) == kGathering) return LeftOfActivity(kGathering) >= 1 ? "" : "heroGethering17";
  if (row.activityType != kFunction) return "";
  if (row.functionId == kAllianceWar) return ClubDataCenter::State().isHaveClub ? "" : "crossAlliance81";
  if (row.functionId == kBeginnersLuck) return NewbieUpControl::CheckNewbieUpIsOpen() ? "" : "airShip62";
  return "";
}

bool IsAnyLit(std::string_view dots) {
  return std::ranges::any_of(Split(dots, ',', EmptyPieces::Dropped),
                             [](std::string_view dot) { return IsDotKeyLit(std::string(dot)); });
}

std::string DotsOf(const TimedEvent& event) { return Join(event.visited, ',', event.served); }

// Whether the player may go there; a refusal is shown.
bool CheckWay(const Row& row) {
  if (const std::string_view obstacle = ObstacleOf(row); !obstacle.empty()) {
    Toast(obstacle);
    return false;
  }
  const bool to_rift_war = row.activityType == kFunction && row.functionId == kRiftWar;
  if (to_rift_war && !PlaneWarDataCenter::CheckActivityOpen()) return false;
  return ILRContext::CallStaticFunc<bool>(kScript, "CheckOnGoto", {row.activityType, row.functionId});
}

// An event with its dots, what is left of it and the way there.
class TimeLimitEntryItemCtrl : public UISuperGridItemCtrl {
 public:
  void OnEnable() override {
    subscriptions_.Listen(EmDataType::OperationActivityShowItemDetail, this,
                          &TimeLimitEntryItemCtrl::ShowTime);
  }
  void OnDisable() override { subscriptions_.End(); }

  void SetInfo() override {
    const Row& row = *Data<Row>();
    if (ActivityOf(row) == kRecruitRace) {
      funcName->SetText(CrossRecruitRankControl::GetCurrentActivityTitle());
      icon->SetImage(CrossRecruitRankControl::GetCurrentActivityIcon());
    } else if (ActivityOf(row) == kNewRecruitRace) {
      funcName->SetText(CrossRecruitRankControlNew::GetCurrentActivityTitle());
      icon->SetImage(CrossRecruitRankControlNew::GetCurrentActivityIcon());
    } else {
      funcName->SetText(TextOf(row.title));
      icon->SetImage(row.icon);
    }
    ShowTime();
    ShowDots(row);
    const auto activity = ListedOf(row);
    if (activity && !activity->HasEnded())
      ActivityCGMessage::CG_Show_ActivityDetail(activity->activityListData->activityId, false);
  }

  void OnClick() override { OnGoto(); }
  void OnGoto() {
    const Row& row = *Data<Row>();
    if (row.goTo.starts_with("ILR_")) {
      ILRContext::CallStaticFunc(kScript, "OnGoto",
                                 {row.activityType, row.functionId, std::string(row.goTo)});
      return;
    }
    if (!CheckWay(row)) return;
    GoTo(row.goTo);
    const auto event = Find(row);
    if (!event || event->visited.empty()) return;
    SetDot(std::string(event->visited), 0);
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
    const auto event = Find(*Data<Row>());
    if (event && event->ended) event->ended();
    ListedActivities::RemoveEnded();
  }

  void ShowDots(const Row& row) {
    const auto event = Find(row);
    FollowDots(node(), event ? DotsOf(*event) : "");
    if (!event) {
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

// The city's button to the list, lit by whatever lights an entry.
class LimitedEventsButton : public ScreenPart {
 public:
  void OnEnable() override {
    Watch({EmDataType::OperationActivityShowList, EmDataType::TimeLimitEntryUpdate, EmDataType::PLAYERINFO},
          &LimitedEventsButton::Redraw);
  }

 private:
  void Redraw() {
    std::string dots;
    for (const auto& row : TimedEntries(false)) {
      if (const auto event = Find(*row)) dots += DotsOf(*event) + ',';
    }
    if (std::exchange(dots_, dots) != dots) FollowDots(node(), dots);
  }

  std::string dots_ = "?";
};

// What runs for a limited time and is open now.
class TimeLimitEntryPanel : public PanelOf<panels::WorldBossEntencePanel> {
 public:
  void OnOpen() override {
    opens_ = true;
    Watch({EmDataType::TimeLimitEntryUpdate, EmDataType::OperationActivityShowList},
          &TimeLimitEntryPanel::Redraw);
    for (const std::string& dot : AllDots()) Dots().RegisterEvent(dot, {this, &TimeLimitEntryPanel::OnDot});
  }
  void OnClose() override {
    for (const std::string& dot : AllDots()) Dots().UnRegisterEvent(dot, {this, &TimeLimitEntryPanel::OnDot});
    CrossAllianceDataCenter::RequestMainPanelData();
  }
  void OnUpdate() override {
    if (std::exchange(dot_changed_, false) && Entries() != shown_) Redraw();
  }

 private:
  static EventDispatcher& Dots() { return UiContext::Current().redPoints.eventDispatcher; }
  static std::vector<std::string> AllDots() {
    std::vector<std::string> dots;
    for (const auto& event : Events()) {
      const std::string keys = DotsOf(*event);
      for (const std::string_view dot : Split(keys, ',', EmptyPieces::Dropped)) dots.emplace_back(dot);
    }
    return dots;
  }
  static std::vector<Ptr<const Row>> Entries() { return TimedEntries(IsDotLit(EmRedPointType::HERO_TRIAL)); }

  void OnDot(const Payload&) { dot_changed_ = true; }
  void Redraw() {
    shown_ = Entries();
    grid->SetInfoList(shown_, item, {.bResetPos = std::exchange(opens_, false)});
  }

  Field<UISuperGrid> grid{"grid"};
  Field<TimeLimitEntryItemCtrl> item{"item"};
  std::vector<Ptr<const Row>> shown_;
  bool opens_ = false;
  bool dot_changed_ = false;  // which may put another event first
};

const ScriptEntry kEndOfActivity(kScript, "GetActivityEndTime", [](const Args& args) -> Value {
  return args.at(0).As<int32_t>() == kActivity ? LeftOfActivity(ActivityType{args.at(1).As<int32_t>()})
                                               : int64_t{0};
});
const ComponentClass<TimeLimitEntryItemCtrl, &TimeLimitEntryItemCtrl::OnGoto> kEntryClass;
const ComponentClass<LimitedEventsButton> kButtonClass;
const PanelClass<TimeLimitEntryPanel> kTimedPanel(panels::WorldBossEntencePanel);
const PanelSample kTimedSample(panels::WorldBossEntencePanel, {.player = "reveller"});

}  // namespace

TimedEvents::TimedEvents(std::span<const TimedEvent> events) {
  for (const TimedEvent& event : events) Events().push_back(&event);
}

// Where something waits comes first. The trial of a hero leads the list while its dot is lit, and ends it
// otherwise.
std::vector<Ptr<const Row>> TimedEntries(bool trialIsLit) {
  std::vector<Ptr<const Row>> entries;
  for (const Row& row : timeLimitedTemplateVODataCenter::All()) {
    if (IsTimedEntryOpen(row)) entries.push_back(&row);
  }
  std::ranges::stable_sort(entries, {}, [=](const auto& row) {
    if (ActivityOf(*row) == kHeroTrial) return trialIsLit ? -2 : 1;
    const auto event = Find(*row);
    return event && IsAnyLit(DotsOf(*event)) ? -1 : 0;
  });
  return entries;
}

}  // namespace game::city

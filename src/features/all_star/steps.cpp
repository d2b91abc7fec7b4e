/*
 * Drives the screens of a championship in steps: an entrance that leads to the step screens, a
 * ladder with its purchase and rank-up dialogs, and a league table with the player's own rounds.
 * The ladder, league and entrance panels ask the server when they open and redraw when the watched
 * data arrives. The ladder and the entrance read the shared LocalStars state, while the league
 * draws straight from the messages it receives. The static objects near the end register the
 * classes and panels, and the free functions after them turn ranks, prices and rounds into what is
 * shown.
 */
#include "features/all_star/steps.h"

#include <algorithm>
#include <utility>

#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/formation/common_formation.h"
#include "data/go_to.h"
#include "data/items/cost.h"
#include "data/lists.h"
#include "data/login_timers.h"
#include "data/mirror.h"
#include "data/profiles/other_player_data_center.h"
#include "data/pvp/pvp_data_center.h"
#include "data/role/role_data_center.h"
#include "data_types/ALLSTAR32_SELFWARINFO.h"
#include "data_types/ALLSTAR32_WARINFO.h"
#include "data_types/ALLSTAR_DETAIL.h"
#include "data_types/ALLSTAR_ENTERINFO.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "enums/activities.h"
#include "enums/items.h"
#include "enums/modes.h"
#include "features/all_star/duels.h"
#include "features/all_star/follow_step.h"
#include "features/arena/public/rank_swap.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/AllStar32TopPanel.h"
#include "panels/AllStarBuyChallege.h"
#include "panels/AllStarChampionBattlePanel.h"
#include "panels/AllStarEnterPanel.h"
#include "panels/AllStarPanel.h"
#include "panels/AllStarRankUpPanel.h"
#include "panels/RoleGodBeastDetailPanel.h"
#include "protocol/pvp.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/audio_manager.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/all_star.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/price.h"
#include "widgets/parts/show_text.h"
#include "widgets/players/beast_icon.h"
#include "widgets/texts/count_down_timer.h"
#include "widgets/texts/rank_mark.h"

namespace game::all_star {
namespace {

// The periods count from 1. With a period of 0 the ladder shows no clock, no rivals and no end
// mark, since Redraw compares with these three values.
enum LadderPeriod : int32_t { kBefore = 1, kRuns, kOver };

// The first step is a ladder on which everybody challenges those above. This is one of them.
class UIAllStarPlayerItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto rival = Data<ArenaInfo>();
    rank_->SetRank(rival->rank);
    player_->Show(PlayerLook::Of(*rival));
    // Kept for OnBeastIconClicked, which opens the details only if there is a beast with a
    // positive petId. It is set anew with each rival, so it belongs to the data now in the row.
    has_beast_ = rival->godBeast && rival->godBeast->petId > 0;
    has_beast_ ? beast_->SetIcon(*rival->godBeast) : beast_->SetEmpty();
    // The player's own row has no challenge button. In the other rows it stays visible but can't
    // be used until fightCdTime has passed.
    challenge_->node().SetActive(rival->roleKey != RoleDataCenter::Info().roleKey);
    challenge_->SetIsEnabled(LocalStars::State().fightCdTime.Passed());
  }
  void OnViewBtnClicked() { OtherPlayerDataCenter::RequireOtherPlayInfo(Data<ArenaInfo>()->roleKey); }
  void OnBeastIconClicked() {
    if (!has_beast_) return Toast("Arena_BeastLocked");
    Open(panels::RoleGodBeastDetailPanel, Data<ArenaInfo>()->godBeast);
  }
  void OnChallengeBtnClicked() {
    // Any count but 0 starts the challenge. With 0 the same button leads to the purchase of
    // another fight instead.
    const bool can_fight = LocalStars::State().allstarData->leftBattleNum != 0;
    can_fight ? LocalStars::Challenge(*Data<ArenaInfo>()) : Open(panels::AllStarBuyChallege);
  }

 private:
  Field<RankMark> rank_{"rank"};
  bool has_beast_ = false;
  Field<PlayerTag> player_{"player"};
  Field<BeastIconCtrl> beast_{"beast"};
  Field<UIButton3> challenge_{"challenge"};
};

// The ladder: the player's place, his rivals, and how often he may still fight.
class UIAllStarPanel : public PanelOf<panels::AllStarPanel> {
 public:
  void OnOpen() override {
    has_run_ = LocalStars::State().challenged;  // the player is back from a fight
    AskWith(&UIAllStarPanel::Ask);
    Watch(EmDataType::ALLSTAR_DETAIL, &UIAllStarPanel::Redraw);
  }

  void OnRefreshBtnClicked() {
    // The pauses are drawn again right after the request, without waiting for the next
    // ALLSTAR_DETAIL.
    LocalStars::RefreshRivals();
    ShowPauses();
  }

 private:
  void Ask() {
    AllstarCGMessage::CG_AllStar_GetStep(true);
    AllstarCGMessage::CG_Show_AllStar(true);
  }

  void Redraw() {
    const GC_Show_AllStar_Msg& state = *LocalStars::State().allstarData;
    // Once set, this stays true until the panel is opened again. Somebody who sees the ladder run
    // and then gets kOver is led on to the next screen; somebody who opens a ladder that is
    // already over, without coming from a fight, keeps looking at its result.
    has_run_ = has_run_ || (state.period == kRuns && !state.periodCountdown.Passed());
    // If FollowStep returns true this panel has been closed, so nothing more may be drawn. If the
    // current step still has this screen, it returns false and the end is drawn here.
    if (state.period == kOver && has_run_ && FollowStep(*this)) return;
    // The period can change when its countdown ends, so a refresh is booked for that moment. An
    // open ladder thus gets from kBefore to kRuns, and on to kOver, without a click.
    AskAtEnd("AllStarLadder", state.periodCountdown, Callback<>(&Scope(), [this] { Refresh(); }));
    rank_->SetText(RankText(state.rank));
    fights_->SetText(Join(state.leftBattleNum));
    for (const auto& part : {Ref(today_), Ref(buy_)}) part->SetActive(state.period == kRuns);
    over_->SetActive(state.period == kOver);
    left_->node().SetActive(state.period == kBefore || state.period == kRuns);
    // The same countdown means two things: the time until the start in kBefore, the time until the
    // end in kRuns. The text has to follow the period.
    left_->ShowAs(state.period == kBefore ? "AllStar_ActivityStartTimes" : "AllStar_ActivityEndTimes");
    left_->StartCountDown(state.periodCountdown);
    // Outside kRuns the list is emptied, so no row is left from which a challenge could be
    // started.
    rivals_->SetInfoList(state.period == kRuns ? ItemsOf(state.arenaInfoList) : List<Shared<ArenaInfo>>(),
                         rival_);
    ShowPauses();
  }
  // Shows two independent waits, one for new rivals and one for the next fight, each with a clock
  // that is visible only while its wait lasts. Outside kRuns both clocks and the refresh button
  // are hidden. Redraw calls this, and so does the refresh button.
  void ShowPauses() {
    const AllStarState& state = LocalStars::State();
    const bool runs = state.allstarData->period == kRuns;
    refresh_->node().SetActive(runs);
    refresh_->SetIsEnabled(state.refreshCdTime.Passed());
    pause_->node().SetActive(runs && !state.refreshCdTime.Passed());
    pause_->StartCountDown(state.refreshCdTime);
    rest_->node().SetActive(runs && !state.fightCdTime.Passed());
    rest_->ShowAs("ArenaRanked_Rest");
    rest_->StartCountDown(state.fightCdTime);
  }

  bool has_run_ = false;  // since it was opened: then its end leads on
  Field<UILabel> rank_{"ownRank"}, fights_{"fightsLeft"};
  Field<Node> over_{"over"}, today_{"fightsToday"}, buy_{"buy"};
  Field<UICountDownTimer> left_{"left"}, pause_{"pause"}, rest_{"rest"};
  Field<UIButton3> refresh_{"refresh"};
  Field<UISuperGrid> rivals_{"rivals"};
  Field<UIAllStarPlayerItem> rival_{"rival"};
};

// Sells another fight on the ladder.
class UIAllStarBuyChallege : public PanelOf<panels::AllStarBuyChallege> {
 public:
  void OnOpen() override { Watch(EmDataType::ALLSTAR_DETAIL, &UIAllStarBuyChallege::Redraw); }
  void OnOkClick() {
    // Copied before the panel closes, as the widget that holds the price is part of the panel. The
    // dialog goes away in either case, but the request is sent only if Check passes.
    const Cost price = price_->cost();
    ClosePanel();
    if (price.Check()) AllstarCGMessage::CG_AllStar_BuyBattle(true);
  }

 private:
  void Redraw() {
    const GC_Show_AllStar_Msg& state = *LocalStars::State().allstarData;
    // This runs on each update of the ladder, so a dialog that is already open closes too when the
    // period ends.
    if (state.period == kBefore || state.period == kOver) {  // when no fight could follow
      Toast("interfaceId152");
      return ClosePanel();
    }
    // buyNum counts the fights bought so far; ChallengePrice itself moves on to the next one.
    price_->Show(ChallengePrice(state.buyNum));
  }

  Field<PriceCtrl> price_{"price"};
};

// The player has taken somebody's place.
class UIAllStarRankUpPanel : public PanelOf<panels::AllStarRankUpPanel> {
 public:
  // Reads the rank from the ladder's state without asking for it, so allstarData must have arrived
  // before this panel is opened.
  void OnOpen(int32_t gained) override {
    places_->Show(LocalStars::State().allstarData->rank, gained);
    message_->SetText(TextOf("ArenabreakRecordRankUp", gained));
    AudioMgr::PlaySound(AudioMgr::AUDIOID_ARENA_RUNKUP);
  }

 private:
  Field<arena::RankSwap> places_{"places"};
  Field<UILabel> message_{"message"};
};

// The second step is a league of 32. This is one of them in its table.
class UIAllStar32TopRankItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto player = Data<AllStarWarInfoBean>();
    rank_->SetRank(player->rank);
    player_->Show(PlayerLook::Of(*player));
    score_->SetText(Join(player->score));
    wins_->SetText(TextOf("AllStar32_WinRate", player->winRate));
    // The bonus text is built only around a value; an empty attackAdd gives an empty string rather
    // than a sentence with a gap in it.
    part::ShowText(bonus_,
                   {player->attackAdd.empty() ? "" : TextOf("AllStar32_AddAttack", player->attackAdd)});
    applaud_->SetIsEnabled(player->worshipStatus == 0);
  }
  void OnWorshipBtnClick() { StartRoutine(Applaud()); }

 private:
  // The row doesn't change its own button or count. After a success it asks for the whole table
  // again, and ReceiveWarInfo then draws worshipStatus and worshipNum as the server has them.
  // After a failure everything stays as it was.
  Routine Applaud() {
    const auto applauding = Send(AllstarCGMessage::CG_AllStar_Worship, Data<AllStarWarInfoBean>()->roleKey);
    const auto applauded = co_await applauding;
    if (applauded) AllstarCGMessage::CG_AllStar_War_Info(true);
  }

  Field<RankMark> rank_{"rank"};
  Field<PlayerTag> player_{"player"};
  Field<UILabel> score_{"score"}, wins_{"wins"}, bonus_{"bonus"};
  Field<UIButton3> applaud_{"applaud"};
};

// The league's table on the first page, the player's own fights on the second.
class UIAllStar32TopPanel : public PanelOf<panels::AllStar32TopPanel> {
 public:
  // The wanted page can't be shown at once, as it isn't known yet whether the player is in the
  // league. The panel starts on tab 0 and keeps the page in page_. Opened with 1, it shows the
  // table, and when ReceiveWarInfo finds the player there, it hands the 1 to OnTabWanted.
  void OnOpen(int32_t page) override {
    plays_ = false;
    tabs_->CheckTabCanSelected = {this, &UIAllStar32TopPanel::OnTabWanted};
    // The way back from a replay is this panel with kOwnFights as its argument, so the player
    // returns to the page on which he clicked. The report's id is taken from the WarLogBean that
    // the line carries.
    fights_->onReplay = [](const DuelLine& line) {
      const int64_t report = line.entry.As<WarLogBean>()->logId;
      PvpCGMessage::CG_PVP_Battle_Report(kLeagueReport, report, true,
                                         BeginFight({.pvpType = EmPVPType::Arena,
                                                     .back = {panels::AllStar32TopPanel, {kOwnFights}},
                                                     .report = Join(report)}));
    };
    Listen(EmDataType::ALLSTAR32_WARINFO, &UIAllStar32TopPanel::ReceiveWarInfo);
    Listen(EmDataType::ALLSTAR32_SELFWARINFO, &UIAllStar32TopPanel::ReceiveSelfWarInfo);
    page_ = page;
    tabs_->SelectTab(0);
    AskWith(&UIAllStar32TopPanel::Ask);
  }
  void OnClose() override { LocalStars::StartCityAllStarEnterScene(); }

 private:
  static constexpr int32_t kLeagueReport = 1;
  static constexpr int32_t kOwnFights = 1;  // the second page
  // The values index kStates in ReceiveSelfWarInfo, so both must keep the same order.
  enum Fighting : int32_t { kNone, kMatching, kWaiting, kFighting };

  // Decides on a wanted tab and selects it itself; a refusal leaves the current tab as it is. The
  // player's own fights are requested only when their page is shown.
  void OnTabWanted(int page) {
    if (page == kOwnFights && !plays_) return Toast("AllStar32_CantViewMyWarInfo");
    tabs_->SelectTab(page);
    if (page == kOwnFights) AllstarCGMessage::CG_AllStar_SelfWar(true);
  }
  void Ask() {
    AllstarCGMessage::CG_AllStar_War_Info(true);
    if (tabs_->curSelect() == kOwnFights) AllstarCGMessage::CG_AllStar_SelfWar(true);
  }

  void ReceiveWarInfo(const Shared<GC_AllStar_War_Info_Msg>& msg) {
    standings_->SetInfoList(msg->allStarWarInfoList, standing_);
    const auto rules = StaticDataCenter::GetAllStarVO();
    applause_->SetText(
        TextOf("AllStar_Applause", Join(msg->worshipNum, "/", rules ? rules->inspireTimes : 0)));
    // The player counts as one of the league if his roleKey is in the list. This must be settled
    // before the kept page is opened below, or OnTabWanted would refuse it.
    plays_ = std::ranges::any_of(ItemsOf(msg->allStarWarInfoList), [](const auto& player) {
      return player->roleKey == RoleDataCenter::Info().roleKey;
    });
    // The exchange leaves 0 behind, so the wanted page is opened once and later updates don't pull
    // the player away from the tab he has chosen since.
    if (const int32_t page = std::exchange(page_, 0)) OnTabWanted(page);
  }

  void ReceiveSelfWarInfo(const Shared<GC_AllStar_SelfWar_Msg>& msg) {
    constexpr std::string_view kStates[] = {"", "AllStar32_Matching", "AllStar32_WaitFight",
                                            "AllStar32_Fighting"};
    score_->SetText(TextOf("AllStar32_Score", msg->score));
    // Only a gain needs its sign added, as a loss brings its own: 12 becomes "+12", -5 stays "-5",
    // and 0 shows nothing.
    rise_->SetText(msg->riseScore == 0 ? "" : Join(msg->riseScore > 0 ? "+" : "", msg->riseScore));
    // The range keeps the index into kStates valid, and hides the present fight for kNone and for
    // values that aren't known here.
    const bool fights = kMatching <= msg->period && msg->period <= kFighting;
    present_->SetActive(fights);
    if (fights) {
      state_->SetText(TextOf(kStates[msg->period]));
      // While the matching goes on there is no opponent to show, whatever the message holds. Later
      // he is shown only with a positive uid; otherwise his tag is hidden and his score is
      // emptied.
      const bool known = msg->period != kMatching && msg->uid > 0;
      opponent_->node().SetActive(known);
      if (known) opponent_->Show({.name = msg->name, .image = msg->image, .power = msg->fightPower});
      part::ShowText(opponent_score_, {known ? TextOf("AllStar32_Score", msg->targetScore) : ""});
      left_->StartCountDown(msg->countdown);
    }
    auto rounds = ItemsOf(msg->warLogList);
    // The highest round comes first, and entries with the same round number keep the order in
    // which the server sent them.
    std::ranges::stable_sort(rounds, std::ranges::greater(), [](const auto& round) { return round->round; });
    std::vector<DuelLine> lines;
    for (const auto& round : rounds) lines.push_back(LineOfRound(round));
    fights_->Show(lines);
  }

  bool plays_ = false;  // the player is one of the 32
  int32_t page_ = 0;    // to be shown once that is known
  Field<UITabCtrl> tabs_{"tabs"};
  Field<UISuperGrid> standings_{"standings"};
  Field<UIAllStar32TopRankItemCtrl> standing_{"standing"};
  Field<UILabel> applause_{"applause"}, score_{"ownScore"}, rise_{"rise"}, state_{"fightState"},
      opponent_score_{"opponentScore"};
  Field<Node> present_{"present"};
  Field<PlayerTag> opponent_{"opponent"};
  Field<UICountDownTimer> left_{"left"};
  Field<DuelList> fights_{"fights"};
};

// One of the four steps, with the way to its screen.
class UIAllStarEnterItem : public Component {
 public:
  Field<int> itemStep{"itemStep", 0};

  // Exactly one of the three nodes is active. With step 2, the item of step 1 shows view_, that of
  // step 2 enter_, and those of 3 and 4 cover_. The step is kept because OnItemClicked must refuse
  // the covered ones.
  void SetInfo(int32_t step) {
    now_ = step;
    cover_->SetActive(step < itemStep);
    enter_->SetActive(step == itemStep);
    view_->SetActive(step > itemStep);
  }
  void OnItemClicked() {
    if (now_ < itemStep) return Toast("AllStarEnter_NotReach");
    GoTo(ScreenOf(itemStep));
  }

 private:
  // Steps 3 and 4 share a screen, as does any other value that isn't 1 or 2.
  static std::string_view ScreenOf(int32_t step) {
    if (step == 1) return panels::AllStarPanel;
    if (step == 2) return panels::AllStar32TopPanel;
    return panels::AllStarChampionBattlePanel;  // in whose first rounds the sixteen play
  }

  int32_t now_ = 0;
  Field<Node> cover_{"cover"}, enter_{"enter"}, view_{"view"};
};

// The entrance: the four steps side by side.
class UIAllStarEnterPanel : public PanelOf<panels::AllStarEnterPanel> {
 public:
  void OnOpen() override {
    AskWith(&UIAllStarEnterPanel::Ask);
    Watch(EmDataType::ALLSTAR_ENTERINFO, &UIAllStarEnterPanel::RefreshUI);
  }

 private:
  void Ask() { AllstarCGMessage::CG_AllStar_Entrance(true); }
  void RefreshUI() {
    const auto activity = ListedActivities::GetActivityByTYpe(static_cast<int32_t>(ActivityType::ALLSTAR));
    notice_->SetText(activity ? TextOf(activity->activityListData->activityNotice) : "");
    // Until the entrance data is there the step counts as 0, so items numbered from 1 are covered
    // and can't be entered.
    const auto state = LocalStars::State().entranceData;
    for (const Ref<UIAllStarEnterItem>& step : steps_) step->SetInfo(state ? state->period : 0);
  }

  Field<std::vector<Ref<UIAllStarEnterItem>>> steps_{"steps"};
  Field<UILabel> notice_{"notice"};
};

const ComponentClass<UIAllStarPlayerItem, &UIAllStarPlayerItem::OnViewBtnClicked,
                     &UIAllStarPlayerItem::OnBeastIconClicked, &UIAllStarPlayerItem::OnChallengeBtnClicked>
    kRivalClass;
const ComponentClass<UIAllStar32TopRankItemCtrl, &UIAllStar32TopRankItemCtrl::OnWorshipBtnClick>
    kStandingClass;
const ComponentClass<UIAllStarEnterItem, &UIAllStarEnterItem::OnItemClicked> kStepClass;
const PanelClass<UIAllStarPanel, &UIAllStarPanel::OnRefreshBtnClicked> kLadderPanel(panels::AllStarPanel);
const PanelClass<UIAllStarBuyChallege, &UIAllStarBuyChallege::OnOkClick> kBuyPanel(
    panels::AllStarBuyChallege);
const PanelClass<UIAllStarRankUpPanel> kRankUpPanel(panels::AllStarRankUpPanel);
const PanelClass<UIAllStar32TopPanel> kLeaguePanel(panels::AllStar32TopPanel);
const PanelClass<UIAllStarEnterPanel> kEnterPanel(panels::AllStarEnterPanel);
const PanelSample kLadderSample(panels::AllStarPanel, {.player = "star1"});
// OnOpen reads the ladder's state without asking for it, so the sample requests it beforehand. The
// 3 is passed on as the gained places.
const PanelSample kRankUpSample(panels::AllStarRankUpPanel,
                                {.player = "star1",
                                 .before = [] { AllstarCGMessage::CG_Show_AllStar(); },
                                 .args =
                                     [] {
                                       PvpDataCenter::State().rightInfo.name = "Tobin";
                                       PvpDataCenter::State().rightInfo.level = 47;
                                       LastFight().opponent = {.power = 48260, .image = 1013};
                                       return Args{3};
                                     }});
const PanelSample kLeagueSample(panels::AllStar32TopPanel, {.player = "star2"});
const PanelSample kEnterSample(panels::AllStarEnterPanel, {.player = "star2"});

}  // namespace

// Rank 1000 is still written as it is; 1001 becomes "1000+".
std::string RankText(int32_t rank) {
  constexpr int32_t kLastShown = 1000;
  return rank > kLastShown ? Join(kLastShown, "+") : Join(rank);
}

// The table is looked up by the number of the purchase, starting at 1: after 0 purchases row 1
// counts, after 4 row 5. If that row is missing the last row's price is used, and with an empty
// table the price is 0.
Cost ChallengePrice(int32_t bought) {
  const auto rows = AllStarBuyTemplateVODataCenter::All();
  const auto row = AllStarBuyTemplateVODataCenter::GetTemplateVO(bought + 1, false);
  return {EItemType::Diamond, 0, row ? row->price : rows.empty() ? 0 : rows.back().price};
}

// A round without an opponent has a targetRoleKey below 1. DuelOf fills both sides from the
// record, so the second is cleared afterwards and its score is left empty. Any result but 0 makes
// the first side, the player, the winner. A replay is offered only with a positive logId, the id
// that the league panel sends to fetch the report.
DuelLine LineOfRound(const Shared<WarLogBean>& round) {
  const bool rested = round->targetRoleKey < 1;
  DuelLine line = DuelOf(round, "", "target", VipMarks::Shown);
  if (rested) line.players[1] = {};
  line.title = TextOf("AllStar32_WhatRound", round->round);
  line.note = TextOf("AllStar32_ScoresAfter");
  line.winner = round->result != 0 ? 0 : 1;
  line.marks = {Join(round->score), rested ? "" : Join(round->targetScore)};
  line.hasReplay = round->logId > 0;
  return line;
}

}  // namespace game::all_star

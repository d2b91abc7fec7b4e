/*
 * Draws the knockout screen and the list of fights of one match, and lets a player draw his seat.
 * The bracket panel asks for the step, the knockout and, for the current edition, the bets, and
 * redraws from the shared state when an answer comes. It passes the knockout to the bracket, to
 * the card of the final and to the offers beside each match, which keep a match only for their
 * buttons. Seat drawing runs as a routine beside this and ends by having the knockout asked for
 * again. The fights panel works from the message it is opened with.
 */
#include <array>
#include <utility>

#include "data/dots/dots.h"
#include "data/formation/common_formation.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "data_types/ALLSTAR_CHAMPION_DETAIL.h"
#include "data_types/ALLSTAR_GETSTEP.h"
#include "data_types/ALLSTAR_GUESSHISTORY.h"
#include "engine/accelerometer.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "enums/battle.h"
#include "enums/modes.h"
#include "enums/red_points.h"
#include "features/all_star/duels.h"
#include "features/all_star/follow_step.h"
#include "features/all_star/guess.h"
#include "features/all_star/knockout.h"
#include "features/formation/public/formation.h"
#include "features/profiles/public/profile.h"
#include "framework/anim/arrival.h"
#include "framework/panels/in_reach.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/AllStarChampionBattlePanel.h"
#include "panels/AllStarViewFightPanel.h"
#include "protocol/pvp.h"
#include "protocol/read_fields.h"
#include "protocol/send.h"
#include "shell/audio_manager.h"
#include "shell/notices.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/all_star.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/tabs.h"
#include "widgets/motion/shake.h"
#include "widgets/texts/count_down_timer.h"

namespace game::all_star {
namespace {

constexpr int32_t kBetweenEditions = 1, kLastOfQuarterFinals = 14;  // steps

// What the bracket offers for a match beside its replay.
class MatchOffers : public Component {
 public:
  // A null match hides all three offers, which is how the panel turns them off for the final. The
  // bet button and the sign of an own bet exclude each other. While the bet log hasn't come,
  // has_bet is false and a match that takes bets offers one.
  void Show(const Knockout& knockout, const Shared<AllstarBattleInfo>& match) {
    match_ = match;
    const auto bets = LocalStars::State().allStarBetLogData;
    const bool takes_bets = match && TakesBets(knockout, *match);
    const bool has_bet = takes_bets && bets && HasBet(*bets, *match);
    bet_->SetActive(takes_bets && !has_bet);
    own_bet_->SetActive(has_bet);
    fighting_->SetActive(match && IsFighting(knockout, *match));
  }
  // The button shows only while the match takes bets, so match_ is set by the time it can be
  // pressed.
  void ClickXiaZhu() { LocalStars::RequestGuessInfo(match_, kBetOnMatch); }

 private:
  Shared<AllstarBattleInfo> match_;
  Field<Node> bet_{"bet"}, own_bet_{"ownBet"}, fighting_{"fighting"};
};

// The final, below its place in the bracket: when it goes on, how many of its fights have begun, the bet on
// it, and what there is to watch.
class UIAllStarChampionEndBattleCtrl : public Component {
 public:
  void Show(const Knockout& knockout) {
    // Null until the round of the final has come, and the whole card is hidden until then. The
    // buttons rely on this: they read final_ without a test.
    final_ = FinalOf(knockout);
    node().SetActive(bool(final_));
    if (!final_) return;
    const bool has_begun = knockout.championBttleNum > 0;
    const bool is_over = IsDecided(knockout, *final_);
    // The number of fights is told while the final is going on, neither before the first fight nor
    // after the result is out.
    fights_->SetText(has_begun && !is_over ? TextOf("AllStarEndBattleTimes", knockout.championBttleNum) : "");
    clock_->node().SetActive(!is_over && !knockout.battleCountdown.Passed());
    const bool is_fought = final_->winuid != 0;  // by then the last fight has begun
    // The label depends on how far the final is: no fight begun, fights going on, or a winner
    // known to the server. In the last case the round may still be open, so IsDecided is false and
    // the clock keeps running to its end.
    clock_->ShowAs(!has_begun  ? "AllStar_ActivityStartTimes"
                   : is_fought ? "AllStar_ActivityEndTimes"
                               : "AllStar_FinalGoesOn");
    clock_->StartCountDown(knockout.battleCountdown);
    view_->SetActive(!final_->battleinfoStr.empty());
    offers_->Show(knockout, final_);
  }
  void ClickView() { AllstarCGMessage::CG_AllStar_GroupLog(final_->group, true); }

 private:
  Shared<AllstarBattleInfo> final_;
  Field<UILabel> fights_{"finalFights"};
  Field<UICountDownTimer> clock_{"finalClock"};
  Field<Node> view_{"finalView"};
  Field<MatchOffers> offers_{"finalOffers"};
};

// Lets the player draw his seat before the first round, also by shaking the device.
class SeatDraw : public Component {
 public:
  void OpenPanel() { sheet_->Come(); }
  void OnClose() {
    if (!drawing_) sheet_->Leave();  // a seat that is drawn is also told
  }
  // The panel calls this at each redraw that finds no seat to draw, so a sheet that isn't active
  // returns at once, without a toast. A draw that is under way goes on, since its answer still has
  // to be told.
  void EndWithTime() {  // the round begins
    if (!node().IsActive() || drawing_) return;
    OnClose();
    Toast("csaClickTips68");
  }

  // Each time the sheet's node becomes active it starts afresh: a new sensor, and a button that
  // can be pressed. That is also what ends the drawing state after a successful draw.
  void OnEnable() override {
    sensor_.emplace();
    SetDrawing(false);
  }
  // The sensor lives only as long as the component is enabled, and OnUpdate counts on it being
  // there.
  void OnDisable() override { sensor_.reset(); }
  void OnUpdate() override {
    const auto& reading = sensor_->Reading();
    // The shake is fed before the other conditions are looked at, so it follows the movement of
    // the device also while no draw could start.
    if (!reading || !shake_.Feel(reading->x, world().Clock().time)) return;
    // A shake counts like the button, but it must not draw while a draw is running, the sheet is
    // away or the player can't reach it.
    if (!drawing_ && sheet_->IsShown() && IsInReach(*this)) OnBallotClicked();
  }

  void OnBallotClicked() { StartRoutine(Draw()); }

 private:
  Routine Draw() {
    // Set before the request goes out: it disables the button and makes OnUpdate ignore shakes, so
    // that one draw sends one request.
    SetDrawing(true);
    const auto drawing = Send<GC_AllStar_Draw_Msg>(AllstarCGMessage::CG_AllStar_Draw);
    const auto drawn = co_await drawing;
    if (drawn) {
      StartRoutine(ShowSeat(drawn->location));
    } else {
      // After a failed request the player may try again. After a good one the state stays set,
      // which keeps OnClose and EndWithTime from taking the sheet away before the seat is told.
      SetDrawing(false);
    }
  }

  void SetDrawing(bool drawing) {
    drawing_ = drawing;
    draw_->SetIsEnabled(!drawing);
  }

  // Once the barrel has been shaken.
  Routine ShowSeat(int32_t location) {
    constexpr int32_t kRattle = 200017;
    constexpr float kShakeTime = 0.8f;
    AudioMgr::PlaySound(kRattle);
    barrel_->StartShake({0, 0, -9}, {0, 0, 9}, {}, 0.06f, kShakeTime, kShakeTime);
    // The wait is as long as the shake, so sound and movement come before the result.
    co_await Seconds(kShakeTime);
    barrel_->StopShake();
    // Turns the barrel back to its resting angle, whatever angle the shake stopped at.
    barrel_->node().SetAngles({});
    // Hiding the sheet disables the component, which also lets go of the sensor. The knockout is
    // asked for again by the callback of the notice, and the new answer then tells the panel that
    // a seat is drawn.
    node().SetActive(false);
    MUtils::ShowNoticeWithoutCancel(SeatText(location),
                                    [] { AllstarCGMessage::CG_AllStar_ChampionGame(true); });
  }

  // The table numbers the seats through all parts, eight to each, and the text counts them within
  // a part. Seat 11 of group 2 gives 11 - 8 * 1 = 3, in the part of kParts[1]. Without a row there
  // is no text.
  static std::string SeatText(int32_t location) {
    const auto row = AllStarKnockoutGroupTemplateVODataCenter::GetTemplateVO(location, true);
    if (!row) return "";
    constexpr std::string_view kParts[] = {"AllStar_UpTab", "AllStar_DownTab", "AllStar_Tab4",
                                           "allstarTop2Knockout"};
    constexpr int32_t kSeats = 8;
    // The cast makes a group of 0 a very large number, so one comparison catches groups below 1 as
    // well as those above 4, and the name stays empty.
    const auto part = static_cast<size_t>(row->allStarGroup - 1);
    return TextOf("AllStar_CQResult", part < std::size(kParts) ? TextOf(kParts[part]) : "",
                  row->ID - kSeats * (row->allStarGroup - 1));
  }

  std::optional<Accelerometer> sensor_;
  Shake shake_;
  bool drawing_ = false;
  Field<UIArrival> sheet_{"sheet"};
  Field<UIButton3> draw_{"drawSeat"};
  Field<UIShakeCtrl> barrel_{"barrel"};
};

// Sixteen players in four rounds, on three pages.
class UIAllStarChampionBattlePanel : public PanelOf<panels::AllStarChampionBattlePanel> {
 public:
  void OnOpen(bool ofLastEdition) override {
    SetDot(EmRedPointType::AllStarOpen, 0);  // the sources of its points are a way here, too
    // Set before AskWith and Watch, because Ask and Redraw choose by it what to request and what
    // to hide.
    of_last_edition_ = ofLastEdition;
    // The empty value is round 0 with LastFour. HomePage gives LastFour only from the semi-finals
    // on, so no real home equals it, and the first TurnHome of each opening selects a tab.
    home_ = {};
    // Stays hidden until Redraw has a knockout to show.
    contents_->SetActive(false);
    tabs_->OnTabSelected = [this](int) { ShowBracket(); };
    bracket_->onReplay = [](const BracketMatch& match) {
      AllstarCGMessage::CG_AllStar_GroupLog(match.entry.As<AllstarBattleInfo>()->group, true);
    };
    bracket_->onPlayer = [](const Shared<MessageRecord>& player) {
      profiles::Open(ReadNumber(*player, {"roleKey"}), OtherPlayerInfoType::AllStar);
    };
    bracket_->onMatch = [](const BracketMatch& match, Node& node) {
      const auto knockout = LocalStars::State().allStarChampionGameData;
      const auto entry = match.entry ? match.entry.As<AllstarBattleInfo>() : nullptr;
      // The final has a card of its own with the same offers, so the bracket passes null for it
      // and doesn't show them twice.
      const bool has_card = entry && RoundOf(entry->group) == kFinalRound;
      node.GetComponentInChildren<MatchOffers>(Inactive::Include)
          ->Show(*knockout, has_card ? nullptr : entry);
    };
    AskWith(&UIAllStarChampionBattlePanel::Ask);
    // The bet log counts as well as the knockout, because a match shows either the bet button or
    // the own bet by it.
    Watch({EmDataType::ALLSTAR_CHAMPION_DETAIL, EmDataType::ALLSTAR_GUESSHISTORY},
          &UIAllStarChampionBattlePanel::Redraw);
    Listen(EmDataType::ALLSTAR_GETSTEP, &UIAllStarChampionBattlePanel::OnStep);
    if (const auto known = LocalStars::State().allStarChampionGameData) TurnHome(*known);
  }

  // Only those who look at their team play for prizes each time. Whoever has none sees his line-up, and may
  // find it good: a team of nobody says so, and leaves its heroes free.
  void OnClickDefineButton() {
    // Saving a single empty slot makes the stored formation no longer empty, and that is all
    // HasSeenTeam asks. It happens only while a team may be set.
    if (RefusalNow().empty() && !HasSeenTeam())
      CommonFormation::SaveFormation(kTeam, std::array{CommonFormation::kEmptySlot});
    // Comes after the save, so that the sign of a waiting team goes out.
    ShowTeamButton();
    // The refusal is passed as a function and not as its present value, as the step may change
    // while the formation screen is open.
    formation::Open({.tag = std::string(kTeam),
                     .onSaved = {this, &UIAllStarChampionBattlePanel::OnTeam},
                     .refusal = RefusalNow});
  }

 private:
  static constexpr CommonFormation::Tag kTeam = CommonFormation::AllStarFormationTag;
  static bool HasSeenTeam() { return !CommonFormation::GetFormation(kTeam).empty(); }
  // Another step may have begun since the last answer.
  static std::string_view RefusalNow() {
    const auto knockout = LocalStars::State().allStarChampionGameData;
    // A countdown that has passed adds 1 to the stage. Stage 3 may still be set, but once its time
    // is up it counts as 4 and is refused; stage 2 then counts as 3 and is still allowed. Without
    // a knockout nothing is refused.
    const bool is_set = knockout && !MaySetTeam(knockout->stage + knockout->battleCountdown.Passed());
    return is_set ? "csaClickTips66" : "";
  }
  // The bracket shows how strong it is.
  void OnTeam() { AllstarCGMessage::CG_AllStar_ChampionGame(true); }
  void OnStep() {
    // The last edition is looked at on purpose, whatever step is running now, so a new step
    // doesn't lead away from it.
    if (!of_last_edition_) FollowStep(*this);
  }
  void Ask() {
    AllstarCGMessage::CG_AllStar_GetStep(true);
    AllstarCGMessage::CG_AllStar_ChampionGame(true);
    if (!of_last_edition_) AllstarCGMessage::CG_AllStar_BetLog(true);
  }

  // When a round begins, and when the player has drawn a seat. In between he stays where he is.
  void TurnHome(const Knockout& knockout) {
    // Round and page are compared together. A new round selects the tab again even if the half is
    // the same, and within a round a draw that moves the player to the other half does so too. Any
    // other answer leaves the tab he has chosen.
    const std::pair home(knockout.curRound, HomePage(knockout, RoleDataCenter::Info().roleKey));
    if (std::exchange(home_, home) != home) tabs_->SelectTab(static_cast<int>(home.second));
  }

  void Redraw() {
    const auto knockout = LocalStars::State().allStarChampionGameData;
    if (!knockout) return;
    contents_->SetActive(true);
    // Comes before ShowBracket, which draws the page of the selected tab.
    TurnHome(*knockout);
    ShowBracket();
    stage_->SetText(LocalStars::GetCurFightstateDes(knockout->stage));
    left_->node().SetActive(!knockout->battleCountdown.Passed());
    left_->StartCountDown(knockout->battleCountdown);

    // An edition that is over has no team to set, no bets and no steps to follow.
    team_->node().SetActive(!of_last_edition_);
    bets_->SetActive(!of_last_edition_);
    steps_->SetActive(!of_last_edition_);
    ShowTeamButton();
    // A seat is drawn once, in the first round, by those who take part. IsPlayerOut is also true
    // for a player in no match, so spectators aren't offered the draw.
    const bool may_draw = knockout->isDraw == 0 && knockout->curRound == 1 && !IsPlayerOut(*knockout);
    draw_->SetActive(may_draw);
    if (!may_draw) seat_draw_->EndWithTime();
  }

  static bool IsPlayerOut(const Knockout& knockout) {
    return IsOut(knockout, RoleDataCenter::Info().roleKey);
  }
  void ShowTeamButton() {
    const auto knockout = LocalStars::State().allStarChampionGameData;
    const bool may_set = knockout && MaySetTeam(knockout->stage) && !IsPlayerOut(*knockout);
    team_->SetIsEnabled(may_set);
    // The sign asks for a look at the team, so it shows only to players who may set one and have
    // none stored.
    team_waits_->SetActive(may_set && !HasSeenTeam());
  }

  void ShowBracket() {
    const auto knockout = LocalStars::State().allStarChampionGameData;
    if (!knockout) return;
    // The tabs stand in the order of KnockoutPage. A selection below 0 is taken as 0, which is
    // LastFour.
    const auto page = static_cast<KnockoutPage>(std::max(tabs_->curSelect(), 0));
    std::vector<BracketRound> rounds = RoundsOf(*knockout, page);
    if (page == KnockoutPage::LastFour) {
      final_->Show(*knockout);
      // RoundsOf fills the round of the final up to exactly one match, so there is always a first
      // one here, even if it is empty.
      rounds.back().matches.front().hasReplay = false;  // which its card offers
    } else {
      // The card belongs to the page of the last four; the pages of the halves have to hide it
      // because it shares the panel with them.
      final_->node().SetActive(false);
    }
    bracket_->Show(rounds);
    best_title_->SetText(TextOf(page == KnockoutPage::LastFour ? "Bracket_Champion" : "allstarTop2Knockout"));
    notice_->SetText(page == KnockoutPage::LastFour ? FinalNotice(*knockout) : HalfNotice(*knockout));
  }
  static std::string HalfNotice(const Knockout& knockout) {
    // Past the quarter-finals the halves are finished. The step between editions has the low
    // number 1, so it needs a test of its own.
    const bool over = knockout.stage > kLastOfQuarterFinals || knockout.stage == kBetweenEditions;
    return over ? TextOf("allstarOutgoingLine") : "";
  }
  static std::string FinalNotice(const Knockout& knockout) {
    const auto final = FinalOf(knockout);
    // Waits for IsDecided and not just for a winuid, so the notice doesn't give away the result
    // before the round is over.
    if (!final || !IsDecided(knockout, *final)) return "";
    const bool is_own = final->winuid == RoleDataCenter::Info().roleKey;
    return TextOf(is_own ? "interfaceId108" : "AllStarChampionBattlePanel_title_4top");
  }

  bool of_last_edition_ = false;
  std::pair<int32_t, KnockoutPage> home_ = {};  // of the round that is shown
  Field<Node> contents_{"contents"}, bets_{"bets"}, draw_{"draw"}, steps_{"steps"}, team_waits_{"teamWaits"};
  Field<UITabCtrl> tabs_{"tabs"};
  Field<Bracket> bracket_{"bracket"};
  Field<UIAllStarChampionEndBattleCtrl> final_{"finalCard"};
  Field<UILabel> stage_{"stage"}, notice_{"notice"}, best_title_{"bestTitle"};
  Field<UICountDownTimer> left_{"left"};
  Field<UIButton3> team_{"team"};
  Field<SeatDraw> seat_draw_{"seatDraw"};
};

// The fights of a match. Each record tells of a player and his target, who stands on the left.
class UIAllStarViewFightPanel : public PanelOf<panels::AllStarViewFightPanel> {
 public:
  void OnOpen(Shared<GC_AllStar_GroupLog_Msg> fights) override {
    fights_->onReplay = [](const DuelLine& line) {
      const auto fight = line.entry.As<WarLogBean>();
      // Read when the replay is pressed. It goes along as the argument of the panel to return to,
      // so the bracket opens there again for the right edition.
      const bool of_last_edition = LocalStars::CurrentStep() == kBetweenEditions;
      PvpCGMessage::CG_PVP_Battle_Report_Other(
          fight->roleKey, static_cast<int32_t>(EmBattleResultStatus::AllStarSuccess), fight->logId, true,
          BeginFight({.type = BattleType::ALLSRAR_BATTLE,
                      .back = {panels::AllStarChampionBattlePanel, {of_last_edition}},
                      .report = Join(fight->logId)}));
    };
    std::vector<DuelLine> lines;
    for (const auto& fight : ItemsOf(fights->warLogList)) {
      DuelLine line = DuelOf(fight, "target", "");
      line.title = FightName(fight->round);
      // The target stands on the left, so his score comes first. A result of 1 is a win for the
      // record's own player, on the right, which is side 1: with targetScore 0 and score 1 the
      // line reads 0 to 1 and the winner is 1.
      line.score = TextOf("Duel_Score", fight->targetScore, fight->score);
      line.winner = fight->result == 1 ? 1 : 0;
      line.hasReplay = true;
      lines.push_back(std::move(line));
    }
    fights_->Show(lines);
  }

 private:
  Field<DuelList> fights_{"fights"};
};

Args SampleFights() {
  const auto fights = MakeShared<GC_AllStar_GroupLog_Msg>();
  for (int32_t round = 1; round <= 3; ++round) {
    const auto fight = MakeShared<WarLogBean>();
    fight->name = "Basil Gale";
    fight->targetName = "Linden Wicket";
    fight->lv = 57;
    fight->fightPower = 61'182;
    fight->targetLv = 58;
    fight->targetFightPower = 60'133;
    fight->image = 1006;
    fight->targetImage = 1002;
    fight->round = round;
    // The three fights get the results 1, 0 and 1, so the sample shows wins on both sides, with
    // scores to match.
    fight->result = round % 2;
    fight->score = fight->result;
    fight->targetScore = 1 - fight->result;
    fights->warLogList->push_back(fight);
  }
  return {fights};
}

const ComponentClass<MatchOffers, &MatchOffers::ClickXiaZhu> kOffersClass;
const ComponentClass<UIAllStarChampionEndBattleCtrl, &UIAllStarChampionEndBattleCtrl::ClickView> kFinalClass;
const ComponentClass<SeatDraw, &SeatDraw::OpenPanel, &SeatDraw::OnClose, &SeatDraw::OnBallotClicked>
    kDrawClass;
const PanelClass<UIAllStarChampionBattlePanel, &UIAllStarChampionBattlePanel::OnClickDefineButton>
    kKnockoutPanel(panels::AllStarChampionBattlePanel);
const PanelClass<UIAllStarViewFightPanel> kFightsPanel(panels::AllStarViewFightPanel);
const PanelSample kKnockoutSample(panels::AllStarChampionBattlePanel, {.player = "star5"});
const PanelSample kFightsSample(panels::AllStarViewFightPanel, {.player = "star4", .args = SampleFights});

}  // namespace

}  // namespace game::all_star

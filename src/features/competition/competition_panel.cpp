/*
 * Shows the tournament on pages behind tabs: what goes on now, the player's own fights and the
 * last knock-out. The panel asks for the status and the matches and decides which tapped tab may
 * open; the pages draw from CompetitionDataCenter when its data events come. The main page chooses
 * by the status between a stage with yesterday's best three and the running bracket. It also owns
 * the sheet for the coin toss, which calls back when it is dismissed so that the page shows the
 * result.
 */
#include <algorithm>

#include "data/heroes/hero_skins.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/missing_rows.h"
#include "data/role/role_data_center.h"
#include "data/under_way.h"
#include "data_types/Competition_Buff.h"
#include "data_types/Competition_HistoryKnockout.h"
#include "data_types/Competition_MyBattleData.h"
#include "data_types/Competition_MyHistory.h"
#include "data_types/Competition_SignState.h"
#include "data_types/Competition_Status.h"
#include "data_types/Competition_TodayKnockout.h"
#include "data_types/Competition_YesterdayTop3.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "features/competition/competition_rules.h"
#include "framework/anim/arrival.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/panels/screen_part.h"
#include "panels/CompetitionBetPanel.h"
#include "panels/CompetitionPanel.h"
#include "panels/RoleOwnHeroPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/competition.h"
#include "tables/rows/heroes.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/tabs.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_text.h"
#include "widgets/parts/write.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/players/player_tag.h"
#include "widgets/stage/stand_figure.h"
#include "widgets/texts/count_down_timer.h"

namespace game::competition {
namespace {

using Competition = CompetitionDataCenter;

// One of yesterday's best three, whom everybody may applaud once a day.
class CompetitionTopCtrl : public Component {
 public:
  void SetData(const Shared<ContestRoleInfo>& role) {
    constexpr float kHeight = 210;
    // A record without a key counts as nobody, so the rest of the class needs to test only role_.
    role_ = role && role->roleKey != 0 ? role : nullptr;
    known_->SetActive(role_ != nullptr);
    // An empty place is called empty only once mainMsg has come; before that neither part shows.
    nobody_->SetActive(!role_ && Competition::State().mainMsg);
    const auto hero =
        role_ ? RowLoggedOnce<HeroTemplateVO>(Competition::GetContestRoleInfoModelID(*role_)) : nullptr;
    const int32_t skin = hero ? Competition::GetContestArenaHeroInfo(*role_)->skinId : 0;
    // Done before the return below, so that a place without a player gets model 0 and not the
    // figure of the last one.
    StandFigure(*figure_, hero ? HeroSkins::ModelIn(*hero, skin) : 0, kHeight);
    if (!role_) return;
    // Clears level and VIP in a copy, for the tag alone; role_ goes to the hero panel as it came.
    PlayerLook look = PlayerLook::Of(*role_);
    look.level = look.vip = 0;
    player_->Show(look);
    club_->SetText(role_->clubName.empty() ? TextOf("Competitition_noclub") : EscapeMarkup(role_->clubName));
    // HasApplauded reads through mainMsg without a test, so HasDataInfo has to stand before it.
    applaud_->SetIsEnabled(IsTimeToApplaud() && Competition::HasDataInfo() && !HasApplauded());
    part::Write(applause_, {role_->clickWonderfulCount});
  }
  void OnClick() {
    if (role_) Open(panels::RoleOwnHeroPanel, Value(role_));
  }
  void OnClickWondful() {
    // While one request is under way, further taps send nothing.
    if (role_ && !applauding_) {
      ContestCGMessage::CG_Click_Wonderful(role_->roleKey, true, applauding_.Begin());
    }
  }
  void OnNoApplause() { Toast(IsTimeToApplaud() ? "Competition_Applauded" : "Competition_ApplauseLater"); }

 private:
  static bool IsTimeToApplaud() {
    const EmCompetitionStatus status = Competition::Status();
    return status == EmCompetitionStatus::CONTEST_STATUS_SIGNUP ||
           status == EmCompetitionStatus::CONTEST_STATUS_BEGIN_SETTLEMENT;
  }
  static bool HasApplauded() { return Competition::State().mainMsg->clickWonderfulId > 0; }

  Shared<ContestRoleInfo> role_;
  UnderWay applauding_;
  Field<Node> known_{"known"}, nobody_{"nobody"};
  Field<UIModel> figure_{"figure"};
  Field<PlayerTag> player_{"player"};
  Field<UILabel> club_{"club"}, applause_{"applause"};
  Field<UIButton3> applaud_{"applaud"};
};

// The best eight toss a coin for a boon, which may also be a bane.
class CompetitionBuffPanel : public ScreenPart {
 public:
  Callback<> onEnd;

  void OnEnable() override {
    // Starts from the untossed coin each time, whatever the last toss left showing.
    Show(idle_.Get());
    Listen(EmDataType::Competition_Buff, &CompetitionBuffPanel::OnDrawn);
  }
  void Offer() { sheet_->Come(); }
  void OnNeedBtnClick() {
    if (!asking_) ContestCGMessage::CG_Select_Buff(true, asking_.Begin());
  }
  void OnDontNeedBtnClick() {
    sheet_->Leave();
    // The owner has held back its redraw for the boon while the sheet was up, so this call is what
    // brings it onto the page.
    onEnd();
  }

 private:
  void Show(const Node* part) {
    for (Node* each : {idle_.Get(), tossed_.Get(), drawn_.Get()}) each->SetActive(each == part);
  }
  void OnDrawn() {
    // An event that leaves the player without a boon tosses nothing.
    if (OwnBuff() > 0) StartRoutine(Toss());
  }
  Routine Toss() {
    constexpr int32_t kRaising = 1;
    // The result is known before the coin is tossed: the face is chosen first, and the two seconds
    // only delay the text. A boon whose row is missing counts as a bane.
    const auto row = CompetitionBuffTemplateVODataCenter::GetTemplateVO(OwnBuff(), true);
    const bool is_boon = row && row->libraryId == kRaising;
    boon_coin_->SetActive(is_boon);
    bane_coin_->SetActive(!is_boon);
    Show(tossed_.Get());
    co_await RealSeconds(2);
    text_->SetText(Competition::GetBuffTips(OwnBuff()));
    text_->SetColor(is_boon ? palette::kGain : palette::kLack);
    Show(drawn_.Get());
    if (is_boon) applause_->Play();
  }

  UnderWay asking_;
  Field<UIArrival> sheet_{"sheet"};
  Field<Node> idle_{"idle"}, tossed_{"tossed"}, drawn_{"drawn"}, boon_coin_{"boonCoin"},
      bane_coin_{"baneCoin"};
  Field<UILabel> text_{"buffText"};
  Field<UIParticleEffect> applause_{"drawnEffect"};
};

// What goes on now: sign-up and bets before yesterday's best, or the knock-out.
class CompetitionMainFieldPage : public ScreenPart {
 public:
  void OnEnable() override {
    bracket_->onReplay = [](const BracketMatch& match) {
      Replay(match.entry.As<ContestBattleInfo>()->battleinfoid, Page::Stage);
    };
    bracket_->onPlayer = [](const Shared<MessageRecord>& player) {
      Open(panels::RoleOwnHeroPanel, Value(player.As<ContestRoleInfo>()));
    };
    draw_->onEnd = {this, &CompetitionMainFieldPage::Redraw};
    Watch(EmDataType::Competition_SignState, &CompetitionMainFieldPage::Redraw);
    // These come with it, so that one question is enough.
    Listen(EmDataType::Competition_YesterdayTop3, &CompetitionMainFieldPage::Redraw);
    Listen(EmDataType::Competition_TodayKnockout, &CompetitionMainFieldPage::Redraw);
    Listen(EmDataType::Competition_Status, &CompetitionMainFieldPage::Follow);
    Listen(EmDataType::Competition_Buff, &CompetitionMainFieldPage::OnBuff);
    // Follow compares with this phase. Taken here, it keeps a phase from before the page was
    // hidden from counting as the last one shown.
    shown_ = Now();
  }

  void OnBetBtnClicked() {
    if (Competition::Status() != EmCompetitionStatus::CONTEST_STATUS_BETTING_BUFF)
      return Toast("Competition_OnlyBetTimeCanBet");
    Open(panels::CompetitionBetPanel);
  }
  void OnBuffSelectedButtonClick() { draw_->Offer(); }

 private:
  using Phase = std::pair<EmCompetitionStatus, int32_t>;
  static Phase Now() { return {Competition::Status(), Competition::RoundNum()}; }

  // Each round has other matches. After the last one the store asks by itself.
  void Follow() {
    // The phase is a pair, so a new round under the same status also counts: round 1 to round 2
    // asks for the matches. The first known status, the same phase again, sign-up and settlement
    // only redraw. The stored phase is renewed even then, so the next event compares with the
    // latest.
    const Phase before = std::exchange(shown_, Now());
    if (before != shown_ && before.first != EmCompetitionStatus::NONE &&
        shown_.first != EmCompetitionStatus::CONTEST_STATUS_SIGNUP &&
        shown_.first != EmCompetitionStatus::CONTEST_STATUS_BEGIN_SETTLEMENT)
      ContestCGMessage::CG_Get_MainContestInfo(false);
    Redraw();
  }
  // Whoever watches the coin learns it first.
  void OnBuff() {
    // With the sheet up, its onEnd does this redraw later.
    if (!draw_->node().IsActive()) Redraw();
  }
  void Redraw() {
    const EmCompetitionStatus status = Competition::Status();
    // Until the status is known the page stays as it is.
    if (status == EmCompetitionStatus::NONE) return;
    const bool is_quiet = IsQuiet(status);
    stage_->SetActive(is_quiet);
    knockout_->SetActive(!is_quiet);
    phase_->SetText(PhaseText());
    const bool is_over = status == EmCompetitionStatus::CONTEST_STATUS_BEGIN_SETTLEMENT;
    whose_best_->SetText(TextOf(is_over ? "Competition_NewBest" : "Competition_LastBest"));
    time_->StartCountDown(Competition::State().serverCountDownTime);
    // The bracket is filled only while it can be seen.
    if (!is_quiet) {
      round_->SetText(Competition::GetCurFightstateDes());
      bracket_->Show(KnockoutRounds(Competition::CurKnockoutResoult()));
    }
    const bool signs_up = status == EmCompetitionStatus::CONTEST_STATUS_SIGNUP;
    // Having signed up counts only until the settlement begins. On the quiet stage this gives
    // these cases: during sign-up the button is on, or off once the player is in; in the betting
    // phase he sees it off if he is in, and the missed part if not; at the settlement neither of
    // the two shows.
    const bool is_in = Competition::HasSignUp() && !is_over;
    sign_up_->node().SetActive(is_quiet && (signs_up || is_in));
    sign_up_->SetIsEnabled(signs_up && !is_in);
    missed_->SetActive(is_quiet && !signs_up && !is_in && !is_over);
    bet_->SetIsEnabled(status == EmCompetitionStatus::CONTEST_STATUS_BETTING_BUFF);
    bet_->node().SetActive(is_quiet);
    const auto& best = Competition::Top3Yesterday();
    // place goes up once for each control, so first_ takes entry 0 and third_ entry 2.
    for (int32_t place = 0; CompetitionTopCtrl * top : {first_.Get(), second_.Get(), third_.Get()})
      top->SetData(EntryAt(best, place++));
    ShowBuff(status);
  }
  // The coin is offered by itself, but only once in each tournament.
  void ShowBuff(EmCompetitionStatus status) {
    const bool is_time = status == EmCompetitionStatus::CONTEST_STATUS_BETTING_BUFF;
    const bool may_draw = is_time && Competition::AmIInTop8();
    // Outside the draw the boon counts as 0, so an earlier one is not shown.
    const int32_t buff = may_draw ? OwnBuff() : 0;
    const auto row = buff > 0 ? CompetitionBuffTemplateVODataCenter::GetTemplateVO(buff, false) : nullptr;
    part::ShowImage(buff_icon_, row ? row->buffImageID : 0);
    part::ShowText(buff_text_, {row ? Competition::GetBuffTips(buff) : ""});
    invitation_->SetActive(may_draw && buff < 1);
    // The order in this test matters: offered_ is set only if the sheet really comes up, and later
    // redraws in the same phase find it true. The player can still call the sheet with its button.
    if (may_draw && buff < 1 && !std::exchange(offered_, true)) draw_->Offer();
    if (!may_draw) draw_->node().SetActive(false);
    // Goes by the phase and not by may_draw, so one betting phase offers the coin once and the
    // next one offers it again.
    if (!is_time) offered_ = false;
  }

  bool offered_ = false;
  Phase shown_;
  Field<Node> stage_{"stage"}, knockout_{"knockout"}, missed_{"missed"}, invitation_{"invitation"};
  Field<CompetitionBuffPanel> draw_{"draw"};
  Field<CompetitionTopCtrl> first_{"first"}, second_{"second"}, third_{"third"};
  Field<UILabel> whose_best_{"whoseBest"}, phase_{"phase"}, round_{"roundNow"}, buff_text_{"boon"};
  Field<UICountDownTimer> time_{"time"};
  Field<UIButton3> sign_up_{"signUp"}, bet_{"bet"};
  Field<UIImageCtrl> buff_icon_{"boonIcon"};
  Field<Bracket> bracket_{"bracket"};
};

// A match of the player's own in the last tournament.
class CompetitionMyYesterDayCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto match = Data<ContestBattleInfo>();
    const auto is_rival = [](const auto& player) {
      return player->roleKey != RoleDataCenter::Info().roleKey;
    };
    // The rival is the first player with another key than the player's own. If the match has none,
    // the tag hides.
    const auto rival = FirstWhere(ItemsOf(match->contestRoleList), is_rival);
    const bool won = match->winuid == RoleDataCenter::Info().roleKey;
    round_->SetText(Competition::GetFightStateDes(match->stage, match->round));
    rival_->node().SetActive(rival != nullptr);
    if (rival) rival_->Show(PlayerLook::Of(*rival));
    won_->SetActive(won);
    lost_->SetActive(!won);
    // Without a positive id there is nothing to replay.
    replay_->SetActive(match->battleinfoid > 0);
  }
  void OnReplayClick() { Replay(Data<ContestBattleInfo>()->battleinfoid, Page::Yesterday); }

 private:
  Field<UILabel> round_{"fightRound"};
  Field<PlayerTag> rival_{"player"};
  Field<Node> won_{"won"}, lost_{"lost"}, replay_{"replay"};
};

// The last knock-out, and how the player fared.
class CompetitionReviewPage : public ScreenPart {
 public:
  void OnEnable() override {
    bracket_->onReplay = [](const BracketMatch& match) {
      Replay(match.entry.As<ContestBattleInfo>()->battleinfoid, Page::Yesterday);
    };
    bracket_->onPlayer = [](const Shared<MessageRecord>& player) {
      Open(panels::RoleOwnHeroPanel, Value(player.As<ContestRoleInfo>()));
    };
    Watch(EmDataType::Competition_HistoryKnockout, &CompetitionReviewPage::Redraw);
    Watch(EmDataType::Competition_MyHistory, &CompetitionReviewPage::ShowOwn);
    // Begins with the bracket. The button to the own matches waits for the history, since
    // TimesFought is 0 until it has come; ShowOwn then sets it.
    ShowPart(false);
  }
  void OnOwnClick() { ShowPart(true); }
  void OnBracketClick() { ShowPart(false); }

 private:
  void ShowPart(bool own) {
    bracket_->node().SetActive(!own);
    fought_->SetActive(own);
    to_own_->SetActive(!own && TimesFought() > 0);
    to_bracket_->SetActive(own);
  }
  static int32_t TimesFought() {
    const auto& history = Competition::State().myhistroyEliminateInfo;
    return history ? history->wincount + history->failcount : 0;
  }
  void Redraw() { bracket_->Show(KnockoutRounds(Competition::HistoryKnockoutResoult())); }
  void ShowOwn() {
    const auto history = Competition::State().myhistroyEliminateInfo;
    if (!history) return;
    const int32_t fought = TimesFought();
    // With 2 won and 1 lost the text gets 3 fought and 2 won.
    score_->SetText(fought > 0 ? TextOf("Competition_XRoundYwin", fought, history->wincount)
                               : TextOf("Competition_NotThere"));
    // Keeps the reader on the part he has open and sets the buttons anew; with nothing fought he
    // goes back to the bracket.
    ShowPart(fought > 0 && fought_->IsActive());
    auto matches = ItemsOf(history->histroyEliminateInfoList);
    // The stored list is shown back to front, so its last match comes first.
    std::ranges::reverse(matches);
    matches_->SetInfoList(matches, match_);
  }

  Field<Bracket> bracket_{"bracket"};
  Field<Node> fought_{"past"}, to_own_{"toOwn"}, to_bracket_{"toBracket"};
  Field<UILabel> score_{"ownScore"};
  Field<UISuperGrid> matches_{"fought"};
  Field<CompetitionMyYesterDayCtrl> match_{"pastMatch"};
};

// The tournament. Its pages show what goes on now, the player's own matches, and the last tournament.
class CompetitionPanel : public PanelOf<panels::CompetitionPanel> {
 public:
  void OnOpen(int32_t tab) override {
    tabs_->CheckTabCanSelected = {this, &CompetitionPanel::Select};
    // Tapped tabs go through Select and its test; the opening one does not.
    tabs_->SelectTab(tab);
    AskWith(&CompetitionPanel::Ask);
    Watch(EmDataType::Competition_MyBattleData, &CompetitionPanel::ShowRewards);
    Listen(EmDataType::Competition_SignState, &CompetitionPanel::LeaveOwnFights);
    Listen(EmDataType::Competition_Status, &CompetitionPanel::AskForOwnFights);
  }
  void OnClose() override { Competition::RemoveDataMarks(); }

 private:
  // The city has asked for the matches, but maybe some rounds ago.
  void Ask() {
    ContestCGMessage::CG_Get_ContestStatus(true);
    ContestCGMessage::CG_Get_MainContestInfo(false);
  }
  // Runs at each status event, so the own matches are asked for anew in each phase; the answer
  // comes back to ShowRewards.
  void AskForOwnFights() { ContestCGMessage::CG_Get_SelfScheduleInfo(false); }
  void ShowRewards() {
    const auto schedule = Competition::State().myCurBattleInfo;
    // One match with a reward is enough to light the mark; without a schedule there is nothing to
    // search.
    rewards_->SetActive(std::ranges::any_of(ItemsOf(schedule ? schedule->battleInfoList : nullptr),
                                            [](const auto& match) { return HasReward(*match); }));
  }
  // The next list has opened, and the player is not on it yet.
  void LeaveOwnFights() {
    // Without HasDataInfo, a player who is merely not yet known to have signed up would be sent
    // away. Other tabs are left alone.
    if (Page{tabs_->curSelect()} == Page::OwnFights && Competition::HasDataInfo() &&
        !Competition::HasSignUp())
      tabs_->SelectTab(static_cast<int>(Page::Stage));
  }
  void Select(int tab) {
    // WhyNot gives a text key, or nothing if the page may open. A refused tap leaves the current
    // tab selected.
    const std::string_view refusal = WhyNot(Page{tab});
    if (!refusal.empty()) return Toast(refusal);
    tabs_->SelectTab(tab);
  }

  Field<UITabCtrl> tabs_{"tabs"};
  Field<Node> rewards_{"rewards"};
};

const ComponentClass<CompetitionTopCtrl, &CompetitionTopCtrl::OnClick, &CompetitionTopCtrl::OnClickWondful,
                     &CompetitionTopCtrl::OnNoApplause>
    kTopClass;
const ComponentClass<CompetitionBuffPanel, &CompetitionBuffPanel::OnNeedBtnClick,
                     &CompetitionBuffPanel::OnDontNeedBtnClick>
    kBuffClass;
const ComponentClass<CompetitionMainFieldPage, &CompetitionMainFieldPage::OnBetBtnClicked,
                     &CompetitionMainFieldPage::OnBuffSelectedButtonClick>
    kMainFieldClass;
const ComponentClass<CompetitionMyYesterDayCtrl, &CompetitionMyYesterDayCtrl::OnReplayClick> kPastClass;
const ComponentClass<CompetitionReviewPage, &CompetitionReviewPage::OnOwnClick,
                     &CompetitionReviewPage::OnBracketClick>
    kReviewClass;
const PanelClass<CompetitionPanel> kPanel(panels::CompetitionPanel);
const PanelSample kSample(panels::CompetitionPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::competition

/*
 * Frames the two replays of a twin towers fight: one panel announces which fight begins, the other
 * opens after a replay and either leads on to the second fight or shows the outcome. Both take
 * their place in the sequence from CurrentFightIndex in the tower's state. The result panel
 * decides once, on opening, whether the fight goes on; its timer, its button and its closing all
 * follow that decision.
 */
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/pvp/pvp_data_center.h"
#include "data/twin_towers/double_tower_data_center.h"
#include "engine/ui/sprite.h"
#include "enums/items.h"
#include "enums/modes.h"
#include "features/results/public/first_look.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/DoubleTowerBattleResultPanel.h"
#include "panels/DoubleTowerBattleRoundPanel.h"
#include "protocol/ornament.h"
#include "shell/audio_manager.h"
#include "shell/texts.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/items/award_grid.h"

namespace game::twin_towers {
namespace {

using Tower = DoubleClimbTowerDataCenter;

// Announces which of the two fights begins.
class DoubleTowerBattleRoundPanel : public PanelOf<panels::DoubleTowerBattleRoundPanel> {
 public:
  void OnOpen() override {
    const bool is_first = Tower::State().CurrentFightIndex == 0;
    round->SetText(TextOf(is_first ? "TwinTowers_FirstFight" : "TwinTowers_SecondFight"));
    banner->SetActive(true);
    StartRoutine(Announce());
  }

 private:
  Routine Announce() {
    constexpr float kSeconds = 1.5f;
    // Only the banner goes after this wait; the panel itself is not closed here.
    co_await Seconds(kSeconds);
    banner->SetActive(false);
  }

  Field<Node> banner{"banner"};
  Field<UILabel> round{"round"};
};
const PanelClass<DoubleTowerBattleRoundPanel> kRoundPanel(panels::DoubleTowerBattleRoundPanel);

// What follows each of the two replays: a won first one leads to the second, and the last one to the outcome.
class DoubleTowerBattleResultPanel : public PanelOf<panels::DoubleTowerBattleResultPanel> {
 public:
  void OnOpen() override {
    first_look_.Begin();
    const DoubleTowerState& state = Tower::State();
    // Asked once and kept, because both the way on and the applause depend on it.
    const bool skips_all = Tower::TakeSkipAll();
    const auto fight = EntryAt(state.FightMsgList, state.CurrentFightIndex);
    const bool is_won = fight && fight->iswin == 1;
    // With two fights in the list, a won fight at index 0 goes on, as 0 + 1 < 2, while the one at
    // index 1 leads to the outcome. A lost fight, a watched report or skipping everything ends the
    // sequence at once.
    goes_on_ = !CurrentFight().IsReport() && !skips_all && is_won &&
               state.CurrentFightIndex + 1 < std::ssize(state.FightMsgList);
    outcome->SetActive(!goes_on_);
    between->SetActive(goes_on_);
    if (goes_on_) {
      title->SetText(TextOf("TwinTowers_FirstWon"));
      applause->Play();
      StartRoutine(GoOn());
    } else {
      // A report is judged by the fight just shown, the player's own attempt by the server's
      // result. IsCleared looks at that result before ShowOutcome takes it, and this order must
      // stay.
      ShowOutcome(CurrentFight().IsReport() ? is_won : IsCleared(), skips_all);
    }
  }

  // Closing it would leave the player before an empty stage.
  void CloseClick() override {
    // Closing does the same as continuing, but is ignored until the first look is over.
    if (first_look_.IsOver()) OnContinueClick();
  }
  void OnContinueClick() { goes_on_ ? StartSecondFight() : LeaveFight(); }

 private:
  static bool IsCleared() {
    const auto result = PvpDataCenter::State().pvpBattleResult;
    // If there is no result, the level counts as not cleared.
    return result && EmBattleResultStatus{result->status} == EmBattleResultStatus::DOUBLETOWER_SUCCESS;
  }

  void ShowOutcome(bool is_won, bool quietly) {
    AudioMgr::PlayOutcome(is_won);
    title->SetText(TextOf(is_won ? "TwinTowers_Won" : "TwinTowers_Lost"));
    ribbon->SetSprite(is_won ? "ui/ribbon" : "ui/ribbon_plum");
    fan->SetSprite(is_won ? "ui/fan_gold" : "ui/fan_red");
    if (is_won && !quietly) applause->Play();
    const auto result = PvpDataCenter::TakeResult();
    // A missing result becomes an empty list, so the tests below need no null check of their own.
    const auto groups = result ? ItemsOf(result->rewardsList) : List<Shared<RewardsList>>();
    awards->SetActive(is_won && !groups.empty());
    // Only the first group of rewards is shown, and front() needs the list not to be empty.
    if (is_won && !groups.empty()) awardGrid->ShowAwards(groups.front()->rewardDataList);
    watched->SetActive(CurrentFight().IsReport());
    // Advice is for the player's own defeats, not for somebody else's fight.
    advice->node().SetActive(!is_won && !CurrentFight().IsReport());
    // Whoever skips both fights has the first one before him, which his team may have won.
    const auto first = EntryAt(Tower::State().FightMsgList, 0);
    advice->SetText(TextOf(first && first->iswin == 1 ? "TwinTowers_AdviceSecond" : "TwinTowers_Advice"));
  }

  Routine GoOn() {
    constexpr float kSeconds = 3;
    co_await Seconds(kSeconds);
    StartSecondFight();
  }
  void StartSecondFight() {
    // The player may continue before the three seconds are up. Without this, GoOn would still be
    // waiting and would start the next fight a second time.
    StopRoutines();
    Tower::ReplayNextFight();
  }

  Field<UILabel> title{"title"}, advice{"advice"};
  Field<UISprite> ribbon{"titleRibbon"}, fan{"cardFan"};
  Field<UIParticleEffect> applause{"applause"};
  Field<Node> outcome{"outcome"}, between{"between"}, awards{"awards"}, watched{"watched"};
  Field<AwardGridCtrl> awardGrid{"awardRow"};
  // Set in OnOpen and read by OnContinueClick, so a click follows what the panel shows.
  bool goes_on_ = false;
  results::FirstLook first_look_;
};
const PanelClass<DoubleTowerBattleResultPanel, &DoubleTowerBattleResultPanel::OnContinueClick> kResultPanel(
    panels::DoubleTowerBattleResultPanel);
const PanelSample kResultSample(
    panels::DoubleTowerBattleResultPanel, {.before = [] {
      const auto result = MakeShared<GC_Grab_Result_Msg>();
      result->status = static_cast<int32_t>(EmBattleResultStatus::DOUBLETOWER_SUCCESS);
      Rewards won;
      won.emplace_back(EItemType::Silver, 0, 6'200);
      won.emplace_back(EItemType::Diamond, 0, 20);
      // One group is enough, since ShowOutcome shows just the first.
      result->rewardsList->emplace_back(MakeShared<RewardsList>())->rewardDataList = won.ToRewardData();
      PvpDataCenter::KeepResult(result);
    }});

}  // namespace
}  // namespace game::twin_towers

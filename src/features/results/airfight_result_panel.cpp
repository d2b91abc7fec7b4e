/*
 * Presents the outcome of an air fight with its score change and rewards, then leads the player
 * out. The panel gets no arguments: it reads the current fight, PvpDataCenter and
 * PlaneWarDataCenter, so these must be filled before it opens. OnOpen fills the parts and starts
 * the wait for the button, and OnClose clears the stored result and score.
 */
#include "data/items/rewards.h"
#include "data/mirror.h"
#include "data/plane_war/plane_war_data_center.h"
#include "data/pvp/battle_result.h"
#include "data/pvp/pvp_data_center.h"
#include "enums/modes.h"
#include "framework/anim/entrance.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/PvpAirfightResultPanel.h"
#include "protocol/ornament.h"
#include "shell/audio_manager.h"
#include "shell/texts.h"
#include "widgets/items/award_grid.h"

namespace game::results {
namespace {

// Takes the first source that has an answer: the fight's own verdict, then the plain result number
// if there is no result message, else the status of that message. A verdict of false is an answer
// too; only a missing one leads on to the other sources.
bool IsAirfightWon() {
  if (const auto won = CurrentFight().isWon) return *won;
  const PvpState& fight = PvpDataCenter::State();
  if (!fight.pvpBattleResult) return fight.result == 1;
  const EmBattleResultStatus status{fight.pvpBattleResult->status};
  return status == EmBattleResultStatus::AIRFIGHT_SUCCESS || IsCelebrated(status);
}

// What follows an air fight: the new score and the rewards. The way back comes whatever is missing.
class PVPAirfightResultPanel : public PanelOf<panels::PvpAirfightResultPanel> {
 public:
  void OnOpen() override {
    const bool won = IsAirfightWon();
    AudioMgr::PlayOutcome(won);
    winGo->node().SetActive(won);
    failGo->node().SetActive(!won);
    (won ? winGo : failGo)->Play();
    ribbon->SetSprite(won ? "ui/ribbon" : "ui/ribbon_plum");
    title->SetText(TextOf(won ? "Result_DuelWon" : "Result_DuelLost"));
    ShowScore(won);
    ShowAwards();
    // Hidden before the wait starts, because CloseClick takes an active button as leave to go.
    // Until the two seconds are over, a close does nothing.
    sureGo->SetActive(false);
    ShowButtonLater();
  }

  // Both stores outlive the panel. A score left behind would be shown after the next air fight, as
  // ShowScore only asks whether there is one.
  void OnClose() override {
    PvpDataCenter::TakeResult();
    PlaneWarDataCenter::KeepScore(nullptr);
  }

  // Closing it would leave the player before an empty stage.
  void CloseClick() override {
    if (sureGo->IsActive()) OnClickSure();
  }

  void OnClickSure() { LeaveFight(); }

 private:
  void ShowScore(bool won) {
    const auto& score = PlaneWarDataCenter::State().airfightMsg;
    scores->SetActive(score != nullptr);
    if (!score) return;
    integralChangeLabel->SetText(TextOf(won ? "airShip38" : "airShip39", score->changeScore));
    currentIntegralLabel->SetText(TextOf("airShip40", score->score));
  }

  void ShowAwards() {
    const auto& result = PvpDataCenter::State().pvpBattleResult;
    // Only the first entry of the list is examined and shown. The outer list is tested first,
    // because front() on an empty list is undefined.
    const bool has_awards = result && !ItemsOf(result->rewardsList).empty() &&
                            !ItemsOf(result->rewardsList->front()->rewardDataList).empty();
    rewards->SetActive(has_awards);
    noAwards->SetActive(!has_awards);
    if (has_awards) return gridCtrl->ShowAwards(result->rewardsList->front()->rewardDataList);
    const bool is_report = result && result->result == 1;  // a fight that was only watched again
    noAwardsText->SetText(TextOf(is_report ? "Pve_Record_Finished" : "Pve_Result_No_Extra_Reward"));
  }

  // In real time, whatever the pace of the replay was.
  KXTask<> ShowButtonLater() {
    co_await RealSeconds(2);
    sureGo->SetActive(true);
  }

  Field<UIEntrance> winGo{"winGo"};
  Field<UIEntrance> failGo{"failGo"};
  Field<UISprite> ribbon{"titleRibbon"};
  Field<UILabel> title{"title"};
  Field<Node> scores{"scores"};
  Field<UILabel> integralChangeLabel{"integralChangeLabel"};
  Field<UILabel> currentIntegralLabel{"currentIntegralLabel"};
  Field<Node> rewards{"rewards"};
  Field<AwardGridCtrl> gridCtrl{"awardRow"};
  Field<Node> noAwards{"noAwards"};
  Field<UILabel> noAwardsText{"noAwardsText"};
  Field<Node> sureGo{"sureGo"};
};

const PanelClass<PVPAirfightResultPanel, &PVPAirfightResultPanel::OnClickSure> kAirfightResult(
    panels::PvpAirfightResultPanel);

// The sample stores its data where the panel looks for it, hence the empty arguments. If the
// current fight has no verdict, the status makes this a win, with a change of 18 and a score of
// 1264.
Args SampleAirfight() {
  const auto score = MakeShared<GC_CrossPlane_Fight_Msg>();
  score->changeScore = 18;
  score->score = 1264;
  PlaneWarDataCenter::KeepScore(score);
  const auto result = MakeShared<GC_Grab_Result_Msg>();
  result->status = static_cast<int32_t>(EmBattleResultStatus::AIRFIGHT_SUCCESS);
  result->rewardsList->emplace_back(MakeShared<RewardsList>())->rewardDataList =
      Rewards::Parse("1,1,2000;8,111,2").ToRewardData();
  PvpDataCenter::KeepResult(result);
  return {};
}
const PanelSample kAirfightResultSample(panels::PvpAirfightResultPanel, {.args = SampleAirfight});

}  // namespace
}  // namespace game::results

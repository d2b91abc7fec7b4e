/*
 * Fills the bar of the trials from NightmareCopy's state: the furthest trial's title, the
 * challenges left and the time until they refill. It keeps no copy of that state, so Redraw has to
 * be called again after a change. The recommend button goes to the furthest wave and opens its
 * difficulties at the first one.
 */
#include "features/campaign/trial_bar.h"

#include "core/deadline.h"
#include "data/campaign/nightmare_copy.h"
#include "engine/scene/component_class.h"
#include "features/campaign/level_panel.h"
#include "panels/HardBattleFieldChooseDifficultyPanel.h"
#include "panels/UICrossAllianceCommonTipsPanel.h"
#include "shell/format_number.h"

namespace game::campaign {

void TrialBar::Redraw() {
  const NightmareCopyState& copy = NightmareCopy::State();
  if (const auto furthest = NightmareCopy::GetNightmareWaveData(NightmareCopy::GetFurthestWaveToFight()))
    nightmareWaveLabel->SetText(furthest->GetTitle());
  challengeTimesLab->SetText(MUtils::FormatNumber(copy.nightmareCurChallengeTimes));
  const Deadline refilled = Deadline::At(copy.nightmareRestoreTimesTimer);
  refill->SetActive(!refilled.Passed());
  // When the time is up the server is asked for the new state; nothing is counted up here.
  challengeTimesTimer->AskAtEnd(refilled, [] { WarCGMessage::CG_WaveNightmare_Challenge_info(); });
}

void TrialBar::OnClickRecommendBtn() {
  const auto furthest = NightmareCopy::GetNightmareWaveData(NightmareCopy::GetFurthestWaveToFight());
  // The first difficulty is read below, so the list must not be empty.
  if (!furthest || furthest->difficultyList.empty()) return;
  ShowWave(furthest->ngihtmareWaveID);
  Open(panels::HardBattleFieldChooseDifficultyPanel, furthest, furthest->difficultyList.front().GetID());
  MapPosition::Current().LeaveTrials();
}

void TrialBar::OnClickNightmareChallengeTimesTip() { ShowChallengeTimesTip(challengeTimesLab->node()); }

void ShowChallengeTimesTip(Node& at) {
  constexpr int32_t kNextChallenge = 6;
  Open(panels::UICrossAllianceCommonTipsPanel, kNextChallenge, Ref<Node>(&at));
}

static const ComponentClass<TrialBar, &TrialBar::OnClickRecommendBtn,
                            &TrialBar::OnClickNightmareChallengeTimesTip>
    kTrialBarClass;

}  // namespace game::campaign

/*
 * Fills the sheet for the selected stage and passes its sweep and reset clicks on to the stage
 * actions. Show stores the wave first, since the reward and button steps and later the click
 * handlers all read it from wave_. Which buttons appear and which are enabled follows from the
 * fights left, the stars earned and the stage's conditions.
 */
#include "features/campaign/stage_sheet.h"

#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/stage_rules.h"
#include "data/role/role_data_center.h"
#include "engine/scene/component_class.h"
#include "engine/scene/palette.h"
#include "enums/functions.h"
#include "features/campaign/stage_actions.h"
#include "framework/dots/function_switches.h"
#include "shell/texts.h"
#include "tables/rows/campaign.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"
#include "widgets/parts/show.h"
#include "widgets/parts/write.h"

namespace game::campaign {

bool AwaitsPvpCheck(int32_t waveID) {
  const auto record = BattleFieldDataCenter::FindWave(waveID);
  // A wave without a record counts as not yet beaten.
  return BattlePvPCheckTemplateVODataCenter::CheckHasID(waveID) && (!record || record->isPvp != 1);
}

void StageSheet::Show(const BattleNormalSetVO& wave) {
  // Keeps a pointer and not a copy, so the row must outlive its use by the sheet.
  wave_ = &wave;
  stageName->SetText(TextOf(wave.levelInfoName));
  part::ShowStars(*stars, BattleFieldDataCenter::StarsOf(wave.waveID));
  const int32_t left = FightsLeft(wave);
  lblCanFightTimes->SetText(TextOf("Campaign_FightsLeft", left, FightsADay(wave)));
  lblCanFightTimes->SetColor(left > 0 ? palette::kQuiet : palette::kLack);
  objPTPVP->SetActive(wave.gameMode == kPvpGameMode || AwaitsPvpCheck(wave.waveID));
  part::Write(lblResumeTili, {wave.powerCast});
  ShowRewards();
  ShowButtons();
}

// Only nightmare stages promise how much drops.
void StageSheet::ShowRewards() {
  Rewards rewards = DropsOf(*wave_);
  // The bool counts as 1 or 0: a drop of 3 stays 3 on a nightmare stage and becomes 0 on others,
  // where the item is still listed.
  for (Amount& drop : rewards) drop.count *= EnumCollection::IsNightmare(wave_);
  const Rewards fixed = FixedRewardsOf(*wave_);
  rewards.insert(rewards.begin(), fixed.begin(), fixed.end());
  awardGrid->ShowAwards(rewards.ToRewardData());
}

void StageSheet::ShowButtons() {
  const int32_t left = FightsLeft(*wave_);
  const bool done = IsStageDone(*wave_);
  sweeps->SetActive(left > 0 && !EnumCollection::IsNightmare(wave_) &&
                    BattleFieldDataCenter::StarsOf(wave_->waveID) > 0 &&
                    RoleDataCenter::IsFunctionOpened(EmFunctionID::SweepInstance));
  // Only the lack of stars disables the sweep buttons. With another obstacle they stay enabled and
  // the click reaches SweepStage.
  const bool may_sweep = ObstacleToSweep(*wave_) != SweepObstacle::NeedsAllStars;
  for (UIButton3* sweep : sweeps->GetComponentsInChildren<UIButton3>(Inactive::Include))
    sweep->SetIsEnabled(may_sweep);
  btnSaoDang5Times->SetActive(left > 1 && !FunctionOpenMgr::Current().hideInReview);
  // The caption names the smaller of the fights left and the limit for one sweep.
  lblBtnSaoDangTimes->SetText(TextOf("Fb_SaoDangTimes", std::min(left, kMaxSweepsAtOnce)));
  resetBtn->SetActive(left < 1);
  enterBattleBtn->SetIsEnabled(left > 0 && !done && StageConditions::Of(*wave_).Met());
  fightText->SetText(TextOf(done ? "Campaign_Cleared" : "Campaign_Fight"));
}

// The handlers dereference wave_, so Show must have run before a click.
void StageSheet::OnBtnSaoDangClicked() { SweepStage(*wave_, false); }
void StageSheet::OnBtnSaoDang5TimesClicked() { SweepStage(*wave_, true); }
void StageSheet::OnResetBtnClicked() { OpenStageReset(*wave_); }

static const ComponentClass<StageSheet, &StageSheet::OnBtnSaoDangClicked,
                            &StageSheet::OnBtnSaoDang5TimesClicked, &StageSheet::OnResetBtnClicked>
    kStageSheetClass;

}  // namespace game::campaign

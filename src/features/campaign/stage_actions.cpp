/*
 * Turns the wish to play a stage into a fight, a sweep or a purchase. Each entry point runs its
 * checks in order and stops at the first that fails, with a tip, a notice or a toast. What passes
 * goes through SpendStamina, which runs the given callback at once or after the server's answer.
 * EnterStage has the team confirmed in the formation first, while FightAtOnce skips that step and
 * turns to EnterStage when something is lacking. Code in the callbacks must therefore not count on
 * the caller's locals still being there.
 */
#include "features/campaign/stage_actions.h"

#include "data/activities/unlocked_gifts.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/stage_rules.h"
#include "data/formation/common_formation.h"
#include "data/items/cost.h"
#include "data/open_panels.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "enums/battle.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "enums/modes.h"
#include "features/campaign/stage_sheet.h"
#include "features/city/public/level_up.h"
#include "features/formation/public/formation.h"
#include "features/tips/public/stage_tip.h"
#include "panels/BattleFormationPanel.h"
#include "panels/FbChallengeUIpanel.h"
#include "panels/FbResetUIPanel.h"
#include "panels/StorytellingPanel.h"
#include "panels/StrengthEnergyBuyPanel.h"
#include "protocol/physical.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/notices.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/charge.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"

namespace game::campaign {
namespace {

// The story goes on before the first stage, until the player has been in it.
bool HasPrologue(const BattleNormalSetVO& wave) {
  constexpr int32_t kLessonInFirstStage = 210;
  return wave.waveID == BattleFieldDataCenter::kFirstWave &&
         !BeginnersGuideLogic::IsBeginnersGuideFinished() &&
         !GuidePort::Get().HasReached(kLessonInFirstStage, 1);
}

void StartStageFight(const BattleNormalSetVO& wave) {
  Fight fight{.type = BattleType::NORMAL_BATTLE, .back = {.scene = SceneStart::LevelMap}};
  if (wave.gameMode == kPvpGameMode) {
    fight.pvpType = EmPVPType::PVE;
    GameStateManager::Instance().WaveID = wave.waveID;
  }
  // Keeps the level's star total from before the fight. StarsToCount in stage_item.cpp subtracts
  // it from the later total, so 10 here and 13 afterwards make 3 new stars.
  if (EnumCollection::IsNormal(&wave))
    fight.stage = {wave.waveID, BattleFieldDataCenter::GetNormalStarTotalNumberByLevelID(wave.levelID)};
  city::NoteLevel();  // the results have shown what the levels until now have brought
  DropWaitingGift();
  if (HasPrologue(wave)) {
    // On this path no start request is sent here: the fight is only prepared, and the story page
    // opens in place of the usual start.
    PrepareFight(std::move(fight));                  // which begins with the end of the page
    CloseGlobalPanel(panels::BattleFormationPanel);  // it would take the page along when it closes
    return Open(panels::StorytellingPanel, TextOf("Story_FirstStage"), /*fadesIn=*/true);
  }
  WarCGMessage::CG_War_Start(kByFight, wave.waveID, 1, true, BeginFight(std::move(fight)));
}

bool MaySweepMany() {
  const auto vip = RoleDataCenter::GetVipPrivilegeTemplateVo();
  return vip && vip->vip5Sao == 1;
}

}  // namespace

bool CheckStage(const BattleNormalSetVO& wave, Node& at) {
  const StageConditions conditions = StageConditions::Of(wave);
  if (conditions.Met()) return true;
  // Comes before totalPower is read, so that the power compared below is that of the battle
  // formation.
  CommonFormation::UpdateFormationPower(CommonFormation::BattleFormationTag);  // who will fight there
  const int64_t power = CommonFormation::totalPower();
  // If the level suffices but the previous condition fails, ObstacleTo words the reason instead of
  // the general text. If the level alone is short and the power is enough, say 5000 against a
  // limit of 4000, the advice is to gain experience.
  const bool waits_for_other_page = !conditions.previous && conditions.level,
             lacks_only_level = conditions.previous && !conditions.level && power >= wave.powerLimit;
  std::string advice = lacks_only_level ? TextOf("FB_GainExperience") : "";
  // With a power of 3000 and a limit of 4000 both numbers are shown. A wave without a power limit
  // leaves the advice empty here.
  if (wave.powerLimit > 0 && !lacks_only_level) advice = TextOf("FB_WaveActivePower", power, wave.powerLimit);
  tips::ShowStageTip(
      {.title = TextOf("FBLimitTitle"),
       .level = {wave.activeLevel > 1 ? TextOf("FB_WaveActiveLv", wave.activeLevel) : "", conditions.level},
       .previous = {waits_for_other_page ? ObstacleTo(wave) : TextOf("FB_PreWaveNotPass"),
                    conditions.previous},
       .power = advice,
       .at = &at,
       .unlockLevel = wave.activeLevel});
  return false;
}

void EnterStage(const BattleNormalSetVO& wave, Node& at) {
  if (!CheckStage(wave, at)) return;
  if (IsStageDone(wave)) return Toast("FbWaveClear");
  if (FightsLeft(wave) < 1) return Toast("Fb_Wave_FightTimes_NotEnough");
  // Both lambdas hold the wave by reference and run only once the stamina is settled and the team
  // is saved, so the caller must pass a wave that lives that long.
  SpendStamina(wave, 1, [&wave] {
    formation::Open({.tag = std::string(CommonFormation::BattleFormationTag),
                     .onSaved = [&wave] { StartStageFight(wave); },
                     .wave = wave.waveID});
  });
}

void FightAtOnce(const BattleNormalSetVO& wave, Node& at) {
  if (!CheckStage(wave, at)) return;
  if (AwaitsPvpCheck(wave.waveID)) return Open(panels::FbChallengeUIpanel, wave.waveID);
  const bool has_team = CommonFormation::GetFormationNum(CommonFormation::BattleFormationTag) > 0;
  // EnterStage repeats the checks and names the one that fails. If only the team is missing, it
  // goes on to the formation, where one can be set up.
  if (!has_team || FightsLeft(wave) < 1 || IsStageDone(wave)) return EnterStage(wave, at);
  // Copies the id, so this callback does not need the wave to stay alive.
  SpendStamina(wave, 1, [id = wave.waveID] { WarCGMessage::CG_War_Start(kByFight, id, 1); });
}

void SpendStamina(const BattleNormalSetVO& wave, int32_t fights, Callback<> fight) {
  // The product is formed in 64 bits, so a high cost times many fights does not overflow 32 bits.
  // A cost of 6 for 10 fights is 60.
  const Cost cost{EItemType::Strength, 0, int64_t{wave.powerCast} * fights};
  if (cost.Enough()) return fight();
  // The local count may be out of date, so a shortage is confirmed with the server before the
  // player is turned away. The answer comes later, hence the copies of cost and fight.
  PhysicalCGMessage::CG_Show_Physical(true, [=](const RequestEnd& end) {
    if (end == RequestEnd::Dropped) return;
    // Enough is asked again after the answer. A request that failed in another way than being
    // dropped also lets the fight go on, so only a confirmed shortage reaches the toast.
    if (end != RequestEnd::Done || cost.Enough()) return fight();
    Toast("Campaign_NoStamina");
    // The type's number serves as the item id that the panel takes first.
    Open(panels::StrengthEnergyBuyPanel, static_cast<int32_t>(EItemType::Strength));
  });
}

void SweepStage(const BattleNormalSetVO& wave, bool isManyTimes) {
  if (!RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::SweepInstance)) return;
  if (isManyTimes && !MaySweepMany()) return Toast("FB_SD5_OPEN");
  switch (ObstacleToSweep(wave)) {
    case SweepObstacle::NotPassed:
      return MUtils::ShowNoticeWithoutCancel(TextOf("Fb_Wave_Please_Pass_Level"));
    case SweepObstacle::NeedsAllStars:
      return MUtils::ShowNoticeWithoutCancel(TextOf("Fb_Wave_3Star_Can_SaoDang"));
    case SweepObstacle::NoFightsLeft: return Toast("Fb_Wave_FightTimes_NotEnough");
    case SweepObstacle::None: break;
  }
  // NoFightsLeft has been ruled out above. With 4 fights left and a cap of 10 this gives 4, and
  // the stamina is reckoned for exactly as many as are requested.
  const int32_t fights = isManyTimes ? std::min(FightsLeft(wave), kMaxSweepsAtOnce) : 1;
  SpendStamina(wave, fights, [=, id = wave.waveID] {
    isManyTimes ? WarCGMessage::CG_War_Sweeps(kBySweep, id, fights)
                : WarCGMessage::CG_War_Start(kBySweep, id, 1);
  });
}

void OpenStageReset(const BattleNormalSetVO& wave) {
  constexpr int32_t kBuysFight = 0, kResets = 1;
  // Nightmare stages buy a fight and pass [difficulty, use]. The others reset one wave and pass
  // [level, wave, use]; FbResetUIPanel tells the two forms apart by the third argument.
  if (EnumCollection::IsNightmare(&wave))
    return Open(panels::FbResetUIPanel, static_cast<int32_t>(EmFbDifficulty::Nightmare), kBuysFight);
  Open(panels::FbResetUIPanel, LevelOfWave(wave.waveID), wave.waveID, kResets);
}

}  // namespace game::campaign

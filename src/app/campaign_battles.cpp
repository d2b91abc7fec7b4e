#include "app/campaign_battles.h"

#include "battle/sim/skills/modifiers.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/nightmare_copy.h"
#include "shell/game_state.h"

namespace game {
namespace {

using battle::PVEEffectManager;
using battle::PVEEffectType;

// The battle type stays as it is after a fight, so only the map's page tells what the coming one will be.
PVEEffectManager ComingModifiers() {
  return PVEEffectManager::ForNightmare(BattleType::NONE, BattleFieldDataCenter::IsSelectNormal(),
                                        NightmareCopy::State().NightmareCopyDebuffList);
}

}  // namespace

int32_t CampaignTeamRules::NightmareTeamSize(int32_t usual) {
  return ComingModifiers().GetModifyValue(usual, PVEEffectType::PVEET_DeployBeforeBattle);
}

std::optional<TeamCondition> CampaignTeamRules::NightmareCondition() {
  const auto condition = ComingModifiers().GetModifyValue(PVEEffectType::PVEET_DeployBeforeBattleCondition);
  if (!condition) return {};
  return TeamCondition{condition->target, condition->targetValue, condition->amount};
}

int32_t CampaignTeamRules::DeployCost(int32_t usual) {
  const PVEEffectManager running(GameStateManager::Instance().GetBattleType(),
                                 NightmareCopy::State().NightmareCopyDebuffList, {});
  return running.GetModifyValue(usual, PVEEffectType::PVEET_DeployCostCoin);
}

}  // namespace game

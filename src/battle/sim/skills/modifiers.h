#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace game {
enum class BattleType : int32_t;
struct BuffTemplateVO;
}  // namespace game

namespace game::battle {

class ActorAIBase;
class BattleWorld;

// What a modifier changes, and whom.
// clang-format off
enum class PVEEffectType : int32_t {
  PVEET_Attack = 101, PVEET_AttackSpeed, PVEET_AttackRange, PVEET_CriticalRate, PVEET_CriticalDamage,
  PVEET_HitRate, PVEET_PassiveSkillCastRate, PVEET_PassiveSkillDamage, PVEET_ActiveSkillDamage,
  PVEET_ActiveSkillCostEnergy, PVEET_HpMax, PVEET_Dodge, PVEET_MoveSpeed, PVEET_AppendActiveSkill,
  PVEET_AppendPassiveSkill, PVEET_ReplaceActiveSkill, PVEET_ReplacePassiveSkill, PVEET_OriginCoin,
  PVEET_RecoverCoin, PVEET_KillCoin, PVEET_CoinMax, PVEET_DeployCostCoin, PVEET_OriginEnergy,
  PVEET_RecoverEnergy, PVEET_KillEnergy, PVEET_EnergyMax, PVEET_DeployBeforeBattle, PVEET_DeployMax,
  PVEET_TowerReduce, PVEET_Heart, PVEET_LevelUpInvalid, PVEET_LevelUpCost, PVEET_DeployBeforeBattleCondition,
};

enum class PVEEffectTargetType : int32_t {
  PVEETT_AllMonster = 1, PVEETT_AllHero, PVEETT_Monster, PVEETT_HeroCamp, PVEETT_HeroType, PVEETT_Boss,
  PVEETT_EndPoint, PVEETT_Hero,
};
// clang-format on

// The modifiers in force in an elite or nightmare battle. The formation screens make one to ask for values.
class PVEEffectManager {
 public:
  struct Condition {
    int32_t target, targetValue, amount;
  };

  // Other battle types have no modifiers, and a nightmare battle has no buff boxes.
  PVEEffectManager(BattleType type, std::span<const int32_t> debuffBoxes, std::span<const int32_t> buffBoxes);

  // Both apply the debuffs, then the buffs. Every start, also a restart, makes a new world from base values.
  void ProcessPveBattleEffect(BattleWorld& world) const;
  void ProcessPveEffect(ActorAIBase& actor) const;

  // Only the first row of a type counts for these. The first returns the value with what the row adds.
  int32_t GetModifyValue(int32_t handleValue, PVEEffectType handleType) const;
  std::optional<Condition> GetModifyValue(PVEEffectType handleType) const;
  std::span<const int32_t> GetModifyValueByActor(const ActorAIBase& actor, PVEEffectType pveType) const;

  static bool FilterTarget(const ActorAIBase& actor, const BuffTemplateVO& buffData);

 private:
  std::vector<const BuffTemplateVO*> rows_;
};

}  // namespace game::battle

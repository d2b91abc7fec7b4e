#pragma once

#include <cstdint>

namespace game::battle {

// clang-format off
enum class BuffType : int32_t {
  CurHP = 1, MaxHP, Attack, MoveSpeed, AttackSpeed, AttackRange, Armor, MagicDef, Hit, Dodge,
  Crit, CritDamage, Toughness, Parry, Rudov, PhyAddition, MagAddition, ChangeModel, ChangeMonsterType, Dizziness,
  Silence, ChangeSkillCd, Invincible, SkillEffect, CounterAttack, Confusion, Temptation, DamAddition, Banish,
  Attack_WarningRage, BuffReduce, BeDamageTransform, DamageTransform, Halo, Connection, AttackRangeChangeDamage,
  CurHPPrecent, ChangeSkill2Rate, ChangeSkill3Rate, BanSkill, ForbiddenTherapy, AddHpAndRecoverMaxHp,
  ReduceDamageTaken, IncreaseDamageTaken, ReduceDamageByHeroType, ReduceDamageByRange,
};
// clang-format on

enum class BuffPropertyType : int32_t { Addition = 1, Debuffs, DurtionTime, DamageCure, None };

}  // namespace game::battle

#pragma once

#include <cstdint>

namespace game::battle {

// What a buff does to its carrier, as rows name it; buff_kinds.cpp and buff_damage.cpp carry it out. Rudov is
// what breaks through an opponent's parry.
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

}  // namespace game::battle

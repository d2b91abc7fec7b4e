#pragma once

#include <cstdint>

// The codes of the skill tables.
namespace game::battle {

enum class SkillType : int32_t { Normal, Active, Passive, Buff };

// clang-format off

// What a stage of a skill does.
enum class SkillEffectPoint : int32_t {
  Damage = 1, Cure, Vampire, Counterattack, Summon, GroundDamage, Buff, Aura, ChangeId, GroundCure,
  Revive, Taunt, SummonShadow, SummonShow = 15, ShiftShape, Attraction, ClearBuff, CalcBuff, HpConvertDmg,
  CurePrecent, KnockOff, BounceIncrease, ExtraMana, ExtraCoin, HundredPercentCrit, TeleportWithRoadPercent,
  SummonMonsterWithRoadPercent,
};

// How its shot finds the targets.
enum class SkillSpecialEffect : int32_t {
  None, Bounce, ChainLightning, MultiShot, Penetrate, ChainHeal, Follow, Ground, Screen, ScrAuto,
};

// Where its area lies.
enum class SkillRangeCenter : int32_t { mine = 1, worldPoint, target, enemyPath, targetGround };

// Whom it may reach.
enum class SkillTargetType : int32_t {
  NoTarget, EnemyAll, EnemyHpMax, EnemyHpMin, FriendAll = 9, FriendHpMaxLose, FriendHpMinLose,
  Mine = 14, Target, PVP_CrtFriend = 101, PVP_CrtEnemy,
};

// The shape of its area.
enum class SkillRangeType : int32_t {
  Null, Circle, Sector, Rectangle, Line, ThroughScreen, FullScreen, RangeX, ThroughScreenUpDown,
};

// The event that sets a passive skill off.
enum class SkillTriggerConditions : int32_t {
  OnAttack = 1, BeDodge, OnDodge, BeCrit = 5, BeParry, OnParry, BeHpPercent, OnHppercent, OnDie,
  OnKill, OnAttackCount, OnPressSkill, Always, BeAttack, OnSomeOneHpNotEnough, BeAttackCount, BeSkillAttack,
  OnHit, OnCastSkill, OnPathPercent, BeforeSkill, AttackTime, AttackCount, CalcBuffCount, RemoveBuffCount,
  HasBuff, NonOfUse, AfterActiveSkill, OnManaMoreThan, IntervalSecond,
};

// What sets a trap off: monsters (AI) or heroes (Player) who are near, or who cast a skill.
enum class SceneInteractiveTriggerConditions : int32_t {
  OnHaveAI = 1, OnHavePlayer, OnHaveAIOrPlayer, OnHaveAIAndPlayer,
  OnHaveAICastMagic, OnHavePlayerCastMagic, OnHaveAIOrPlayerCastMagic, OnHaveAIAndPlayerCastMagic,
  OnHaveAIDead, OnHavePlayerDead, OnHaveAIOrPlayerDead, OnHaveAIAndPlayerDead, OnPlayerCastSelfSkill,
};
// clang-format on

}  // namespace game::battle

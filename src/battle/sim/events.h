#pragma once

#include <cstdint>

#include "battle/sim/handle.h"
#include "engine/base/math.h"

namespace game::battle {

// What there is to show, hear or send. The comments name the fields of Event that a kind fills.
enum class EventKind : uint8_t {
  // Actors.
  ActorAdded,       // actor, id: model, position
  PortalOpened,     // id: path, position; also for a portal that is crossed at once
  Damage,           // actor, other: attacker, value, position
  CritDamage,       // the same
  BlockedDamage,    // the same
  Cure,             // actor, value, position
  Dodge,            // actor, other: attacker, position
  CastInterrupted,  // actor, position
  Sound,            // id

  // Posts and the player's orders.
  HeroSent,        // actor, id: post, value: 1 when placed automatically
  HeroLeft,        // actor, id: post, value: refund
  HeroLevelledUp,  // actor, id: post
  GuardMoved,      // actor, id: post, position
  Refused,         // id: Refusal, value: CommandKind, position

  // Coins, mana, hearts and score.
  MoneyBall,        // value, position; booked kBallTicks later
  ManaBall,         // the same; a negative value shows mana spent
  CoinsChanged,     // value: how many there are now
  EarlyWaveReward,  // value, position
  EndPointHurt,     // actor, value: hearts lost
  EnemyKilled,      // actor, id: what it adds to the score, position
  BoxObtained,      // actor, id: the box's value, value: the new score, position

  // The course of the battle.
  PhaseChanged,  // id: EBattleState
  Restarted,     // every actor and effect is gone, and ids start anew
  OpeningShake,
  OpeningFade,     // to white and back, until the deployment begins
  FightCalled,     // the start effect begins
  WaveChanged,     // id: the wave number, value: the number of waves
  LastWave,        // value: 1 in a boss level
  MonsterCreated,  // actor, id: monster
  BossChanged,     // actor (0: no boss), value: 1 for a boss just born
  SlowMotion,      // value: 1 on, 0 off
  ScreenEffect,    // actor: the caster, value: 1 on, 0 off
  BattleEnded,     // value: 1 won, 0 lost

  // Skills, buffs, effects and projectiles.
  SkillCast,         // actor, id: skill, value: SkillType, position: the aim; an active skill shows its name
  SkillOrdered,      // actor, id: skill; the player cast it at a point, and the hero may say a line
  SkillTotalDamage,  // actor, value, position
  CameraShake,       // id: the SkillControlTemplateVO that describes it
  AreaStruck,        // actor: the caster, id: the SkillTargetTemplateVO of the area, value: 1 if it helps,
                     // position: its centre
  BuffAdded,         // actor, other: caster, id: buff, value: layers; not if it only starts anew
  BuffRemoved,       // actor, id: buff
};

struct Event {
  EventKind kind{};
  ActorId actor = 0, other = 0;
  int32_t id = 0;
  int64_t value = 0;
  Vec3 position{};
};

}  // namespace game::battle

#pragma once

#include <cstdint>
#include <string_view>

namespace game::battle {

// How a unit fights.
enum class ActorType : int32_t { MeleePhy = 1, MeleeMag = 2, RangePhy = 3, RangeMag = 4, Transport = 5 };
enum class CampType : int32_t { Hero = 1, Enemy = 2, SceneInteractive = 3 };
enum class AttackProperty : int32_t { Physical = 0, Magic = 1, Real = 2 };  // Real: no defence helps
enum class AttackState : int32_t { AS_CREATE, AS_MOVE, AS_WAIT, AS_END };   // of a projectile

// What an actor does. MovePos: goes to its place around a target. Assault: runs at a target. AssaultBack:
// returns from there. Grave: a hero's fire moves back to his post. Hang: is carried by its summoner.
// clang-format off
enum class ActorStatus : int32_t {
  Born, Idle, Move, MovePos, Assault, AssaultBack, Attack, AttackIdle, Die, Grave,
  Disappear, Reborn, CastSkill, Dizziness, Win, WinIdle, Lose, LoseIdle, ReachEnd, BeHurt,
  Confusion, Portal, Hang, Attraction, Repel, KnockOff, BombBuff, TriggerReady, TriggerCast, TriggerCD,
};
// clang-format on

// The attributes of a unit. Distances are scene units, chances are on the scale of the constant `chance`.
struct ActorInfo {
  int64_t curHp = 0, maxHp = 0;  // asked for most
  int32_t colliderRadius = 0;
  float moveSpeed = 0;
  int32_t range = 0;    // of its attacks
  int32_t mobile = 0;   // how far it goes from its post
  int32_t warning = 0;  // how near an enemy is when it notices him
  int32_t taunt = 0;    // how many melee attackers may lock on at once
  int32_t tauntPriority = 0;
  std::string_view name;  // a text key
  int32_t myId = 0;
  int64_t myKey = 0;
  CampType camp{};
  int32_t attack = 0;
  float attackCd = 1;  // seconds
  int32_t armor = 0, magicResistance = 0;
  int32_t dodge = 0, hit = 0;                      // `hit` lowers the other's chance to dodge
  int32_t crit = 0, critDamage = 0, tenacity = 0;  // `tenacity` lowers the other's chance of a crit
  int32_t block = 0, blockValue = 0, rudov = 0;    // `rudov` lowers the other's chance to block
  int32_t realDamage = 0, realAvoid = 0;           // added to every hit, and taken off it
  int32_t killMana = 0;
  int32_t rebornTime = 0;

  void ModifyHp(int64_t value) {
    curHp += value;
    if (curHp < 0) curHp = 0;
    if (curHp > maxHp) curHp = maxHp;
  }
  float hpPer1() const { return maxHp > 0 ? static_cast<float>(curHp) / static_cast<float>(maxHp) : 0; }
  float hpPer100() const {
    return maxHp > 0 ? static_cast<float>(curHp * 100) / static_cast<float>(maxHp) : 0;
  }
  int32_t hpPer10000() const { return maxHp > 0 ? static_cast<int32_t>(curHp * 10000 / maxHp) : 0; }
};

}  // namespace game::battle

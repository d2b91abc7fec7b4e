#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "battle/sim/actors/actor.h"
#include "battle/sim/events.h"
#include "battle/sim/setup.h"
#include "battle/sim/tick.h"
#include "engine/base/random.h"

namespace game {
struct BattleNormalSetVO;
struct constantTemplateVO;
}  // namespace game

namespace game::battle {

class PathfindingCenter;

enum class EBattleState : int32_t { NONE, INIT, ANIMATION, FORMATIONS, PREPARING, FIGHTING, END };

// The numbers of a battle that its mode's modifiers may change. Mana counts in ten-thousandths.
struct BattleValues {
  int32_t heroRes = 0, heroResMax = 0, recoverResPerSecond = 0;
  int32_t curMana = 0, maxMana = 0, recoverManaPersecond = 0;
  int32_t heart = 0, maxHeart = 0;
  int32_t deployHeroMax = 0;
  int32_t passiveSkillRate = 0, activeSkillCost = 0, activeSkillCostRate = 0;
  int32_t enemyHpRatio = 100, enemyAttackRatio = 100, enemyArmorRatio = 100, enemyMagicResistanceRatio = 100;
  bool banLevelUp = false;
};

// Everything that fights, and what it shares. A restart makes a new world.
class BattleWorld {
 public:
  const BattleSetup& setup;  // battleType, level, debuffBoxes, buffBoxes
  const BattleNormalSetVO& waveData;
  const constantTemplateVO& constants;
  Random random;
  BattleValues values;
  EBattleState battleSceneState = EBattleState::INIT;
  bool inCastSkillScreenEffect = false;
  int32_t tick = 0;  // counts every step, the frame number of the battle
  ActorList heroList, monsterList, endPointList;
  std::unique_ptr<PathfindingCenter> paths;

  float Now() const { return static_cast<float>(tick) * kTickSeconds; }
  bool IsFighting() const { return battleSceneState == EBattleState::FIGHTING; }
  bool CanCastSkill() const { return IsFighting() && !inCastSkillScreenEffect; }
  bool IsProbability(int32_t probability);
  void Emit(const Event& event);
  void PlaySound(int32_t id);

  bool ChangeRes(int32_t value);
  void ChangeMana(int32_t mana);
  void ShowManaBall(Vec3 posFrom, int32_t mana);  // booked when the ball lands
  void ReduceRandomTower(int32_t count);
  void CreateSummon(const SkillEffectTemplateVO& stage, Vec3 posBirth, ActorAIBase& summoner);
  void CreateSummonWithRoadPercent(const SkillEffectTemplateVO& stage, ActorAIBase& summoner);
  void ChangeTeam(ActorAIBase& actor, bool change);
};

}  // namespace game::battle

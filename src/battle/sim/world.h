#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "battle/sim/actors/actor.h"
#include "battle/sim/events.h"
#include "battle/sim/places.h"
#include "battle/sim/setup.h"
#include "battle/sim/tick.h"
#include "engine/base/random.h"

namespace game {
struct BattleEliteCopyTemplateVO;
struct BattleNormalSetVO;
struct constantTemplateVO;
}  // namespace game

namespace game::battle {

class BoxManager;
class BuffPool;
class EffectController;
class EndPointAI;
class HeroAI;
class LevelTowerHero;
class MonsterAI;
class NpcAI;
class PathfindingCenter;
class PVEEffectManager;
class SkillEffectAI;
class WaveRecord;
class WaveSpawn;

// The campaign's first stages, in which the guide leads the player.
constexpr bool IsAmongFirstStages(int32_t wave, int32_t count) {
  constexpr int32_t kFirstStage = 10101;
  return wave >= kFirstStage && wave < kFirstStage + count;
}
inline constexpr int32_t kBallTicks = TicksOfMilliseconds(1300);  // a ball of coins or mana flies this long
inline constexpr int32_t kPrepareTicks = TicksOfMilliseconds(2000);  // from the fight button to the fight

// The phases of a battle, in their order.
enum class EBattleState : int32_t { NONE, INIT, ANIMATION, FORMATIONS, PREPARING, FIGHTING, END };

// The numbers of a battle that its mode's modifiers may change. Mana counts in ten-thousandths.
struct BattleValues {
  int32_t heroRes = 0, heroResMax = 0, recoverResPerSecond = 0;  // coins, which heroes are placed for
  int32_t curMana = 0, maxMana = 0, recoverManaPersecond = 0;
  int32_t heart = 0, maxHeart = 0;  // lost to monsters that reach an end point; without any the fight is lost
  int32_t deployHeroMax = 0;        // on the field at once
  int32_t passiveSkillRate = 0, activeSkillCost = 0, activeSkillCostRate = 0;
  int32_t enemyHpRatio = 100, enemyAttackRatio = 100, enemyArmorRatio = 100, enemyMagicResistanceRatio = 100;
  bool banLevelUp = false;
};

// What ends the battle on the server.
struct BattleOutcome {
  enum class Report { Nothing, WarReport, DailyEnd };
  bool isWin = false;
  Report report = Report::Nothing;
  int32_t dailyValue = 0;  // what a DailyEnd reports
};

// How much damage one hero has dealt.
struct HeroDamage {
  int64_t key = 0;  // the hero's key if the player owns it, else its id
  int32_t heroId = 0;
  double damage = 0;
  Shared<HeroAttributeBean> record = {};  // as he fights, also if somebody else has lent him
};

// Everything that fights, and what it shares. A restart makes a new world.
class BattleWorld {
 public:
  // Throws GameError where the level or the wave allows no fight.
  BattleWorld(const BattleSetup& setup, const BattleNormalSetVO& wave, std::vector<Event>& events);
  ~BattleWorld();

  float Now() const { return static_cast<float>(tick) * kTickSeconds; }
  bool Happens(int32_t probability);  // draws a random number
  void Emit(const Event& event) { events_.push_back(event); }
  void PlaySound(int32_t id);

  // The course of the battle: flow.cpp.
  void Step();
  bool IsFormation() const { return battleSceneState == EBattleState::FORMATIONS; }
  bool IsFighting() const { return battleSceneState == EBattleState::FIGHTING; }
  bool IsEnd() const { return battleSceneState == EBattleState::END; }
  bool IsStarting() const { return prepare_ticks_ > 0; }  // the fight button has been pressed
  bool CanCastSkill() const { return IsFighting() && !inCastSkillScreenEffect; }
  float BattleTime() const { return static_cast<float>(battleCounter) * kTickSeconds; }
  bool IsMonsterCloseToEnd(int32_t dist) const;
  void AutoStartTutorial();
  void StartPrepare();
  void SpawnEnemyClicked(Vec3 clickPos);                // the player calls the next wave early, for a reward
  void WinLose(bool isWin);                             // ends the fight
  void CheckEnemyDieWinLose(const MonsterAI* monster);  // null: somebody may have left without a death
  void StopLevel();

  // Coins, mana and score: world.cpp.
  bool ChangeRes(int32_t value);  // a change beyond 0 or the cap is refused whole
  int32_t CurrentMana() const { return values.curMana; }
  void ChangeMana(int32_t mana);
  void ShowMoneyBall(Vec3 posFrom, int32_t res);  // booked when the ball lands
  void ShowManaBall(Vec3 posFrom, int32_t mana);
  void ObtainBox(const ActorAIBase& box, int32_t value);
  void ReportDamage(const HeroAI& hero, float finalDmg);
  void ReduceRandomTower(int32_t count);  // takes so many posts off the field, by lot

  // Who is on the field: registry.cpp.
  template <class T>
  T& CreateActor(int32_t id) {
    ActorAIBase* parked = TakeFrom(parked_, T::kKind, id);
    if (!parked) parked = TakeFrom(ready_, T::kKind, id);
    return static_cast<T&>(BeginLife(parked ? *parked : *actors_.emplace_back(std::make_unique<T>(*this))));
  }
  void DestroyActor(ActorAIBase& actor);
  // New records for skills.
  Shared<SkillManager> TakeSkill();
  Shared<SkillEffectAI> TakeStage();
  ActorAIBase* FindActor(ActorId id) const;
  // Null for an id without a row.
  MonsterAI* CreateMonster(int32_t monsterId, int32_t pathID, float pathDist, Vec3 posBirth,
                           int32_t birthTime);
  void Summon(const SkillEffectTemplateVO& stage, Vec3 posBirth, ActorAIBase& summoner);
  void ChangeTeam(ActorAIBase& actor, bool change);  // to the other side, or back to its own
  Places& PlacesOf(bool heroes) { return heroes ? hero_places_ : monster_places_; }
  void EnemyKilled(const MonsterAI& monster);
  EndPointAI* FindClosestEndPoint(Vec3 pos) const;

  // Bosses and the darkened screen of a hero's skill: bosses.cpp.
  // Gives the boss bar to another boss, unless the one it shows is alive; returns whether it found one.
  bool ShowBossInfo(bool isBorn);
  void BossDie(MonsterAI& bossAI);  // the last one may take the whole wave along
  void BossDieEffect(bool active);  // slow motion while a boss falls
  void CastSkillScreenEffects(ActorAIBase& caster, bool show);
  bool IsFrozen(const ActorAIBase& actor) const;

  const BattleSetup& setup;
  const BattleNormalSetVO& waveData;
  const constantTemplateVO& constants;
  Ptr<const BattleEliteCopyTemplateVO> eliteData;  // of an elite battle
  const float attackAngleCos;
  Random random;
  BattleValues values;
  EBattleState battleSceneState = EBattleState::INIT;
  bool inCastSkillScreenEffect = false;
  int32_t tick = 0;           // counts every step
  int32_t battleCounter = 0;  // counts the steps of the fight
  int32_t wounds = 0;         // counts the changes that may leave somebody short of hit points
  float limitTime = 0;
  int32_t enemySpawnedNum = 0, enemyDiedNum = 0, enemyKilledNum = 0, boxScore = 0;
  int32_t heartsLostToFliers = 0;  // whom no melee hero can hold
  int32_t dyingBosses = 0;         // while there are any, the fight runs in slow motion
  BattleOutcome outcome;
  std::vector<HeroDamage> totalDamageDic;

  ActorList heroList, monsterList, endPointList;
  ActorList objectList;  // boxes and interactive objects
  ActorRef npcAI, curBossAI;

  std::unique_ptr<PathfindingCenter> paths;
  std::unique_ptr<PVEEffectManager> modifiers;
  std::unique_ptr<EffectController> effects;
  std::unique_ptr<BuffPool> buffPool;
  std::unique_ptr<WaveRecord> record;
  std::unique_ptr<WaveSpawn> waveSpawn;
  std::unique_ptr<LevelTowerHero> posts;
  std::unique_ptr<BoxManager> boxManager;  // null in a level without box marks

 private:
  friend class Snapshot;
  struct Ball {
    int32_t lands, res, mana;
  };

  void CreateSummon(const SkillEffectTemplateVO& stage, Vec3 posBirth, ActorAIBase& summoner);
  void CreateSummonWithRoadPercent(const SkillEffectTemplateVO& stage, ActorAIBase& summoner);
  void CheckNeeds() const;
  void InitValues();
  void CreateSceneActors();
  void StartLevel();
  void SetPhase(EBattleState phase);
  void UpdateOpening();
  void UpdateFormations();
  void StartBattle();
  void UpdateFight();
  void UpdateResGrowth();
  void UpdateManaRecover();
  void UpdateGoals();
  void UpdateTriggerMarks();
  void LandBalls();
  void TickActors(const ActorList& list);
  void CloseRecord();
  void MakeMonstersReady();
  void MakeHeroesReady();
  static ActorAIBase* TakeFrom(ActorList& pool, ActorKind kind, int32_t id);
  ActorAIBase& BeginLife(ActorAIBase& actor);
  ActorList& ListOf(const ActorAIBase& actor);

  std::vector<Event>& events_;
  std::vector<int32_t> running_summons_;  // the units that are appearing, each summoned by the one before
  std::vector<Ball> balls_;
  std::vector<Vec3> trigger_marks_;
  int32_t opening_ticks_ = 0, auto_start_ticks_ = 0, prepare_ticks_ = 0;
  int32_t res_ticks_ = 0, res_interval_ = 0, mana_ticks_ = 0;
  int32_t gone_boss_share_ = 0;  // of its hit points, when the boss left the field
  bool last_wave_shown_ = false;
  ActorId last_id_ = 0, caster_ = 0;
  Places hero_places_{heroList, true}, monster_places_{monsterList, false};
  std::vector<std::vector<ActorRef>> spare_lists_;
  std::vector<Shared<SkillManager>> spare_skills_;
  std::vector<Shared<SkillEffectAI>> spare_stages_;
  ActorList parked_, ready_;                          // after a life, and before the first one
  std::vector<std::unique_ptr<ActorAIBase>> actors_;  // last: they hand their buffs and effects back
};

}  // namespace game::battle

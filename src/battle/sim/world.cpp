/*
 * Sets up one battle and keeps its accounts: coins, mana, balls in flight, box score and damage
 * per hero. The constructor builds the helpers, has CheckNeeds refuse a wave that allows no fight,
 * fills `values` and only then puts the scene's actors on the field. Balls book their coins and
 * mana through ChangeRes and ChangeMana once LandBalls finds their time up. What happens is told
 * by events appended to the caller's list.
 */
#include "battle/sim/world.h"

#include "battle/sim/actors/hero.h"
#include "battle/sim/boxes.h"
#include "battle/sim/buffs/buff.h"
#include "battle/sim/effects/effect_controller.h"
#include "battle/sim/geometry.h"
#include "battle/sim/paths/pathfinding_center.h"
#include "battle/sim/posts.h"
#include "battle/sim/report.h"
#include "battle/sim/saturate.h"
#include "battle/sim/skills/modifiers.h"
#include "battle/sim/wave_spawn.h"
#include "enums/battle.h"
#include "tables/rows/base.h"
#include "tables/rows/labyrinth.h"
#include "tables/rows/waves.h"
#include "tables/rules/shares.h"
#include "tables/rules/waves.h"
#include "tables/static_data_center.h"

namespace game::battle {
namespace {

// Null for other kinds of battle and for an elite wave without a row; InitValues then falls back
// to the general constants.
Ptr<const BattleEliteCopyTemplateVO> EliteRowOf(const BattleSetup& setup) {
  if (setup.battleType != BattleType::ELITE_BATTLE) return nullptr;
  for (const BattleEliteCopyTemplateVO& row : BattleEliteCopyTemplateVODataCenter::All()) {
    if (row.waveID == setup.waveId) return &row;
  }
  return nullptr;
}

}  // namespace

// `setup`, `waveData` and `events_` are references, so the caller's objects must outlive the
// world. `constants` must stay declared ahead of `attackAngleCos`, whose initializer reads it.
BattleWorld::BattleWorld(const BattleSetup& battle, const BattleNormalSetVO& wave, std::vector<Event>& events)
    : setup(battle),
      waveData(wave),
      constants(*StaticDataCenter::GetConstVO()),
      eliteData(EliteRowOf(battle)),
      attackAngleCos(CosDegrees(static_cast<float>(constants.angle))),
      random(battle.seed),
      events_(events),
      trigger_marks_(battle.level.triggerMarks) {
  paths = std::make_unique<PathfindingCenter>(setup.level);
  if (!paths->IsComplete())
    throw GameError(Join("The level of wave ", wave.waveID, " lacks a path or an area"));
  modifiers = std::make_unique<PVEEffectManager>(setup.battleType, setup.debuffBoxes, setup.buffBoxes);
  effects = std::make_unique<EffectController>(*this);
  buffPool = std::make_unique<BuffPool>();
  record = std::make_unique<WaveRecord>(setup.reportCode, setup.roleKey, wave.levelID, wave.waveID);
  waveSpawn = std::make_unique<WaveSpawn>(*this, wave.monster);
  posts = std::make_unique<LevelTowerHero>(*this);
  if (!setup.level.boxMarks.empty()) boxManager = std::make_unique<BoxManager>(*this);
  // Reads `waveSpawn` and `boxManager`, so it has to follow both; a throw here comes before
  // CreateSceneActors has run.
  CheckNeeds();
  balls_.reserve(256);
  monsterList.reserve(128);
  spare_lists_.resize(24);
  for (std::vector<ActorRef>& list : spare_lists_) list.reserve(128);
  totalDamageDic.reserve(setup.heroes.size() + 4);
  InitValues();
  CreateSceneActors();
  MakeMonstersReady();
  MakeHeroesReady();
  StartLevel();
}

BattleWorld::~BattleWorld() = default;

// Without these a battle could not begin, end or be judged.
void BattleWorld::CheckNeeds() const {
  const Level& level = setup.level;
  const bool is_for_boxes = EnumCollection::IsBox(&waveData);
  const bool guards_hearts = EBattleGameMode{waveData.gameMode} == EBattleGameMode::NORMAL && !is_for_boxes;
  const bool ends_otherwise = is_for_boxes || level.npc || waveData.time > 0;
  std::string_view lacks;
  if (level.posts.empty()) lacks = "posts";
  if (level.endPoints.empty() && guards_hearts) lacks = "an end point";
  if (is_for_boxes && !(boxManager && boxManager->HasBoxes())) lacks = "boxes";
  if (waveSpawn->TotalSpawnCount() == 0 && !ends_otherwise) lacks = "monsters";
  if (!lacks.empty()) throw GameError(Join("Wave ", waveData.waveID, " lacks ", lacks));
}

void BattleWorld::InitValues() {
  // Multiplies in 64 bits and saturates at the end. With `fightRatio` equal to kWholeShare, 120
  // percent and a further 150 give 120 * 150 / 100 = 180.
  const auto scaled = [&](int32_t percent, int32_t further = 100) {
    return Saturate<int32_t>(int64_t{percent} * setup.fightRatio / kWholeShare * further / 100);
  };
  const bool nightmare = setup.battleType == BattleType::NEWNIGHTMARE_BATTLE;
  // A nightmare battle takes its hit point ratio as given; neither the wave's own nor `fightRatio`
  // touches it.
  values.enemyHpRatio = nightmare ? setup.nightmareHpRatio : scaled(waveData.hpRatio);
  values.enemyAttackRatio = scaled(waveData.atkRatio, setup.attackRatio);
  values.enemyArmorRatio = scaled(waveData.armorRatio, setup.armorRatio);
  values.enemyMagicResistanceRatio = scaled(waveData.magicResRatio, setup.magicResistanceRatio);
  values.deployHeroMax = waveData.heroCountLimit;
  values.heroRes = waveData.startRes;
  // 0 stands for no cap in ChangeRes.
  values.heroResMax = eliteData ? eliteData->goldCap : 0;
  values.recoverResPerSecond = eliteData ? eliteData->norRestGoldNum : constants.resGrowth;
  values.curMana = StaticDataCenter::GetMana10000(waveData.startMana);
  values.maxMana = StaticDataCenter::GetMana10000(waveData.manaCap);
  values.recoverManaPersecond = waveData.norRestMpNum;
  values.heart = waveData.endHP;
  values.maxHeart = waveData.endMaxHP;
  // The elite row gives milliseconds, the constant seconds.
  res_interval_ = TicksOfMilliseconds(eliteData ? eliteData->norRestGoldInterval
                                                : int64_t{constants.resGrowthRate} * 1000);
  limitTime = StaticDataCenter::GetTime(waveData.time);
}

bool BattleWorld::Happens(int32_t probability) { return random.Int(0, constants.chance) < probability; }

void BattleWorld::PlaySound(int32_t id) {
  if (id != 0) Emit({.kind = EventKind::Sound, .id = id});
}

bool BattleWorld::ChangeRes(int32_t value) {
  // With a cap of 100 and 95 coins, a gain of 10 is refused and leaves 95.
  const int64_t sum = int64_t{values.heroRes} + value;
  // Spending stays possible where a modifier has left the purse above its cap.
  if (sum < 0 || (value > 0 && values.heroResMax != 0 && sum > values.heroResMax)) return false;
  values.heroRes = Saturate<int32_t>(sum);
  Emit({.kind = EventKind::CoinsChanged, .value = values.heroRes});
  return true;
}

// Clamps where ChangeRes refuses: with 3000 of 10000, a gain of 9000 ends at 10000 and a cost of
// 5000 at 0. Whoever spends has to check the amount first.
void BattleWorld::ChangeMana(int32_t mana) {
  const int64_t sum = std::min<int64_t>(int64_t{values.curMana} + mana, values.maxMana);
  values.curMana = static_cast<int32_t>(std::max<int64_t>(sum, 0));
  for (const TowerCtrl& post : posts->Towers()) {
    if (post.myHero) post.myHero->CheckPassiveTriggerOnManaChange(values.maxMana, values.curMana);
  }
}

void BattleWorld::ShowMoneyBall(Vec3 posFrom, int32_t res) {
  // Every ball flies equally long, so appending keeps the list ordered by landing time, which
  // LandBalls relies on.
  balls_.push_back({tick + kBallTicks, res, 0});
  Emit({.kind = EventKind::MoneyBall, .value = res, .position = posFrom});
}

void BattleWorld::ShowManaBall(Vec3 posFrom, int32_t mana) {
  balls_.push_back({tick + kBallTicks, 0, mana});
  Emit({.kind = EventKind::ManaBall, .value = mana, .position = posFrom});
}

void BattleWorld::LandBalls() {
  while (!balls_.empty() && balls_.front().lands <= tick) {
    // Copied and removed before it is booked, since mana wakes passive skills, which could add
    // balls to this list. Those would land after this tick, so the loop ends.
    const Ball ball = balls_.front();
    balls_.erase(balls_.begin());
    // The answer is not used: a ball that would pass the cap adds nothing.
    if (ball.res != 0) ChangeRes(ball.res);
    if (ball.mana != 0) ChangeMana(ball.mana);
  }
}

void BattleWorld::ObtainBox(const ActorAIBase& box, int32_t value) {
  // With a goal of 50, a score of 45 and a box of 10 make 55, which is reported as 50 and wins; a
  // box of -60 would leave 0.
  boxScore = Saturate<int32_t>(std::max<int64_t>(int64_t{boxScore} + value, 0));
  const int32_t goal = waveData.npcLv;  // a hunt for boxes has no NPC, and keeps its score to reach here
  const bool reached = boxScore >= goal;
  if (reached) boxScore = goal;
  Emit({.kind = EventKind::BoxObtained,
        .actor = box.Id(),
        .id = value,
        .value = boxScore,
        .position = box.position});
  if (reached) WinLose(true);
}

void BattleWorld::ReportDamage(const HeroAI& hero, float finalDmg) {
  const int32_t id = hero.actorInfo.myId;
  // Heroes of others are told apart by id only, so two with the same id share an entry.
  const int64_t key = hero.playerKey != 0 && hero.playerKey == setup.roleKey ? hero.heroKey : id;
  for (HeroDamage& entry : totalDamageDic) {
    if (entry.key != key) continue;
    entry.damage += finalDmg;
    return;
  }
  totalDamageDic.push_back({key, id, finalDmg, setup.heroes[hero.entry].heroBean});
}

void BattleWorld::ReduceRandomTower(int32_t count) { posts->ReduceRandomTower(count); }

}  // namespace game::battle

/*
 * Brings actors into the battle and takes them out again, by wave, by level and by summoning.
 * actors_ owns them, while the lists by side and the pools ready_ and parked_ merely point to
 * them. Actors and skill parts are stocked before the fight; BeginLife then gives an actor its id,
 * its side and a place in a list, and DestroyActor undoes this and parks it. An id of 0 marks an
 * actor that is not in the battle, and several methods here rely on that.
 */
#include "battle/sim/actors/end_point.h"
#include "battle/sim/actors/hero.h"
#include "battle/sim/actors/interactive.h"
#include "battle/sim/actors/monster.h"
#include "battle/sim/actors/npc.h"
#include "battle/sim/actors/summon.h"
#include "battle/sim/geometry.h"
#include "battle/sim/paths/pathfinding_center.h"
#include "battle/sim/skills/skill_enums.h"
#include "battle/sim/skills/skill_holder.h"
#include "battle/sim/wave_spawn.h"
#include "battle/sim/world.h"
#include "protocol/common.h"
#include "tables/rows/skills.h"
#include "tables/rows/waves.h"
#include "tables/rules/skills.h"
#include "tables/static_data_center.h"

namespace game::battle {
namespace {

constexpr int32_t kMostReady = 48;  // of one kind; more are hardly ever on the field at once

// Takes from the back, so nothing has to shift. An empty stock is no error: a new object is made.
template <class T>
Shared<T> TakeOrMake(std::vector<Shared<T>>& spares) {
  if (spares.empty()) return MakeShared<T>();
  Shared<T> spare = std::move(spares.back());
  spares.pop_back();
  return spare;
}

}  // namespace

// Looks for an actor of the same kind and row, from the back. The gap is filled with the last
// entry, so the order of a pool means nothing and must not be relied on.
ActorAIBase* BattleWorld::TakeFrom(ActorList& pool, ActorKind kind, int32_t id) {
  for (size_t i = pool.size(); i-- > 0;) {
    ActorAIBase* actor = pool[i];
    if (actor->kind != kind || actor->actorInfo.myId != id) continue;
    pool[i] = pool.back();
    pool.pop_back();
    return actor;
  }
  return nullptr;
}

// What the wave will bring is made before the fight, so that no tick has to.
void BattleWorld::MakeMonstersReady() {
  for (const int32_t id : waveSpawn->GetMonsterIDs()) {
    // A wave of 100 of one kind gets 48 made ready here.
    for (int32_t left = std::min(waveSpawn->GetMonsterCount(id), kMostReady); left > 0; --left) {
      auto monster = std::make_unique<MonsterAI>(*this);
      monster->actorInfo.myId = id;
      monster->id_ = 1;  // skills are only built for the living
      monster->skillAI->InitSkillData();
      // Back to 0, so that the spare counts as absent until BeginLife numbers it.
      monster->id_ = 0;
      ready_.push_back(monster.get());
      actors_.push_back(std::move(monster));
    }
  }
  // Room for all actors at once, so that parking one in the middle of a fight does not allocate.
  parked_.reserve(actors_.capacity());
}

// Their skills depend on their level, so only what these consist of is made.
void BattleWorld::MakeHeroesReady() {
  constexpr size_t kSkillsPerHero = 5, kLevelsInBattle = 2;  // a hero who is levelled up gets other skills
  // Four heroes give 5 * 2 * 4 = 40 skills and, at two for each skill, 80 stages. Entries without
  // a hero are counted too.
  const size_t skills = kSkillsPerHero * kLevelsInBattle * setup.heroes.size();
  for (const HeroEntry& entry : setup.heroes) {
    if (!entry.heroBean) continue;
    auto hero = std::make_unique<HeroAI>(*this);
    hero->actorInfo.myId = entry.heroBean->heroId;
    ready_.push_back(hero.get());
    actors_.push_back(std::move(hero));
  }
  while (spare_skills_.size() < skills) spare_skills_.push_back(MakeShared<SkillManager>());
  while (spare_stages_.size() < 2 * skills) spare_stages_.push_back(MakeShared<SkillEffectAI>());
  parked_.reserve(actors_.capacity());
}

Shared<SkillManager> BattleWorld::TakeSkill() { return TakeOrMake(spare_skills_); }
Shared<SkillEffectAI> BattleWorld::TakeStage() { return TakeOrMake(spare_stages_); }

// Kind goes before side: end points and objects are listed apart, whatever their camp. For the
// others the answer changes with isCampHero, so ask before changing the flag if the old list is
// wanted.
ActorList& BattleWorld::ListOf(const ActorAIBase& actor) {
  if (actor.kind == ActorKind::EndPoint) return endPointList;
  if (actor.kind == ActorKind::Box || actor.kind == ActorKind::Interactive) return objectList;
  return actor.isCampHero ? heroList : monsterList;
}

ActorAIBase& BattleWorld::BeginLife(ActorAIBase& actor) {
  // A reused actor gets a new number, so its earlier life cannot be found under the current id.
  actor.id_ = ++last_id_;
  // Must be set before ListOf, which reads it.
  actor.isCampHero =
      actor.kind == ActorKind::Hero || actor.kind == ActorKind::Npc || actor.kind == ActorKind::Summon;
  ListOf(actor).push_back(&actor);
  parked_.reserve(actors_.capacity());
  return actor;
}

void BattleWorld::DestroyActor(ActorAIBase& actor) {
  // A second call does nothing; otherwise the actor would be parked twice and could be handed out
  // as two.
  if (actor.Id() == 0) return;
  actor.isInited = actor.canUpdate = false;
  CastSkillScreenEffects(actor, false);
  // The share of health is read before Release, while the actor's values are still those of the
  // fight.
  if (&actor == curBossAI.Get()) gone_boss_share_ = actor.actorInfo.hpPer10000();
  actor.Release();
  // Release has run with the id and the list entry still in place; only now do they go.
  std::erase(ListOf(actor), &actor);
  actor.id_ = 0;
  parked_.push_back(&actor);
}

ActorAIBase* BattleWorld::FindActor(ActorId id) const {
  for (const auto& actor : actors_) {
    // All actors outside the battle share the id 0, so it must match none of them.
    if (id != 0 && actor->Id() == id) return actor.get();
  }
  return nullptr;
}

void BattleWorld::CreateSceneActors() {
  for (const LevelMark& mark : setup.level.endPoints) CreateActor<EndPointAI>(mark.id).Init(mark);
  for (const LevelMark& mark : setup.level.interactives) {
    const auto row = StaticDataCenter::GetSceneInteractiveTemplate(mark.id);
    // A mark without a row is passed over, whereas a missing NPC row below stops the battle from
    // being set up.
    if (row) CreateActor<InteractiveAI>(mark.id).Init(*row, mark);
  }
  if (!setup.level.npc) return;
  // The wave's own NPC takes precedence over that of the level, but still stands at the level's
  // mark.
  const int32_t id = waveData.defenseModeNPC != 0 ? waveData.defenseModeNPC : setup.level.npc->id;
  const auto row = StaticDataCenter::GetMonsterTemplate(id);
  if (!row) throw GameError(Join("The NPC of wave ", waveData.waveID, " has no row"));
  NpcAI& npc = CreateActor<NpcAI>(id);
  npcAI = npc;
  npc.Init(*row, *setup.level.npc);
}

MonsterAI* BattleWorld::CreateMonster(int32_t monsterId, int32_t pathID, float pathDist, Vec3 posBirth,
                                      int32_t birthTime) {
  const auto row = StaticDataCenter::GetMonsterTemplate(monsterId);
  // An unknown monster is turned down before it is counted or announced, so callers have to expect
  // null.
  if (!row) return nullptr;
  MonsterAI& monster = CreateActor<MonsterAI>(monsterId);
  ++enemySpawnedNum;
  monster.InitPath(pathID, pathDist, posBirth);
  monster.Init(*row, birthTime);
  Emit({.kind = EventKind::MonsterCreated, .actor = monster.Id(), .id = monsterId});
  return &monster;
}

// A unit that summons its own kind as soon as it appears would do so without end.
void BattleWorld::Summon(const SkillEffectTemplateVO& stage, Vec3 posBirth, ActorAIBase& summoner) {
  if (std::find(running_summons_.begin(), running_summons_.end(), stage.attribute) != running_summons_.end())
    return LogWarning("Unit ", stage.attribute, " would be summoned without end");
  // Works as a stack of the summons in progress. If A brings B and the arrival of B asks for A
  // again, A is still listed and the circle ends there.
  running_summons_.push_back(stage.attribute);
  if (static_cast<SkillEffectPoint>(stage.type) == SkillEffectPoint::SummonMonsterWithRoadPercent) {
    CreateSummonWithRoadPercent(stage, summoner);
  } else {
    CreateSummon(stage, posBirth, summoner);
  }
  // Taken off once the summon is complete, so the same unit may be summoned again later.
  running_summons_.pop_back();
}

void BattleWorld::CreateSummon(const SkillEffectTemplateVO& stage, Vec3 posBirth, ActorAIBase& summoner) {
  if (summoner.isCampHero) {
    const auto row = StaticDataCenter::GetMonsterTemplate(stage.attribute);
    if (row) CreateActor<SummonAI>(stage.attribute).Init(*row, stage, posBirth, summoner);
    return;
  }
  MonsterAI* parent = summoner.As<MonsterAI>();
  if (!parent)
    return LogInfo("CreateSummon Error: hero try to create monster. Summoner=", summoner.actorInfo.myId);
  // The child starts as far along its path as the parent is on its own, on the path closest to the
  // place of birth.
  const float distance = parent->curPathDistance;
  MonsterAI* child =
      CreateMonster(stage.attribute, paths->GetClosestPathId(distance, posBirth), distance, posBirth, 0);
  if (!child) return;
  child->summoner = parent;
  if (static_cast<SkillEffectPoint>(stage.type) == SkillEffectPoint::SummonShow)
    child->ChangeState(ActorStatus::Hang);
}

void BattleWorld::CreateSummonWithRoadPercent(const SkillEffectTemplateVO& stage, ActorAIBase& summoner) {
  MonsterAI* parent = summoner.As<MonsterAI>();
  if (!parent) {
    return LogInfo("CreateSummonWithRoadPercent Error: hero try to create monster. Summoner=",
                   summoner.actorInfo.myId);
  }
  const std::vector<int32_t> ids = ReadIds(stage.numberValue2);
  // This only logs: the loop below then has nothing to do.
  if (ids.empty())
    LogError("LevelManagerBattle CreateSummonWithRoadPercent() array == null || array.Length <= 0");
  for (const int32_t id : ids) {
    const auto path = paths->GetEnemyPathData(id);
    if (!path) {
      LogError("Not found path with pathId = ", id);
      continue;
    }
    // A path 800 long and a share of 25 percent put the monster at 200.
    const float distance = path->pathLength * StaticDataCenter::GetPercent(stage.percentValue);
    MonsterAI* child = CreateMonster(stage.attribute, id, distance, path->InterpPathByDistance(distance), 0);
    if (child) child->summoner = parent;
  }
}

void BattleWorld::ChangeTeam(ActorAIBase& actor, bool change) {
  // True for a monster that changes sides and for a hero's unit that returns; false for a monster
  // that returns and for a hero's unit that changes.
  const bool to_heroes = (actor.kind == ActorKind::Monster) == change;
  ActorList& from = ListOf(actor);
  // Goes on only if the actor stands in the list it is to leave. End points, objects and a
  // repeated call stop here. The list was looked up before the flag changes, since ListOf would
  // then name the other one.
  if (&from != (to_heroes ? &monsterList : &heroList) || std::erase(from, &actor) == 0) return;
  actor.isCampHero = to_heroes;
  actor.RemoveAttackTarget();
  ListOf(actor).push_back(&actor);
  if (to_heroes) {
    // Those who were attacking the newcomer must let go, as it is now on their side.
    for (ActorAIBase* ally : heroList) {
      if (ally->attackTarget() == &actor) ally->RemoveAttackTarget();
    }
  }
  if (actor.IsAlive()) actor.ChangeState(to_heroes ? ActorStatus::AssaultBack : ActorStatus::Move);
}

void BattleWorld::EnemyKilled(const MonsterAI& monster) {
  ++enemyDiedNum;
  ++enemyKilledNum;
  Emit({.kind = EventKind::EnemyKilled,
        .actor = monster.Id(),
        .id = std::max(0, monster.enemyTemp->score),
        .position = monster.position});
  if (monster.killMana != 0) ShowManaBall(monster.position, monster.killMana);
}

EndPointAI* BattleWorld::FindClosestEndPoint(Vec3 pos) const {
  const auto closest = std::min_element(endPointList.begin(), endPointList.end(), [&](auto* a, auto* b) {
    return SquaredDistance(a->position, pos) < SquaredDistance(b->position, pos);
  });
  // Without end points the result is null; of two equally near, the first in the list wins.
  return closest == endPointList.end() ? nullptr : (*closest)->As<EndPointAI>();
}

}  // namespace game::battle

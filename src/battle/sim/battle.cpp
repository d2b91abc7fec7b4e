/*
 * Runs a BattleWorld on two calls: Step moves it on by one tick, and Do carries out a command
 * between ticks. Do logs the command, asks Check whether phase, post and hero allow it, and only
 * then calls Execute, which relies on those answers and looks up posts and actors without testing
 * for null. Some refusals show only in Execute, when a skill or a guard position is tried. Restart
 * builds a fresh world from setup_, into which Execute has put the latest placement, while ticks
 * and commands run on.
 */
#include "battle/sim/battle.h"

#include <bit>

#include "battle/sim/paths/pathfinding_center.h"
#include "battle/sim/posts.h"
#include "battle/sim/report.h"
#include "battle/sim/skills/skill_holder.h"
#include "battle/sim/wave_spawn.h"
#include "battle/sim/world.h"
#include "enums/battle.h"
#include "tables/rows/waves.h"
#include "tables/rules/battles.h"

namespace game::battle {
namespace {

// Folds numbers into one hash, in order. The multiplier is odd, so for a given value different
// hashes stay different after each step: two sequences of equal length that differ in a single
// number cannot end in the same hash.
class StateHasher {
 public:
  template <class... Values>
  void Add(Values... values) {
    (Mix(values), ...);
  }
  uint64_t Result() const { return hash_; }

 private:
  void Mix(int64_t value) {
    hash_ = std::rotl((hash_ ^ static_cast<uint64_t>(value)) * 0x9E3779B97F4A7C15, 29);
  }
  void Mix(int32_t value) { Mix(int64_t{value}); }
  void Mix(float value) { Mix(std::bit_cast<int32_t>(value)); }
  void Mix(Vec3 v) { Add(v.x, v.y, v.z); }

  uint64_t hash_ = 0xCBF29CE484222325;
};

bool IsSkillOrder(const Command& command) {
  return command.kind == CommandKind::CastSkill || command.kind == CommandKind::CastSkillDir;
}

Refusal RefuseUnless(bool allowed, Refusal refusal) { return allowed ? Refusal::None : refusal; }

}  // namespace

// world_ is declared after setup_, wave_ and events_, from which it is made, so it is destroyed
// before them. Keep that order.
Battle::Battle(BattleSetup setup) : setup_(std::move(setup)) {
  const auto row = BattleNormalSetVODataCenter::GetTemplateVO(setup_.waveId, false);
  if (!row) throw GameError(Join("There is no wave ", setup_.waveId));
  wave_ = std::make_unique<BattleNormalSetVO>(setup_.battleType == BattleType::ELITE_BATTLE ? EliteWave(*row)
                                                                                            : *row);
  events_.reserve(1024);
  commands_.reserve(1024);
  world_ = std::make_unique<BattleWorld>(setup_, *wave_, events_);
}

Battle::~Battle() = default;

void Battle::Step() {
  ++ticks_;
  world_->Step();
}

bool Battle::IsOver() const { return world_->IsEnd(); }

Refusal Battle::Check(const Command& command) const {
  const BattleWorld& world = *world_;
  const bool deploying = world.IsFormation() && !world.IsStarting();
  const Refusal wrong_phase = world.IsEnd() ? Refusal::Over : Refusal::NotBegun;
  switch (command.kind) {
    case CommandKind::Restart: return Refusal::None;
    case CommandKind::Leave: return RefuseUnless(!world.IsEnd(), wrong_phase);
    case CommandKind::AutoStart: return RefuseUnless(deploying, wrong_phase);
    case CommandKind::CallNextWave:  // which starts the fight where it has not begun
      // During a fight a wave can be called only in an interval; before it, the call falls through
      // and must meet the conditions of StartFight.
      if (world.IsFighting()) return RefuseUnless(world.waveSpawn->IsInInterval(), Refusal::NoWaveWaiting);
      [[fallthrough]];
    case CommandKind::StartFight:
      return deploying ? RefuseUnless(world.posts->HeroNumOnTower() > 0, Refusal::NoHeroOnPosts)
                       : wrong_phase;
    case CommandKind::ClickActor: {
      const ActorAIBase* actor = world.FindActor(command.actor);
      return world.IsEnd() ? wrong_phase : RefuseUnless(actor && actor->AcceptsClick(), Refusal::NotReady);
    }
    case CommandKind::AutoSendHero: return world.IsEnd() ? wrong_phase : CheckPostCommand(command);
    default: return deploying || world.IsFighting() ? CheckPostCommand(command) : wrong_phase;
  }
}

Refusal Battle::CheckPostCommand(const Command& command) const {
  const LevelTowerHero& posts = *world_->posts;
  const auto post = posts.GetTowerByTowerId(command.post);
  if (!post) return Refusal::NoSuchPost;
  if (command.kind == CommandKind::SendHero) return posts.CheckHero(command.hero, post);
  if (command.kind == CommandKind::AutoSendHero) return posts.CheckScripted(command.hero, *post);
  // The commands that send a hero have returned by now; those that are left need one on the post.
  if (!post->myHero) return Refusal::PostEmpty;
  const HeroAI& hero = *post->myHero;
  if (IsSkillOrder(command)) {
    const Refusal refusal = hero.CheckActiveSkill();
    // skill1 is read only once CheckActiveSkill has raised nothing, so a skill that cannot be cast
    // reports that reason and not the road.
    const bool off_road = command.kind == CommandKind::CastSkill && refusal == Refusal::None &&
                          hero.skillAI->skill1->IsSummon() &&
                          !world_->paths->IsPointInRoadArea(command.point);
    return off_road ? Refusal::SummonOffRoad : refusal;
  }
  if (command.kind == CommandKind::LevelUpHero) return posts.CheckLevelUp(hero);
  return command.kind == CommandKind::MoveGuard ? hero.CheckAssemblePos(command.point) : Refusal::None;
}

Refusal Battle::Do(const Command& command) {
  // Logged before the check, so refused commands are in the replay too. The stamp is the number of
  // steps done: a command given before the first Step has tick 0.
  commands_.push_back({ticks_, command});
  Refusal refusal = Check(command);
  if (refusal == Refusal::None) refusal = Execute(command);

  // The report also counts attempts that failed.
  WaveRecord& record = *world_->record;
  // world_ is read anew after Execute: once a restart has run, it is the new world's phase and
  // record that count here.
  if (IsSkillOrder(command) && world_->IsFighting())
    record.CastSkill(command.dragged, refusal == Refusal::None);
  // A try that failed only for want of resources counts like a hero sent; other refusals do not.
  if (command.kind == CommandKind::SendHero)
    record.stationedNum += refusal == Refusal::None || refusal == Refusal::NotEnoughRes;
  if (refusal != Refusal::None) {
    events_.push_back({.kind = EventKind::Refused,
                       .id = static_cast<int32_t>(refusal),
                       .value = static_cast<int64_t>(command.kind),
                       .position = command.point});
  }
  return refusal;
}

Refusal Battle::Execute(const Command& command) {
  BattleWorld& world = *world_;
  LevelTowerHero& posts = *world.posts;
  // Looked up when called, not up front: for Restart or Leave no post has been checked, and
  // SendHero may name an empty one. For the commands that call this, Check has made sure of the
  // hero.
  const auto hero = [&]() -> HeroAI& { return *posts.GetTowerByTowerId(command.post)->myHero; };
  switch (command.kind) {
    case CommandKind::SendHero: posts.HeroIn(command.post, command.hero); break;
    case CommandKind::AutoSendHero: posts.CreateHero(command.post, command.hero, true); break;
    case CommandKind::SellHero: posts.SellHero(command.post); break;
    case CommandKind::LevelUpHero: posts.HeroLevelUp(hero()); break;
    case CommandKind::MoveGuard:
      if (const Refusal refusal = hero().SetAssemblePos(command.point, false); refusal != Refusal::None)
        return refusal;
      world.Emit({.kind = EventKind::GuardMoved,
                  .actor = hero().Id(),
                  .id = command.post,
                  .position = hero().guardPosition});
      break;
    case CommandKind::CastSkill:
      return RefuseUnless(hero().skillAI->PlayHeroSkill(command.point), Refusal::NoTarget);
    case CommandKind::CastSkillDir:
      return RefuseUnless(hero().skillAI->PlayHeroSkillDir(command.point), Refusal::NoTarget);
    case CommandKind::CallNextWave:
      if (world.IsFighting()) {
        world.SpawnEnemyClicked(command.point);
        break;
      }
      [[fallthrough]];
    case CommandKind::StartFight:
      // Kept in setup_ so that the world which Restart builds gets this placement too.
      if (posts.IsPlacementChanged()) setup_.placement = posts.CurrentPlacement();
      world.StartPrepare();
      break;
    case CommandKind::ClickActor: world.FindActor(command.actor)->OnClick(); break;
    case CommandKind::AutoStart: world.AutoStartTutorial(); break;
    // Destroys the world that `world` and `posts` refer to, so nothing after the switch may use
    // them.
    case CommandKind::Restart: Restart(); break;
    case CommandKind::Leave: world.StopLevel(); break;
  }
  return Refusal::None;
}

void Battle::Restart() {
  // The old world goes first, so whatever it may emit while it is destroyed is wiped by assign,
  // and the new world's events follow Restarted.
  world_.reset();
  events_.assign(1, {.kind = EventKind::Restarted});
  ++setup_.reportCode;
  setup_.isRestart = true;
  world_ = std::make_unique<BattleWorld>(setup_, *wave_, events_);
}

uint64_t Battle::Hash() const {
  const BattleWorld& world = *world_;
  const BattleValues& values = world.values;
  StateHasher hasher;
  hasher.Add(world.tick, world.battleCounter, static_cast<int32_t>(world.battleSceneState));
  // Draws from a copy: the next number stands for the state of the generator, and the battle's own
  // sequence does not move.
  hasher.Add(Random(world.random).Int(0, std::numeric_limits<int32_t>::max()));
  hasher.Add(values.heroRes, values.curMana, values.heart, world.boxScore);
  hasher.Add(world.enemySpawnedNum, world.enemyDiedNum, world.enemyKilledNum, world.waveSpawn->Timer());
  for (const ActorList* list : {&world.heroList, &world.monsterList, &world.objectList}) {
    for (const ActorAIBase* actor : *list) {
      const ActorInfo& info = actor->actorInfo;
      hasher.Add(int64_t{actor->Id()}, info.myId, info.curHp, info.maxHp, info.attack, info.moveSpeed,
                 info.attackCd);
      hasher.Add(static_cast<int32_t>(actor->curState), actor->stateTimer, actor->attackCdTimer);
      hasher.Add(actor->position, actor->forward, int64_t{actor->atkTarget.Id()});
    }
  }
  for (const HeroDamage& entry : world.totalDamageDic) hasher.Add(entry.key, TruncTo<int64_t>(entry.damage));
  return hasher.Result();
}

}  // namespace game::battle

/*
 * Brings an enemy into the battle and runs the states it passes through on its road. Init builds
 * its stats from a table row and puts it into its first state; from then on OnEnter, OnUpdate and
 * OnQuit pick a handler by state and leave the others to PathWalker. Move is the hub: it looks for
 * a target first, steps along the path otherwise, and branches off to a portal or to the end of
 * the road. A carried monster hangs on its carrier until it is dropped, and then either falls and
 * fights on or dies.
 */
#include "battle/sim/actors/monster.h"

#include "battle/sim/buffs/buff_manager.h"
#include "battle/sim/report.h"
#include "battle/sim/saturate.h"
#include "battle/sim/skills/modifiers.h"
#include "battle/sim/skills/skill_holder.h"
#include "battle/sim/world.h"
#include "engine/text.h"
#include "enums/battle.h"
#include "protocol/war.h"
#include "tables/rows/labyrinth.h"
#include "tables/rows/skills.h"
#include "tables/rows/waves.h"
#include "tables/rules/battles.h"
#include "tables/static_data_center.h"

namespace game::battle {
namespace {

constexpr float kMonsterFallSpeed = 800;
constexpr float kCarriedInvisibleSeconds = 10;
constexpr float kShoulders = 0.7f;  // of the height of a monster that carries another
constexpr float kMonsterFadeSeconds = 0.25f;
constexpr float kJumpRunUp = 2, kJumpFlight = 3, kJumpParts = 9;  // how the clip of a jump divides its time

}  // namespace

MonsterAI::MonsterAI(BattleWorld& owner) : PathWalker(owner, kKind) {
  skillAI = std::make_unique<SkillAIBoss>(*this);
}

MonsterAI::~MonsterAI() = default;

// The order counts. BuildActorInfo reads enemyTemp, so the row is stored before it, and
// StartBattle tests the current state, so it comes after ChangeState.
void MonsterAI::Init(const MonsterTemplateVO& row, int32_t birthDelay) {
  InitData();
  enemyTemp = &row;
  birth_idle_time_ = StaticDataCenter::GetTime(birthDelay);
  shapeShift = 0;
  report_monster_ = world.record->GetMonster(row.monsterID);
  CountUp(report_monster_->monsterCount);
  report = report_monster_->reportActor;
  BuildActorInfo();
  buffManager.InitBuffMgr(*this);
  skillAI->InitSkillData();
  world.modifiers->ProcessPveEffect(*this);

  InitAtt();
  if (world.IsFormation() || world.IsFighting()) world.PlaySound(row.chusheng);  // of its birth
  if (isBoss) world.ShowBossInfo(true);
  // A monster made before the fight waits in Idle for StartBattle. One made during it goes through
  // Born, which decides whether it still has a delay to wait out.
  ChangeState(world.IsFighting() ? ActorStatus::Born : ActorStatus::Idle);
  if (world.IsFighting()) StartBattle();
}

void MonsterAI::BuildActorInfo() {
  const MonsterTemplateVO& row = *enemyTemp;
  ReadMonsterRow(row);
  ScaleByEnemyRatios();
  isBoss = row.boss > 0;
  killRes = row.killRes + (world.eliteData ? world.eliteData->killRes : 0);
  killMana = row.killMana + (world.eliteData ? world.eliteData->killMana : 0);
  if (world.setup.battleType == BattleType::ELITE_BATTLE) {
    // The elite hp replaces what was set above. A row of 2000 hp at 150 percent gives 3000; the
    // product is taken in 64 bits so that it cannot overflow, and the floor of 1 keeps a small
    // result from making a monster with no life.
    actorInfo.curHp = actorInfo.maxHp =
        std::max<int64_t>(int64_t{row.hp} * EliteHpPercent(world.setup.elitePower) / 100, 1);
  }
  // Copied last, so that the backup holds the ratios and the elite hp too.
  actorInfoBackUp = actorInfo;
}

void MonsterAI::StartBattle() {
  Offer(SkillTriggerConditions::Always);
  // The skill offered above may already have changed the state, so only a monster that is still
  // idle walks off. One with a birth delay left is released by UpdateIdle.
  if (curState == ActorStatus::Idle && birth_idle_time_ <= 0) ChangeState(ActorStatus::Move);
}

// This forgets the coins promised by the last hit, so EnterDie reads them before it calls here.
void MonsterAI::Clear() {
  PathWalker::Clear();
  summoner = passed_ = nullptr;
  whenDeathAdditionCoin = underAttackSkillType = 0;
  EndCharge();
}

void MonsterAI::OnEnter(ActorStatus state) {
  using enum ActorStatus;
  switch (state) {
    case Win:
      if (!summoner) position.y = 0;  // it may have been falling
      return PlayForState(AniType::BattleIdle);
    case Hang: return PlayForState(AniType::BattleIdle);
    case Portal: return EnterPortal();
    case MovePos:
      // A hero who cannot reach it calls it back onto the road, even if it has no place of its own there.
      if (posingData.id == 0) {
        pathFinding.BackToPath(position, curPathDistance);
        nextStepPos = pathFinding.nextPosition;
      }
      return PathWalker::OnEnter(state);
    case AssaultBack:
      // A tempted monster does not return to its road. It stays in Idle, where UpdateIdle lets it
      // look for targets.
      if (temptedFor > 0) return ChangeState(Idle);
      BackToMyPath();
      if (curState == AssaultBack) ChangeState(Move);  // unless a percent of the path has started a skill
      return;
    case ReachEnd:
      PathWalker::OnEnter(state);
      // The key time is capped by the length of the state: with a key at 0.9 s and a state of 0.6
      // s it strikes at 0.6 s. PathWalker::OnEnter therefore has to run first.
      attackKeyframeTime = std::min(keyTimes[0], stateDuration);
      attackCasted = false;
      return;
    case CastSkill: return EnterCastSkill();
    case Die: return EnterDie();
    case Disappear: stateDuration = kMonsterFadeSeconds; return;
    default: return PathWalker::OnEnter(state);
  }
}

void MonsterAI::OnUpdate(ActorStatus state) {
  using enum ActorStatus;
  switch (state) {
    case Born:
      // This tick already counts towards the delay. A delay of a single tick is used up here and
      // the monster walks at once; a longer one runs on in UpdateIdle.
      if (world.IsFighting()) birth_idle_time_ -= kTickSeconds;
      return ChangeState(birth_idle_time_ > 0 ? Idle : Move);
    case Idle: return UpdateIdle();
    case Move: return UpdateMove();
    case Portal: return UpdatePortal();
    case Hang: return UpdateHang();
    case MovePos: return UpdateMovePos();
    case Assault: return UpdateAssault();
    case ReachEnd: return UpdateReachEnd();
    case CastSkill: return UpdateCastSkill();
    case Die: return UpdateDie();
    case Disappear: return UpdateDisappear();
    default: return PathWalker::OnUpdate(state);
  }
}

void MonsterAI::OnQuit(ActorStatus state) {
  using enum ActorStatus;
  switch (state) {
    case Portal: return QuitPortal();
    case ReachEnd:
      if (atkTarget && atkTarget->kind == ActorKind::EndPoint) RemoveAttackTarget();
      return;
    case CastSkill:
      // A charge that runs its full time is ended by UpdateCastSkill, and one replaced by another
      // cast by CastSkill. One still open here was cut off, so the skill is interrupted and the
      // event sent.
      if (!IsCharging()) return;
      EndCharge();
      skillAI->Interrupt();
      return world.Emit({.kind = EventKind::CastInterrupted, .actor = Id(), .position = Head()});
    // Covers a death state that ends before UpdateDie has stopped the slow motion.
    case Die: EndSlowMotion(); return buffManager.ClearBuff();
    default: return PathWalker::OnQuit(state);
  }
}

void MonsterAI::UpdateIdle() {
  if (!world.IsFighting()) return;
  if (birth_idle_time_ > 0) {
    birth_idle_time_ -= kTickSeconds;
    if (birth_idle_time_ <= 0) ChangeState(ActorStatus::Move);
  } else if (temptedFor > 0 && invisibleFor <= 0) {
    LookingForEnemy();
  }
}

void MonsterAI::UpdateMove() {
  // Looking comes before walking, so a monster that finds a target takes no further step on this
  // tick.
  if (LookingForEnemy()) return;
  if (!MoveOnPath()) return MoveOver(nullptr);
  if (!pathFinding.IsInPortal()) return;
  world.Emit({.kind = EventKind::PortalOpened, .id = pathFinding.pathFindingId, .position = position});
  // Without a transfer time there is nothing to wait for, and EndPortal finishes the passage
  // within this tick.
  if (pathFinding.myPathMark->portal->transferTime > 0) return ChangeState(ActorStatus::Portal);
  EndPortal();
}

void MonsterAI::EnterPortal() {
  const PathMark& path = *pathFinding.myPathMark;
  const LevelPortal& portal = *path.portal;
  const bool jumps = portal.portalType == PortalType::Jump;
  portal_arrived_ = false;
  stateDuration = portal.transferTime;
  // A jump of 1.8 s runs up for 0.4 s and flies for 0.6 s; the last 0.8 s of the clip play on the
  // spot. Other portals move for the whole time.
  portal_start_time_ = jumps ? portal.transferTime * kJumpRunUp / kJumpParts : 0;
  const float moving_time = jumps ? portal.transferTime * kJumpFlight / kJumpParts : portal.transferTime;
  // The speed covers the gap in exactly the moving time: 300 units in 0.6 s make 500 a second.
  // UpdateMove enters this state only with a transfer time above 0, so the divisor is not zero.
  portal_speed_ = Distance(path.startPosVec3, path.endPosVec3) / moving_time;
  if (portal.portalType == PortalType::Invisible) {
    SetHidden(true);
  } else {
    actorAnim.PlayAniWithTime(jumps ? AniType::Leap : AniType::BattleIdle, portal.transferTime);
  }
  BeInvisible(true, portal.transferTime);
}

void MonsterAI::UpdatePortal() {
  // Movement starts after the run-up and stops on arrival, while the state itself lasts until the
  // transfer time is over.
  if (!portal_arrived_ && stateTimer >= portal_start_time_) {
    portal_arrived_ = pathFinding.MoveToEndPortal(portal_speed_, kTickSeconds);
    position = pathFinding.myPosition;
    LookTo(pathFinding.myPathMark->endPosVec3);
  }
  if (IsStateOver()) ChangeState(ActorStatus::Move);
}

void MonsterAI::QuitPortal() {
  // Runs however the state ends, so a passage cut short is still completed on the path.
  EndPortal();
  SetHidden(false);
  BeInvisible(false, 0);
}

void MonsterAI::EndPortal() {
  pathFinding.MoveToEndPortal(0, kTickSeconds);
  // This also sets the percent of the path anew, so the stretch that the portal skips offers no
  // percent skills.
  InitMyPositionFromPathFinding();
  world.Emit({.kind = EventKind::PortalOpened, .id = pathFinding.pathFindingId, .position = position});
}

void MonsterAI::UpdateHang() {
  if (summoner) {
    // Renewed on each tick while it is carried; HangOver takes it off again.
    BeInvisible(true, kCarriedInvisibleSeconds);
    position = summoner->position + Vec3(0, kShoulders * summoner->actorHeight, 0);
    forward = summoner->forward;
    if (!summoner->IsAvailable()) HangOver();
  } else if (position.y == 0) {
    ChangeState(ActorStatus::AttackIdle);
  } else {
    // The clamp lands on exactly 0, which the comparison above relies on to notice the ground.
    position.y = std::max(position.y - kMonsterFallSpeed * kTickSeconds, 0.0f);
  }
}

void MonsterAI::HangOver() {
  // It was carried along, so it takes over the carrier's progress on the road instead of its own
  // old one.
  if (const auto* carrier = summoner ? summoner->As<MonsterAI>() : nullptr)
    curPathDistance = carrier->curPathDistance;
  summoner = nullptr;
  if (pathFinding.IsPointInPathArea(position)) return BeInvisible(false, 0);
  // Dropped off the road it dies. The hp must be 0 by then, because UpdateDisappear takes a
  // monster with hp left for one that escaped.
  actorInfo.curHp = 0;
  ChangeState(ActorStatus::Die);
}

void MonsterAI::ModifyPathAndPos(const SkillEffectTemplateVO& stage) {
  const auto id = ParseNumber<int32_t>(stage.numberValue2);
  const auto path = id ? world.paths->GetEnemyPathData(*id) : nullptr;
  if (!path) return LogError("Not found path with pathId = ", stage.numberValue2);
  // The percent is a share of the new path's length: a quarter of a path of 2000 puts it 500
  // along. With an unknown path id it stays where it was.
  const float distance = path->pathLength * StaticDataCenter::GetPercent(stage.percentValue);
  InitPath(*id, distance, path->InterpPathByDistance(distance));
}

}  // namespace game::battle

/*
 * Moves an escorted actor along its path, or keeps one without a path at its guard point. Both
 * kinds look for enemies first and come back after a fight, to the path or to guardPosition. The
 * battle ends through world.WinLose, with true when the path has been walked and with false when
 * the death clip is over.
 */
#include "battle/sim/actors/npc.h"

#include "battle/sim/buffs/buff_manager.h"
#include "battle/sim/geometry.h"
#include "battle/sim/report.h"
#include "battle/sim/skills/skill_holder.h"
#include "battle/sim/world.h"
#include "protocol/war.h"
#include "tables/rows/waves.h"

namespace game::battle {

NpcAI::NpcAI(BattleWorld& owner) : PathWalker(owner, kKind) {
  skillAI = std::make_unique<SkillAIBoss>(*this);
}

void NpcAI::Init(const MonsterTemplateVO& row, const LevelMark& mark) {
  position = mark.position;
  forward = DirectionOfYaw(mark.yaw);
  // A negative path id means that it stands guard and HasPath stays false.
  if (mark.pathID >= 0) InitPath(mark.pathID, 0, {});
  // Taken after InitPath, which may have moved it away from the mark.
  guardPosition = position;
  InitData();
  enemyTemp = &row;
  isBoss = row.boss > 0;
  report = world.record->GetHero(0, row.monsterID, 0)->reportActor;
  ReadMonsterRow(row);
  ScaleByEnemyRatios();
  actorInfoBackUp = actorInfo;
  buffManager.InitBuffMgr(*this);
  skillAI->InitSkillData();
  InitAtt();
  ChangeState(ActorStatus::Idle);
}

void NpcAI::StartBattle() {
  Offer(SkillTriggerConditions::Always);
  if (curState == ActorStatus::Idle) TryMove();
}

bool NpcAI::TryMove() {
  if (HasPath()) ChangeState(ActorStatus::Move);
  return HasPath();
}

void NpcAI::CastSkill(AniType type, SkillManager&) {
  if (!IsAlive()) return;
  skillAnimType = type;
  ChangeState(ActorStatus::CastSkill);
}

void NpcAI::OnEnter(ActorStatus state) {
  PathWalker::OnEnter(state);
  // With a path, this changes to Move while AssaultBack is still being entered, then picks up the
  // road from where it stands. Without one it stays in AssaultBack, and OnUpdate walks it home.
  if (state == ActorStatus::AssaultBack && TryMove()) BackToMyPath();
  if (state != ActorStatus::Die) return;
  PlayForState(AniType::Death1);
  PlayEffect(enemyTemp->dieEffect);
  world.PlaySound(enemyTemp->siwang);
  Clear();
}

void NpcAI::OnUpdate(ActorStatus state) {
  using enum ActorStatus;
  switch (state) {
    case Idle:
      if (invisibleFor <= 0 && world.IsFighting()) LookingForEnemy();
      return;
    case Move:
      if (!HasPath()) return ChangeState(Idle);  // tempted over, it was told to walk
      if (!LookingForEnemy() && !MoveOnPath()) world.WinLose(true);
      return;
    case Assault: return UpdateAssault();
    case AssaultBack:
      // MoveTo reports arrival, so it keeps facing the guard point until then and looks for
      // enemies only once it is there.
      if (!MoveTo(guardPosition)) return LookTo(guardPosition);
      if (!LookingForEnemy() && !TryMove()) ChangeState(Idle);
      return;
    case CastSkill:
      if (atkTarget) LookTo(atkTarget->position);
      return PathWalker::OnUpdate(state);
    case Die:
      // The battle is lost only after the clip has played out; the actor is then hidden at once,
      // without a fade.
      if (stateTimer <= stateDuration) return;
      ChangeState(Disappear);
      isHidden = true;
      return world.WinLose(false);
    default: return PathWalker::OnUpdate(state);
  }
}

void NpcAI::UpdateAssault() {
  if (!CheckTargetAvailable(ASSAULT_MORE_RANGE)) return ChangeState(ActorStatus::AssaultBack);
  // Only a melee actor runs after its target. A ranged one holds its place and turns until it can
  // strike.
  if (isMelee && !IsTargetInAttackRange()) return ChaseTarget();
  if (CanStrike()) return ChangeState(ActorStatus::Attack);
  LookTo(atkTarget->position);
}

}  // namespace game::battle

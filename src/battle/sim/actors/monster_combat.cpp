/*
 * Takes an enemy through combat and out of the battle. A standing hero is approached through a
 * slot near him, then assaulted and attacked; when the target is lost the monster returns to its
 * road. It leaves in one of two ways: at the end of the road it takes hearts and fades, while a
 * killed one plays its death, pays out and then fades. Both meet in UpdateDisappear, which tells
 * them apart by the hp left. Skill casts run beside this, with pre_cast_time_ above 0 for as long
 * as a charge can be interrupted.
 */
#include "battle/sim/actors/end_point.h"
#include "battle/sim/actors/monster.h"
#include "battle/sim/effects/effect_controller.h"
#include "battle/sim/geometry.h"
#include "battle/sim/report.h"
#include "battle/sim/saturate.h"
#include "battle/sim/skills/skill_holder.h"
#include "battle/sim/world.h"
#include "protocol/war.h"
#include "tables/rows/base.h"
#include "tables/rows/waves.h"
#include "tables/static_data_center.h"

namespace game::battle {
namespace {

constexpr int32_t kEscapeEffect = 29, kCastWarningEffect = 12;
constexpr int32_t kSecondDeathChance = 3000;
constexpr float kBossSlowSeconds = 1;

}  // namespace

bool MonsterAI::CanAttack(const ActorAIBase& targetActor) const {
  // passed_ keeps the hero even after he turns on this monster, but from then on he no longer
  // counts as passed.
  if (passed_.Get() == &targetActor && targetActor.attackTarget() != this) return false;
  return PathWalker::CanAttack(targetActor) && CanWalkTo(targetActor);
}

bool MonsterAI::CanWalkTo(const ActorAIBase& target) const {
  return !world.paths->IsCrossRoadEdge(position, target.position);
}

bool MonsterAI::AttackOrAssault() {
  ActorAIBase& target = *atkTarget;
  if (!target.isCampHero || target.IsMoving()) return PathWalker::AttackOrAssault();
  // The old slot is given up before the search, and stays given up if no new one is found and the
  // plain attack takes over.
  FreeSlot();
  // The reach is counted from the hero's centre: a radius of 20 and a range of 50 allow 70.
  const auto slot = EnemyPositioning(*world.paths, world.random, target.dataList, Flat(target.position),
                                     position, static_cast<float>(actorInfo.colliderRadius),
                                     static_cast<float>(target.actorInfo.colliderRadius + actorInfo.range));
  if (!slot) return PathWalker::AttackOrAssault();
  posingData = *slot;
  nextStepPos = slot->pos;
  ChangeState(ActorStatus::MovePos);
  return true;
}

void MonsterAI::UpdateMovePos() {
  if (!CheckTargetAvailable(ASSAULT_MORE_RANGE)) return ChangeState(ActorStatus::AssaultBack);
  LookTo(nextStepPos);
  if (!MoveTo(nextStepPos)) return;
  if (IsTargetInAttackRange() || !StandsOff()) return ChangeState(ActorStatus::Assault);
  // Called back onto the road from the only place where it can shoot, it would return there for ever.
  passed_ = atkTarget;
  // Clears atkTarget, which is why passed_ is set first.
  RemoveAttackTarget();
  ChangeState(ActorStatus::AssaultBack);
}

void MonsterAI::UpdateAssault() {
  if (!CheckTargetAvailable(ASSAULT_MORE_RANGE)) return ChangeState(ActorStatus::AssaultBack);
  if (!IsTargetInAttackRange()) return ChaseTarget();
  if (IsTargetInAttackDirection()) return ChangeState(ActorStatus::Attack);
  // It only turns on this tick; the attack follows on a later one, once the direction fits.
  LookTo(atkTarget->position);
}

void MonsterAI::ReachEndPoint(EndPointAI& endPoint) {
  SetAttackTarget(endPoint);
  ChangeState(ActorStatus::ReachEnd);
}

void MonsterAI::UpdateReachEnd() {
  if (atkTarget) LookTo(atkTarget->position);
  // attackCasted lets the strike happen once, though the state may last longer than the key time.
  if (attackCasted || stateTimer < attackKeyframeTime) return;
  attackCasted = true;
  MoveOver(atkTarget ? atkTarget->As<EndPointAI>() : nullptr);
}

void MonsterAI::MoveOver(EndPointAI* endPoint) {
  if (!endPoint) endPoint = world.FindClosestEndPoint(position);
  // Hearts lost are measured across the call below: 10 before and 8 after add 2 to the count for a
  // monster with a taunt of 0.
  const int32_t hearts = world.values.heart;
  // A tempted monster costs no hearts. Without any end point the battle goes on.
  const bool stands = !endPoint || endPoint->PlayOnHurt(temptedFor > 0 ? 0 : -enemyTemp->damage);
  if (actorInfo.taunt == 0) world.heartsLostToFliers += hearts - world.values.heart;
  if (!stands) return WinLose(true);
  if (enemyTemp->damage > 0) {
    if (const EffectRef effect = PlayEffect(kEscapeEffect)) effect->Ejection();
    actorAnim.PlayAni(AniType::Death1);
  }
  // It leaves with hp above 0 and without passing through Die, so neither EnemyKilled nor the
  // money of EnterDie is reached.
  ChangeState(ActorStatus::Disappear);
  Clear();
  ++world.enemyDiedNum;
}

void MonsterAI::EnterDie() {
  // The chance is asked before the clip, so it is asked for each death whether or not the monster
  // has a second clip.
  const bool second_clip = world.Happens(kSecondDeathChance) && actorAnim.HasAnim(AniType::Death2);
  PlayForState(second_clip ? AniType::Death2 : AniType::Death1);
  PlayEffect(enemyTemp->dieEffect);
  world.PlaySound(enemyTemp->siwang);
  // Has to stand before Clear, which zeroes both values.
  if (underAttackSkillType == static_cast<int32_t>(SkillEffectPoint::ExtraCoin) &&
      whenDeathAdditionCoin > 0) {
    CountUp(killRes, whenDeathAdditionCoin);
  }
  Clear();
  if (isBoss && !std::exchange(slows_time_, true)) world.BossDieEffect(true);
  // A skill cast at death leads here a second time, which must not pay again.
  if (killRes > 0) world.ShowMoneyBall(Head(), std::exchange(killRes, 0));
}

// Called from UpdateDie and again on leaving the state; the flag lets only the first call end the
// effect.
void MonsterAI::EndSlowMotion() {
  if (std::exchange(slows_time_, false)) world.BossDieEffect(false);
}

void MonsterAI::UpdateDie() {
  if (stateTimer >= kBossSlowSeconds) EndSlowMotion();
  if (!IsStateOver()) return;
  world.EnemyKilled(*this);
  ChangeState(ActorStatus::Disappear);
  if (isBoss) world.BossDie(*this);
}

void MonsterAI::UpdateDisappear() {
  // With a fade of 0.25 s, alpha is 0.6 after 0.1 s.
  alpha = std::max(1 - stateTimer / stateDuration, 0.0f);
  if (stateTimer <= stateDuration) return;
  // An escaped boss has not fallen, and gives the boss bar up.
  const bool escaped = actorInfo.curHp > 0;
  if (escaped && isBoss) world.ShowBossInfo(false);
  world.CheckEnemyDieWinLose(escaped ? nullptr : this);
  world.DestroyActor(*this);
}

void MonsterAI::ReportDie() {
  PathWalker::ReportDie();
  world.record->ReportLifeTime(*report_monster_, world.Now() - birthTime);
}

void MonsterAI::CastSkill(AniType type, SkillManager& skill) {
  if (!IsAlive(skill.Condition()) || CannotCastSkill() || curState == ActorStatus::Disappear) return;
  EndCharge();  // one cast in place of another is no interruption
  skillAnimType = type;
  // pre_cast_time_ is set only after this change. Set earlier, it would make OnQuit take a cast
  // that is being replaced for an interrupted one.
  ChangeState(ActorStatus::CastSkill);
  const int32_t charge = skill.GetPreCastTime();
  // A charge shorter than the constant still belongs to the skill, but shows no bar and cannot be
  // interrupted through OnQuit.
  if (charge <= 0 || charge < world.constants.interruptCast) return;
  pre_cast_time_ = StaticDataCenter::GetTime(charge);
  SkillEffectAI& stage = *skill.stages[0];
  if (ActorAIBase* warned = stage.GetCastWarningTarget()) {
    cast_warning_ = world.effects->PlayEffect(kCastWarningEffect, *warned, EffectPlayType::RELEASE);
    // The range is a radius and the scale a full width, so 60 becomes 120.
    if (cast_warning_) cast_warning_->SetLocalScale(2 * stage.castWarningRange);
  }
}

void MonsterAI::EnterCastSkill() {
  cast_part_ = actorAnim.HasAniABC(skillAnimType) ? CastPart::A : CastPart::Whole;
  stateDuration =
      cast_part_ == CastPart::A ? actorAnim.PlayAniABC(skillAnimType, 'a') : actorAnim.PlayAni(skillAnimType);
}

void MonsterAI::UpdateCastSkill() {
  if (IsCharging() && stateTimer > pre_cast_time_) EndCharge();
  const auto play_part = [&](CastPart part, char letter) {
    cast_part_ = part;
    // The duration counts from the start of the state, not of the part: a part of 0.4 s begun at
    // 0.5 s ends at 0.9 s.
    stateDuration = stateTimer + actorAnim.PlayAniABC(skillAnimType, letter);
  };
  switch (cast_part_) {
    case CastPart::A:
      if (IsStateOver()) play_part(CastPart::B, 'b');
      return;
    case CastPart::B:
      // The middle part has no end of its own; it holds until the skill is done.
      if (!isCastingSkill) play_part(CastPart::C, 'c');
      return;
    case CastPart::Whole:
      // A skill that outlasts its clip plays it again. The minimum of two ticks keeps the state
      // open even when the clip has no length.
      if (IsStateOver() && isCastingSkill)
        stateDuration += std::max(actorAnim.PlayAni(skillAnimType), 2 * kTickSeconds);
      break;
    case CastPart::C: break;
  }
  // Parts A and B return above, so PathWalker gets to handle the state only in the last part or in
  // a whole clip.
  PathWalker::OnUpdate(ActorStatus::CastSkill);
}

void MonsterAI::EndCharge() {
  pre_cast_time_ = 0;
  StopEffect(cast_warning_);
}

}  // namespace game::battle

/*
 * Drives a hero through his states: he looks for enemies from his place, engages them, returns to
 * his guard position and casts skills. After Die his fire travels back to the post in Grave, then
 * he leaves the post, and Reborn builds him anew. OnEnter starts a state, OnUpdate advances it
 * each tick, and OnQuit undoes what must not outlast it. A melee hero is kept near his post
 * throughout, whereas a ranged one never chases.
 */
#include "battle/sim/actors/hero.h"
#include "battle/sim/effects/effect_controller.h"
#include "battle/sim/geometry.h"
#include "battle/sim/paths/pathfinding_center.h"
#include "battle/sim/posts.h"
#include "battle/sim/skills/skill_holder.h"
#include "battle/sim/world.h"
#include "tables/rows/skills.h"
#include "tables/static_data_center.h"

namespace game::battle {
namespace {

constexpr int32_t kGraveFireEffect = 16, kHeroDeathEffect = 5;
constexpr float kGraveFireSpeed = 200;

}  // namespace

void HeroAI::Clear() {
  ActorAIBase::Clear();
  StopEffect(grave_effect_);
  if (skillAI->skill1) skillAI->skill1->ClearSkillEffect();
}

void HeroAI::Release() {
  // Cleared before the base release, so that EndScreenEffect finds nothing to end and doesn't call
  // the world.
  in_screen_effect_ = false;
  ActorAIBase::Release();
  skillAI->ReleaseSkill();
}

void HeroAI::OnEnter(ActorStatus state) {
  using enum ActorStatus;
  ActorAIBase::OnEnter(state);
  switch (state) {
    case Born: return PlayForState(AniType::Appear);
    // While he walks on an order no melee attacker may hold him. OnQuit allows locking again.
    case Move: isMeleeCanLock = false; return RemoveMeleeAttacker();
    case CastSkill:
      if (skillAnimType == AniType::Skill1) world.PlaySound(heroSkillTemp->jineng);  // his battle cry
      return;
    case Die: return EnterDie();
    case Grave: return EnterGrave();
    case Reborn:
      // Clear ends the old life before Build begins the new one. Idle has to come before
      // StartBorn, which may set Move; the other way round his walk to the guard position would be
      // cancelled.
      Clear();
      Build();
      ChangeState(Idle);
      return StartBorn();
    default: return;
  }
}

void HeroAI::OnUpdate(ActorStatus state) {
  using enum ActorStatus;
  switch (state) {
    case Born:
      if (IsStateOver()) ChangeState(Idle);
      return;
    case Idle:
      if (invisibleFor <= 0 && world.IsFighting()) LookingForEnemy();
      return;
    case Move: return UpdateMove();
    case Assault: return UpdateAssault();
    case AssaultBack:
      // He ignores enemies until he is back, and goes to Idle only if none is found there.
      if (!MoveTo(guardPosition)) return LookTo(guardPosition);
      if (!LookingForEnemy()) ChangeState(Idle);
      return;
    case CastSkill: return UpdateCastSkill();
    case Die:
      if (stateTimer > stateDuration) ChangeState(Grave);
      return;
    case Grave: return UpdateGrave();
    default: return ActorAIBase::OnUpdate(state);
  }
}

void HeroAI::OnQuit(ActorStatus state) {
  if (state == ActorStatus::Move) isMeleeCanLock = true;
  if (state == ActorStatus::CastSkill) EndScreenEffect();
  if (state == ActorStatus::Grave) StopEffect(grave_effect_);
  ActorAIBase::OnQuit(state);
}

void HeroAI::UpdateMove() {
  // The path is kept while he can't move, so he walks on from the same point afterwards.
  if (CannotMove()) return;
  if (isMelee && !way_points_.empty()) {
    LookTo(way_points_.front());
    // The front is always the next point. Reaching the last one still returns, so Move ends on the
    // following tick.
    if (MoveTo(way_points_.front())) way_points_.erase(way_points_.begin());
    return;
  }
  if (world.IsFormation()) forward = guard_direction_;
  ChangeState(ActorStatus::Idle);
}

// He fights whoever comes near his post, and goes out to one who shoots at him from a distance and stays
// there.
bool HeroAI::IsInReach(const ActorAIBase& target) const {
  return IsTargetInMobileRange(target, towerPos) || (target.attackTarget() == this && target.StandsOff() &&
                                                     IsTargetInMobileRange(target, guardPosition));
}

bool HeroAI::CanAttack(const ActorAIBase& targetActor) const {
  return (!isMelee || IsInReach(targetActor)) && ActorAIBase::CanAttack(targetActor);
}

// Returns false and drops the target if he can't engage. Without the target in striking reach, a
// ranged hero needs it in alert range, and a melee one also needs it within his bounds and a road
// to it.
bool HeroAI::AttackOrAssault() {
  ActorAIBase& target = *atkTarget;
  bool engages = CanStrike() || (!isMelee && IsTargetInAlertRange(target, 0));
  if (!engages && IsTargetInAlertRange(target, 0) && IsInReach(target)) {
    const EmPathfindingError route = world.paths->CalculatePath(position, Flat(target.position), way_points_);
    engages = route == EmPathfindingError::success;
    // A monster that stands beside the road is out of his reach for good, so it is sent back there.
    const bool stands = target.curState == ActorStatus::Idle || target.curState == ActorStatus::Attack;
    if (route == EmPathfindingError::failed_outOfRoad && stands && target.kind == ActorKind::Monster)
      target.ChangeState(ActorStatus::MovePos);
  }
  if (engages) return ActorAIBase::AttackOrAssault();
  RemoveAttackTarget();
  return false;
}

// The present target comes first, by way of the base method, which skips the path search above.
// Otherwise he returns if he is more than GUARD_RANGE from his place, and only from there picks a
// new enemy.
void HeroAI::NextAttack() {
  if (CheckTargetAvailable(ASSAULT_MORE_RANGE)) {
    ActorAIBase::AttackOrAssault();
  } else if (SquaredGroundDistance(position, guardPosition) > GUARD_RANGE * GUARD_RANGE) {
    ChangeState(ActorStatus::AssaultBack);
  } else if (!LookingForEnemy()) {
    ChangeState(ActorStatus::Idle);
  }
}

void HeroAI::UpdateAssault() {
  if (CheckTargetAvailable(ASSAULT_MORE_RANGE)) {
    // A melee hero gives up when the target leaves his bounds, a ranged one as soon as it is out
    // of attack range. So only melee heroes get to ChaseTarget, and both kinds must face the
    // target before they attack.
    if (isMelee ? !IsInReach(*atkTarget) : !IsTargetInAttackRange()) {
      RemoveAttackTarget();
    } else if (!IsTargetInAttackRange()) {
      return ChaseTarget();
    } else if (IsTargetInAttackDirection()) {
      return ChangeState(ActorStatus::Attack);
    } else {
      return LookTo(atkTarget->position);
    }
  }
  ChangeState(isMelee ? ActorStatus::AssaultBack : ActorStatus::Idle);
}

void HeroAI::CastSkill(AniType type, SkillManager& skill) {
  const bool active = type == AniType::Skill1;
  // The active skill may break into another cast, but other skills wait until he isn't casting.
  if (!IsAlive(skill.Condition()) || (!active && IsInCastSkillState())) return;
  // Set before the state changes, because OnEnter reads it to decide on the battle cry.
  skillAnimType = type;
  ChangeState(ActorStatus::CastSkill);
  if (!active) return;
  black_screen_time_ = StaticDataCenter::GetTime(skill.skillCtrlTemp->blackTime);
  // Set after ChangeState, since leaving an earlier cast runs EndScreenEffect, which would end the
  // new effect too.
  in_screen_effect_ = true;
  world.CastSkillScreenEffects(*this, true);
}

void HeroAI::UpdateCastSkill() {
  if (CheckTargetAvailable(ATTACK_MORE_RANGE)) LookTo(atkTarget->position);
  // The cast itself stands still during the screen effect; the base update takes over once
  // black_screen_time_ has passed.
  if (!in_screen_effect_) return ActorAIBase::OnUpdate(ActorStatus::CastSkill);
  if (stateTimer > black_screen_time_) EndScreenEffect();
}

void HeroAI::EndScreenEffect() {
  // Both the timer and OnQuit come here, and the exchange makes sure that the world is told once.
  if (std::exchange(in_screen_effect_, false)) world.CastSkillScreenEffects(*this, false);
}

void HeroAI::EnterDie() {
  PlayForState(AniType::Death1);
  world.PlaySound(heroSkillTemp->siwang);  // his last cry
  Clear();
  if (skillAI->skill1) skillAI->skill1->StartSkillCD();
}

void HeroAI::EnterGrave() {
  isHidden = true;
  gravePosition = position;
  grave_effect_ = world.effects->PlayEffectRelease(kGraveFireEffect, position);
  PlayEffect(kHeroDeathEffect);
}

void HeroAI::UpdateGrave() {
  // Only the fire moves, while `position` stays where he fell. At 200 units a second, a post 500
  // away is reached in 2.5 s.
  gravePosition = MoveTowards(gravePosition, towerPos, kGraveFireSpeed * kTickSeconds);
  if (grave_effect_) grave_effect_->position = gravePosition;
  // The exact comparison relies on MoveTowards ending on the target itself and not just near it.
  if (gravePosition != towerPos) return;
  ChangeState(ActorStatus::Disappear);
  if (world.IsFighting()) world.posts->HeroOut(towerID);
}

}  // namespace game::battle

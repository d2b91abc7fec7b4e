/*
 * Moves the shots that strike several actors in turn and the effects that pulse on the spot. A
 * bounce is one effect that travels from target to target and waits after each hit, while a chain
 * leaves a segment standing and plays a new effect for the next link. Both draw their next target
 * from the candidates, and taking an actor out of that list is what keeps it from being struck
 * again too soon.
 */
#include "battle/sim/effects/effect_controller.h"
#include "battle/sim/geometry.h"
#include "battle/sim/skills/table_values.h"
#include "battle/sim/world.h"
#include "tables/rows/skills.h"
#include "tables/static_data_center.h"

namespace game::battle {

// Without a target, bounces and chains fly ahead until they meet one.
void AttackAIBase::InitSeeker() {
  if (actorTo) return Face(posTo);
  totalDistance = static_cast<float>(stage_->skillTargetTemp->castRadius);
  AimAlong(actorFrom->forward);
}

void AttackAIBase::InitBounce(float) {
  InitSeeker();
  // The first target is already being flown at, so it is left out. Without one, nobody is.
  CollectCandidates(actorTo);
}

void AttackAIBase::MoveBounce() {
  if (state == AttackState::AS_WAIT) {
    timer_ -= kTickSeconds;
    if (HasReached(0, timer_)) BounceOn();
    return;
  }
  if (!actorTo) actorTo = TakeFirstInRange(false);
  if (actorTo) posTo = actorTo->Center();
  if (!MoveToAim()) return;
  if (!actorTo) return Release();

  const SkillEffectTemplateVO& row = *stage_->skillEffectTemp;
  const float gain = stage_->Type() == SkillEffectPoint::BounceIncrease
                         ? StaticDataCenter::GetPercent(row.percentValue2)
                         : 0;
  timer_ = StaticDataCenter::GetTime(row.duration);
  state = AttackState::AS_WAIT;
  // The count is read before it rises, so a gain of 0.2 scales the hits by 1, 1.2 and 1.4.
  Hit(*actorTo, 1 + gain * static_cast<float>(count_++));
  if (IsAtLimit()) Release();
}

// Once everybody near has been hit, earlier targets may be hit again.
void AttackAIBase::BounceOn() {
  const Vec3 last = actorTo ? actorTo->position : Flat(effect_.position);
  ActorAIBase* next = GetClosestTarget(last);
  if (!next) {
    // The refill leaves out the actor just hit, so the shot does not strike it twice in a row; if
    // nobody else is near, the shot ends.
    CollectCandidates(actorTo);
    next = GetClosestTarget(last);
  }
  if (!next) return Release();
  actorTo = next;
  state = AttackState::AS_MOVE;
}

// Collects no candidates: the first segment does so in InitLightningChain, and later ones are
// handed theirs by AttackNextTarget.
void AttackAIBase::InitChain(float) { InitSeeker(); }

void AttackAIBase::InitLightningChain() {
  CollectCandidates(actorTo);
  StrikeSegment();
}

void AttackAIBase::StrikeSegment() {
  jumps_to_next_ = true;
  timer_ = StaticDataCenter::GetTime(stage_->skillEffectTemp->duration);
  if (!actorTo) return FollowChain();
  effect_.SetConnection({.actor = nullptr, .position = posFrom}, {actorTo});
  if (actorTo->IsAvailable()) Hit(*actorTo);
}

// A segment stays where it began, stretched to its target.
void AttackAIBase::FollowChain() {
  if (effect_.connection) return;
  actorTo = TakeFirstInRange(false);
  if (actorTo) {
    ++count_;
    StrikeSegment();
  } else if (MoveToAim()) {
    Release();
  }
}

void AttackAIBase::MoveChain() {
  timer_ -= kTickSeconds;
  FollowChain();
  // The exchange stands last, so the flag is spent only when the jump is due, and one strike leads
  // to one jump.
  if (!isRunning || !effect_.connection || !HasReached(0, timer_) || !std::exchange(jumps_to_next_, false))
    return;
  AttackNextTarget();
  if (effect_.duration <= 0) Release();  // nothing else would end it
}

void AttackAIBase::AttackNextTarget() {
  // Unlike in IsAtLimit, a maximum of 0 allows no further link. With 2 and a given first target,
  // segments run at counts 0, 1 and 2.
  if (!actorTo || count_ >= count_max_) return;
  ActorAIBase* next = GetClosestTarget(actorTo->position);
  if (!next) return;
  const EffectRef segment =
      effect_.world.effects->PlayEffect(stage_->showEffectId, *actorTo, EffectPlayType::FLIGHT);
  if (!segment || !segment->ShootBullet(*actorTo, next, stage_.Get())) return;
  // The candidates travel along the chain, so it never strikes an actor twice.
  AttackAIBase& link = segment->attackAI;
  link.candidates_.swap(candidates_);
  link.count_ = count_ + 1;
  link.StrikeSegment();
}

void AttackAIBase::InitGround(float) { MoveGround(); }

void AttackAIBase::MoveGround() {
  const SkillEffectTemplateVO& row = *stage_->skillEffectTemp;
  // With a delay of 0.5 and a duration of 1, the pulses fall due at 0.5, 1.5 and 2.5 seconds.
  const float due = StaticDataCenter::GetTime(stage_->startDelay) +
                    StaticDataCenter::GetTime(row.duration) * static_cast<float>(count_);
  if (!HasReached(SecondsOf(effect_.age), due)) return;
  stage_->ProcessSkillEffect();
  // The count rises before the test, so an amount of 0 still gives one pulse.
  if (++count_ >= row.amount) Release();
}

}  // namespace game::battle

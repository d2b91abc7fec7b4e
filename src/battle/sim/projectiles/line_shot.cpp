#include "battle/sim/effects/effect.h"
#include "battle/sim/geometry.h"
#include "tables/rows/skills.h"

namespace game::battle {

// Shots that fly straight on. One that penetrates hits everybody on its way; each of a fan (MultiShot) hits
// the first; a plain one follows its target.
bool AttackAIBase::Penetrates() const {
  return special_effect_ == SkillSpecialEffect::Penetrate ||
         EffectFlyType{effect_.effectTemp->flyType} == EffectFlyType::Penetrate;
}

void AttackAIBase::InitLine(float angle) {
  ActorAIBase& shooter = *actorFrom;
  if (!stage_ && Penetrates()) {  // a normal attack
    totalDistance = static_cast<float>(shooter.actorInfo.range);
    shooter.RemoveAttackTarget();
    CollectCandidates(nullptr);
  } else if (special_effect_ == SkillSpecialEffect::MultiShot ||
             special_effect_ == SkillSpecialEffect::Penetrate) {
    // The skill's own reach, if it has one.
    if (const int32_t length = stage_->skillTargetTemp->castRadius)
      totalDistance = static_cast<float>(length);
    if (stage_->Shape() == SkillRangeType::Line) shooter.RemoveAttackTarget();
    CollectCandidates(nullptr);
  }
  AimAlong(TurnByYaw(shooter.forward, angle));
}

void AttackAIBase::MoveLine() {
  if (actorTo && !Penetrates()) posTo = actorTo->Center();
  const bool arrived = MoveToAim();
  HitInPassing();
  if (!arrived || !isRunning) return;
  // Any other stage deals its damage itself, once the shot has arrived.
  if (actorTo && (!stage_ || (special_effect_ == SkillSpecialEffect::MultiShot && actorTo->IsAvailable())))
    Hit(*actorTo);
  Release();
}

void AttackAIBase::HitInPassing() {
  ActorAIBase* target = IsAtLimit() ? nullptr : TakeFirstInRange(/*fromAttacker=*/false);
  if (!target) return;
  ++count_;
  if (stage_ && stage_->PushesTargets())
    target->BeRepel(Flat(posTo - posFrom), stage_->skillEffectTemp->numberValue);
  Hit(*target);
  if (stage_ && special_effect_ != SkillSpecialEffect::Penetrate) Release();
}

}  // namespace game::battle

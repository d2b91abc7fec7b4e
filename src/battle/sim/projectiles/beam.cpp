/*
 * Runs a beam, a link between shooter and target that hits again and again while it holds.
 * InitBeam connects it and, if it points at the shooter's current attack target, sends out further
 * beams. MoveBeam then counts down to each hit and releases the beam once the shooter cannot
 * attack or the target is gone, dead or out of range.
 */
#include "battle/sim/effects/effect_controller.h"
#include "battle/sim/skills/skill_holder.h"
#include "battle/sim/skills/table_values.h"
#include "battle/sim/world.h"
#include "tables/rows/skills.h"

namespace game::battle {
namespace {

constexpr float kFirstBeamHitSeconds = 0.1f;

// Passive skills that nothing triggers shape a hero's beam.
bool ShapesBeam(const SkillManager& skill) { return skill.Condition() == SkillTriggerConditions::NonOfUse; }

}  // namespace

void AttackAIBase::InitBeam(float) {
  ActorAIBase& shooter = *actorFrom;
  timer_ = kFirstBeamHitSeconds;
  if (!actorTo) return Release();
  effect_.SetConnection({actorFrom, effect_.pointType}, {actorTo});
  // A beam at anybody else adds none, so the added ones do not multiply in turn.
  if (actorTo == shooter.atkTarget) AddExtraBeams(shooter);
}

void AttackAIBase::AddExtraBeams(ActorAIBase& shooter) {
  if (shooter.kind != ActorKind::Hero) return;
  const SkillAIBase& skills = *shooter.skillAI;
  // The mode's passive skills and those that shape the beam say how many more there are.
  skills.ForEachPassive([&](const SkillManager& skill) {
    const bool is_listed = skills.GetPassiveSkillByID(skill.SkillId()).Get() == &skill;
    // A later match overwrites the count instead of adding to it: 1 and then 3 allow three more
    // beams.
    if (skill.stages[0] && (is_listed || ShapesBeam(skill)))
      count_max_ = skill.stages[0]->skillTargetTemp->targetNum;
  });
  CollectCandidates(actorTo);
  for (int32_t i = 0; i < count_max_; ++i) {
    ActorAIBase* target = TakeFirstInRange(true);
    if (!target) return;
    if (const EffectRef beam =
            shooter.world.effects->PlayEffect(effect_.GetEffectId(), *target, EffectPlayType::FLIGHT))
      beam->ShootBullet(shooter, target, nullptr);
  }
}

void AttackAIBase::MoveBeam() {
  if (!actorFrom) return Release();
  ActorAIBase& shooter = *actorFrom;
  timer_ -= kTickSeconds;
  // The hit comes before the check of range, so one that is due still lands in the tick in which
  // the beam ends.
  if (actorTo && shooter.IsAlive() && HasReached(0, timer_)) {
    HitWithBeam(shooter, *actorTo);
    timer_ = shooter.actorInfo.attackCd;
  }
  const bool can_attack = shooter.IsAlive() && !shooter.CannotAttack();
  if (can_attack && shooter.atkTarget && actorTo && actorTo->IsAlive() && CheckInRange(*actorTo, true))
    return;

  // Or the shooter would never aim a new beam at a target that it keeps.
  if (shooter.targetID == actorTo.Id()) shooter.targetID = 0;
  if (can_attack && shooter.canUpdate && !shooter.IsInCastSkillState())
    shooter.ChangeState(ActorStatus::Assault);
  Release();
}

void AttackAIBase::HitWithBeam(ActorAIBase& shooter, ActorAIBase& target) {
  const auto skill = shooter.kind == ActorKind::Hero ? shooter.skillAI->GetPassiveSkillByIndex(0) : nullptr;
  // A first passive that shapes the beam replaces the plain hit with its own skill damage.
  if (!skill || !ShapesBeam(*skill) || !skill->stages[0]) return Hit(target);
  target.CalculateSkillDamage(shooter, *skill->stages[0], 1, true);
  shooter.skillAI->ForEachPassive([](SkillManager& passive) { passive.ForceProcessBuffOnSelf(); });
}

}  // namespace game::battle

/*
 * Runs the life of a projectile and holds what the kinds of flight share: movement, hits and the
 * choice of targets. Launch resets the state through InitAI and then runs the init step of the
 * flight, Update runs its move step, and Release stops the effect. Recycle then gives back the
 * stage and the candidates. A table of member pointers picks the steps, so the shared helpers need
 * not ask which kind of flight is calling.
 */
#include "battle/sim/projectiles/projectile.h"

#include "battle/sim/actors/hero.h"
#include "battle/sim/effects/effect_controller.h"
#include "battle/sim/geometry.h"
#include "battle/sim/world.h"
#include "tables/rows/heroes.h"
#include "tables/rows/skills.h"

namespace game::battle {
namespace {

constexpr float kArrivalDistance = 5;

}  // namespace

// The value of the flight is the index, so the rows must keep the order of the enum.
const AttackAIBase::Steps& AttackAIBase::StepsOf(Flight kind) {
  // By Flight.
  static constexpr Steps kSteps[] = {
      {&AttackAIBase::InitLine, &AttackAIBase::MoveLine, false},
      {&AttackAIBase::InitBounce, &AttackAIBase::MoveBounce, true},
      {&AttackAIBase::InitChain, &AttackAIBase::MoveChain, true},
      {&AttackAIBase::InitBeam, &AttackAIBase::MoveBeam, false},
      {&AttackAIBase::InitGround, &AttackAIBase::MoveGround, true},
  };
  return kSteps[static_cast<size_t>(kind)];
}

bool AttackAIBase::Launch(Flight kind, ActorAIBase& attackFrom, ActorAIBase* attackTo, SkillEffectAI* stage,
                          float angle) {
  // Refused before anything is touched, because the steps of these flights read the stage without
  // a check.
  if (!stage && StepsOf(kind).needsStage) return false;
  flight = kind;
  InitAI(attackFrom, attackTo, stage);
  (this->*StepsOf(kind).init)(angle);
  return true;
}

void AttackAIBase::InitAI(ActorAIBase& attackFrom, ActorAIBase* attackTo, SkillEffectAI* stage) {
  const EffectTemplateVO& row = *effect_.effectTemp;
  // A speed that is too low is replaced, not raised to the minimum: 150 becomes 2000, not 200.
  moveSpeed = static_cast<float>(row.flySpeed) >= MOVE_SPEED_MIN ? static_cast<float>(row.flySpeed)
                                                                 : MOVE_SPEED_DEFAULT;
  // A relaunch must first sign off from the old stage, or that stage would count this shot as
  // under way for ever.
  LeaveStage();
  stage_ = Shared<SkillEffectAI>(stage);
  if (stage_) ++stage_->shotsUnderWay;
  special_effect_ = stage ? stage->SpecialEffect() : SkillSpecialEffect::None;
  if (stage) {
    const EffectFlyType fly{row.flyType};
    const bool is_straight = fly == EffectFlyType::Line || fly == EffectFlyType::Penetrate;
    radius_ = is_straight ? stage->skillTargetTemp->bulletRadius : stage->skillTargetTemp->castRadius;
    count_max_ = stage->skillTargetTemp->targetNum;
  } else {
    const HeroAI* hero = attackFrom.As<HeroAI>();
    radius_ = attackFrom.actorInfo.range;
    // Anyone but a hero gets 0, which IsAtLimit takes as no limit.
    count_max_ = hero ? hero->heroTemp->extraTarget : 0;
  }
  count_ = 0;
  timer_ = 0;
  jumps_to_next_ = false;
  actorFrom = attackFrom;
  actorTo = attackTo;
  // The side is settled at launch: that of the target, or without one the side opposed to the
  // shooter.
  targets_heroes_ = attackTo ? attackTo->isCampHero : !attackFrom.isCampHero;
  posFrom = effect_.position;
  posTo = attackTo ? attackTo->Center() : posFrom;
  // Without a target this is 0, so the init step has to set a reach before it aims.
  totalDistance = Distance(posFrom, posTo);
  isRunning = true;
  state = AttackState::AS_MOVE;
}

void AttackAIBase::Update() { (this->*StepsOf(flight).move)(); }

void AttackAIBase::Release() { effect_.Stop(); }

void AttackAIBase::Recycle() {
  LeaveStage();
  effect_.world.effects->ReturnList(candidates_);
}

void AttackAIBase::LeaveStage() {
  if (stage_) --stage_->shotsUnderWay;
  // Clearing the stage makes a second call harmless, so the count drops once per launch.
  stage_ = nullptr;
}

void AttackAIBase::Face(Vec3 point) {
  // A point at the effect's own position gives no direction, and the old one is kept.
  if (const Vec3 direction = (point - effect_.position).Unit(); direction != Vec3())
    effect_.forward = direction;
}

void AttackAIBase::AimAlong(Vec3 direction) {
  // Measured from the start of the flight, so totalDistance must be set first.
  posTo = posFrom + Flat(direction) * totalDistance;
  Face(posTo);
}

bool AttackAIBase::MoveToAim() {
  Face(posTo);
  effect_.position = MoveTowards(effect_.position, posTo, moveSpeed * kTickSeconds);
  return Distance(effect_.position, posTo) < kArrivalDistance;
}

// The shot of a shooter who has left the battle does no harm.
void AttackAIBase::Hit(ActorAIBase& target, float dmgAdjust) {
  if (stage_) {
    stage_->CalculateSkillDamage(target, dmgAdjust, true);
  } else if (actorFrom) {
    target.CalculateAttackDamage(*actorFrom, effect_.GetEffectId());
  }
}

bool AttackAIBase::CheckInRange(const ActorAIBase& target, bool fromAttacker) const {
  // An attacker reaches one unit further, as it does when it chooses its targets.
  const int32_t margin = fromAttacker ? 1 : 0;
  // A radius of 100 and a collider of 20 reach 120 from the effect and 121 from the attacker.
  const auto reach = static_cast<float>(radius_ + target.actorInfo.colliderRadius + margin);
  return SquaredDistance(fromAttacker ? actorFrom->position : effect_.position, target.position) <=
         reach * reach;
}

void AttackAIBase::CollectCandidates(ActorRef except) {
  BattleWorld& world = effect_.world;
  // A list that is already held is filled again, not borrowed anew.
  if (candidates_.capacity() == 0) candidates_ = world.effects->BorrowList();
  const ActorList& side = targets_heroes_ ? world.heroList : world.monsterList;
  candidates_.clear();
  candidates_.reserve(side.capacity());
  for (ActorAIBase* actor : side) {
    if (actor->IsAvailable() && actor != except.Get()) candidates_.push_back(actor);
  }
}

// Takes the first match in list order, not the nearest. Since it leaves the list, a shot that
// passes through an actor for several ticks hits it once.
ActorAIBase* AttackAIBase::TakeFirstInRange(bool fromAttacker) {
  const auto found = std::find_if(candidates_.begin(), candidates_.end(), [&](const ActorRef& actor) {
    return actor && CheckInRange(*actor, fromAttacker) && actor->IsAvailable();
  });
  if (found == candidates_.end()) return nullptr;
  // Read before the erase, which invalidates the iterator.
  ActorAIBase* actor = found->Get();
  candidates_.erase(found);
  return actor;
}

ActorAIBase* AttackAIBase::GetClosestTarget(Vec3 to) {
  const auto reach = static_cast<float>(stage_->skillTargetTemp->castRadius);
  ActorRef closest;
  float best = std::numeric_limits<float>::max();
  for (const ActorRef& actor : candidates_) {
    if (!actor || !actor->IsAvailable() || SquaredDistance(actor->position, to) >= best) continue;
    best = SquaredDistance(actor->position, to);
    closest = actor;
  }
  // With no usable candidate, best is still the largest float and fails here too. One that is
  // merely too far stays in the list: a reach of 300 admits squares up to 90000.
  if (best > reach * reach) return nullptr;
  std::erase(candidates_, closest);
  return closest.Get();
}

}  // namespace game::battle

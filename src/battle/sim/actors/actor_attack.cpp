/*
 * Chooses whom an actor fights and carries its normal attack through to the hit. LookingForEnemy
 * keeps or finds a target and AttackOrAssault turns that into the Attack or Assault state;
 * EnterAttack then sets up the clip, and UpdateAttack strikes at its key moment through
 * PlayAttackEffect. A fight is recorded on both sides, as atkTarget here and as attackerList and
 * tauntCount on the target, so targets must be set and dropped through SetAttackTarget and
 * RemoveAttackTarget. The attack range, direction and chase methods read atkTarget unchecked and
 * need a target that is present.
 */
#include "battle/sim/actors/actor.h"
#include "battle/sim/actors/monster.h"
#include "battle/sim/effects/effect_controller.h"
#include "battle/sim/geometry.h"
#include "battle/sim/skills/skill_enums.h"
#include "battle/sim/skills/table_values.h"
#include "battle/sim/world.h"
#include "tables/rows/skills.h"

namespace game::battle {
namespace {

constexpr float kStandOffSeconds = 60;

// The test is strict, which is why the alert and attack ranges add 1: range 100 and collider
// radius 20 give a reach of 121, so a target at exactly 120 still counts.
bool IsCloserThan(Vec3 a, Vec3 b, int64_t reach) {
  const auto distance = static_cast<float>(reach);
  return SquaredDistance(a, b) < distance * distance;
}

}  // namespace

// A hero's type has a second digit, for his class.
void ActorAIBase::SetType(int32_t type, int32_t target) {
  using enum ActorType;
  targetType = target;
  // Type 23 becomes 2, while 3 stays 3. A value outside MeleePhy to RangeMag leaves isMelee and
  // attackProperty as they were.
  attackType = static_cast<ActorType>(type >= 11 ? type / 10 : type);
  if (attackType < MeleePhy || attackType > RangeMag) return;
  isMelee = attackType == MeleePhy || attackType == MeleeMag;
  attackProperty =
      attackType == MeleePhy || attackType == RangePhy ? AttackProperty::Physical : AttackProperty::Magic;
}

bool ActorAIBase::CheckCanAttackType(bool targetIsMelee) const {
  return targetType != TargetNone && targetType != (targetIsMelee ? TargetRange : TargetMelee);
}

bool ActorAIBase::IsTargetInAlertRange(const ActorAIBase& actor, int32_t moreRange) const {
  return IsCloserThan(position, actor.position,
                      int64_t{moreRange} + actorInfo.warning + actor.actorInfo.colliderRadius + 1);
}

bool ActorAIBase::IsTargetInAttackRange() const {
  return IsCloserThan(position, atkTarget->position,
                      int64_t{actorInfo.range} + atkTarget->actorInfo.colliderRadius + 1);
}

bool ActorAIBase::IsTargetInMobileRange(const ActorAIBase& actor, Vec3 center) const {
  return IsCloserThan(center, actor.position,
                      int64_t{actorInfo.mobile} + actorInfo.range + actor.actorInfo.colliderRadius);
}

// Both vectors have length 1, so their dot product is the cosine of the angle between them, and
// larger means closer to straight ahead. A target on the same spot has no direction and counts as
// faced.
bool ActorAIBase::IsTargetInAttackDirection() const {
  const Vec3 direction = Flat(atkTarget->position - position).Unit();
  return direction.SquaredLength() == 0 || direction == forward ||
         Dot(direction, forward) > world.attackAngleCos;
}

bool ActorAIBase::CanAttack(const ActorAIBase& targetActor) const {
  if (!IsTargetInAlertRange(targetActor, 0) || atkTarget || !targetActor.IsAvailable()) return false;
  if (!CheckCanAttackType(targetActor.isMelee)) return false;
  return !isMelee || (targetActor.isMeleeCanLock && targetActor.tauntCount < targetActor.actorInfo.taunt);
}

// The highest taunt comes first, then whoever already fights this actor. A melee fighter then prefers the
// nearest and, of these, the weakest; a ranged one whoever has come farthest on his road.
int64_t ActorAIBase::GetTargetPriority(const ActorAIBase& target) const {
  int64_t priority = int64_t{target.actorInfo.tauntPriority} * 10000;
  if (target.isMelee && target.attackTarget() == this) priority += 5000;
  if (isMelee) {
    // With a taunt priority of 1, a fight already on, a distance of 300 and hpPer100() at 40 this
    // is (15000 - 300) * 100 - 40 = 1469960.
    priority =
        (priority - target.GetDistanceOnPath(*this)) * 100 - TruncTo<int32_t>(target.actorInfo.hpPer100());
  } else if (const auto* monster = target.As<MonsterAI>()) {
    priority += 100 * monster->GetPercentDistance() - 10000;
  }
  return priority + (target.isBoss ? 100 : 0);
}

bool ActorAIBase::FindNewTarget() {
  ActorAIBase* choice = nullptr;
  int64_t best = 0;
  for (ActorAIBase* enemy : GetEnemyList()) {
    if (!IsTargetInAlertRange(*enemy, 0) || !CanAttack(*enemy)) continue;
    const int64_t priority = GetTargetPriority(*enemy);
    // The first candidate is taken whatever its priority, which may be negative; a tie keeps the
    // earlier one in the list.
    if (choice && priority <= best) continue;
    choice = enemy;
    best = priority;
  }
  if (!choice) return false;
  SetAttackTarget(*choice);
  if (choice->CanAttack(*this)) choice->SetAttackTarget(*this);
  return true;
}

// A false result has a side effect: the target has been dropped, so atkTarget must not be used
// after it.
bool ActorAIBase::CheckTargetAvailable(int32_t moreRange) {
  if (atkTarget && atkTarget->IsAvailable() &&
      (IsTargetInAlertRange(*atkTarget, moreRange) || (is_challenged_ && CanWalkTo(*atkTarget))))
    return true;
  RemoveAttackTarget();
  return false;
}

bool ActorAIBase::LookingForEnemy() {
  return targetType != TargetNone && (CheckTargetAvailable(ASSAULT_MORE_RANGE) || FindNewTarget()) &&
         AttackOrAssault();
}

bool ActorAIBase::StandsOff() const {
  return sameTargetTimer > kStandOffSeconds &&
         std::ranges::all_of(attackerList, [&](ActorRef attacker) { return attacker == atkTarget; });
}

void ActorAIBase::SetAttackTarget(ActorAIBase& actor) {
  // Setting the same target again must not restart its timer and counters or list this actor
  // twice.
  if (attackTarget() == &actor) return;
  RemoveAttackTarget();
  atkTarget = actor;
  holds_melee_lock_ = isMelee && actor.isMelee;
  actor.tauntCount += holds_melee_lock_;
  actor.attackerList.push_back(this);
}

void ActorAIBase::FreeSlot() {
  if (atkTarget && posingData.id != 0) atkTarget->dataList.Remove(posingData);
  posingData = {};
}

void ActorAIBase::RemoveAttackTarget() {
  // Asks for the id, not the pointer: a target that is gone gives null below, yet this actor's own
  // fields still have to be reset. FreeSlot comes before the reset because it reads atkTarget.
  if (atkTarget.Id() == 0) return;
  FreeSlot();
  if (ActorAIBase* target = attackTarget()) {
    target->tauntCount -= holds_melee_lock_;
    std::erase(target->attackerList, ActorRef(this));
  }
  atkTarget = nullptr;
  is_challenged_ = false;
  sameTargetTimer = 0;
  sameTargetAtkCounter = 0;
  targetID = 0;
}

void ActorAIBase::ClearAttacker() {
  RemoveAttackTarget();
  // Each RemoveAttackTarget erases its entry from this very list. Going backwards keeps the lower
  // indices valid, and the copied reference outlives the erased element.
  for (size_t i = attackerList.size(); i-- > 0;) {
    if (const ActorRef attacker = attackerList[i]) attacker->RemoveAttackTarget();
  }
  attackerList.clear();
  tauntCount = 0;
}

void ActorAIBase::RemoveMeleeAttacker() {
  RemoveAttackTarget();
  for (size_t i = attackerList.size(); i-- > 0;) {
    if (const ActorRef attacker = attackerList[i]; attacker && attacker->isMelee)
      attacker->RemoveAttackTarget();
  }
}

bool ActorAIBase::IsAttackInCD() const { return !HasReached(0, attackCdTimer); }

bool ActorAIBase::AttackOrAssault() {
  ChangeState(CanStrike() ? ActorStatus::Attack : ActorStatus::Assault);
  return true;
}

void ActorAIBase::NextAttack() {
  if (CheckTargetAvailable(ASSAULT_MORE_RANGE)) {
    ActorAIBase::AttackOrAssault();
  } else if (!LookingForEnemy()) {
    ChangeState(ActorStatus::AssaultBack);
  }
}

void ActorAIBase::ChaseTarget() {
  MoveTo(Flat(atkTarget->position));  // one that was knocked up is awaited below
  LookTo(atkTarget->position);
}

void ActorAIBase::EnterAttack() {
  if (preState != ActorStatus::Attack && preState != ActorStatus::AttackIdle) attack_index_ = 0;
  // A passive skill that fires takes the place of the normal attack, yet the cooldown starts all
  // the same. If the state is still Attack, the clip plays without a blow: attackCasted is already
  // true, so UpdateAttack does not strike.
  if (!Offer(SkillTriggerConditions::OnAttack)) return PrepareNormalAttack();
  attackCdTimer = actorInfo.attackCd;
  if (curState != ActorStatus::Attack) return;
  stateDuration = actorAnim.PlayAniInTime(AniType::Attack1, actorInfo.attackCd);
  attackEffects = 0;
  attackCasted = true;
}

void ActorAIBase::PrepareNormalAttack() {
  constexpr AniType kAttackClips[] = {AniType::Attack1, AniType::Attack2, AniType::Attack3};
  const int32_t index = attack_index_;
  stateDuration = actorAnim.PlayAniInTime(kAttackClips[index], actorInfo.attackCd);
  // A key time beyond the end of the clip is pulled back to it, so that the hit is not lost: 0.8
  // in a clip of 0.5 seconds strikes at 0.5.
  attackKeyframeTime = std::min(keyTimes[index], stateDuration);
  attackEffects = attackEffectIds[index];
  // Key times of 0.3, 0.4 and 0 give the clips 0, 1, 0, 1 and so on.
  attack_index_ = index < 2 && keyTimes[index + 1] > 0 ? index + 1 : 0;
  if (attackEffects > 0) PlayEffect(attackEffects);
  attackCasted = false;
  attackCdTimer = actorInfo.attackCd;
}

void ActorAIBase::UpdateAttack() {
  if (atkTarget) {
    LookTo(atkTarget->position);
    // Strikes once per attack and before the test for the end below, so a key time equal to the
    // duration still hits. The wide extra range lets a started blow reach a target that has moved
    // off.
    if (!attackCasted && HasReached(stateTimer, attackKeyframeTime) &&
        CheckTargetAvailable(ATTACK_MORE_RANGE)) {
      attackCasted = true;
      PlayAttackEffect();
    }
  }
  // The hit may have brought a counter attack, a skill or death.
  if (curState != ActorStatus::Attack || !HasReached(stateTimer, stateDuration)) return;
  if (!IsAttackInCD()) return NextAttack();
  ChangeState(ActorStatus::AttackIdle);
}

void ActorAIBase::PlayAttackEffect() {
  world.PlaySound(soundAttack);
  ActorAIBase& target = *atkTarget;
  if (attackEffects > 0) {
    const auto row = EffectTemplateVODataCenter::GetTemplateVO(attackEffects, true);
    const bool is_laser = row && static_cast<EffectFlyType>(row->flyType) == EffectFlyType::Laser;
    // A laser already on this target neither shoots nor hurts again here. RemoveAttackTarget
    // resets targetID, so a newly taken target gets a fresh shot.
    if (is_laser && std::exchange(targetID, target.Id()) == target.Id()) return;
    if (const EffectRef bullet = world.effects->PlayEffect(attackEffects, *this, EffectPlayType::FLIGHT)) {
      bullet->ShootBullet(*this, &target, nullptr);
      return;
    }
    world.effects->PlayEffectPlace(attackEffects, target.position);
  }
  target.CalculateAttackDamage(*this, attackEffects);
}

}  // namespace game::battle

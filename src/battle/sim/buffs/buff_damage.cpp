/*
 * Works out what an actor's buffs do around a hit: they change its damage, heal from it, strike
 * back or pass it on. Each method goes through the manager's own buffs, so the caller picks whose
 * manager to ask and in which order. The Modify methods change the damage buff by buff, each on
 * the result of the one before, whereas IncreaseHurt and the Reduce methods add the shares up
 * first and apply the sum once.
 */
#include "battle/sim/actors/hero.h"
#include "battle/sim/buffs/buff.h"
#include "battle/sim/buffs/buff_manager.h"
#include "battle/sim/geometry.h"
#include "battle/sim/skills/table_values.h"
#include "battle/sim/world.h"
#include "tables/rows/heroes.h"
#include "tables/rows/skills.h"
#include "tables/static_data_center.h"

namespace game::battle {
namespace {

// The codes of `auraTarget` in a damage transfer.
enum class TransferTo : int32_t { Friends = 1, Enemies, Target, Attacker };

void HealFromDamage(ActorAIBase& actor, int32_t amount) {
  // A dead actor or one under ForbiddenTherapy gets neither the hit points nor the event.
  if (!actor.IsAlive() || actor.buffManager.StackCount(BuffType::ForbiddenTherapy)) return;
  actor.Cure(amount);
  actor.world.Emit({.kind = EventKind::Cure, .actor = actor.Id(), .value = amount, .position = actor.Head()});
}

// The share by which a buff changes a hit. `percentValue` serves normal attacks and skills of table type 4,
// `numberValue` skills of type 3.
float DamageTakenShare(const BuffInfo& buff, const SkillEffectAI* stage) {
  // A null stage is a normal attack; a skill type other than 3 and 4 gets no change.
  if (!stage || stage->skillTemp->skillType == 4) return buff.GetPercent();
  return stage->skillTemp->skillType == 3 ? buff.LayeredPercent(buff.buffTempVO->numberValue) : 0;
}

}  // namespace

template <class Share>
float BuffManager::SumOf(BuffType type, Share share) const {
  float sum = 0;
  for (const BuffInfo* buff : buffs_) {
    // std::invoke takes both a lambda and a member function such as &BuffInfo::GetPercent.
    if (buff->Type() == type) sum += std::invoke(share, *buff);
  }
  return sum;
}

void BuffManager::CheckCounterAttack(ActorAIBase& actor, float damage, AttackProperty attackProperty) {
  const Ptr<BuffInfo> buff = Find(BuffType::CounterAttack);
  // The property must match exactly: a buff for Physical does not answer a Magic hit.
  if (buff && AttackProperty{buff->buffTempVO->attribute} == attackProperty)
    actor.CalculateBuffDamage(*buff, buff->GetPercentValue(damage));
}

void BuffManager::HealFromHit(float damage, ActorAIBase* actorFrom, ActorAIBase& actorTo, BuffType buffType) {
  const Ptr<BuffInfo> buff = Find(buffType);
  if (!buff) return;
  const SkillBuffTemplateVO& row = *buff->buffTempVO;
  // Truncated and never negative: a share of 0.1 turns 57.8 damage into 5.
  const auto amount = std::max(TruncTo<int32_t>(StaticDataCenter::GetPercent(row.percentValue) * damage), 0);
  const auto heal_near = [&, radius = static_cast<float>(row.auraRadius)](const ActorList& actors) {
    for (ActorAIBase* actor : actors) {
      // The circle lies around actorTo for both lists, friends and enemies.
      if (SquaredDistance(actor->position, actorTo.position) <= radius * radius)
        HealFromDamage(*actor, amount);
    }
  };
  switch (TransferTo{row.auraTarget}) {
    case TransferTo::Friends: heal_near(actorTo.GetFriendList()); break;
    case TransferTo::Enemies: heal_near(actorTo.GetEnemyList()); break;
    case TransferTo::Target: HealFromDamage(actorTo, amount); break;
    case TransferTo::Attacker:
      if (actorFrom) HealFromDamage(*actorFrom, amount);
      break;
  }
}

// Applies to attackers nearer than half their reach.
float BuffManager::ModifyHurtByRange(const ActorAIBase& actorFrom, const ActorAIBase& actorTo,
                                     float damage) const {
  // Range 5 and colliderRadius 1 give 3.5; an attacker at exactly that distance is no longer near.
  const float near = static_cast<float>(actorFrom.actorInfo.range + actorTo.actorInfo.colliderRadius + 1) / 2;
  if (SquaredDistance(actorFrom.position, actorTo.position) >= near * near) return damage;
  for (const BuffInfo* buff : buffs_) {
    if (buff->Type() == BuffType::AttackRangeChangeDamage) damage = buff->GetModifyPercentValue(damage);
  }
  return damage;
}

float BuffManager::ModifyHurt(AttackProperty attackProperty, float damage) const {
  if (attackProperty == AttackProperty::Real) return damage;
  for (const BuffInfo* buff : buffs_) {
    const bool applies =
        buff->Type() == BuffType::DamAddition ||
        (buff->Type() == BuffType::PhyAddition && attackProperty == AttackProperty::Physical) ||
        (buff->Type() == BuffType::MagAddition && attackProperty == AttackProperty::Magic);
    // The order of buffs_ matters: 100 with +50% and then +10 becomes 160, the other way round
    // 165.
    if (applies) damage = buff->GetModifyPercentValue(damage);
  }
  return damage;
}

float BuffManager::IncreaseHurt(float damage, const SkillEffectAI* skillEffAI) const {
  // Shares add up: two of 0.2 turn 100 into 140, not 144.
  return damage + damage * SumOf(BuffType::IncreaseDamageTaken,
                                 [&](const BuffInfo& buff) { return DamageTakenShare(buff, skillEffAI); });
}

float BuffManager::ReduceHurt(float damage, const SkillEffectAI* skillEffAI) const {
  // Two shares of 0.3 leave 40 of 100, where multiplying would leave 49.
  return damage - damage * SumOf(BuffType::ReduceDamageTaken,
                                 [&](const BuffInfo& buff) { return DamageTakenShare(buff, skillEffAI); });
}

float BuffManager::ReduceHurtByHeroType(float damage, const ActorAIBase& attackFrom) const {
  const HeroAI* hero = attackFrom.As<HeroAI>();
  return damage - damage * SumOf(BuffType::ReduceDamageByHeroType, [&](const BuffInfo& buff) {
                    // extendParam lists hero types, split by commas; a hit from an actor that is
                    // no hero is not reduced.
                    const bool applies =
                        hero && CountId(buff.buffTempVO->extendParam, hero->heroTemp->heroType, ',') > 0;
                    return applies ? buff.GetPercent() : 0;
                  });
}

float BuffManager::ReduceHurtByRange(float damage) const {
  return damage - damage * SumOf(BuffType::ReduceDamageByRange, &BuffInfo::GetPercent);
}

void BuffManager::TransportDamageToConnection(float damage) {
  // One link at most is used, so the damage is passed on once, however many Connection buffs the
  // actor has.
  if (const Ptr<BuffInfo> link = Find(BuffType::Connection)) link->TransportDmg(damage);
}

}  // namespace game::battle

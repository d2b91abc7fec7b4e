/*
 * Decides whether an event fires a passive skill and whether a later stage of a skill may run.
 * Both questions pack the skill, its owner, the trigger row and the event's value into an Offered,
 * and PassesTrigger looks up the row's condition in a table of tests. The two tables differ, and
 * so does what happens to a condition they lack: a passive skill rolls its cast rate, a stage is
 * refused with a warning. A passive skill that passes is counted and marked with the tick, which
 * later checks read.
 */
#include "battle/sim/buffs/buff_manager.h"
#include "battle/sim/skills/skill.h"
#include "battle/sim/world.h"
#include "tables/rows/skills.h"
#include "tables/static_data_center.h"

namespace game::battle {
namespace {

// An event offered to one trigger row.
struct Offered {
  SkillManager& skill;
  ActorAIBase& owner;
  const SkillTriggerTemplateVO& row;
  int32_t param;

  bool Draws(int32_t chance) const {
    return owner.world.random.Ratio() <= StaticDataCenter::GetPercent(chance);
  }
  // The comparison is strict: at a share of 50 percent and 1000 maximum health, 499 is weak and
  // 500 is not. Multiplying instead of dividing also copes with a maximum of 0, which is never
  // weak at 0 health.
  bool IsWeak(const ActorAIBase& actor) const {
    const ActorInfo& info = actor.actorInfo;
    return static_cast<float>(info.curHp) <
           StaticDataCenter::GetPercent(row.parameter) * static_cast<float>(info.maxHp);
  }
};

bool RollsCastRate(const Offered& o) { return o.owner.world.Happens(o.skill.skillCastRate); }
bool ReachesParameter(const Offered& o) { return o.param >= o.row.parameter; }
bool EqualsParameter(const Offered& o) { return o.param == o.row.parameter; }
bool OwnerIsWeak(const Offered& o) { return o.IsWeak(o.owner); }

bool TargetIsWeak(const Offered& o) {
  const ActorAIBase* target = o.owner.attackTarget();
  return target && target->IsAvailable() && o.IsWeak(*target);
}

// The search radius comes from the skill's first stage, so a skill without one cannot fire on this
// condition.
bool FriendIsHurt(const Offered& o) {
  if (!o.skill.stages[0]) return false;
  const auto radius = static_cast<float>(o.skill.stages[0]->skillTargetTemp->castRadius);
  BattleWorld& world = o.owner.world;
  return world.PlacesOf(o.owner.isCampHero).AnyHurtAround(world.tick, o.owner.position, radius, world.wounds);
}

bool IsNthAttack(const Offered& o) {
  // A parameter of 3 fires at attacks 3, 6 and 9. The tests for 0 keep a count of 0 from passing
  // as a multiple and avoid a division by 0.
  return o.param != 0 && o.row.parameter != 0 && o.param % o.row.parameter == 0;
}

// The parameter is a share of the path in ten-thousandths, the event's value one in percent.
bool IsPathStep(const Offered& o) {
  // A parameter of 2500 gives a step of 25, which fires at 0, 25, 50, 75 and 100 percent. Below
  // 100 the step is 0, and the skill fires at the start of the path alone.
  const int32_t step = o.row.parameter / 100;
  return step == 0 ? o.param == 0 : o.param % step == 0;
}

// The interval is cut to whole seconds, and a failed draw uses it up too.
bool IntervalIsOver(const Offered& o) {
  // An increase of 2500 gives the ticks of 2 seconds, because the division comes first.
  const int32_t interval = o.row.increase / 1000 * kTicksPerSecond;
  if (o.skill.intervalTicks < interval) return false;
  // Taking off one interval, not resetting to 0, carries surplus ticks over to the next one.
  o.skill.intervalTicks -= interval;
  return o.Draws(o.row.parameter);
}

struct TriggerRule {
  SkillTriggerConditions condition;
  bool (*test)(const Offered&);
};

// Every other condition rolls the cast rate. A skill for little health fires once in a life.
constexpr TriggerRule kPassiveTriggers[] = {
    {SkillTriggerConditions::OnAttack,
     [](const Offered& o) { return o.Draws(o.skill.skillCastRate + o.owner.world.values.passiveSkillRate); }},
    {SkillTriggerConditions::BeHpPercent,
     [](const Offered& o) { return o.skill.triggerCount == 0 && TargetIsWeak(o); }},
    {SkillTriggerConditions::OnHppercent,
     [](const Offered& o) { return o.skill.triggerCount == 0 && OwnerIsWeak(o); }},
    {SkillTriggerConditions::OnDie, [](const Offered&) { return true; }},
    {SkillTriggerConditions::OnKill, ReachesParameter},
    {SkillTriggerConditions::OnAttackCount, IsNthAttack},
    {SkillTriggerConditions::OnSomeOneHpNotEnough, FriendIsHurt},
    {SkillTriggerConditions::OnCastSkill, EqualsParameter},
    {SkillTriggerConditions::OnPathPercent, IsPathStep},
    {SkillTriggerConditions::BeforeSkill, EqualsParameter},
    {SkillTriggerConditions::AttackTime, ReachesParameter},
    {SkillTriggerConditions::AttackCount, ReachesParameter},
    {SkillTriggerConditions::CalcBuffCount, ReachesParameter},
    {SkillTriggerConditions::RemoveBuffCount, ReachesParameter},
    {SkillTriggerConditions::OnManaMoreThan, ReachesParameter},
    {SkillTriggerConditions::IntervalSecond, IntervalIsOver},
};

// What a later stage of a skill may depend on.
constexpr TriggerRule kStageTriggers[] = {
    {SkillTriggerConditions::OnHppercent, OwnerIsWeak},
    {SkillTriggerConditions::BeHpPercent, TargetIsWeak},
    {SkillTriggerConditions::OnSomeOneHpNotEnough, FriendIsHurt},
    {SkillTriggerConditions::OnCastSkill, RollsCastRate},
};

// The fallback for stages: a condition outside their table is a mistake in the data, so it is
// logged and the stage does not run.
bool RejectsStageTrigger(const Offered& o) {
  LogWarning("Illegal Value: condition=", o.row.condition, ", triggerId=", o.row.triggerId,
             " in skillId=", o.skill.SkillId());
  return false;
}

bool PassesTrigger(std::span<const TriggerRule> rules, bool (*otherwise)(const Offered&),
                   const Offered& offered) {
  // The row's condition picks the test, and the first match decides.
  for (const TriggerRule& rule : rules) {
    if (rule.condition == SkillTriggerConditions{offered.row.condition}) return rule.test(offered);
  }
  return otherwise(offered);
}

}  // namespace

SkillTriggerConditions SkillManager::Condition() const {
  return skillTriggerTemp ? SkillTriggerConditions{skillTriggerTemp->condition}
                          : SkillTriggerConditions::Always;
}

// Puts the rate back to the row's value, dropping any change made to it since.
void SkillManager::RestoreSkillCastRate() {
  skillCastRate = skillTriggerTemp ? skillTriggerTemp->parameter : 0;
}

bool SkillManager::CheckPassiveSkillTrigger(SkillTriggerConditions curTriggerType, int32_t param) {
  // These tests come before the trigger rule because a rule may draw a random number or use up an
  // interval. A skill that is cooling down or banned thus keeps its collected ticks.
  if (!skillTriggerTemp || curTriggerType != Condition() || CDTime > 0 || !myActor) return false;
  const int32_t tick = myActor->world.tick;
  // A skill fires once per tick at most, even if its own effect raises the same event again.
  if (triggerFrameCount == tick || myActor->buffManager.StackCount(BuffType::BanSkill)) return false;
  if (!PassesTrigger(kPassiveTriggers, RollsCastRate, {*this, *myActor, *skillTriggerTemp, param}))
    return false;
  // Counted only after the rule has passed, since the health rules read triggerCount to fire once
  // in a life.
  ++triggerCount;
  triggerFrameCount = tick;
  return true;
}

// An id of 0 means the stage has no condition; an id without a row refuses it. No count or tick is
// stored here, so a health condition can pass again at each cast, unlike the one for passive
// skills.
bool SkillManager::CheckSkillEffectTrigger(int32_t triggerId) {
  if (triggerId == 0) return true;
  const auto row = SkillTriggerTemplateVODataCenter::GetTemplateVO(triggerId, true);
  return row && myActor && PassesTrigger(kStageTriggers, RejectsStageTrigger, {*this, *myActor, *row, 0});
}

}  // namespace game::battle

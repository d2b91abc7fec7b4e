/*
 * Works out, on the target, what normal hits, skill hits, buff damage and cures do to its hit
 * points. Normal and skill hits pass the attacker's figure through the target's buffs, roll block
 * or crit in RollHit and reach Hurt through Deal; buff damage skips the rolls and calls Hurt
 * directly. Hurt takes the hit points and starts the death, so the numbers, reports and passive
 * triggers that follow it may run on a dead actor. The rolls share world.random, so a changed
 * order of draws changes later results.
 */
#include "battle/sim/actors/actor.h"
#include "battle/sim/actors/hero.h"
#include "battle/sim/buffs/buff.h"
#include "battle/sim/buffs/buff_manager.h"
#include "battle/sim/effects/effect_controller.h"
#include "battle/sim/saturate.h"
#include "battle/sim/skills/modifiers.h"
#include "battle/sim/skills/skill_stage.h"
#include "battle/sim/skills/table_values.h"
#include "battle/sim/world.h"
#include "enums/battle.h"
#include "protocol/war.h"
#include "tables/rows/base.h"
#include "tables/rows/skills.h"
#include "tables/static_data_center.h"

namespace game::battle {
namespace {

using Trigger = SkillTriggerConditions;

constexpr int32_t kDefaultHitEffect = 1, kDefaultHealEffect = 2;
constexpr int32_t kImmortalHero = 100001;  // keeps one hit point
// Chances are in parts of 10000, so 2500 means about one in four.
constexpr int32_t kLuckPerSuccess = 10000, kSureLuck = 20000;

float NotNegative(float damage) { return std::max(damage, 0.0f); }

// The result is at least 1: 50 damage with 10 real damage against 100 avoided gives -40 and
// becomes 1. The 64-bit difference cannot overflow.
float WithRealDamage(float damage, const ActorInfo& from, const ActorInfo& to) {
  return std::max(damage + static_cast<float>(int64_t{from.realDamage} - to.realAvoid), 1.0f);
}

float CritFactor(const ActorInfo& info) { return 1 + StaticDataCenter::GetPercent(info.critDamage); }

int32_t ChanceAgainst(int32_t chance, int32_t rate) { return Saturate<int32_t>(int64_t{chance} - rate); }

}  // namespace

// Luck evens the draws out: a success is paid off by failures, and a long run of failures forces one.
bool ActorAIBase::RollWithLuck(int32_t probability, int32_t max, int32_t& luck) {
  if (probability < 0) return false;
  const int32_t chance = std::min(max, probability);
  // With a chance of 2500, a success on the first try leaves luck at 2500 - 10000 = -7500, so the
  // next two tries fail without a draw and the third, at 0, may succeed again. Eight failures from
  // 0 bring luck to 20000, and the ninth try, at 22500, is a sure success.
  CountUp(luck, chance);
  const bool success = luck > kSureLuck || (luck >= 0 && world.random.Int(0, kLuckPerSuccess) < chance);
  if (success) luck -= kLuckPerSuccess;
  return success;
}

bool ActorAIBase::RollDodge(int32_t rate) {
  return RollWithLuck(ChanceAgainst(actorInfo.dodge, rate), world.constants.dodge, dodge_luck_);
}

bool ActorAIBase::RollParry(int32_t rate) {
  return RollWithLuck(ChanceAgainst(actorInfo.block, rate), world.constants.parryChance, parry_luck_);
}

bool ActorAIBase::RollCrit(int32_t rate) {
  // A promised crit is used up here and costs neither a draw nor luck.
  return std::exchange(isNextHitCritical, false) ||
         RollWithLuck(ChanceAgainst(actorInfo.crit, rate), world.constants.critChance, crit_luck_);
}

// Shots that are still flying when the battle ends change nothing.
bool ActorAIBase::CanBeHit() const { return IsAlive() && !world.IsEnd(); }

bool ActorAIBase::Dodges(ActorAIBase& attackFrom) {
  if (!RollDodge(attackFrom.actorInfo.hit)) return false;
  if (report) {
    // A dodged hit still counts as a hit on both sides. It does not get as far as ReportNormalHit,
    // so nothing is counted twice.
    CountUp(report->beHitCount);
    CountUp(report->dodgeCount);
  }
  if (attackFrom.report) {
    CountUp(attackFrom.report->hitCount);
    CountUp(attackFrom.report->beDodgeCount);
  }
  world.Emit({.kind = EventKind::Dodge, .actor = Id(), .other = attackFrom.Id(), .position = Head()});
  Offer(Trigger::OnDodge);
  attackFrom.Offer(Trigger::BeDodge);
  return true;
}

// Clamps before every step so that a reduction past zero cannot reach the next one as negative
// damage. The stage is null for normal hits.
float ActorAIBase::TakeThroughBuffs(float damage, AttackProperty property, SkillEffectAI* stage) {
  damage = buffManager.ModifyHurt(property, NotNegative(damage));
  damage = buffManager.IncreaseHurt(NotNegative(damage), stage);
  damage = buffManager.ReduceHurt(NotNegative(damage), stage);
  return NotNegative(buffManager.ReduceHurtByRange(NotNegative(damage)));
}

// The steps that normal and skill hits share: block or crit, real damage, and the buffs that pass damage on.
ActorAIBase::Hit ActorAIBase::RollHit(ActorAIBase& attackFrom, float damage) {
  Hit hit{WithRealDamage(damage, attackFrom.actorInfo, actorInfo)};
  // Block goes first and rules out a crit, and a blocked hit leaves the attacker's crit luck and
  // promised crit unspent. Real damage came in after the reducing buffs, so they do not lower it,
  // but these factors scale it too: 100 becomes 150 at a crit factor of 1.5.
  hit.isParry = RollParry(attackFrom.actorInfo.rudov);
  hit.isCrit = !hit.isParry && attackFrom.RollCrit(actorInfo.tenacity);
  if (hit.isCrit) hit.damage *= CritFactor(attackFrom.actorInfo);
  if (hit.isParry) hit.damage *= StaticDataCenter::GetPercent(actorInfo.blockValue);
  buffManager.HealFromHit(hit.damage, &attackFrom, *this, BuffType::BeDamageTransform);
  buffManager.TransportDamageToConnection(hit.damage);
  return hit;
}

// What the attacker regains is a share of all that the hit does.
void ActorAIBase::Deal(ActorAIBase& attackFrom, float damage) {
  attackFrom.buffManager.HealFromHit(damage, &attackFrom, *this, BuffType::DamageTransform);
  Hurt(&attackFrom, damage);
}

int32_t ActorAIBase::CalculateAttackDamage(ActorAIBase& attackFrom, int32_t hitEffectId) {
  if (!CanBeHit()) {
    PlayHitEffect(hitEffectId, true);
    return 0;
  }
  // Order matters: an Invincible buff absorbs the hit before the dodge is rolled, so no dodge luck
  // is spent. In neither case is lastAttackFrom set or the attacker's attack counters raised.
  if (buffManager.ConsumeOneBuff(BuffType::Invincible) || Dodges(attackFrom)) return 0;
  lastAttackFrom = attackFrom;
  float damage =
      NotNegative(buffManager.ReduceHurtByHeroType(NotNegative(attackFrom.AttackDamage(*this)), attackFrom));
  damage = buffManager.ModifyHurtByRange(attackFrom, *this, damage);
  damage = TakeThroughBuffs(damage, attackFrom.attackProperty, nullptr);
  const Hit hit = RollHit(attackFrom, damage);
  Deal(attackFrom, hit.damage);

  const auto dealt = TruncTo<int32_t>(hit.damage);
  ShowDamageNumber(dealt, hit.isCrit, hit.isParry, &attackFrom);
  PlayHitEffect(hitEffectId, true);
  ReportNormalHit(attackFrom, hit, dealt);
  CheckPassiveTriggerAfterHurt(&attackFrom, hit, SkillType::Normal);
  buffManager.CheckCounterAttack(attackFrom, hit.damage, attackProperty);
  // The first counter goes back to 0 when the attacker drops its target; the second is not touched
  // by that.
  ++attackFrom.sameTargetAtkCounter;
  ++attackFrom.attackCounter;
  attackFrom.Offer(Trigger::AttackCount, attackFrom.sameTargetAtkCounter);
  attackFrom.Offer(Trigger::OnAttackCount, attackFrom.attackCounter);
  return dealt;
}

int32_t ActorAIBase::CalculateSkillDamage(ActorAIBase& attackFrom, SkillEffectAI& stage, float dmgAdjust,
                                          bool playEffect) {
  if (!CanBeHit()) {
    PlayHitEffect(stage.showEffectId, playEffect);
    return 0;
  }
  // Skill hits roll no dodge, in contrast to normal ones, but an Invincible buff still absorbs
  // them.
  if (buffManager.ConsumeOneBuff(BuffType::Invincible)) return 0;
  lastAttackFrom = attackFrom;
  const SkillEffectTemplateVO& row = *stage.skillEffectTemp;
  float damage = NotNegative(buffManager.ReduceHurtByHeroType(NotNegative(stage.GetDamage()), attackFrom));
  if (stage.Type() == SkillEffectPoint::HpConvertDmg) damage = stage.GetDamageBySkillEffect(damage);
  damage = buffManager.ModifyHurtByRange(attackFrom, *this, damage);
  // Adds a share per stack: 200 damage, a share of 0.1 and 3 stacks give 200 + 60 = 260. Without a
  // listed buff the count is 0 and nothing is added.
  damage += StaticDataCenter::GetPercent(row.extraEffect) * damage *
            static_cast<float>(StackCountOfFirst(row.targetBuffId));
  Hit hit = RollHit(attackFrom, TakeThroughBuffs(damage, stage.attackProperty, &stage));

  const bool by_hero = attackFrom.kind == ActorKind::Hero;
  if (by_hero && world.setup.battleType == BattleType::ELITE_BATTLE && !stage.eliteIgnoreCalc) {
    const auto type = stage.skillType == SkillType::Passive ? PVEEffectType::PVEET_PassiveSkillDamage
                                                            : PVEEffectType::PVEET_ActiveSkillDamage;
    hit.damage = static_cast<float>(world.modifiers->GetModifyValue(TruncTo<int32_t>(hit.damage), type));
  }
  // Comes before Deal because ShowsSkillHit asks for the attacker's target, which a killing hit
  // could change.
  PlayHitEffect(stage.showEffectId, playEffect && ShowsSkillHit(attackFrom, stage));
  // Cuts to a whole number so that healing, hurt and reports agree: 105 * 0.5 gives 52. The
  // minimum of 1 was applied earlier, so a small dmgAdjust can bring the hit to 0.
  hit.damage = std::trunc(hit.damage * dmgAdjust);
  Deal(attackFrom, hit.damage);

  const auto dealt = TruncTo<int32_t>(hit.damage);
  ShowDamageNumber(dealt, hit.isCrit, hit.isParry, &attackFrom);
  ReportBeSkill(hit.isCrit, dealt);
  stage.ReportHit(hit.isCrit, hit.isParry, dealt);
  CheckPassiveTriggerAfterHurt(&attackFrom, hit, stage.skillType);
  buffManager.CheckCounterAttack(attackFrom, hit.damage, static_cast<AttackProperty>(row.attribute));
  if (by_hero && stage.asNormalAttack) attackFrom.CountAsNormalAttack(stage);
  return dealt;
}

// An area around a hero's target shows its hit on that target only.
bool ActorAIBase::ShowsSkillHit(const ActorAIBase& attackFrom, const SkillEffectAI& stage) const {
  if (attackFrom.kind != ActorKind::Hero || !stage.skillTargetTemp || attackFrom.attackTarget() == this)
    return true;
  const bool around_target =
      stage.Center() == SkillRangeCenter::target || stage.Center() == SkillRangeCenter::targetGround;
  return !around_target || stage.SpecialEffect() != SkillSpecialEffect::None;
}

void ActorAIBase::CountAsNormalAttack(SkillEffectAI& stage) {
  ++sameTargetAtkCounter;
  // Clearing calcAttack lets a stage raise attackCounter once: an area hit on three actors adds 3
  // to sameTargetAtkCounter but 1 to attackCounter.
  if (std::exchange(stage.calcAttack, false)) Offer(Trigger::OnAttackCount, ++attackCounter);
  Offer(Trigger::AttackCount, sameTargetAtkCounter);
}

int32_t ActorAIBase::CalculateBuffDamage(BuffInfo& buffInfo, float damage) {
  if (!CanBeHit()) return 0;
  // The carrier's death ends the buff, so what is needed of it is read first.
  ActorAIBase* caster = buffInfo.Caster();
  const int32_t effect = buffInfo.buffTempVO->showId;
  // Buff damage meets no Invincible, dodge, block, crit or reducing buff. Real damage still
  // applies, and it is taken from CasterInfo() because the caster itself may be null.
  damage = WithRealDamage(damage, buffInfo.CasterInfo(), actorInfo);
  buffManager.HealFromHit(damage, caster, *this, BuffType::BeDamageTransform);
  const auto dealt = TruncTo<int32_t>(damage);
  buffInfo.ReportHit(dealt);
  Hurt(caster, damage);
  ShowDamageNumber(dealt, false, false, caster);
  PlayHitEffect(effect, true);
  ReportBeSkill(false, dealt);
  CheckPassiveTriggerAfterHurt(caster, {damage}, SkillType::Buff);
  return dealt;
}

void ActorAIBase::Hurt(ActorAIBase* attackFrom, float damage) {
  if (!CanBeHit()) return;
  if (const HeroAI* hero = attackFrom ? attackFrom->As<HeroAI>() : nullptr) {
    // Credits no more than what is left and so must precede ModifyHp: 500 damage on 120 hit points
    // reports 120.
    world.ReportDamage(*hero, std::min(damage, static_cast<float>(actorInfo.curHp)));
  }
  actorInfo.ModifyHp(-int64_t{TruncTo<int32_t>(damage)});
  ++world.wounds;
  if (actorInfo.curHp <= 0 && kind == ActorKind::Hero && actorInfo.myId == kImmortalHero) actorInfo.curHp = 1;
  if (actorInfo.curHp <= 0) {
    ChangeState(ActorStatus::Die);
    ReportDie();
  }
  HandleAfterHurt();
}

void ActorAIBase::CheckPassiveTriggerAfterHurt(ActorAIBase* attackFrom, Hit hit, SkillType skillType) {
  const auto offer_attacker = [&](Trigger trigger) { return attackFrom && attackFrom->Offer(trigger); };
  if (skillType != SkillType::Buff) offer_attacker(Trigger::OnHit);
  if (hit.isParry) {
    Offer(Trigger::OnParry);
    offer_attacker(Trigger::BeParry);
  }
  if (hit.isCrit) Offer(Trigger::BeCrit);
  if (IsAlive()) {
    Offer(Trigger::OnHppercent);
    Offer(Trigger::BeAttack);
    // Buff damage counts as a skill attack here, though it gave the attacker no OnHit.
    if (skillType != SkillType::Normal) Offer(Trigger::BeSkillAttack);
  } else {
    // Offers the running count of kills and starts it over once a passive skill has fired on it.
    if (attackFrom && attackFrom->Offer(Trigger::OnKill, ++attackFrom->killedByMe))
      attackFrom->killedByMe = 0;
    Offer(Trigger::OnDie);
  }
  if (skillType == SkillType::Active) offer_attacker(Trigger::AfterActiveSkill);
}

// Only a hurt can kill, so a cure never takes hit points.
int32_t ActorAIBase::TakeCure(float amount, bool isCrit) {
  // The event, the report and the return value carry the cure asked for, not the change in hit
  // points. A negative amount becomes 0 and is still announced.
  const auto value = std::max(TruncTo<int32_t>(amount), 0);
  Cure(value);
  world.Emit({.kind = EventKind::Cure, .actor = Id(), .value = value, .position = Head()});
  if (report) {
    CountUp(report->beCureCount);
    CountUp(report->beCureCritCount, isCrit);
    CountUp(report->beCureTotal, value);
  }
  return value;
}

int32_t ActorAIBase::CalculateCure(float cureNum, SkillEffectAI& stage, bool playEffect) {
  if (!CanBeHit()) return 0;
  // A caster that is gone rolls no crit; one that is there rolls against a rate of 0 and may spend
  // a promised crit on the cure.
  const bool crit = stage.myActor && stage.myActor->RollCrit(0);
  const int32_t value = TakeCure(crit ? cureNum * CritFactor(stage.CasterInfo()) : cureNum, crit);
  PlayHealEffect(stage.showEffectId, playEffect);
  stage.ReportHit(crit, false, value);
  return value;
}

int32_t ActorAIBase::CalculateBuffCure(BuffInfo& buffInfo, float cureNum) {
  if (!CanBeHit()) return 0;
  const int32_t value = TakeCure(cureNum, false);
  PlayHealEffect(buffInfo.buffTempVO->showId, true);
  buffInfo.ReportCure(value);
  return value;
}

int32_t ActorAIBase::StackCountOfFirst(std::string_view buffSet) const {
  int32_t layers = 0;
  ForEachId(buffSet, [&](int32_t id) {
    // Stacks of 0, 3 and 5 in list order give 3: later buffs are visited but ignored.
    if (layers == 0) layers = buffManager.StackCount(id);
  });
  return layers;
}

void ActorAIBase::ShowDamageNumber(int32_t damage, bool isCrit, bool isParry, const ActorAIBase* attackFrom) {
  EventKind tip = EventKind::Damage;
  if (isParry) tip = EventKind::BlockedDamage;
  if (isCrit) tip = EventKind::CritDamage;
  world.Emit({.kind = tip,
              .actor = Id(),
              .other = attackFrom ? attackFrom->Id() : 0,
              .value = damage,
              .position = Head()});
}

void ActorAIBase::PlayHitEffect(int32_t effectId, bool playHitEffect) {
  // When the given effect yields nothing, the default one is played, so the hit still shows.
  if (playHitEffect && !world.effects->PlayEffect(effectId, *this, EffectPlayType::HITDAMAGE))
    PlayEffect(kDefaultHitEffect);
}

void ActorAIBase::PlayHealEffect(int32_t effectId, bool playHealEffect) {
  if (playHealEffect && !world.effects->PlayEffect(effectId, *this, EffectPlayType::HITCURE))
    PlayEffect(kDefaultHealEffect);
}

void ActorAIBase::ReportDie() {
  if (report) CountUp(report->dieCount);
}

void ActorAIBase::ReportNormalHit(ActorAIBase& attackFrom, Hit hit, int32_t value) {
  if (report) {
    CountUp(report->beHitCount);
    CountUp(report->beCritCount, hit.isCrit);
    CountUp(report->parryCount, hit.isParry);
    CountUp(report->beHitTotal, value);
  }
  // Either side may go unreported, so the two reports are tested apart.
  if (WarReportActor* attacker = attackFrom.report.Get()) {
    CountUp(attacker->hitCount);
    CountUp(attacker->critCount, hit.isCrit);
    CountUp(attacker->beParryCount, hit.isParry);
    CountUp(attacker->hitTotal, value);
    attacker->maxHurt = std::max(attacker->maxHurt, value);
  }
}

// Buff damage is counted here too, as a skill hit without a crit.
void ActorAIBase::ReportBeSkill(bool isCrit, int32_t value) {
  if (!report) return;
  CountUp(report->beSkillCount);
  CountUp(report->beSkillCritCount, isCrit);
  CountUp(report->beSkillTotal, value);
}

}  // namespace game::battle

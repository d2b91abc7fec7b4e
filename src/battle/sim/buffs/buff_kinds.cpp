/*
 * Carries out what a buff does to its carrier on each tick and what is undone when it ends. A
 * constant table pairs kinds of buffs with a tick step, a restore step and a rule for the tick
 * count. ProcessBuff() looks the kind up, runs the tick step and moves buffCount; RestoreBuff()
 * runs the restore step and then lets a buff left of the same kind act again. Steps that go
 * through Modified() read actorInfoBackUp and write actorInfo, so the backup must keep the values
 * without buffs.
 */
#include "battle/sim/buffs/buff.h"
#include "battle/sim/buffs/buff_manager.h"
#include "battle/sim/saturate.h"
#include "battle/sim/skills/skill_holder.h"
#include "battle/sim/skills/table_values.h"
#include "battle/sim/world.h"
#include "protocol/war.h"
#include "tables/rows/skills.h"
#include "tables/static_data_center.h"

namespace game::battle {
namespace {

// Passes a value through all buffs of the kind that act, as one may raise it and another lower it. An attack
// buff and one for the other property have nothing in common.
template <class Value, class Change>
Value PassThrough(const BuffInfo& buff, const ActorAIBase& actor, Value value, Change change) {
  for (const BuffInfo* each : actor.buffManager.Buffs()) {
    const bool is_of_kind =
        each->Type() == buff.Type() && each->buffTempVO->attribute == buff.buffTempVO->attribute;
    if (is_of_kind && each->IsActing()) value = change(*each, value);
  }
  return value;
}

// Folds the acting buffs over the backup value in list order, each taking what the one before it
// left. With none acting, the backup value comes back unchanged.
template <class Field>
float Modified(const BuffInfo& buff, const ActorAIBase& actor, Field ActorInfo::*field) {
  return PassThrough(buff, actor, static_cast<float>(actor.actorInfoBackUp.*field),
                     [](const BuffInfo& each, float value) { return each.GetModifyPercentValue(value); });
}

// Attributes are always computed from the backup record, so repeated ticks never compound.
template <auto... fields>
void ScaleFields(BuffInfo& buff, ActorAIBase& actor) {
  ((actor.actorInfo.*fields =
        TruncTo<std::remove_reference_t<decltype(actor.actorInfo.*fields)>>(Modified(buff, actor, fields))),
   ...);
}

// Drops the share of every buff in these fields, also of those that still act; RestoreBuff() ticks
// the one that is left to bring its share back.
template <auto... fields>
void RestoreFields(BuffInfo&, ActorAIBase& actor) {
  ((actor.actorInfo.*fields = actor.actorInfoBackUp.*fields), ...);
}

// Ratings are chances themselves, so both value columns add to them.
template <int32_t ActorInfo::*rating>
void RaiseRating(BuffInfo& buff, ActorAIBase& actor) {
  actor.actorInfo.*rating = Saturate<int32_t>(PassThrough(
      buff, actor, int64_t{actor.actorInfoBackUp.*rating}, [](const BuffInfo& each, int64_t value) {
        // Widened before the multiplication, so large rows cannot overflow on the way; only the
        // sum is cut to 32 bits. A percentValue of 50 with 3 layers and a GetNumber() of 10 adds
        // 160.
        return value + int64_t{each.buffTempVO->percentValue} * each.stackNum + each.GetNumber();
      }));
}

// Unlike RaiseRating(), leaves the percent column out: a backup of 100 with two acting buffs whose
// numbers are 30 and -10 gives 120.
void RaiseCrit(BuffInfo& buff, ActorAIBase& actor) {
  actor.actorInfo.crit = Saturate<int32_t>(
      PassThrough(buff, actor, int64_t{actor.actorInfoBackUp.crit},
                  [](const BuffInfo& each, int64_t value) { return value + each.GetNumber(); }));
}

using BuffStep = void (*)(BuffInfo&, ActorAIBase& carrier);

// A ban holds back the step alone; ProcessBuff() still counts the tick, so the time under the ban
// is not made up for later.
template <BuffStep step>
void UnlessTherapyBanned(BuffInfo& buff, ActorAIBase& actor) {
  if (!actor.buffManager.StackCount(BuffType::ForbiddenTherapy)) step(buff, actor);
}

// Has to guard the restore step as well as the tick, or the end of a buff for the other property
// would reset an attack value it never changed.
template <BuffStep step>
void IfPropertyMatches(BuffInfo& buff, ActorAIBase& actor) {
  if (actor.attackProperty == AttackProperty{buff.buffTempVO->attribute}) step(buff, actor);
}

// A change of state would take the dead out of their dying state.
template <BuffStep step>
void IfCarrierLives(BuffInfo& buff, ActorAIBase& actor) {
  if (actor.IsAlive()) step(buff, actor);
}

template <ActorStatus state>
void EnterCarrierState(BuffInfo&, ActorAIBase& actor) {
  actor.ChangeState(state);
}

// Multiplies one factor per acting buff: percents of 0.5 and -0.2 give 1.5 * 0.8 = 1.2. The lower
// bound matters because both callers divide by the result, and a buff of -1 would make it 0.
float SpeedFactor(const BuffInfo& buff, const ActorAIBase& actor) {
  return PassThrough(buff, actor, 1.0f, [](const BuffInfo& each, float value) {
    return value * std::max(each.GetPercent() + 1, kSmallestFactor);
  });
}

// The sign of the share decides between healing and harm. The damage call gets the amount without
// its minus sign, and a change of exactly 0 goes that way too.
void ChangeHitPoints(BuffInfo& buff, ActorAIBase& actor, float base) {
  const float change = buff.GetPercentValue(base);
  if (change > 0) {
    actor.CalculateBuffCure(buff, change);
  } else {
    actor.CalculateBuffDamage(buff, -change);
  }
}
void ChangeHpByAttack(BuffInfo& buff, ActorAIBase& actor) { ChangeHitPoints(buff, actor, buff.baseAttack); }
// Takes the maximum as it stands now, with other buffs on it, not the one in the backup.
void ChangeHpByMax(BuffInfo& buff, ActorAIBase& actor) {
  ChangeHitPoints(buff, actor, static_cast<float>(actor.actorInfo.maxHp));
}

// A maximum of 0 would leave an actor that is neither alive nor dying.
void SetMaxHp(ActorAIBase& actor, int64_t value) {
  actor.actorInfo.maxHp = std::max<int64_t>(value, 1);
  ++actor.world.wounds;
}
// Goes through SetMaxHp() and not RestoreFields(), so that the way back keeps the lower bound and
// is counted in `wounds` like any other change.
void RestoreMaxHp(BuffInfo&, ActorAIBase& actor) { SetMaxHp(actor, actor.actorInfoBackUp.maxHp); }

void ScaleMaxHp(BuffInfo& buff, ActorAIBase& actor) {
  SetMaxHp(actor, TruncTo<int64_t>(Modified(buff, actor, &ActorInfo::maxHp)));
}

// Builds on the current maximum, so its ticks do compound: at 50 percent, 1000 grows to 1500 and
// then to 2250. The gain is worked out before the maximum changes, and the cure comes after, when
// there is room for it.
void GrowAndHeal(BuffInfo& buff, ActorAIBase& actor) {
  const int32_t gain = TruncTo<int32_t>(buff.GetPercent() * static_cast<float>(actor.actorInfo.maxHp));
  SetMaxHp(actor, actor.actorInfo.maxHp + gain);
  actor.CalculateBuffCure(buff, static_cast<float>(gain));
}

// Slowing buffs that take more than the whole speed together stop the carrier; without the bound
// its speed would turn negative.
void ScaleMoveSpeed(BuffInfo& buff, ActorAIBase& actor) {
  actor.actorInfo.moveSpeed = std::max(Modified(buff, actor, &ActorInfo::moveSpeed), 0.0f);
}

// A higher factor means a shorter wait: a backup cooldown of 3 with a factor of 1.5 becomes 2.
void ScaleAttackSpeed(BuffInfo& buff, ActorAIBase& actor) {
  actor.actorInfo.attackCd = actor.actorInfoBackUp.attackCd / SpeedFactor(buff, actor);
}

// Asks this buff alone and does not fold in others of its kind, so the last one to tick decides
// both ranges.
void ReplaceRanges(BuffInfo& buff, ActorAIBase& actor) {
  for (const auto range : {&ActorInfo::range, &ActorInfo::warning})
    actor.actorInfo.*range =
        TruncTo<int32_t>(buff.GetPercentValue(static_cast<float>(actor.actorInfoBackUp.*range)));
}

// Has no restore step in the table: what limits the stun is the interval handed over here, not the
// end of the buff.
void StunCarrier(BuffInfo& buff, ActorAIBase& actor) {
  if (actor.IsAvailable()) actor.BeDizziness(buff.interval);
}

// The inverse of the factor is passed on, so a factor of 2 sets a speed of 0.5. RestoreCooldowns()
// goes back to 1, the speed without buffs.
void SlowCooldowns(BuffInfo& buff, ActorAIBase& actor) {
  if (actor.skillAI) actor.skillAI->ChangeCDSpeed(1 / SpeedFactor(buff, actor));
}
void RestoreCooldowns(BuffInfo&, ActorAIBase& actor) {
  if (actor.skillAI) actor.skillAI->ChangeCDSpeed(1);
}

void PlayCarrierSkill(BuffInfo& buff, ActorAIBase& actor) {
  if (!actor.skillAI) return;
  // For this kind the percent column holds the id of a skill.
  const int32_t id = buff.buffTempVO->percentValue;
  const Shared<SkillManager> skill = actor.skillAI->GetPassiveSkillByID(id);
  if (!skill) return LogWarning("A buff starts a skill that its carrier lacks, SkillId=", id);
  actor.skillAI->PlayPassiveSkilll(skill);
}

void BanishCarrier(BuffInfo& buff, ActorAIBase& actor) {
  actor.ChangeState(ActorStatus::Idle);
  actor.BeInvisible(true, buff.interval);
  actor.SetHidden(true);
}
// Runs for the dead as well, unlike the tick step, so that a carrier that died while banished is
// shown again; only the change of state needs a living one.
void EndBanishment(BuffInfo&, ActorAIBase& actor) {
  actor.BeInvisible(false, 0);
  actor.SetHidden(false);
  if (actor.IsAlive()) actor.ChangeState(ActorStatus::AttackIdle);
}

void ShortenOtherBuffs(BuffInfo& buff, ActorAIBase& actor) {
  const float percent = StaticDataCenter::GetPercent(buff.buffTempVO->percentValue);
  ForEachId(buff.buffTempVO->offsetGain, [&](int32_t id) { actor.buffManager.ModifyBuffCount(id, percent); });
}

// The percent column replaces the rate of the skill in this slot and is not added to it. Carriers
// without skills, or with an empty slot, are passed over.
template <Shared<SkillManager> SkillAIBase::*slot>
void SetCastRate(BuffInfo& buff, ActorAIBase& actor) {
  if (actor.skillAI && *actor.skillAI.*slot)
    (*actor.skillAI.*slot)->skillCastRate = buff.buffTempVO->percentValue;
}
template <Shared<SkillManager> SkillAIBase::*slot>
void RestoreCastRate(BuffInfo&, ActorAIBase& actor) {
  if (actor.skillAI && *actor.skillAI.*slot) (*actor.skillAI.*slot)->RestoreSkillCastRate();
}

void InterruptCarrier(BuffInfo&, ActorAIBase& actor) {
  if (actor.skillAI) actor.skillAI->Interrupt();
}

// How ProcessBuff() moves buffCount: up by one, fixed at 1, or up by one only while haloActive is
// 0 or less.
enum class TickCount { Rises, StaysAtOne, RisesWhileIdle };

// Without a tick step, a kind only counts. One with a restore step must have a tick step too, as
// RestoreBuff() calls it unchecked.
struct BuffKind {
  BuffType type{};
  BuffStep tick = nullptr, restore = nullptr;
  TickCount count = TickCount::Rises;
};

// Names the fields once for both steps, so the restore cannot miss one that the tick changes.
template <auto... fields>
constexpr BuffKind ScaledKind(BuffType type) {
  return {type, ScaleFields<fields...>, RestoreFields<fields...>};
}
template <auto rating>
constexpr BuffKind RatingKind(BuffType type) {
  return {type, RaiseRating<rating>, RestoreFields<rating>};
}

// The kinds that are not listed only count their ticks; they act when a hit asks for them (buff_damage.cpp).
constexpr BuffKind kActingBuffKinds[] = {
    {BuffType::CurHP, UnlessTherapyBanned<ChangeHpByAttack>},
    {BuffType::MaxHP, UnlessTherapyBanned<ScaleMaxHp>, RestoreMaxHp},
    {BuffType::Attack, IfPropertyMatches<ScaleFields<&ActorInfo::attack>>,
     IfPropertyMatches<RestoreFields<&ActorInfo::attack>>},
    {BuffType::MoveSpeed, ScaleMoveSpeed, RestoreFields<&ActorInfo::moveSpeed>},
    {BuffType::AttackSpeed, ScaleAttackSpeed, RestoreFields<&ActorInfo::attackCd>},
    ScaledKind<&ActorInfo::range, &ActorInfo::warning>(BuffType::AttackRange),
    ScaledKind<&ActorInfo::armor>(BuffType::Armor),
    ScaledKind<&ActorInfo::magicResistance>(BuffType::MagicDef),
    RatingKind<&ActorInfo::hit>(BuffType::Hit),
    RatingKind<&ActorInfo::dodge>(BuffType::Dodge),
    {BuffType::Crit, RaiseCrit, RestoreFields<&ActorInfo::crit>},
    RatingKind<&ActorInfo::critDamage>(BuffType::CritDamage),
    RatingKind<&ActorInfo::tenacity>(BuffType::Toughness),
    RatingKind<&ActorInfo::block>(BuffType::Parry),
    RatingKind<&ActorInfo::rudov>(BuffType::Rudov),
    {BuffType::Dizziness, StunCarrier},
    {BuffType::Silence, [](BuffInfo& buff, ActorAIBase& actor) { actor.BeSilence(buff.interval); }},
    {BuffType::ChangeSkillCd, SlowCooldowns, RestoreCooldowns},
    {BuffType::SkillEffect, PlayCarrierSkill},
    {BuffType::Confusion, IfCarrierLives<EnterCarrierState<ActorStatus::Confusion>>,
     IfCarrierLives<EnterCarrierState<ActorStatus::AssaultBack>>},
    {BuffType::Temptation, [](BuffInfo& buff, ActorAIBase& actor) { actor.BeTempted(buff.interval); },
     [](BuffInfo&, ActorAIBase& actor) { actor.BeTempted(0); }},
    {BuffType::Banish, IfCarrierLives<BanishCarrier>, EndBanishment},
    {BuffType::Attack_WarningRage, ReplaceRanges},
    {BuffType::BuffReduce, ShortenOtherBuffs},
    {.type = BuffType::BeDamageTransform, .count = TickCount::StaysAtOne},
    {.type = BuffType::DamageTransform, .count = TickCount::StaysAtOne},
    {.type = BuffType::Halo,
     .tick = [](BuffInfo& buff, ActorAIBase&) { buff.ProcessHalo(); },
     .count = TickCount::RisesWhileIdle},
    {.type = BuffType::Connection, .count = TickCount::StaysAtOne},
    {.type = BuffType::AttackRangeChangeDamage, .count = TickCount::StaysAtOne},
    {BuffType::CurHPPrecent, UnlessTherapyBanned<ChangeHpByMax>},
    {BuffType::ChangeSkill2Rate, SetCastRate<&SkillAIBase::passiveSkill1>,
     RestoreCastRate<&SkillAIBase::passiveSkill1>},
    {BuffType::ChangeSkill3Rate, SetCastRate<&SkillAIBase::passiveSkill2>,
     RestoreCastRate<&SkillAIBase::passiveSkill2>},
    {.type = BuffType::BanSkill, .tick = InterruptCarrier, .count = TickCount::StaysAtOne},
    {BuffType::AddHpAndRecoverMaxHp, UnlessTherapyBanned<GrowAndHeal>},
};

const BuffKind& KindOfBuff(BuffType type) {
  static constexpr auto kByType = [] {
    // Sized by the last enumerator, 46, which makes 47 slots. A kind added behind it must take its
    // place here. Slot 0 belongs to no kind and keeps the defaults.
    std::array<BuffKind, static_cast<size_t>(BuffType::ReduceDamageByRange) + 1> kinds{};
    for (const BuffKind& kind : kActingBuffKinds) kinds[static_cast<size_t>(kind.type)] = kind;
    return kinds;
  }();
  const auto index = static_cast<size_t>(type);
  // A type outside the enum, say 60 or -1 from a row, lands in slot 0 and so merely counts; a
  // negative one turns into a huge index and fails the same test.
  return kByType[index < kByType.size() ? index : 0];
}

}  // namespace

void BuffInfo::ProcessBuff() {
  if (report) CountUp(report->buffCount);
  has_acted_ = true;
  const BuffKind& kind = KindOfBuff(type_);
  // Read before the tick, as ProcessHalo() may lower haloActive. When it falls from 1 to 0, the
  // halo was still active in this tick, which must not count.
  const bool counts = kind.count != TickCount::RisesWhileIdle || haloActive <= 0;
  if (kind.tick) kind.tick(*this, *myActor);
  buffCount = kind.count == TickCount::StaysAtOne ? 1 : buffCount + counts;
}

// The ending buff must no longer be listed as acting, or the loop below would find it and put its
// change back.
void BuffInfo::RestoreBuff() {
  const BuffKind& kind = KindOfBuff(type_);
  if (!kind.restore) return;
  kind.restore(*this, *myActor);
  for (BuffInfo* other : myActor->buffManager.Buffs()) {  // at most one is left of the kind
    // Calls the step directly instead of ProcessBuff(), so the remaining buff does not lose a tick
    // to the end of another.
    if (other->Type() == type_ && other->IsActing()) return kind.tick(*other, *myActor);
  }
}

}  // namespace game::battle

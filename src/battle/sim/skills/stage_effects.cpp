/*
 * Carries out one stage of a skill on the actors it reaches. ProcessSkillEffect looks up the
 * stage's type in a table of operations, then either runs the operation once on the caster or
 * gathers, orders and filters targets and runs it on each until enough have counted. Hits go
 * through CalculateSkillDamage, while GetDamage and GetCure work out amounts from the same table
 * row. The stage carries state between targets: clearBuffCount is summed up during the loop and
 * read after it, and paid_bonus_ lets one payment serve all targets of a run.
 */
#include "battle/sim/actors/monster.h"
#include "battle/sim/buffs/buff_manager.h"
#include "battle/sim/saturate.h"
#include "battle/sim/skills/skill_stage.h"
#include "battle/sim/skills/table_values.h"
#include "battle/sim/snapshot.h"
#include "battle/sim/world.h"
#include "tables/rows/skills.h"
#include "tables/static_data_center.h"

namespace game::battle {
namespace {

constexpr int32_t kMaxPlayHitEffectCount = 20;  // later targets show their hit with a chance of one half
constexpr int32_t kHaloOnClearedBuffs = 1;

// A stage reaching one target.
struct Strike {
  SkillEffectAI& stage;
  const SkillEffectTemplateVO& row;
  ActorAIBase& caster;
  ActorAIBase& target;
  bool shows;  // whether the hit is seen

  // For the end of an operation that has worked: reports the hit, and returns that the target counts.
  bool Counted() const {
    stage.ReportHit();
    return true;
  }
};

float ShareOf(const SkillEffectTemplateVO& row, float base) {
  return base * StaticDataCenter::GetPercent(row.percentValue);
}
// What the row makes of a base value: a share of it and a fixed amount.
float StageAmount(const SkillEffectTemplateVO& row, float base) {
  // With a base of 200, a percentValue that comes to one half and a numberValue of 30, this gives
  // 130.
  return ShareOf(row, base) + static_cast<float>(row.numberValue);
}

// The operations return whether the target counts towards `targetNum`.
bool ProcessDamage(const Strike& s) {
  // The target counts even if the hit takes nothing from it.
  s.stage.CalculateSkillDamage(s.target, 1, s.shows);
  return true;
}

bool CureByShareOf(const Strike& s, int64_t base) {
  // A target that may not be healed does not count, so its place goes to a later one.
  if (s.target.buffManager.StackCount(BuffType::ForbiddenTherapy)) return false;
  // The fraction is dropped before the target sees the amount: 130.9 heals as 130.
  s.target.CalculateCure(std::trunc(StageAmount(s.row, static_cast<float>(base))), s.stage, s.shows);
  return true;
}
bool ProcessCure(const Strike& s) { return CureByShareOf(s, s.caster.actorInfo.attack); }
bool ProcessCurePrecent(const Strike& s) { return CureByShareOf(s, s.target.actorInfo.maxHp); }

// ProcessBuff reports the hit itself; going through Counted() as well would report it twice.
bool ProcessStageBuff(const Strike& s) {
  s.stage.ProcessBuff(s.target);
  return true;
}

// Only fallen heroes return to life.
bool ProcessRevive(const Strike& s) {
  // CheckInRange turns the living away for this type, but final lists and the caster's attack
  // target skip that check, so it is needed here too.
  if (s.target.kind != ActorKind::Hero || s.target.IsAlive()) return false;
  s.target.ChangeState(ActorStatus::Reborn);
  return s.Counted();
}

bool ProcessTaunt(const Strike& s) {
  if (s.target.CannotAttack()) return false;
  s.target.BeChallenged(s.caster);
  return s.Counted();
}

// Pulling or lifting the dead would take them out of their dying state.
bool ProcessAttraction(const Strike& s) {
  if (!s.target.IsAlive()) return false;
  // The row holds milliseconds, the call takes seconds: 500 becomes 0.5.
  s.target.BeAttraction(s.stage.posTarget, static_cast<float>(s.row.duration) / 1000);
  return s.Counted();
}

bool ProcessKnockOff(const Strike& s) {
  if (!s.target.IsAlive()) return false;
  // The target goes straight up, since x and z stay; numberValue is the height itself and is not
  // added to the present one.
  const Vec3 top{s.target.position.x, static_cast<float>(s.row.numberValue), s.target.position.z};
  s.target.BeKnockOff(top, static_cast<float>(s.row.numberValue3));
  return s.Counted();
}

bool ProcessClearBuff(const Strike& s) {
  // Adds up over all targets of the run. ProcessSkillEffect passes the sum to CheckHaloActive
  // after its loop, and a target counts even if it had nothing to remove.
  s.stage.clearBuffCount += s.target.buffManager.RemoveBuff(s.row.extraBuffId);
  return s.Counted();
}

bool ProcessCalcBuff(const Strike& s) {
  s.stage.calcBuffCount += s.target.buffManager.CalcBuff(s.row.extraBuffId);
  return s.Counted();
}

// The monster must be alive before the hit and dead after it. A survivor keeps its killMana as it
// was and takes no place in `targetNum`, so the stage goes on looking for kills.
bool ProcessCalcExtraMana(const Strike& s) {
  MonsterAI* monster = s.target.As<MonsterAI>();
  if (!monster || !monster->IsAlive()) return false;
  s.stage.CalculateSkillDamage(*monster, 1, true);
  if (monster->IsAlive()) return false;
  CountUp(monster->killMana, s.row.numberValue3);
  return true;
}

bool ProcessCalcExtraCoin(const Strike& s) {
  MonsterAI* monster = s.target.As<MonsterAI>();
  if (!monster || !monster->IsAlive()) return false;
  // Both fields have to be set before the hit, because the monster may die within it.
  monster->underAttackSkillType = s.row.type;
  monster->whenDeathAdditionCoin = s.row.numberValue3;
  s.stage.CalculateSkillDamage(*monster, 1, true);
  // No target counts for this type, so `targetNum` never ends the loop and every target in range
  // is struck.
  return false;
}

bool ProcessHundredPrecentCrit(const Strike& s) {
  // Must come before the damage call, so that the mark is in place for this very hit.
  s.caster.MakeNextHitCritical(true);
  s.stage.CalculateSkillDamage(s.target, 1, true);
  return true;
}

// The operations without targets get the caster as their target.
bool ProcessSummon(const Strike& s) {
  // An active skill summons where it was aimed; any other draws a random point around posTarget.
  // The buff goes to the caster, not to the summon.
  const bool is_aimed = s.stage.skillType == SkillType::Active;
  s.caster.world.Summon(s.row, is_aimed ? s.stage.posTarget : s.stage.GetRandomPosInTargetRange(), s.caster);
  s.caster.buffManager.AddBuff(s.stage, s.stage.buffId);
  return s.Counted();
}

// The summon was created when the skill was set up, and hangs until now.
bool ProcessSummonShow(const Strike& s) {
  // Only the first hanging summon of this caster is let go, so a second one waits for another run.
  // The buff is given and the hit reported even if none was found.
  for (ActorAIBase* actor : s.caster.GetFriendList()) {
    MonsterAI* monster = actor->As<MonsterAI>();
    if (!monster || monster->summoner.Get() != &s.caster || monster->curState != ActorStatus::Hang) continue;
    actor->HangOver();
    break;
  }
  s.caster.buffManager.AddBuff(s.stage, s.stage.buffId);
  return s.Counted();
}

bool ProcessShiftShape(const Strike& s) {
  if (MonsterAI* monster = s.caster.As<MonsterAI>()) monster->ShiftShape();
  return true;
}

bool ProcessSummonWithRoadPercent(const Strike& s) {
  s.caster.world.Summon(s.row, s.caster.position, s.caster);
  return true;
}

// Untargeted operations run once with the caster as target, the others once for each target.
// Damaging ones may also shake the camera, and only for them does GetDamage return an amount.
enum class StageRole { Untargeted, Targeted, Damaging };

// What a stage of one type does to each target.
struct StageOp {
  SkillEffectPoint type;
  StageRole role;
  bool (*apply)(const Strike&);  // null where the type acts elsewhere
};

// A type that is listed with a null operation ends quietly in ProcessSkillEffect, one that is not
// listed logs a warning. The role still matters without an operation: GetDamage gives
// BounceIncrease its amount because it is Damaging.
constexpr StageOp kStageOps[] = {
    {SkillEffectPoint::Damage, StageRole::Damaging, ProcessDamage},
    {SkillEffectPoint::Cure, StageRole::Targeted, ProcessCure},
    {SkillEffectPoint::Summon, StageRole::Untargeted, ProcessSummon},
    {SkillEffectPoint::GroundDamage, StageRole::Damaging, ProcessDamage},
    {SkillEffectPoint::Buff, StageRole::Targeted, ProcessStageBuff},
    {SkillEffectPoint::Revive, StageRole::Targeted, ProcessRevive},
    {SkillEffectPoint::Taunt, StageRole::Targeted, ProcessTaunt},
    {SkillEffectPoint::SummonShadow, StageRole::Untargeted, ProcessSummon},
    {SkillEffectPoint::SummonShow, StageRole::Untargeted, ProcessSummonShow},
    {SkillEffectPoint::ShiftShape, StageRole::Untargeted, ProcessShiftShape},
    {SkillEffectPoint::Attraction, StageRole::Targeted, ProcessAttraction},
    {SkillEffectPoint::ClearBuff, StageRole::Targeted, ProcessClearBuff},
    {SkillEffectPoint::CalcBuff, StageRole::Targeted, ProcessCalcBuff},
    {SkillEffectPoint::HpConvertDmg, StageRole::Damaging, ProcessDamage},
    {SkillEffectPoint::CurePrecent, StageRole::Targeted, ProcessCurePrecent},
    {SkillEffectPoint::KnockOff, StageRole::Targeted, ProcessKnockOff},
    {SkillEffectPoint::BounceIncrease, StageRole::Damaging, nullptr},  // in its projectile
    {SkillEffectPoint::ExtraMana, StageRole::Damaging, ProcessCalcExtraMana},
    {SkillEffectPoint::ExtraCoin, StageRole::Damaging, ProcessCalcExtraCoin},
    {SkillEffectPoint::HundredPercentCrit, StageRole::Damaging, ProcessHundredPrecentCrit},
    {SkillEffectPoint::TeleportWithRoadPercent, StageRole::Untargeted, nullptr},  // at set-up
    {SkillEffectPoint::SummonMonsterWithRoadPercent, StageRole::Untargeted, ProcessSummonWithRoadPercent},
};

Ptr<const StageOp> FindStageOp(SkillEffectPoint type) {
  for (const StageOp& op : kStageOps) {
    if (op.type == type) return &op;
  }
  return nullptr;
}

bool DrawShowsHit(int32_t shown, Random& random) {
  // Tests the hits shown before this one, so 0 to 20 show for certain. Only after that is a random
  // number drawn, which keeps small hits from moving the world's random sequence.
  return shown <= kMaxPlayHitEffectCount || random.Int(0, 2) == 1;
}

int32_t TimesAmount(float value, const SkillEffectTemplateVO& row) {
  // Truncates first and multiplies then: 10.9 three times is 30, not 32. The product is taken in
  // 64 bits before it is clamped, and an amount of 0 counts as one.
  return Saturate<int32_t>(int64_t{TruncTo<int32_t>(value)} * std::max(row.amount, 1));
}

}  // namespace

void SkillEffectAI::ProcessSkillEffect() {
  if (!myActor) return;
  ActorAIBase& caster = *myActor;
  const SkillEffectTemplateVO& row = *skillEffectTemp;
  ReportSkillEffect();
  // Makes the first target of this run pay again; without it the bonus of an earlier run would be
  // reused for free.
  paid_bonus_.reset();
  const auto op = FindStageOp(Type());
  if (!op)
    LogWarning("SkillId=", skillTemp->skillId, " SkillEffectId=", row.effectId,
               " Unknown Effect Type=", row.type);
  if (!op || !op->apply) return;
  if (op->role == StageRole::Untargeted) {
    op->apply({*this, row, caster, caster, true});
    return;
  }

  Snapshot targets(caster.world);
  // True means that the list is already filtered; false means that it holds a whole side, which
  // the loop still has to test for range.
  const bool is_final = GetTargetList(targets.actors);
  // The order decides who gets the `targetNum` places, so it has to be settled before the loop.
  OrderTargets(targets.actors);
  const bool is_large_cast = skillType == SkillType::Active || caster.kind == ActorKind::Monster;
  if (Shape() == SkillRangeType::Sector || (is_large_cast && !is_final))
    caster.world.Emit(
        {.kind = EventKind::AreaStruck,
         .actor = caster.Id(),
         .id = skillTargetTemp->targetId,
         .value = skillTargetTemp->targetType >= static_cast<int32_t>(SkillTargetType::FriendAll),
         .position = AreaCenter()});
  int32_t reached = 0, shown = 0;
  // The reach sorts out distant actors of a circle before the fuller test in CheckInRange. A final
  // list needs neither.
  Reach reach = is_final ? Reach() : GetReach();
  for (const ActorRef& target : targets) {
    // An earlier target's operation may have removed the caster, and the rest of the stage needs
    // it.
    if (!myActor) return;
    if (!target || reach.Excludes(*target)) continue;
    if (!(is_final || target == caster.atkTarget || CheckInRange(*target))) continue;
    const bool shakes_camera = skillCtrlTemp->type != 0;
    // The first target shows its hit for certain, so `shown` leaves 0 at once and the camera
    // shakes at most once in a run, even if the operation then refuses that target.
    if (shown == 0 && op->role == StageRole::Damaging && shakes_camera)
      caster.world.Emit({.kind = EventKind::CameraShake, .id = skillCtrlTemp->skillId});
    const bool shows = DrawShowsHit(shown, caster.world.random);
    shown += shows;
    const bool applied = op->apply({*this, row, caster, *target, shows});
    // The operation may have moved an actor or changed the attack target, either of which can
    // shift the circle's centre.
    if (!is_final && myActor) reach = GetReach();
    if (!applied) continue;
    // Only targets that counted are compared: with a `targetNum` of 3 the loop ends at the third
    // of them, however many were refused. A `targetNum` of 0 is never met, so it means no limit.
    if (++reached == skillTargetTemp->targetNum) break;
  }
  caster.buffManager.CheckHaloActive(kHaloOnClearedBuffs, clearBuffCount);
}

void SkillEffectAI::GiveBuffs(ActorAIBase& actor) {
  // Added first, so this buff can itself meet the condition for the extra ones below.
  actor.buffManager.AddBuff(*this, buffId);
  if (skillEffectTemp->extraBuffId.empty() || actor.StackCountOfFirst(skillEffectTemp->targetBuffId) <= 0)
    return;
  ForEachId(skillEffectTemp->extraBuffId, [&](int32_t id) { actor.buffManager.AddBuff(*this, id); });
}

void SkillEffectAI::ProcessBuff(ActorAIBase& actor) {
  GiveBuffs(actor);
  ReportHit();
}

void SkillEffectAI::CalculateSkillDamage(ActorAIBase& actorTo, float dmgAdjust, bool playEffect) {
  if (!myActor) return;
  ActorAIBase& caster = *myActor;
  caster.world.PlaySound(skillCtrlTemp->hitSoundID);
  // Taken before the hit, which may remove the target; the reference can be tested afterwards, the
  // plain `actorTo` cannot.
  const ActorRef target = actorTo;
  const int32_t damage = actorTo.CalculateSkillDamage(caster, *this, dmgAdjust, playEffect);
  CountUp(skillTotalDamage, damage);
  if (target) GiveBuffs(*target);  // after the hit, which a weakness that it leaves must not raise
}

float SkillEffectAI::GetDamage() const {
  const auto op = FindStageOp(Type());
  if (!op || op->role != StageRole::Damaging) return 0;
  const auto attack = static_cast<float>(CasterInfo().attack);
  // A stage that pushes its targets leaves out numberValue: with an attack of 200, a share of one
  // half and a numberValue of 30 it gives 100 instead of 130.
  return PushesTargets() ? ShareOf(*skillEffectTemp, attack) : StageAmount(*skillEffectTemp, attack);
}

// `targetBuffId` holds "floor|step|bonus": every step of hit points paid down to the floor adds the bonus.
// The first target of a hit makes the caster pay, and all of them feel it.
float SkillEffectAI::GetDamageBySkillEffect(float baseDmg) {
  // Other types get 0 here, not baseDmg.
  if (Type() != SkillEffectPoint::HpConvertDmg) return 0;
  // A bonus of 0 is stored as well, so a caster who could not pay is not asked again for the next
  // target.
  if (!paid_bonus_) paid_bonus_ = PayForBonus();
  return *paid_bonus_ + baseDmg;
}

float SkillEffectAI::PayForBonus() {
  std::array<float, 3> shares{};
  size_t count = 0;
  ForEachId(skillEffectTemp->targetBuffId, [&](int32_t value) {
    if (count < shares.size()) shares[count] = StaticDataCenter::GetPercent(value);
    // Counts past the third number too, so that a text with four is refused below and not cut
    // short.
    ++count;
  });
  const auto [floor, step, bonus] = shares;
  if (count != shares.size() || step <= 0 || !myActor) return 0;

  // A copy from before the payment, so that what Hurt changes cannot alter the bonus.
  const ActorInfo info = myActor->actorInfo;
  const auto max_hp = static_cast<float>(info.maxHp);
  const float converted = static_cast<float>(info.curHp) - floor * max_hp;
  if (converted <= 0) return 0;
  myActor->Hurt(myActor.Get(), converted);
  // Only whole steps count, though all of `converted` is paid. With 800 of 1000 hit points, a
  // floor of 0.25, a step of 0.125, a bonus of 0.5 and an attack of 100, 550 is paid, which makes
  // 4.4 steps, so 4, and a bonus of 200.
  return std::trunc(converted / max_hp / step) * bonus * static_cast<float>(info.attack);
}

float SkillEffectAI::GetCure() const {
  switch (Type()) {
    case SkillEffectPoint::Cure:
    case SkillEffectPoint::GroundCure:
      return StageAmount(*skillEffectTemp, static_cast<float>(CasterInfo().attack));
    case SkillEffectPoint::CurePrecent:
      // No target is known here, so the caster's maximum stands in; ProcessCurePrecent takes the
      // target's own.
      return StageAmount(*skillEffectTemp, static_cast<float>(CasterInfo().maxHp));
    default: return 0;
  }
}

int32_t SkillEffectAI::GetTotalDamage() const { return TimesAmount(GetDamage(), *skillEffectTemp); }
int32_t SkillEffectAI::GetTotalCure() const { return TimesAmount(GetCure(), *skillEffectTemp); }

}  // namespace game::battle

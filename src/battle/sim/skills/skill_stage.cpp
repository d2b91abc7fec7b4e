/*
 * Runs one stage of a skill from its activation to its last effect. ActiveSkillEffect takes aim
 * and starts the clock; each UpdateSkillEffect then moves through the release, fly and place
 * phases and applies the effect at intervals until the row's amount is reached. The phases share
 * one clock, which counts from the start tick less the lengths of the finished phases. Bullets,
 * chains, fans and ground effects end the stage in its fly phase, and the projectile applies the
 * effect from there. InitSkillEffect has to come first, because the other methods read the table
 * rows it stores.
 */
#include "battle/sim/skills/skill_stage.h"

#include "battle/sim/effects/effect_controller.h"
#include "battle/sim/geometry.h"
#include "battle/sim/report.h"
#include "battle/sim/saturate.h"
#include "battle/sim/skills/table_values.h"
#include "battle/sim/snapshot.h"
#include "battle/sim/world.h"
#include "protocol/war.h"
#include "tables/rows/skills.h"
#include "tables/static_data_center.h"

namespace game::battle {

SkillEffectAI::SkillEffectAI() { effects_.reserve(8); }
SkillEffectAI::~SkillEffectAI() = default;

SkillEffectPoint SkillEffectAI::Type() const { return SkillEffectPoint{skillEffectTemp->type}; }
SkillRangeType SkillEffectAI::Shape() const { return SkillRangeType{skillTargetTemp->castRange}; }
SkillRangeCenter SkillEffectAI::Center() const { return SkillRangeCenter{skillTargetTemp->castCenter}; }
SkillSpecialEffect SkillEffectAI::SpecialEffect() const {
  return SkillSpecialEffect{skillTargetTemp->specialEffect};
}

bool SkillEffectAI::PushesTargets() const {
  return SpecialEffect() == SkillSpecialEffect::Penetrate || SpecialEffect() == SkillSpecialEffect::MultiShot;
}

bool SkillEffectAI::IsSummon() const {
  using enum SkillEffectPoint;
  return Type() == Summon || Type() == SummonShadow || Type() == SummonShow;
}

// A phase exists only if the visuals have a part for it; otherwise its length stays -1 and the
// time in the control row is not waited for. With no visuals row at all, the damage phase starts
// at once. The kept effects are forgotten here, not stopped.
void SkillEffectAI::InitSkillEffect(const StageSetup& setup) {
  static_cast<StageSetup&>(*this) = setup;
  attackProperty = AttackProperty{skillEffectTemp->attribute};
  isPlaying = false;
  effects_.clear();
  release_ = fly_ = place_ = {};
  const auto show = EffectTemplateVODataCenter::GetTemplateVO(showEffectId, false);
  if (!show) return;
  if (!show->release.empty()) release_.length = StaticDataCenter::GetTime(skillCtrlTemp->releaseTime);
  if (!show->flight.empty()) fly_.length = StaticDataCenter::GetTime(skillCtrlTemp->flyTime);
  if (!show->placement.empty()) place_.length = StaticDataCenter::GetTime(skillCtrlTemp->placeTime);
}

void SkillEffectAI::Begin(const Shared<WarReportSkill>& skillReport) {
  reportSkill = skillReport;
  report = myActor->world.record->GetSkillEffect(skillReport, skillEffectTemp->effectId);
  if (report) report->type = Saturate<int16_t>(skillEffectTemp->type);
  // This copy lets CasterInfo answer after the caster is gone.
  caster_info_ = myActor->actorInfo;
  effectCount = clearBuffCount = calcBuffCount = skillTotalDamage = 0;
  start_tick_ = myActor->world.tick;
  finished_phases_ = 0;
}

// The aim is taken before Begin, so a failed one leaves the report and the counters of the last
// activation as they were.
bool SkillEffectAI::ActiveSkillEffect(Vec3 pos, const Shared<WarReportSkill>& skillReport) {
  if (!myActor || !TakeAim(pos)) return false;
  Begin(skillReport);
  isPlaying = true;
  for (Phase* phase : {&release_, &fly_, &place_}) phase->pending = phase->length >= 0;
  has_shot_ = false;
  calcAttack = asNormalAttack;
  // The first update runs in the same tick, so phases of length 0 pass at once and an effect
  // without delay can land immediately.
  UpdateSkillEffect();
  return true;
}

// A stage that needs targets refuses to begin when none are found. Since isPlaying stays false,
// UpdateSkillEffect does nothing for a stage begun this way.
bool SkillEffectAI::BeginUntimed(const Shared<WarReportSkill>& skillReport) {
  if (!myActor) return false;
  Snapshot targets(myActor->world);
  GetTargetList(targets.actors);
  const bool needs_targets = SkillTargetType{skillTargetTemp->targetType} != SkillTargetType::NoTarget;
  if ((needs_targets && targets.actors.empty()) || !TakeAim(myActor->position)) return false;
  isPlaying = false;
  Begin(skillReport);
  if (canPlayShow) Keep(myActor->world.effects->PlayEffect(showEffectId, *myActor, EffectPlayType::RELEASE));
  return true;
}

float SkillEffectAI::StageTime() const {
  return SecondsOf(myActor->world.tick - start_tick_) - finished_phases_;
}

void SkillEffectAI::Complete(Phase& phase) {
  phase.pending = false;
  finished_phases_ += phase.length;
}

// Dead handles are dropped first, so a stage that is used again and again does not pile them up. A
// null effect just does this sweep.
void SkillEffectAI::Keep(EffectRef effect) {
  std::erase_if(effects_, [](const EffectRef& kept) { return !kept; });
  if (effect) effects_.push_back(effect);
}

// A stage that ends in this call still counts as playing until the next one.
bool SkillEffectAI::UpdateSkillEffect() {
  if (!myActor) isPlaying = false;
  if (!isPlaying) return false;
  // A step that returns false lets the next phase start in the same tick. A hand-over to a
  // projectile clears isPlaying inside the fly step, so that case returns false at once.
  if (release_.pending && UpdateReleaseEffect()) return isPlaying;
  if (fly_.pending && UpdateFlyEffect()) return isPlaying;
  if (place_.pending && UpdatePlaceEffect()) return isPlaying;
  UpdateSkillDamage();
  return true;
}

bool SkillEffectAI::UpdateReleaseEffect() {
  if (!HasReached(StageTime(), release_.length)) return true;
  Complete(release_);
  if (!canPlayShow) return false;
  const EffectRef effect =
      myActor->world.effects->PlayEffect(showEffectId, *myActor, EffectPlayType::RELEASE);
  if (!effect) return false;
  // A resizable effect that does no damage of its own is stretched to cover the way from the
  // caster to the aim point.
  if (effect->effectTemp->canResize == 1 && effect->effectTemp->hitDamage.empty())
    effect->stretch = Flat(posTarget - myActor->position).Length();
  effect->isCastSkillEffect = skillType == SkillType::Active;
  Keep(effect);
  return false;
}

bool SkillEffectAI::UpdateFlyEffect() {
  using enum SkillSpecialEffect;
  if (!HasReached(StageTime(), fly_.length)) return true;
  switch (SpecialEffect()) {
    case Bounce:
    case Penetrate:
    case ChainLightning:
    case MultiShot:
    case Ground: HandOverToProjectile(); return true;
    case Screen:
    case ScrAuto:
      PlayFlyEffectAtAim();
      Complete(fly_);
      return true;
    default:
      // The shot is fired once, and the phase then lasts until its handle turns null. If the shot
      // fails, the handle is null already and the phase ends in this tick. Just the planned length
      // is taken off the clock: with a length of 0.2 and a projectile that lives 0.8 seconds, the
      // next phase starts with 0.8 on its clock.
      if (!std::exchange(has_shot_, true)) projectile_ = PlayFlyEffect();
      if (projectile_) return true;
      Complete(fly_);
      return false;
  }
}

// From here on the projectile carries the effect.
void SkillEffectAI::HandOverToProjectile() {
  using enum SkillSpecialEffect;
  if (SpecialEffect() == MultiShot) {
    ProcessMultiShot();
  } else if (SpecialEffect() == Ground) {
    PlayFlyEffectAtAim();
  } else if (const EffectRef shot = PlayFlyEffect(); shot && SpecialEffect() == ChainLightning) {
    shot->attackAI.InitLightningChain();
  }
  // A whole fan of shots counts as one effect in the report.
  ReportSkillEffect();
  // The projectiles just fired are among the kept effects, so a forced stop would end them too.
  SkillEffectOver(/*forceStopEff=*/false);
}

// The effect is kept even if the bullet cannot be shot, so that it can still be stopped later. The
// null result tells the fly phase not to wait for it.
EffectRef SkillEffectAI::Shoot(EffectRef effect, ActorAIBase* target, float angle) {
  Keep(effect);
  return effect && effect->ShootBullet(*myActor, target, this, angle) ? effect : nullptr;
}

EffectRef SkillEffectAI::PlayFlyEffect() {
  return Shoot(myActor->world.effects->PlayEffect(showEffectId, *myActor, EffectPlayType::FLIGHT),
               myActor->attackTarget());
}

// A screen effect plays out where it is. Only an endless one has to fly, which ends it.
void SkillEffectAI::PlayFlyEffectAtAim() {
  const EffectRef effect = myActor->world.effects->PlayEffectFly(showEffectId, posTarget);
  if (effect) effect->area = skillTargetTemp;
  if (SpecialEffect() != SkillSpecialEffect::Ground && effect && effect->duration > 0) return Keep(effect);
  Shoot(effect, myActor->attackTarget());
}

void SkillEffectAI::ProcessMultiShot() {
  const int32_t shots = skillTargetTemp->targetNum;
  if (shots < 2) return;
  const auto fan = static_cast<float>(skillTargetTemp->castAngle);
  for (int32_t i = 0; i < shots; ++i) {
    // Spreads the shots evenly from one edge of the fan to the other. An angle of 60 with 4 shots
    // gives -30, -10, 10 and 30. The check above keeps the divisor from being 0.
    const float angle = fan / static_cast<float>(shots - 1) * static_cast<float>(i) - fan / 2;
    Shoot(myActor->world.effects->PlayEffect(showEffectId, *myActor, EffectPlayType::FLIGHT), nullptr, angle);
  }
}

bool SkillEffectAI::UpdatePlaceEffect() {
  if (!HasReached(StageTime(), place_.length)) return true;
  Complete(place_);
  // A stage without visuals of its own has still waited for the phase, so its effect comes at the
  // same time.
  if (!canPlayShow) return false;
  const Rect& screen = myActor->world.setup.level.screen;
  Vec3 position = posTarget;
  // An effect that crosses the screen starts at the screen's x and keeps the depth of the aim. The
  // y axis of the screen rectangle is the z axis of the world.
  if (Shape() == SkillRangeType::ThroughScreen) position = {screen.x, 0, posTarget.z};
  if (Shape() == SkillRangeType::FullScreen) position = {screen.Centre().x, 0, screen.Centre().y};
  const EffectRef effect = myActor->world.effects->PlayEffectPlace(showEffectId, position, myActor->forward);
  if (effect) effect->area = skillTargetTemp;
  Keep(effect);
  return false;
}

void SkillEffectAI::UpdateSkillDamage() {
  // With a delay of 200, a duration of 500 and an amount of 3, the effects are due at 200, 700 and
  // 1200 in table time. The product is made in 64 bits and then clamped, so large table values
  // cannot overflow. Each call applies one effect at most, so late ones follow one per update.
  const int32_t due = Saturate<int32_t>(startDelay + int64_t{skillEffectTemp->duration} * effectCount);
  if (!HasReached(StageTime(), StaticDataCenter::GetTime(due))) return;
  ProcessSkillEffect();
  // The count is tested after the effect, so an amount of 0 still applies it once.
  if (++effectCount >= skillEffectTemp->amount) SkillEffectOver(/*forceStopEff=*/false);
}

// Without force, the visuals already started play to their own end.
void SkillEffectAI::SkillEffectOver(bool forceStopEff) {
  if (forceStopEff) ClearEffectDatas();
  isPlaying = false;
  projectile_ = nullptr;
}

void SkillEffectAI::ClearEffectDatas() {
  for (EffectRef& effect : effects_) StopEffect(effect);
}

// With a fly phase the time ends at the shot, as the flight has no fixed length here. Otherwise it
// runs to the last effect: a release of 300, a place time of 200, a delay of 100 and 3 effects 500
// apart make 1600.
int32_t SkillEffectAI::GetPreCastTime() const {
  const SkillControlTemplateVO& control = *skillCtrlTemp;
  if (fly_.length > 0) return control.releaseTime + control.flyTime;
  return control.releaseTime + (place_.length > 0 ? control.placeTime : 0) + startDelay +
         skillEffectTemp->duration * std::max(skillEffectTemp->amount - 1, 0);
}

// Returns the actor whose position the warning circle follows, or null where no warning is due. It
// also sets castWarningRange, which keeps its old value if the stage fails the first test.
ActorAIBase* SkillEffectAI::GetCastWarningTarget() {
  const bool damages = Type() == SkillEffectPoint::Damage || Type() == SkillEffectPoint::GroundDamage;
  if (!myActor || !damages || Shape() != SkillRangeType::Circle || skillTargetTemp->castRadius == 0)
    return nullptr;
  castWarningRange = static_cast<float>(skillTargetTemp->castRadius);
  switch (Center()) {
    case SkillRangeCenter::mine: return myActor.Get();
    case SkillRangeCenter::target:
    case SkillRangeCenter::targetGround: return myActor->attackTarget();
    default: return nullptr;
  }
}

void SkillEffectAI::ReportSkillEffect() {
  if (report) CountUp(report->effectCount);
}

// A critical hit raises both hitCritCount and hitCount, so the latter is the total.
void SkillEffectAI::ReportHit(bool isCrit, bool, int32_t value) {
  if (!report) return;
  if (isCrit) CountUp(report->hitCritCount);
  CountUp(report->hitCount);
  CountUp(report->totalValue, value);
}

}  // namespace game::battle

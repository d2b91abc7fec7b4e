/*
 * Takes one skill from its table rows through cast, cooldown and end. CreateSkill looks up the
 * rows, and SetSkillInfo must follow before a cast, as it ties the skill to its caster and builds
 * up to four stages. StartSkillEffects starts the stages whose triggers are met, then begins the
 * cooldown and charges the mana. UpdateSkill moves cooldown and stages on by one tick, and once an
 * active cast and its last shots are over it reports the total damage.
 */
#include "battle/sim/skills/skill.h"

#include "battle/sim/buffs/buff.h"
#include "battle/sim/saturate.h"
#include "battle/sim/skills/table_values.h"
#include "battle/sim/world.h"
#include "protocol/war.h"
#include "tables/rows/skills.h"
#include "tables/rows/skins.h"
#include "tables/static_data_center.h"

namespace game::battle {
namespace {

using StageColumns = SkillTemplateVO::Stage;

// Unlike the row's own list, this one keeps empty stages in their places.
std::array<StageColumns, 4> ColumnsOfStages(const SkillTemplateVO& r) {
  // Index i here belongs to stages[i]; InitStages and StartSkillEffects both rely on that.
  return {{{0, r.targetId1, r.effectId1, r.buffId1, r.startTime1},  // the first trigger is the skill's own
           {r.triggerId2, r.targetId2, r.effectId2, r.buffId2, r.startTime2},
           {r.triggerId3, r.targetId3, r.effectId3, r.buffId3, r.startTime3},
           {r.triggerId4, r.targetId4, r.effectId4, r.buffId4, r.startTime4}}};
}

int32_t SkinEffect(Ptr<const skinTemplateVO> skin, int32_t order) {
  // With 0, SetSkillInfo falls back on the skill's own effect id.
  if (!skin || order < 0 || order > 4) return 0;
  return std::array{skin->skill1, skin->skill2, skin->skill3, skin->skill4, skin->skill5}[order];
}

// std::invoke accepts pointers to methods and to fields alike, so one helper serves all the
// totals. Null stages are skipped, and the sum stops at the limits of int32_t.
template <class Value>
int32_t SumOverStages(const SkillManager& skill, Value value) {
  int32_t sum = 0;
  for (const auto& stage : skill.stages) {
    if (stage) CountUp(sum, std::invoke(value, *stage));
  }
  return sum;
}

}  // namespace

SkillManager::SkillManager() = default;
SkillManager::~SkillManager() = default;

int32_t SkillManager::SkillId() const { return skillTemp->skillId; }

// On failure a record that was passed in may be partly filled, so callers must go by the returned
// pointer.
Shared<SkillManager> SkillManager::CreateSkill(SkillType skillT, int32_t skillId, bool eliteIgnore,
                                               bool asAttack, Shared<SkillManager> skill) {
  if (skillId <= 0) return nullptr;
  if (!skill) skill = MakeShared<SkillManager>();
  skill->skillTemp = SkillTemplateVODataCenter::GetTemplateVO(skillId, true);
  if (!skill->skillTemp) return nullptr;
  // A trigger id of 0 is allowed and leaves the passive skill without a trigger row, but an id
  // whose row is missing makes the whole skill fail.
  if (const int32_t trigger = skill->skillTemp->triggerId1; skillT == SkillType::Passive && trigger != 0) {
    skill->skillTriggerTemp = SkillTriggerTemplateVODataCenter::GetTemplateVO(trigger, true);
    if (!skill->skillTriggerTemp) return nullptr;
  }
  skill->skillCtrlTemp = SkillControlTemplateVODataCenter::GetTemplateVO(skillId, true);
  if (!skill->skillCtrlTemp) return nullptr;
  skill->skillType = skillT;
  skill->eliteIgnoreCalc = eliteIgnore;
  skill->asNormalAttack = asAttack;
  return skill;
}

void SkillManager::SetSkillInfo(ActorAIBase& actor, int32_t cdModifier, int32_t skillOrder) {
  // Set before InitStages, which reaches the world through the caster.
  myActor = actor;
  report = nullptr;
  // A negative cooldown in the table means that the skill starts cooling down.
  const float cooldown =
      StaticDataCenter::GetTime(skillTemp->cooldown) * (1 + StaticDataCenter::GetPercent(cdModifier));
  // A table time of -8 seconds with a modifier of -25 percent gives -6: the skill starts with 6
  // seconds to wait and later cools down for 6. With +8 it has the same 6 seconds but is ready at
  // once.
  skillCooldown = std::abs(cooldown);
  CDTime = cooldown < 0 ? skillCooldown : 0;
  triggerCount = intervalTicks = 0;
  isPlaying = false;
  RestoreSkillCastRate();
  const int32_t skin_effect = SkinEffect(actor.skinTemp, skillOrder);
  InitStages(skin_effect >= 1 ? skin_effect : skillTemp->effectId);
}

void SkillManager::InitStages(int32_t showEffectId) {
  const auto columns = ColumnsOfStages(*skillTemp);
  bool is_first = true;
  for (size_t i = 0; i < stages.size(); ++i) {
    const auto [trigger, target_id, effect_id, buff_id, start_time] = columns[i];
    const auto effect =
        effect_id > 0 ? SkillEffectTemplateVODataCenter::GetTemplateVO(effect_id, true) : nullptr;
    const auto target = effect ? SkillTargetTemplateVODataCenter::GetTemplateVO(target_id, true) : nullptr;
    // Later stages are still built, so the flag for the first stage goes to the first one that has
    // its rows, which need not be index 0.
    if (!target) continue;
    // A stage that a buff or a projectile still holds keeps its old caster.
    if (!stages[i] || stages[i]->Owners() > 1) stages[i] = myActor->world.TakeStage();
    stages[i]->InitSkillEffect({myActor, skillTemp, skillCtrlTemp, effect, target, buff_id, start_time,
                                showEffectId, skillType, std::exchange(is_first, false), eliteIgnoreCalc,
                                asNormalAttack});
    if (myActor->world.IsFighting()) ApplySetUpEffect(*stages[i]);
  }
}

// Stages of these two types act as soon as the skill is set up during a fight, without waiting for
// a cast.
void SkillManager::ApplySetUpEffect(const SkillEffectAI& stage) {
  const SkillEffectTemplateVO& row = *stage.skillEffectTemp;
  if (stage.Type() == SkillEffectPoint::TeleportWithRoadPercent) myActor->ModifyPathAndPos(row);
  if (stage.Type() == SkillEffectPoint::SummonShow) myActor->world.Summon(row, myActor->position, *myActor);
}

bool SkillManager::UpdateSkill(float cdSpeed) {
  if (!myActor) return false;
  // The cooldown stands still while the world doesn't let skills be cast.
  if (CDTime > 0 && myActor->world.CanCastSkill()) {
    CDTime -= kTickSeconds * cdSpeed;
    // CanCast needs exactly 0, and a remainder below 0 would never be cleared, because the test
    // above only lets positive times in.
    if (HasReached(0, CDTime)) CDTime = 0;
  }
  // The flag is cleared and then set again by any stage that still plays. The loop doesn't stop at
  // the first such stage, since each one needs its tick.
  if (std::exchange(isPlaying, false)) {
    for (const Shared<SkillEffectAI>& slot : stages) {
      const Shared<SkillEffectAI> stage = slot;  // a revival rebuilds the slots in the middle of a stage
      if (stage && stage->UpdateSkillEffect()) isPlaying = true;
    }
    if (!isPlaying && skillType == SkillType::Active) owes_total_ = true;
  }
  // Shots still under way can add damage after the last stage has ended, so the total waits for
  // them.
  if (owes_total_ && SumOverStages(*this, &SkillEffectAI::shotsUnderWay) == 0) ShowTotalDamage();
  ++intervalTicks;
  return isPlaying;
}

bool SkillManager::StartSkillEffects(Vec3 pos) {
  if (!myActor) return false;
  ActorAIBase& caster = *myActor;
  if (!report) report = caster.GetSkillReport(SkillId());
  // SetSkillInfo clears `report`, so this copy keeps the entry for the cast count below even if a
  // stage leads to a rebuild of the skill.
  const Shared<WarReportSkill> entry = report;
  const auto columns = ColumnsOfStages(*skillTemp);
  if (owes_total_) ShowTotalDamage();  // the stages count anew
  bool started = isPlaying = false;
  for (size_t i = 0; i < stages.size(); ++i) {
    const Shared<SkillEffectAI> stage = stages[i];
    // Each stage answers to its own trigger, so a cast may start only some of them. One is enough
    // for the cooldown and the cost.
    if (stage && CheckSkillEffectTrigger(columns[i].triggerId) && stage->ActiveSkillEffect(pos, entry))
      started = isPlaying = true;
  }
  if (!started) return false;

  if (entry) CountUp(entry->castCount);
  StartSkillCD();
  const int32_t cost = consumeMana();
  // A negative cost takes the same way and gives mana. A caster who is neither Interactive nor a
  // camp hero pays nothing.
  if (cost == 0) return true;
  if (caster.kind == ActorKind::Interactive) {
    caster.world.ShowManaBall(caster.position, -cost);
  } else if (caster.isCampHero) {
    caster.world.ChangeMana(-cost);
  }
  return true;
}

// The mode's modifiers are for active skills, and never turn a cost into a gain.
int32_t SkillManager::consumeMana() const {
  if (!myActor || skillType != SkillType::Active) return skillTemp->consume;
  const BattleValues& values = myActor->world.values;
  const float share =
      StaticDataCenter::GetPercent(values.activeSkillCostRate) * static_cast<float>(skillTemp->consume);
  const int64_t cost = int64_t{skillTemp->consume} + values.activeSkillCost + TruncTo<int32_t>(share);
  // The lower bound is 0 for a skill that costs mana: 30 with a flat -50 gives -20 and is raised
  // to 0. A skill that gives 10 (-10) can't give more than that, though a modifier can make it
  // give less or even cost something. The sum is built in 64 bits so that it can't overflow before
  // Saturate.
  return Saturate<int32_t>(std::max<int64_t>(cost, std::min(skillTemp->consume, 0)));
}

// Looks only at cooldown and mana; SkillAIBase::CanActiveSkill adds the state of the actor.
bool SkillManager::CanCast() const {
  return myActor && CDTime == 0 && myActor->world.values.curMana >= consumeMana();
}

void SkillManager::Interrupt() {
  // Condition also answers Always when there is no trigger row. Without the test for the row, an
  // active skill would count as constant and could never be interrupted.
  const bool is_constant = skillTriggerTemp && Condition() == SkillTriggerConditions::Always;
  if (!isPlaying || skillTemp->interruptSkill == 1 || is_constant) return;
  for (const auto& stage : stages) {
    if (stage && stage->isPlaying) stage->SkillEffectOver(/*forceStopEff=*/true);
  }
  isPlaying = false;
}

void SkillManager::ClearSkillEffect() {
  for (const auto& stage : stages) {
    if (stage) stage->ClearEffectDatas();
  }
}

// Goes round trigger, cooldown and mana. Setting isPlaying hands the stages over to UpdateSkill,
// which runs them from its next call.
void SkillManager::ForceProcessBuffOnSelf() {
  if (!myActor) return;
  if (!report) report = myActor->GetSkillReport(SkillId());
  for (const auto& stage : stages) {
    if (!stage) continue;
    stage->BeginUntimed(report);
    stage->ProcessBuff(*myActor);
    isPlaying = true;
  }
}

bool SkillManager::IsSummon() const { return SumOverStages(*this, &SkillEffectAI::IsSummon) > 0; }

int32_t SkillManager::SkillDamage() const { return SumOverStages(*this, &SkillEffectAI::GetTotalDamage); }

void SkillManager::ShowTotalDamage() {
  // Cleared before the early return, so that a cast without damage or caster doesn't stay owed and
  // get asked about every tick.
  owes_total_ = false;
  const int32_t total = SumOverStages(*this, &SkillEffectAI::skillTotalDamage);
  if (total <= 0 || !myActor) return;
  myActor->world.Emit({.kind = EventKind::SkillTotalDamage,
                       .actor = myActor.Id(),
                       .value = total,
                       .position = stages[0] ? stages[0]->posTarget : Vec3()});
}

// Damage and cure are sums over the stages and are left out at 0. The notes on summons and buffs
// follow stage by stage.
std::string SkillManager::SkillTip(const Texts& texts) const {
  std::string tip;
  if (const int32_t damage = SkillDamage()) tip += Join(texts("pve_damage"), damage);
  if (const int32_t cure = SumOverStages(*this, &SkillEffectAI::GetTotalCure))
    tip += Join(texts("pve_cure"), cure);
  for (const auto& stage : stages) {
    if (!stage) continue;
    tip += "  ";
    if (stage->IsSummon())
      tip += texts(stage->Type() == SkillEffectPoint::SummonShadow ? "pve_summon_shadow" : "pve_summon");
    if (const auto buff = SkillBuffTemplateVODataCenter::GetTemplateVO(stage->buffId, stage->buffId > 0))
      tip += "  " + BuffInfo::BuffTip(*buff, stage->CasterInfo().attack, texts);
  }
  return tip;
}

}  // namespace game::battle

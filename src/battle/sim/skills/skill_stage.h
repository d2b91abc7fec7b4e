#pragma once

#include <optional>
#include <span>
#include <vector>

#include "battle/sim/actors/actor.h"
#include "battle/sim/effects/effect_types.h"
#include "battle/sim/skills/skill_enums.h"

namespace game {
struct EffectTemplateVO;
struct SkillControlTemplateVO;
struct SkillTargetTemplateVO;
struct SkillTemplateVO;
struct WarReportSkillEffect;
}  // namespace game

namespace game::battle {

// What a stage is built from.
struct StageSetup {
  ActorRef myActor;
  Ptr<const SkillTemplateVO> skillTemp;
  Ptr<const SkillControlTemplateVO> skillCtrlTemp;
  Ptr<const SkillEffectTemplateVO> skillEffectTemp;
  Ptr<const SkillTargetTemplateVO> skillTargetTemp;
  int32_t buffId = 0;
  int32_t startDelay = 0;    // table time from the start of the damage phase to its first tick
  int32_t showEffectId = 0;  // the EffectTemplateVO of its visuals
  SkillType skillType = SkillType::Active;
  bool canPlayShow = false;      // only a skill's first stage plays the release and place visuals
  bool eliteIgnoreCalc = false;  // an elite battle's modifiers leave its damage alone
  bool asNormalAttack = false;   // its hits count as normal attacks
};

// One of the up to four stages of a skill. Once activated it runs through its release, fly and place phases
// and then applies its effect at intervals. Buffs and projectiles share it, so it may outlive its caster.
class SkillEffectAI : public Record, public StageSetup {
 public:
  SkillEffectAI();
  ~SkillEffectAI() override;

  // Life cycle: skill_stage.cpp.
  void InitSkillEffect(const StageSetup& setup);
  bool ActiveSkillEffect(Vec3 pos, const Shared<WarReportSkill>& skillReport);
  bool UpdateSkillEffect();
  void SkillEffectOver(bool forceStopEff);
  void ClearEffectDatas();
  // Begins without running the phases, for a caller who applies the effect himself.
  bool BeginUntimed(const Shared<WarReportSkill>& skillReport);
  int32_t GetPreCastTime() const;  // in table time
  ActorAIBase* GetCastWarningTarget();
  bool IsSummon() const;
  SkillEffectPoint Type() const;
  SkillRangeType Shape() const;
  SkillRangeCenter Center() const;
  SkillSpecialEffect SpecialEffect() const;
  bool PushesTargets() const;  // as far as `numberValue` says, which then adds no damage

  // Targets and areas: stage_targets.cpp.
  bool TakeAim(Vec3 pos);  // false where there is nobody or nothing to aim at
  // Returns whether the list is final, so that its actors need no area test.
  bool GetTargetList(std::vector<ActorRef>& targets) const;
  bool CheckInRange(const ActorAIBase& targetActor) const;
  // What tells at once that most of a crowd is out of range, for as long as the caster stays as it is.
  struct Reach {
    Vec3 center{};
    float radius = 0;  // 0: nobody is ruled out
    const ActorAIBase* target = nullptr;
    bool Excludes(const ActorAIBase& actor) const;
  };
  Reach GetReach() const;
  Vec3 GetRandomPosInTargetRange() const;

  // Effects: stage_effects.cpp.
  void ProcessSkillEffect();
  void ProcessBuff(ActorAIBase& actor);
  void CalculateSkillDamage(ActorAIBase& actorTo, float dmgAdjust, bool playEffect);
  float GetDamage() const;
  float GetDamageBySkillEffect(float baseDmg);
  int32_t GetTotalDamage() const;
  float GetCure() const;
  int32_t GetTotalCure() const;
  void ReportHit(bool isCrit = false, bool isParry = false, int32_t value = 0);
  void ReportSkillEffect();

  // The caster's values; once the caster is gone, those of the last activation.
  const ActorInfo& CasterInfo() const { return myActor ? myActor->actorInfo : caster_info_; }

  bool isPlaying = false;
  bool calcAttack = false;  // this activation has not been counted as a normal attack yet
  AttackProperty attackProperty{};
  Vec3 posTarget;
  float castWarningRange = 1;
  int32_t effectCount = 0, clearBuffCount = 0, calcBuffCount = 0, skillTotalDamage = 0;
  int32_t shotsUnderWay = 0;  // also clouds, chains and the like
  Shared<WarReportSkill> reportSkill;
  Shared<WarReportSkillEffect> report;

 private:
  struct Phase {
    float length = -1;  // seconds; negative where the stage has no such phase
    bool pending = false;
  };

  void Begin(const Shared<WarReportSkill>& skillReport);
  float StageTime() const;
  void Complete(Phase& phase);
  void Keep(EffectRef effect);
  // The phase steps return true while they wait.
  bool UpdateReleaseEffect();
  bool UpdateFlyEffect();
  bool UpdatePlaceEffect();
  void UpdateSkillDamage();
  EffectRef Shoot(EffectRef effect, ActorAIBase* target, float angle = 0);
  EffectRef PlayFlyEffect();
  void PlayFlyEffectAtAim();
  void ProcessMultiShot();
  void HandOverToProjectile();

  Vec3 AreaCenter() const;
  void OrderTargets(std::vector<ActorRef>& targets) const;
  void GiveBuffs(ActorAIBase& actor);
  float PayForBonus();

  Phase release_, fly_, place_;
  int32_t start_tick_ = 0;
  float finished_phases_ = 0;  // their summed lengths
  bool has_shot_ = false;
  EffectRef projectile_;  // the one that the fly phase waits for
  std::vector<EffectRef> effects_;
  ActorInfo caster_info_;
  std::optional<float> paid_bonus_;  // by this hit of a HpConvertDmg stage
};

}  // namespace game::battle

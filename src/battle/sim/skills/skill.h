#pragma once

#include <array>
#include <functional>
#include <string>

#include "battle/sim/skills/skill_stage.h"

namespace game {
struct SkillTriggerTemplateVO;
}

namespace game::battle {

// One skill of one actor: its stages, cooldown, cost and, for a passive skill, its trigger.
class SkillManager : public Record {
 public:
  using Texts = std::function<std::string(std::string_view key)>;

  SkillManager();
  ~SkillManager() override;

  // Null for an id below 1 and where a row is missing. A new record may be given for it. With `eliteIgnore`,
  // an elite battle's modifiers leave its damage alone; with `asAttack`, its hits count as normal attacks.
  static Shared<SkillManager> CreateSkill(SkillType skillT, int32_t skillId, bool eliteIgnore = false,
                                          bool asAttack = false, Shared<SkillManager> skill = nullptr);
  // `skillOrder` 0 to 4 picks the skin's column for the visuals.
  void SetSkillInfo(ActorAIBase& actor, int32_t cdModifier, int32_t skillOrder);

  bool UpdateSkill(float cdSpeed);   // returns whether a stage plays
  bool StartSkillEffects(Vec3 pos);  // returns whether a stage started; only then it costs anything
  void Interrupt();
  void ClearSkillEffect();
  void ForceProcessBuffOnSelf();  // gives its buffs to the caster at once, without a cast

  // Triggers: skill_triggers.cpp.
  bool CheckPassiveSkillTrigger(SkillTriggerConditions curTriggerType, int32_t param);
  bool CheckSkillEffectTrigger(int32_t triggerId);
  SkillTriggerConditions Condition() const;  // Always without a trigger row
  void RestoreSkillCastRate();

  void StartSkillCD() { CDTime = skillCooldown; }
  bool CanCast() const;
  int32_t consumeMana() const;  // the one cost for check, display and payment
  int32_t SkillId() const;
  int32_t GetPreCastTime() const { return stages[0] ? stages[0]->GetPreCastTime() : 0; }
  bool IsSummon() const;
  int32_t SkillDamage() const;
  std::string SkillTip(const Texts& texts) const;

  Ptr<const SkillTemplateVO> skillTemp;
  Ptr<const SkillTriggerTemplateVO> skillTriggerTemp;
  Ptr<const SkillControlTemplateVO> skillCtrlTemp;
  std::array<Shared<SkillEffectAI>, 4> stages;  // each may be null
  ActorRef myActor;
  SkillType skillType = SkillType::Active;
  float skillCooldown = 0, CDTime = 0;  // seconds
  int32_t skillCastRate = 0;            // the chance that its trigger, once met, casts it
  int32_t triggerCount = 0;             // how often its trigger has cast it
  int32_t triggerFrameCount = -1;       // the tick in which it did so last
  int32_t intervalTicks = 0;            // gathered towards an IntervalSecond trigger
  bool isPlaying = false;
  bool eliteIgnoreCalc = false, asNormalAttack = false;
  Shared<WarReportSkill> report;

 private:
  void InitStages(int32_t showEffectId);
  void ApplySetUpEffect(const SkillEffectAI& stage);
  void ShowTotalDamage();

  bool owes_total_ = false;  // of a cast that is over, but for the shots and clouds that go on without it
};

}  // namespace game::battle

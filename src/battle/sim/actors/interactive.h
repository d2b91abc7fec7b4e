#pragma once

#include "battle/sim/actors/actor.h"
#include "battle/sim/effects/effect_types.h"
#include "battle/sim/level.h"

namespace game {
struct SceneInteractiveTemplateVO;
}

namespace game::battle {

// A trap or machine of the level that casts a skill on a tap, or when somebody comes near.
class InteractiveAI : public ActorAIBase {
 public:
  static constexpr ActorKind kKind = ActorKind::Interactive;
  static constexpr int32_t TriggerClick = 1, TriggerQTE = 2, TriggerCondition = 3;

  explicit InteractiveAI(BattleWorld& owner);

  void Init(const SceneInteractiveTemplateVO& row, const LevelMark& mark);
  void StartBattle() override;
  void Tick() override;
  void Clear() override;
  bool AcceptsClick() const override;
  void OnClick() override { ChangeState(ActorStatus::TriggerCast); }
  Shared<WarReportSkill> GetSkillReport(int32_t skillId) override;

  Ptr<const SceneInteractiveTemplateVO> sceneInteractiveTemp;
  int32_t castedTimes = 0;

 private:
  void OnEnter(ActorStatus state) override;
  void OnUpdate(ActorStatus state) override;
  bool ConditionHolds() const;
  void ShowEffect(int32_t effectId);

  EffectRef effect_;
};

}  // namespace game::battle

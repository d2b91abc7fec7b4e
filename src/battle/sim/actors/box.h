#pragma once

#include "battle/sim/actors/actor.h"
#include "battle/sim/effects/effect_types.h"

namespace game {
struct SceneBoxTemplateVO;
}

namespace game::battle {

// A box that adds to the score when it is tapped in time.
class BoxAI : public ActorAIBase {
 public:
  static constexpr ActorKind kKind = ActorKind::Box;

  explicit BoxAI(BattleWorld& owner) : ActorAIBase(owner, kKind) {}

  void Init(const SceneBoxTemplateVO& row, Vec3 mark);
  bool AcceptsClick() const override {
    return curState == ActorStatus::Born || curState == ActorStatus::Idle;
  }
  void OnClick() override { ChangeState(ActorStatus::Die); }

  Ptr<const SceneBoxTemplateVO> boxTemp;

 private:
  void OnEnter(ActorStatus state) override;
  void OnUpdate(ActorStatus state) override;

  EffectRef await_effect_;
};

}  // namespace game::battle

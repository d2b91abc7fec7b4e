#pragma once

#include "battle/sim/actors/actor.h"
#include "battle/sim/level.h"

namespace game::battle {

// What the monsters walk to. All end points share the hearts in BattleValues.
class EndPointAI : public ActorAIBase {
 public:
  static constexpr ActorKind kKind = ActorKind::EndPoint;
  static constexpr float END_POINT_RANGE = 200;

  explicit EndPointAI(BattleWorld& owner) : ActorAIBase(owner, kKind) {}

  void Init(const LevelMark& mark);
  void Tick() override;
  bool AcceptsClick() const override { return curState == ActorStatus::Idle; }
  void OnClick() override;
  bool PlayOnHurt(int32_t damage);  // negative takes hearts; returns false when none is left

 private:
  void OnUpdate(ActorStatus state) override;
};

}  // namespace game::battle

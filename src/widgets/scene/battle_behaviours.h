#pragma once

#include <span>

#include "engine/scene/node.h"

namespace game {

// Pops an element through a few sizes when it is shown, one size a frame at most.
class BattleBehaviorPop : public Component {
 public:
  void Init(Node& element);
  void OnUpdate() override;

 protected:
  // With a `lifeTime` above 0, its own node is hidden after that many seconds.
  BattleBehaviorPop(std::span<const float> sizes, float lifeTime) : sizes_(sizes), life_time_(lifeTime) {}

 private:
  std::span<const float> sizes_;
  float life_time_;
  Ref<Node> element_;
  float timer_ = 0;
  size_t step_ = 0;
};

class BattleBehaviorCombo : public BattleBehaviorPop {
 public:
  BattleBehaviorCombo();
};

class BattleBehaviorDamage : public BattleBehaviorPop {
 public:
  BattleBehaviorDamage();
};

class BattleBehaviorPlannnerTalk : public BattleBehaviorPop {
 public:
  BattleBehaviorPlannnerTalk();
};

}  // namespace game

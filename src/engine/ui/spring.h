#pragma once

#include "engine/base/signal.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

// The part of the way that a spring covers in `seconds`.
float SpringPart(float strength, float seconds);

// Draws its node to a place, fast at first.
class SpringPosition : public Component {
 public:
  Field<Vec3> target{"target"};
  Field<float> strength{"strength", 10};
  Field<bool> worldSpace{"worldSpace", false};
  Signal<> onFinished;

  static SpringPosition& Begin(Node& node, Vec3 target, float strength);

  void OnEnable() override;
  void OnDisable() override;

 private:
  void Advance();

  Vec3 from_;  // the way it had to go
};

}  // namespace game

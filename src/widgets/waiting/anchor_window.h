#pragma once

#include <optional>

#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

// A child that an AnchorWindow places, by the width of its label or sprite.
class AnchorChild : public Component {
 public:
  float PosX();  // where it stood at first
  void Measure();
  void SetNewPos(float px);

  float sizeX = 0;      // to the right of its node
  float antiSizeX = 0;  // to the left of it

 private:
  std::optional<float> PosX_;
};

// Lines up its children of different widths. New layouts use a Row.
class AnchorWindow : public Component {
 public:
  Field<bool> isPaddingLeft{"isPaddingLeft", true};  // off: from the last child leftwards

  void Reposition();
  void OnStart() override { Reposition(); }
};

}  // namespace game

#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

// Where an interface begins: below it, lengths are units of the logical screen and the origin is its middle.
// The first root decides how high the logical screen is.
class UIRoot : public Component {
 public:
  Field<float> designWidth{"designWidth", 1280};
  Field<float> designHeight{"designHeight", 720};

  // The design height, or more on a screen so narrow that the design width would not fit.
  float ActiveHeight() const;
  Vec2 Size() const;  // of the screen
  // Units a point of the logical screen.
  float PixelSizeAdjustment() const;

  static const std::vector<UIRoot*>& All();

  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;
  void Fit();
};

}  // namespace game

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
  // Of the screen, in units of this root.
  Vec2 Size() const;
  // Units of this root a unit of the logical screen.
  float PixelSizeAdjustment() const;

  // Running ones in the order in which they came.
  static const std::vector<UIRoot*>& All();
  // A root with the camera that sees it, on the layer "UI".
  static UIRoot& Make(World& world, std::string_view name = "UI");

  void OnEnable() override;
  void OnDisable() override;
  // To the present shape of the screen.
  void Fit();
};

}  // namespace game

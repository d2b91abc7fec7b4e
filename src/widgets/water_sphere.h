#pragma once

#include "engine/ui/sprite.h"

namespace game {

// A round vessel whose smallest filling can still be seen.
class WaterSphere : public Component {
 public:
  static constexpr float ShownLevel(float lv) { return lv <= 0 ? 0 : lv < 0.1f ? 0.08f : lv < 1 ? lv : 1; }
  void SetWaterLevel(float lv);

 private:
  Field<UIBasicSprite> waterRenderer{"waterRenderer"};  // a filled sprite
};

}  // namespace game

#pragma once

#include "engine/ui/sprite.h"

namespace game {

// A round vessel whose smallest filling can still be seen.
class WaterSphere : public Component {
 public:
  void SetWaterLevel(float lv);  // 0 to 1

 private:
  Field<UIBasicSprite> waterRenderer{"waterRenderer"};  // a filled sprite
};

}  // namespace game

#pragma once

#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

// The box in which a node takes touches. In the interface a size of 0 means the box of the widget beside it,
// or of those below, grown to what a finger can hit. Switched off it lets touches through.
class BoxCollider : public Component {
 public:
  Field<Vec3> size{"size"};
  Field<Vec3> center{"center"};

  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace game

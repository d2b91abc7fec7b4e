#pragma once

#include "engine/pointer.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/ui/widget.h"

namespace game {

// Turns a model about its upright axis by drags on this node.
class DragRotate : public Component, public PointerTarget {
 public:
  Field<Node> rotateObject{"rotateObject"};
  Field<float> dragRoateFactor{"dragRoateFactor", 1};  // degrees a unit
  Field<float> curAngle{"curAngle", 0};

  void OnWake() override { MakeTouchable(node()); }
  void OnDrag(Vec2 delta) override;
};

}  // namespace game

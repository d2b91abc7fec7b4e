/*
 * Sums sideways drags into one angle and sets the model to it, so each drag continues the last.
 */
#include "widgets/waiting/drag_rotate.h"

#include "engine/scene/component_class.h"
#include "engine/scene/node.h"

namespace game {
namespace {

const ComponentClass<DragRotate> kDragRotateClass;

}  // namespace

void DragRotate::OnDrag(Vec2 delta) {
  curAngle += delta.x * dragRoateFactor;
  if (rotateObject) rotateObject->SetAngles({0, curAngle, 0});
}

}  // namespace game

/*
 * Reports each switching on or off of a collider to its node as a tree change.
 */
#include "engine/scene/box_collider.h"

#include "engine/scene/node.h"

namespace game {

static const ComponentClass<BoxCollider> kBoxColliderClass;

void BoxCollider::OnEnable() { node().TreeChanged(); }
void BoxCollider::OnDisable() { node().TreeChanged(); }

}  // namespace game

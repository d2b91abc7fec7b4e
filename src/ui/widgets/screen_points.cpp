/*
 * Turns a screen point into a position under the node's parent: first measured from the screen's
 * middle, then through the interface root's world space.
 */
#include "ui/widgets/screen_points.h"

#include "engine/draw/screen.h"
#include "engine/scene/node.h"
#include "engine/ui/root.h"

namespace game {

const Node& InterfaceRoot() { return UIRoot::All().front()->node(); }

void MoveToScreen(Node& node, Vec2 point) {
  const Vec2 local = point - MainScreen().Size() / 2;
  const Vec3 place = node.Parent()->FromWorld(InterfaceRoot().ToWorld().Point({local.x, local.y, 0}));
  if (!(node.Position() == place)) node.SetPosition(place);
}

}  // namespace game

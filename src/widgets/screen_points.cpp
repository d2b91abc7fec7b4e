/*
 * Places nodes by screen points and keeps boxes within the screen.
 */
#include "widgets/screen_points.h"

#include <algorithm>

#include "engine/draw/screen.h"
#include "engine/scene/node.h"
#include "engine/ui/root.h"
#include "widgets/safe_area.h"

namespace game {

const Node& InterfaceRoot() { return UIRoot::All().front()->node(); }

void MoveToScreen(Node& node, Vec2 point) {
  // The root's origin is mid-screen: on 1280 by 720, the point (640, 360) becomes (0, 0).
  const Vec2 local = point - MainScreen().Size() / 2;
  const Vec3 place = node.Parent()->FromWorld(InterfaceRoot().ToWorld().Point({local.x, local.y, 0}));
  if (!(node.Position() == place)) node.SetPosition(place);
}

Vec2 KeepOnScreen(Vec2 centre, Vec2 box, Vec2 screen) {
  const Vec2 cut_out = {static_cast<float>(SafeAreaCtrl::safeValue()), 0};
  const Vec2 reach = (screen - box) / 2 - cut_out;
  // The lower bound is applied last and wins when reach is negative: a box 1000 wide on a screen
  // of 800 without a cut-out gets x = 100.
  return {std::max(-reach.x, std::min(centre.x, reach.x)), std::max(-reach.y, std::min(centre.y, reach.y))};
}

}  // namespace game

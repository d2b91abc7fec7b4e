#pragma once

#include "engine/base/math.h"

// Screen points count from the lower left corner.
namespace game {

class Node;

const Node& InterfaceRoot();
void MoveToScreen(Node& node, Vec2 point);

// Moves a box that is centred on `centre` into a screen around the origin, clear of a cut-out. Of a box that
// is too large, the left and lower edges stay in sight.
Vec2 KeepOnScreen(Vec2 centre, Vec2 box, Vec2 screen);

}  // namespace game

#pragma once

#include "engine/base/math.h"

// Screen points count from the lower left corner.
namespace game {

class Node;

const Node& InterfaceRoot();
void MoveToScreen(Node& node, Vec2 point);

}  // namespace game

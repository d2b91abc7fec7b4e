#pragma once

#include "engine/scene/component.h"

namespace game {

// Whether the player can reach a part of a screen: no dialog or other screen lies on it. News lines don't
// count. What repeats by itself and spends something asks before each time, and ends once its "Stop" is out
// of reach.
bool IsInReach(const Component& part);

}  // namespace game

#pragma once

namespace game {

// Whether the screen is so much higher than a phone's that a page would end in blank paper.
bool IsTallScreen();

}  // namespace game

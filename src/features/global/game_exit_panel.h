#pragma once

#include "engine/scene/routine.h"

namespace game {
class UIButton3;
class UILabel;
}  // namespace game

namespace game::global {

// Keeps the button off for a few seconds, so that a double press of the back key cannot quit.
Routine UnlockExit(UIButton3& button, UILabel& caption);
void ExitGame(const UIButton3& button);  // once it is unlocked

}  // namespace game::global

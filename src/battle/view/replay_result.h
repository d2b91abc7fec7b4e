#pragma once

#include <string_view>

#include "engine/base/value.h"

namespace game::replay {

// The screen that ends the replay of the stored fight.
struct ResultScreen {
  std::string_view panel;
  Args args;
};
ResultScreen ResultOfReplay();
bool IsWonReplay();
// Whether the server still owes the result, which may come after a quickly skipped fight.
bool IsResultAwaited();

// Opens it, or the common one where this build lacks the mode's own.
void ShowResultOfReplay();

}  // namespace game::replay

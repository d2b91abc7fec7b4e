#pragma once

#include <string_view>

#include "core/registered.h"

namespace game {

// What a mode does once the server has saved its team, which is a tag of CommonFormation.
struct SavedTeam {
  std::string_view team;
  void (*saved)();
};

}  // namespace game

#pragma once

#include <string>
#include <string_view>

#include "engine/text.h"

namespace game {

// `prefix` before every character, as sprite fonts need it; for an empty text, the prefix alone.
inline std::string JoinBeforeEach(std::string_view text, std::string_view prefix) {
  std::string joined;
  do {
    joined += prefix;
    if (!text.empty()) AppendCharacter(joined, NextCharacter(text));
  } while (!text.empty());
  return joined;
}

}  // namespace game

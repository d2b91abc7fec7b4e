#pragma once

#include <cstdint>
#include <string_view>

namespace game::activities {

// Where the player stands in the activity whose pack he chooses himself, as its `param` says.
struct ResetState {
  enum { kChoosing = 1, kRunning };  // a status

  static ResetState Read(std::string_view param);
  int32_t Left() const { return limit - bought; }

  int32_t status = 0;
  float money = 0;  // paid so far
  int32_t gift = 0, bought = 0, limit = 0;
  int32_t source = 0;  // the gift that was chosen
};

}  // namespace game::activities

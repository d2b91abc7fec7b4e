#pragma once

#include <cstdint>
#include <string_view>

namespace game::activities {

// In one activity the player chooses himself which pack is on sale, and may choose again after a time. This
// is where he stands, as its `param` says.
struct ResetState {
  enum { kChoosing = 1, kRunning };  // a status

  static ResetState Read(std::string_view param);
  int32_t Left() const { return limit - bought; }

  int32_t status = 0;
  float money = 0;   // paid so far
  int32_t gift = 0;  // the row of what is on sale, or its product
  int32_t bought = 0, limit = 0;
  int32_t source = 0;  // the row of the gift that was chosen, which has its picture
};

}  // namespace game::activities

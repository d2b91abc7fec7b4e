#pragma once

#include <cstdint>
#include <string_view>

namespace game {

// Lets something happen once a game day. The role's preference of this name holds the time at which it last
// did.
struct DailyGate {
  std::string_view preference;

  bool IsOpen() const;
  void Close() const;
  void Close(int64_t server_time) const;
};

}  // namespace game

#pragma once

#include <cstdint>

namespace game {

class MessageRecord;

// A player's memberships of the game hall, a blue and a yellow one, as all records that speak of players tell
// them. Zeroes are none; a state holds one kind of membership and a bit for the year.
struct HallMembership {
  static HallMembership Of(const MessageRecord& record);

  int32_t blue_level = 0, blue_state = 0;
  int32_t yellow_level = 0, yellow_state = 0;
};

}  // namespace game

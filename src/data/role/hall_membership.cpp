/*
 * Copies the four membership fields of a record into one struct, reading them by name so that
 * records of different types can share the code.
 */
#include "data/role/hall_membership.h"

#include "protocol/read_fields.h"

namespace game {

HallMembership HallMembership::Of(const MessageRecord& record) {
  const auto number = [&record](std::string_view field) {
    return static_cast<int32_t>(ReadNumber(record, {field}));
  };
  return {.blue_level = number("showBuleVipLevel"),
          .blue_state = number("showBuleVipState"),
          .yellow_level = number("showYellowVipLevel"),
          .yellow_state = number("showYellowVipState")};
}

}  // namespace game

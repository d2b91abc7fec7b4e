#pragma once

#include <cstdint>
#include <string_view>

namespace game::city {

// The building that leads to a function.
struct House {
  int32_t function = 0;   // whose building it is
  std::string_view name;  // a text's key; empty where the building is called like the function
};
House HouseOf(int32_t functionID);

}  // namespace game::city

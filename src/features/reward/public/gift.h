#pragma once

#include <vector>

#include "ui/widgets/pictures/item_cell.h"

namespace game {

// What the player has just received, as the argument of the reward pop-up.
struct Gift : Record {
  std::string title;
  std::string place;  // where it comes from
  std::vector<ItemLook> items;
  int32_t level = 1;
  float progress = 0;  // towards the next level, 0 to 1
  int32_t experience = 0;
};

}  // namespace game

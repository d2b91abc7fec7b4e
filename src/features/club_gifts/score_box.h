#pragma once

#include "engine/base/shared.h"
#include "widgets/items/reward_list.h"

namespace game {

// One of the chests that the club's score opens.
struct ClubScoreData : Record {
  explicit ClubScoreData(RewardLine box) : box(std::move(box)) {}
  RewardLine box;
};

}  // namespace game

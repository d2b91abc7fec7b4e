#include "features/money_tree/catch_game.h"

#include <algorithm>
#include <cmath>

// The game under the money tree: diamonds fall, and a pot catches them.
namespace game::money_tree {

constexpr int32_t kSlowest = 200, kFastest = 500;  // points a second

int32_t CatchGame::Step(float pot) {
  time_ += kStep;
  if (count_ > 0 && time_ <= kSeconds && time_ > next_drop_) {
    next_drop_ += kSeconds / static_cast<float>(count_);
    const Vec2 at = {random_.Float(-half_, half_), 0};
    gems_.push_back({deal_(), at, static_cast<float>(random_.Int(kSlowest, kFastest))});
  }
  int32_t caught = 0;
  std::erase_if(gems_, [&](Gem& gem) {
    const float before = gem.at.y;
    gem.at.y -= gem.speed * kStep;
    // What touches the edge falls beside the pot.
    const bool at_mouth = before > kMouthHeight && gem.at.y <= kMouthHeight;
    if (at_mouth && std::abs(gem.at.x - pot) < kMouth) {
      caught += gem.value;
      return true;
    }
    return gem.at.y < kGround;
  });
  return caught;
}

}  // namespace game::money_tree

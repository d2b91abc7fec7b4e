#pragma once

#include <vector>

#include "protocol/charge.h"
#include "widgets/items/reward_list.h"

namespace game::small_events {

// The boxes of the masquerade: some for what the player pays, some for what he spends, and one for both.
struct Masquerade {
  explicit Masquerade(const GC_Show_Belles_Msg& answer);

  using Boxes = std::vector<Shared<BellesAwardInfo>>;
  Boxes charge, spending;        // in the order of what they need
  Shared<BellesAwardInfo> last;  // may be null
  int64_t charged = 0, spent = 0;

  RewardState StateOf(const BellesAwardInfo& box) const;
  // How many boxes of a track are reached: who walks there stands at the next one, or in the middle.
  size_t Reached(const Boxes& track) const;
};

}  // namespace game::small_events

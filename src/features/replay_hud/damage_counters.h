#pragma once

#include "battle/replay/record.h"

namespace game::replay_hud {

// What one hero after the other has dealt. The hits are counted anew in each round.
class DamageTally {
 public:
  void Add(int64_t damage, int32_t round, replay::Place dealer);
  std::optional<replay::Place> Dealer() const { return dealer_; }
  int64_t Damage() const { return damage_; }
  int32_t Hits() const { return hits_; }

 private:
  std::optional<replay::Place> dealer_;
  int64_t damage_ = 0;
  int32_t hits_ = 0, round_ = 0;
};

}  // namespace game::replay_hud

#pragma once

#include <functional>
#include <vector>

#include "engine/base/math.h"
#include "engine/base/random.h"

namespace game::money_tree {

// Diamonds fall for a while, and a pot catches those that go through its mouth. Lengths are points of the
// screen, from the middle of the upper edge.
class CatchGame {
 public:
  static constexpr float kSeconds = 15, kStep = 1.0f / 30;
  static constexpr float kMouthHeight = -400, kMouth = 62, kGround = -520;

  struct Gem {
    int32_t value = 0;
    Vec2 at;
    float speed = 0;
  };

  // `deal` gives the value of the next of `count` diamonds.
  CatchGame(Random& random, int32_t count, std::function<int32_t()> deal, float width)
      : random_(random), deal_(std::move(deal)), count_(count), half_(width / 2) {}

  // One tick, with the pot's place. Returns what went into it.
  int32_t Step(float pot);
  bool Over() const { return time_ > kSeconds && gems_.empty(); }
  float Left() const { return std::max(kSeconds - time_, 0.0f); }
  const std::vector<Gem>& Gems() const { return gems_; }

 private:
  Random& random_;
  std::function<int32_t()> deal_;
  int32_t count_;
  float half_;  // of the width
  float time_ = 0, next_drop_ = 0;
  std::vector<Gem> gems_;
};

}  // namespace game::money_tree

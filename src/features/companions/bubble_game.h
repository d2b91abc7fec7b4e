#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/math.h"
#include "engine/base/random.h"

namespace game::companions {

// Soap bubbles to pop before they are gone. Ink is in some of them. It knows no way to lose, only to win.
class BubbleGame {
 public:
  static constexpr int32_t kGoal = 100, kSoapPoints = 10, kInkPoints = -20;

  struct Bubble {
    Vec2 place;  // from the middle of the field
    bool has_ink = false;
    bool is_there = false;
    bool is_popped = false;
    float age = 0;  // seconds, also since it was popped
  };

  BubbleGame(uint64_t seed, Vec2 field) : chance_(seed), field_(field) {}

  void Advance(float seconds);
  int32_t Pop(size_t bubble);  // once each; returns the points for it

  // Places for bubbles, which are used again.
  const std::vector<Bubble>& Bubbles() const { return bubbles_; }
  int32_t Score() const { return score_; }
  int32_t InARow() const { return in_a_row_; }  // without ink
  bool IsWon() const { return score_ >= kGoal; }

 private:
  void Blow();

  Random chance_;
  Vec2 field_;
  std::vector<Bubble> bubbles_;
  int32_t score_ = 0, in_a_row_ = 0;
  float next_ = 0;   // seconds until the next bubble
  float pause_ = 0;  // after ink
};

}  // namespace game::companions

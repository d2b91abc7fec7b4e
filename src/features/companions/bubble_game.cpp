/*
 * Moves, blows and pops bubbles and keeps the score until the goal is reached. Advance ages the
 * bubbles and blows a new one when its countdown ends, and Pop marks a bubble that Advance takes
 * away after it has faded. Slots are reused, so an index means the same bubble only while that one
 * is there.
 */
#include "features/companions/bubble_game.h"

#include <algorithm>

namespace game::companions {
namespace {

constexpr float kLifetime = 2.6f, kFadeTime = 1;           // seconds
constexpr float kRiseSpeed = 40;                           // units in a second
constexpr float kSoonestNext = 0.35f, kLatestNext = 0.9f;  // seconds from one bubble to the next
constexpr float kPauseAfterInk = 1;                        // seconds
constexpr int32_t kInkPercentage = 35;
constexpr float kLongestFrame = 0.04f;  // whoever's device stumbles misses no bubbles

}  // namespace

void BubbleGame::Advance(float seconds) {
  for (Bubble& bubble : bubbles_) {
    bubble.age += seconds;
    bubble.place.y += kRiseSpeed * seconds;
    if (bubble.age >= (bubble.is_popped ? kFadeTime : kLifetime)) bubble.is_there = false;
  }
  // After the win the bubbles still there rise and fade, but no new ones come.
  if (IsWon()) return;
  const float step = std::min(seconds, kLongestFrame);
  if (pause_ > 0) {
    pause_ -= step;
    return;
  }
  next_ -= step;
  if (next_ <= 0) Blow();
}

void BubbleGame::Blow() {
  next_ = chance_.Float(kSoonestNext, kLatestNext);
  auto place = std::ranges::find(bubbles_, false, &Bubble::is_there);
  if (place == bubbles_.end()) place = bubbles_.insert(place, Bubble());
  *place = {.place = {chance_.Float(-field_.x / 2, field_.x / 2), chance_.Float(-field_.y / 2, field_.y / 2)},
            .has_ink = chance_.Int(0, 100) < kInkPercentage,
            .is_there = true};
}

int32_t BubbleGame::Pop(size_t index) {
  if (index >= bubbles_.size() || IsWon()) return 0;
  Bubble& bubble = bubbles_[index];
  if (!bubble.is_there || bubble.is_popped) return 0;
  const int32_t points = bubble.has_ink ? kInkPoints : kSoapPoints;
  // Ink at 10 points leaves 0, though Pop still returns the full -20.
  score_ = std::clamp(score_ + points, 0, kGoal);
  in_a_row_ = bubble.has_ink ? 0 : in_a_row_ + 1;
  if (bubble.has_ink) {  // which spills over all others
    // The inked bubble itself stays, so that it can fade.
    for (Bubble& other : bubbles_) other.is_there = &other == &bubble;
    pause_ = kPauseAfterInk;
    // The first Advance after the pause blows a bubble at once.
    next_ = 0;
  }
  bubble.is_popped = true;
  bubble.age = 0;
  return points;
}

}  // namespace game::companions

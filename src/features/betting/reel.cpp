/*
 * Drives one digit wheel through its phases: it gathers speed, runs until its target is known and
 * it may stop, seeks the digit four before the target, and then follows a fixed curve onto it.
 * Move advances the phase by the frame's time, while digit_ and height_ hold what is shown at that
 * moment.
 */
#include "features/betting/reel.h"

#include <algorithm>

namespace game::betting {
namespace {

constexpr float kSpeed = 3600;                                                // a second
constexpr float kSpeedUpTime = 0.5f, kRunTime = 0.25f, kSlowDownTime = 1.1f;  // seconds
constexpr int kDigitsToStop = 4;
constexpr float kHalf = Reel::kStep / 2;

}  // namespace

void Reel::Rest(int digit) {
  Begin(Phase::Rests);
  digit_ = digit;
  height_ = 0;
}

void Reel::Start() {
  Begin(Phase::SpeedsUp);
  target_ = -1;
  passed_ = 0;
  slows_ = false;
}

void Reel::Begin(Phase phase) {
  phase_ = phase;
  time_ = 0;
}

bool Reel::Travel(float way) {
  height_ += way;
  if (height_ <= kHalf) return false;
  // At most one digit passes per call, and each starts at exactly -kHalf. SlowDown counts on that
  // start.
  height_ = -kHalf;
  digit_ = (digit_ + 1) % 10;
  return true;
}

void Reel::Move(float seconds, bool may_stop) {
  switch (phase_) {
    case Phase::Rests: return;
    case Phase::SpeedsUp:
      time_ += seconds;
      Travel(seconds * kSpeed * time_ / kSpeedUpTime);
      if (time_ >= kSpeedUpTime) Begin(Phase::Runs);
      return;
    case Phase::Runs:
      // The clock stands still until the target is known and the reel may stop, so the phase
      // cannot end before both.
      if (target_ >= 0 && may_stop) time_ += seconds;
      Travel(seconds * kSpeed);
      if (time_ >= kRunTime) Begin(Phase::Seeks);
      return;
    case Phase::Seeks:
      // For target 7 this waits until digit 3 has just come in, since (7 + 10 - 4) % 10 = 3.
      if (!Travel(seconds * kSpeed) || digit_ != (target_ + 10 - kDigitsToStop) % 10) return;
      Begin(Phase::SlowsDown);
      slows_ = true;
      return;
    case Phase::SlowsDown:
      time_ += seconds;
      SlowDown();
      if (time_ >= kSlowDownTime) Rest(target_);
  }
}

// Evenly slower, so that it comes to rest with the last digit in the middle.
void Reel::SlowDown() {
  // 4.5 steps are 900. At the end the height is 900 - 100 - 4 * 200 = 0, with four digits passed.
  constexpr float kWay = (kDigitsToStop + 0.5f) * kStep;
  const float left = std::max(1 - time_ / kSlowDownTime, 0.0f);
  const float travelled = kWay * (1 - left * left);
  const auto height = [&] { return travelled - kHalf - kStep * static_cast<float>(passed_); };
  while (height() > kHalf) {
    ++passed_;
    digit_ = (digit_ + 1) % 10;
  }
  height_ = height();
}

}  // namespace game::betting

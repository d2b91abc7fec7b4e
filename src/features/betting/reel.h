#pragma once

namespace game::betting {

// A digit of the slot machine. It gathers speed, runs, and slows down onto its target once the reel before it
// does.
class Reel {
 public:
  static constexpr float kStep = 200;  // from digit to digit

  void Rest(int digit);  // at once
  void Start();          // counts on from the digit that it shows
  void SetTarget(int digit) { target_ = digit; }
  void Move(float seconds, bool may_stop);

  bool Moves() const { return phase_ != Phase::Rests; }
  bool HasSlowedDown() const { return slows_; }
  int Digit() const { return digit_; }
  float Height() const { return height_; }  // above the middle of the window

 private:
  enum class Phase { Rests, SpeedsUp, Runs, Seeks, SlowsDown };

  void Begin(Phase phase);
  bool Travel(float way);  // whether the next digit has come
  void SlowDown();

  Phase phase_ = Phase::Rests;
  float time_ = 0;  // in the phase
  float height_ = 0;
  int digit_ = 0;
  int target_ = -1;  // until it is known
  int passed_ = 0;   // digits since it slows down
  bool slows_ = false;
};

}  // namespace game::betting

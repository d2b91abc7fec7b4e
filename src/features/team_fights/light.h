#pragma once

namespace game::team_fights {

// A light that runs around some boxes, faster and faster, and stops at one of them.
class RunningLight {
 public:
  RunningLight(int places, int target) : places_(places), target_(target) {}

  void Advance(float seconds);
  int place() const { return place_; }
  bool Done() const { return time_ >= kRun && place_ == target_; }

 private:
  static constexpr float kSlow = 0.3f, kFast = 0.1f;  // seconds from box to box
  static constexpr float kSpeedingUp = 2, kRun = 3;   // until it has its full speed; until it may stop

  int places_, target_;
  int place_ = 0;
  float time_ = 0, since_step_ = 0;
};

}  // namespace game::team_fights

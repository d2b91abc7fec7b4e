#include "features/team_fights/light.h"

#include <algorithm>

// The light that runs around the boxes of a draw, and stops at one of them.
namespace game::team_fights {

void RunningLight::Advance(float seconds) {
  if (Done() || places_ < 1) return;
  time_ += seconds;
  since_step_ += seconds;
  if (since_step_ < kSlow - (kSlow - kFast) * std::min(time_ / kSpeedingUp, 1.0f)) return;
  since_step_ = 0;
  place_ = (place_ + 1) % places_;
}

}  // namespace game::team_fights

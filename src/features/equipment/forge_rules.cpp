#include <algorithm>
#include <cmath>

#include "features/equipment/forge.h"

namespace game::equipment {

// The longer a button is held, the more it adds at a time.
int64_t HeldStep(double seconds) {
  constexpr double kStepsASecond = 0.33, kMax = 1000;
  const double steps = std::ceil(seconds * kStepsASecond);
  return static_cast<int64_t>(std::clamp(steps * steps, 0.0, kMax));
}

// A highlight runs round the camps, slower and slower, until it rests on the one that was drawn.
bool CampWheel::Start(int target, int sectors) {
  target_ = target >= 0 && target < std::min(sectors, kSectors) ? target : -1;
  sector_ = 0;
  time_ = angle_ = 0;
  return IsSpinning();
}

void CampWheel::Step(float seconds) {
  constexpr float kStart = 90, kBrake = 20, kSlowest = 10;  // in degrees a frame
  if (!IsSpinning()) return;
  time_ += seconds;
  const float speed = std::max(kStart - kBrake * time_ * time_, kSlowest);
  angle_ = std::fmod(angle_ + speed, 360.0f);
  const int sector = static_cast<int>(angle_ / (360.0f / kSectors));
  if (std::exchange(sector_, sector) == sector) return;
  if (speed <= kSlowest && sector == target_) Stop();
}

}  // namespace game::equipment

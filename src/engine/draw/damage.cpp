#include "engine/draw/damage.h"

namespace game {
namespace {

constexpr float kWorthAPart = 0.005f;  // of the frame: drawing so much more costs less than another rectangle

float Area(const Rect& rect) { return rect.width * rect.height; }

// How many pixels more are drawn if one rectangle takes the place of two. Below 0 where they overlap much,
// since the common part is then drawn once.
float Waste(const Rect& a, const Rect& b) { return Area(a.Including(b)) - Area(a) - Area(b); }

}  // namespace

void Damage::Add(const Rect& area) {
  const float left = std::max(std::floor(area.x), 0.0f), low = std::max(std::floor(area.y), 0.0f);
  Rect part = {left, low, std::min(std::ceil(area.Right()), picture_.width) - left,
               std::min(std::ceil(area.Top()), picture_.height) - low};
  if (!(part.width > 0 && part.height > 0)) return;
  const float worth = kWorthAPart * Area(picture_);
  // What has grown may now reach others.
  for (size_t i = 0; i < count_;) {
    if (Waste(parts_[i], part) > worth) {
      ++i;
      continue;
    }
    part = part.Including(parts_[i]);
    parts_[i] = parts_[--count_];
    i = 0;
  }
  if (count_ < parts_.size()) {
    parts_[count_++] = part;
    return;
  }
  const auto nearest = std::min_element(parts_.begin(), parts_.end(), [&](const Rect& a, const Rect& b) {
    return Waste(a, part) < Waste(b, part);
  });
  part = part.Including(*nearest);
  *nearest = parts_[--count_];
  Add(part);
}

float Damage::Share() const {
  float sum = 0;
  for (const Rect& part : Parts()) sum += Area(part);
  return sum / std::max(Area(picture_), 1.0f);
}

}  // namespace game

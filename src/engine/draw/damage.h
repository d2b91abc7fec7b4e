#pragma once

#include <array>
#include <span>

#include "engine/base/math.h"

namespace game {

// The parts of a frame that must be drawn anew: a few upright rectangles in whole pixels, which may take in
// more than was added.
class Damage {
 public:
  void Start(Vec2 pixels) {
    picture_ = {0, 0, pixels.x, pixels.y};
    count_ = 0;
  }
  void Add(const Rect& area);
  void AddAll() { Add(picture_); }

  std::span<const Rect> Parts() const { return {parts_.data(), count_}; }
  // Of the frame, 0 to 1.
  float Share() const;

 private:
  Rect picture_;
  std::array<Rect, 16> parts_;
  size_t count_ = 0;
};

}  // namespace game

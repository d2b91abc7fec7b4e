#pragma once

#include <cstdint>
#include <optional>

#include "engine/base/math.h"

// How the pointer and its words move, in points of the screen.
namespace game::guide {

// Each step of the guide has a `flySign` in its row. After a step with the same one the pointer flies to the
// new target, ever faster; otherwise it jumps.
class GuidePointerMoveAnimation {
 public:
  void Play(Vec2 target, int32_t flySign);
  bool Step(Vec2 target, float seconds);  // returns whether it is there
  void Stop() { sign_.reset(); }
  void SpeedTest(Vec2 start);  // for tuning: flies from there to the target of the next steps
  Vec2 Position() const { return position_; }

 private:
  static constexpr float kSpeed = 900, kAcceleration = 5000;

  std::optional<int32_t> sign_;
  Vec2 position_;
  float speed_ = 0;
  bool flying_ = false;
};

// The finger that shows a drag: it rests, moves to the target, rests, and fades on its way back.
struct GuidePointerDragAnimation {
  struct Pose {
    Vec2 position;
    float alpha = 1;
  };
  static Pose At(float seconds, Vec2 origin, Vec2 target);
  static float ArrowAngle(Vec2 origin, Vec2 target);  // degrees, for a sprite that points up
};

float WaitingFingerLift(float seconds);

enum class EmGuideTipTextPos : int32_t {
  RightTop = 1,
  Right,
  RightBottom,
  Bottom,
  LeftBottom,
  Left,
  LeftTop,
  Top
};

struct TipPlace {
  Vec2 bubble;                // its centre
  std::optional<Vec2> arrow;  // none at a corner
  float arrowAngle = 0;
};
// Beside `target`, and within the screen. Without room on that side it is the other one, as where Arabic
// turns a row.
TipPlace PlaceTip(EmGuideTipTextPos side, const Rect& target, Vec2 bubble, float arrowHeight, Vec2 offset,
                  Vec2 screen);

}  // namespace game::guide

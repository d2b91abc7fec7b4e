/*
 * Turns a node to and fro by writing its angles: quick swings in series with pauses between them,
 * or a slow sine sway while no shaking runs. Starting only sets fields and flags; OnUpdate() does
 * the moving.
 */
#include "widgets/motion/shake.h"

#include <cmath>

#include "engine/scene/world.h"

namespace game {

static const ComponentClass<UIShakeCtrl> kShakeClass;

void UIShakeCtrl::StartShake(Vec3 p_from, Vec3 p_to, Vec3 p_stayRotation, float p_shakeOnceTime,
                             float p_shakeTime, float p_shakeDelayTime) {
  shakeOnceTime = p_shakeOnceTime;
  shakeTime = p_shakeTime;
  shakeDelayTime = p_shakeDelayTime;
  StartShakeWithResetPos(p_from, p_to, p_stayRotation);
}

void UIShakeCtrl::StartShakeWithResetPos(Vec3 p_from, Vec3 p_to, Vec3 p_stayRotation) {
  StopShake();
  from = p_from;
  to = p_to;
  stayRotation = p_stayRotation;
  shaking_ = true;
}

void UIShakeCtrl::StopShake() {
  shaking_ = rocks_ = false;
  series_ = {};
  pause_left_ = swayed_ = 0;
}

void UIShakeCtrl::Rock(bool waits) {
  if (rocks_ == waits) return;
  if (waits) {
    StartShakeWithResetPos(from, to, stayRotation);
    // Set after the start, because StopShake() inside it clears the flag.
    rocks_ = true;
  } else {
    StopShake();
    node().SetAngles(stayRotation);
  }
}

void UIShakeCtrl::OnUpdate() {
  const float seconds = world().Clock().delta;
  if (!shaking_ && sway > 0) {
    constexpr float kThereAndBack = 3.2f;  // seconds
    swayed_ = std::fmod(swayed_ + seconds, kThereAndBack);
    return node().SetAngles(stayRotation + Vec3(0, 0, sway * std::sin(swayed_ / kThereAndBack * 2 * kPi)));
  }
  // The frame in which the pause runs out goes on to swing.
  if (!shaking_ || (pause_left_ > 0 && (pause_left_ -= seconds) > 0)) return;
  if ((series_.time += seconds) >= shakeTime) {
    series_ = {};
    pause_left_ = shakeDelayTime;
    return node().SetAngles(stayRotation);
  }
  series_.swing_time += seconds;
  // With 0.05 s a swing, 0.025 s reads the curve at 0.5. Without a swing time it is read at its
  // end.
  const Vec3 way = (to - from) * GetCurveVal(shakeOnceTime > 0 ? series_.swing_time / shakeOnceTime : 1);
  node().SetAngles(series_.forward ? from + way : to - way);
  // The series time is carried over, so turning round does not prolong the series.
  if (series_.swing_time >= shakeOnceTime) series_ = {series_.time, 0, !series_.forward};
}

}  // namespace game

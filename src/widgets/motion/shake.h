#pragma once

#include "engine/animation/curve.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

// Wiggles its node in short series with pauses between them. Angles are degrees, times seconds. What only
// waits to be used, such as a cup of dice, has a `sway`.
class UIShakeCtrl : public Component {
 public:
  Field<Vec3> from{"from", Vec3{0, 0, -3}};
  Field<Vec3> to{"to", Vec3{0, 0, 3}};
  Field<Vec3> stayRotation{"stayRotation"};
  Field<float> shakeOnceTime{"shakeOnceTime", 0.05f};  // one swing
  Field<float> shakeTime{"shakeTime", 0.4f};           // one series
  Field<float> shakeDelayTime{"shakeDelayTime", 1.5f};
  Field<float> sway{"sway", 0};   // how far it swings slowly to either side while nothing shakes it
  AnimationCurve animationCurve;  // eases a swing

  void StartShake(Vec3 p_from, Vec3 p_to, Vec3 p_stayRotation, float p_shakeOnceTime, float p_shakeTime,
                  float p_shakeDelayTime);
  void StartShakeWithResetPos(Vec3 p_from, Vec3 p_to, Vec3 p_stayRotation);
  void StopShake();  // in its present tilt
  // Rocks, as its fields say, for as long as something waits. For each redraw: only a change starts or ends
  // it.
  void Rock(bool waits);
  float GetCurveVal(float time) const { return animationCurve.Evaluate(time); }

  void OnUpdate() override;

 private:
  struct Series {
    float time = 0, swing_time = 0;
    bool forward = true;
  };
  Series series_;
  float pause_left_ = 0;
  float swayed_ = 0;
  bool shaking_ = false, rocks_ = false;
};

}  // namespace game

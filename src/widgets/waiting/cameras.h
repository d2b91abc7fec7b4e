#pragma once

#include "engine/draw/camera.h"

namespace game {

// Makes the camera beside it see what the main camera sees.
class CameraFollowCamera : public Component {
 public:
  void OnWake() override;

 private:
  void Follow();
};

// One finger drags a camera, two zoom it.
class CameraChange : public Component {
 public:
  Field<Camera> MyCamera{"MyCamera"};

  // Travels for a second by the target's position, and the same way back after `backtime` seconds.
  void ChangCameraPosition(const Ref<Node>& trans, float backtime);
  // Whether two fingers have moved apart.
  static bool IsEnLarge(Vec2 old_first, Vec2 old_second, Vec2 new_first, Vec2 new_second);

  void OnUpdate() override;

 private:
  bool Travel(float direction);  // false once the second is over
  void FollowFingers();

  Ref<Node> objTrans_;
  Vec2 vecOnePoint_, vecTwoPoint_;
  float backTime_ = 0, time_ = 0;
  bool moveTo_ = false, moveBack_ = false;
};

}  // namespace game

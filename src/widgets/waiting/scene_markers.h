#pragma once

#include "engine/scene/field.h"
#include "engine/scene/node.h"

namespace game {

// Keeps its node over a node of the scene, as the main camera sees that.
class UIFollowMainCam : public Component {
 public:
  Field<float> offsetY{"offsetY", 0};
  Field<bool> checkOverUI{"checkOverUI", false};  // the offset is turned by offetAngle on the screen
  Field<float> offetAngle{"offetAngle", 0};
  Field<bool> dontFollowHero{"dontFollowHero", false};

  void SetFollow(Ref<Node> trans, float offX, float offZ);
  void SetDeactiveTime(float dur) { show_time_ = dur; }
  static float HandleOffsetAngle(float angle);  // folded into 0 to 90

  void OnLateUpdate() override;

 private:
  void FollowMainCam();

  Ref<Node> followed_;
  float offset_x_ = 0, offset_z_ = 0, show_time_ = 0;
};

// Marks a node of the scene. One near the screen's edge or beyond it gets a smaller marker inside the margin.
class UIPointToMainCam : public Component {
 public:
  // `transR` is an arrow that points left at rest; it is turned towards `transRTarget`.
  void SetPoint(Ref<Node> transP, float minDist, float margin, Ref<Node> transR = {},
                Ref<Node> transRTarget = {});
  Vec3 GetWorldPos() const;

  void OnLateUpdate() override;

 private:
  Ref<Node> marked_, arrow_, arrow_target_;
  float min_distance_ = 50, margin_ = 50;
};

}  // namespace game

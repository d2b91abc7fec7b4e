#pragma once

#include <vector>

#include "engine/animation/easing.h"
#include "engine/pointer.h"
#include "widgets/effects/particle_effect.h"

namespace game {

class EnhanceShow;

// A slot of the ring, below which a model stands. A quick swipe on it turns the ring.
class EnhanceShowModel : public Component, public PointerTarget {
 public:
  static constexpr float SLIDE_TIME_THRESHOLD = 0.3f;   // seconds
  static constexpr float SLIDE_ANGLE_THRESHOLD = 0.9f;  // the cosine to the horizontal

  Field<EnhanceShow> enhanceShow{"enhanceShow"};
  Field<Node> stageTrans{"stageTrans"};                      // turns behind the slot in front
  Field<float> stageRotateSpeed{"stageRotateSpeed", 0};      // degrees a second
  Field<UIParticleEffect> selectedEffect{"selectedEffect"};  // plays while the slot is in front
  int index = 0;

  Node& myTrans() const { return node(); }
  void SetSelectedState(bool selected);

  void OnWake() override { MakeTouchable(node()); }
  void OnUpdate() override;
  void OnClick() override;
  void OnDragStart() override;
  void OnDrag(Vec2 delta) override { dragged_ += delta; }
  void OnDragEnd() override;

 private:
  Vec2 dragged_;
  double dragStartTime_ = 0;
};

// Models on a ring that turns step by step. On paper, what is further back stands higher and is smaller.
class EnhanceShow : public Component {
 public:
  struct RotatePoint {
    int index = -1;
    int signal = 0;  // 1 if the slot's angle is the greater one, else -1
    float length = 0;
  };

  Field<std::vector<Ref<EnhanceShowModel>>> modelList{"modelList"};  // empty: all slots below the node
  Field<float> r{"r", 2000};
  Field<float> tilt{"tilt", 0.2f};                         // the ring's height as a share of its width
  Field<float> perspectiveFactor{"perspectiveFactor", 0};  // how much smaller the hindmost is
  Field<float> rotateTime{"rotateTime", 1};
  Field<Easing> rotateCurve{"rotateCurve", Easing::EaseInOut};
  Callback<int> SelectedOnLevel;  // another slot comes to the front
  Callback<int> ClickOneLevel;

  static Ref<EnhanceShow> instance();
  void ReSetPosition(int front = 0);
  void SetPosition();
  void Roate(bool isLeft, int index);  // after a swipe on that slot; ignored during a step
  void TurnTo(int index);              // brings that slot to the front, the shorter way
  RotatePoint GetNearestRotate(float rotate) const;
  void OnFrontModelChanged();
  int centerModelIndex() const { return centerModelIndex_; }
  float curRotate() const { return curRotate_; }

  void OnStart() override;
  void OnUpdate() override;

 private:
  void FindSlots();
  void Turn(int steps);
  float StepAngle() const { return 360 / static_cast<float>(modelList.size()); }
  float AngleOf(int index) const;  // 270 degrees is in front

  std::vector<Ref<EnhanceShowModel>> stacked_;  // from back to front
  float curRotate_ = 0, roateStartAngle_ = 0;
  float rotateAngle_ = 0;  // of the running step; 0 at rest
  float timer_ = 0;
  int centerModelIndex_ = 0;
};

}  // namespace game

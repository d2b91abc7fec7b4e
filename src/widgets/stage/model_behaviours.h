#pragma once

#include <span>

#include "engine/pointer.h"
#include "widgets/stage/model.h"

namespace game {

// Keeps the UIModel at or below it alive: long idles with a pose between them.
class ModelPose : public Component {
 public:
  // 'A' or 'B'; another letter resumes. The opening is only waited for: the caller plays it.
  void StartModelPos(char letter);
  void StopModelPos() { showPos_ = false; }
  // These take the number of an animation type.
  void ShowPos(int anima);
  void Play(int aniID);
  void PlayNext();

  void OnUpdate() override;

 private:
  std::span<const int> animationLoopArray_;
  size_t curAnimaIndex_ = 0;
  float playTime_ = 0;
  bool isIdle_ = false;
  bool showPos_ = true;
};

// Turns a model about its upright axis by drags on this node.
class DragRotate : public Component, public PointerTarget {
 public:
  Field<Node> rotateObject{"rotateObject"};
  Field<float> dragRoateFactor{"dragRoateFactor", 1};  // degrees a unit
  Field<float> curAngle{"curAngle", 0};

  void OnWake() override { MakeTouchable(node()); }
  void OnDrag(Vec2 delta) override;
};

}  // namespace game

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

}  // namespace game

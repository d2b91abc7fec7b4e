#pragma once

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/scene/routine.h"

namespace game::guide {

// Pans the camera to either side and back, to show that the field can be dragged.
class GuideBgDragTipAnimation : public Component {
 public:
  static bool isPlaying();  // the guide shows no step meanwhile

  void StartBgDragTip();
  void OnDisable() override { Stop(); }

 private:
  void After(int32_t dialogID, void (GuideBgDragTipAnimation::*next)());
  void OnTipStartDialogFinished() { StartRoutine(Pan()); }
  Routine Pan();
  void FinishBgDragTip();
  void Stop();

  Field<float> upDragTime{"upDragTime", 0.8f}, downDragTime{"downDragTime", 1.4f},
      backDragTime{"backDragTime", 0.8f};
  Field<float> dragDelayTime{"dragDelayTime", 0.3f};
  Field<int> tipStartDialogID{"tipStartDialogID", 0}, tipEndDialogID{"tipEndDialogID", 0};

  Shared<Record> playing_, input_shield_;
  Ref<Node> camera_;  // while it is away from home_
  Vec3 home_;
};

}  // namespace game::guide

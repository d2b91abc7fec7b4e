#pragma once

#include <vector>

#include "engine/animation/clip_player.h"
#include "engine/scene/node.h"

// Behaviours that show, hide or end their node in time. Times are seconds of game time.
namespace game {

// Hides its node at the start, and later shows it with everything below it.
class Delay : public Component {
 public:
  Field<float> delayTime{"delayTime", 1};
  void OnStart() override;
  void DelayFunc();
};

// Hides its node some time after each time it was shown; never for a lifetime of 0.
class DelayInactive : public Component {
 public:
  Field<float> lifetime{"lifetime", 0};
  void OnEnable() override { timer_ = lifetime; }
  void OnUpdate() override;

 private:
  float timer_ = 0;
};

// Makes the particles and clips below it begin later.
class Delay_Add : public Component {
 public:
  Field<float> TimeDelay{"TimeDelay", 0};
  void OnStart() override;
  void OnUpdate() override;

 private:
  std::vector<Ref<ClipPlayer>> waiting_;
  float timer_ = 0;
};

// Calls back when its time is over, and then destroys or hides its node.
class AutoDestroy : public Component {
 public:
  Field<bool> _AutoDestroy{"_AutoDestroy", false};  // counts `DisableTime` down whenever it is enabled
  Field<float> DisableTime{"DisableTime", 0};
  Field<bool> isDestroy{"isDestroy", false};

  void SetDestroy(float time, Callback<> callBack, bool destroys);
  void OnEnable() override;
  void OnUpdate() override;

 private:
  Callback<> destroyCallBack_;
  float timeCount_ = -1;  // below 0: idle
};

// The same, but it hides its node or leaves it alone, and a time of 0 is none.
class AutoDisable : public Component {
 public:
  Field<bool> autoDisable{"autoDisable", false};
  Field<float> DisableTime{"DisableTime", 0};
  Field<bool> isDisable{"isDisable", true};

  void SetDisable(float time, Callback<> callBack, bool hides);
  void OnEnable() override;
  void OnUpdate() override;

 private:
  Callback<> destroyCallBack_;
  float timeCount_ = 0;
};

// Switches some nodes together.
class ModelParticleBanner : public Component {
 public:
  Field<std::vector<Ref<Node>>> controlObjects{"controlObjects"};
  void SetShowInActive(bool shown);
};

// Lets a clip fade the widget beside it.
class UIDirtyHelp : public Component {
 public:
  Field<float> alpha{"alpha", 1};
  void OnUpdate() override;
};

namespace AnimationExtensions {
// With `useTimeScale` the clip is only started, and `onComplete` never runs. Without, it plays in real time.
Routine Play(Ref<ClipPlayer> animation, std::string clipName, bool useTimeScale, Callback<> onComplete = {});
}  // namespace AnimationExtensions

}  // namespace game

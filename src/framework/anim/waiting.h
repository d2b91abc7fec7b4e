#pragma once

#include <memory>
#include <vector>

#include "engine/ui/tween.h"

// They wait for a screen, or its layout, that moves things by them.
namespace game {

// A call after some time that is dropped when its node goes.
class TweenFunction : public UITweener {
 public:
  // Without a duration the call comes at once.
  static TweenFunction& Begin(Node& go, float duration, Callback<> func);

 protected:
  void Sample(float factor, bool finished) override;

 private:
  Callback<> func_;
};

// A step of a sequence. Its duration only gives it its place: nobody waits for what it starts.
struct TweenData {
  TweenData(Ref<Node> go, float duration) : go(go), duration(duration) {}
  virtual ~TweenData() = default;
  virtual void Begin() = 0;

  Ref<Node> go;
  float duration;
};
struct TweenRotationData : TweenData {
  TweenRotationData(Ref<Node> go, float duration, Quat rot) : TweenData(go, duration), rot(rot) {}
  void Begin() override;
  Quat rot;
};
struct TweenPositionData : TweenData {
  TweenPositionData(Ref<Node> go, float duration, Vec3 desPos) : TweenData(go, duration), desPos(desPos) {}
  void Begin() override;
  Vec3 desPos;
};
struct TweenFunctionData : TweenData {
  TweenFunctionData(Ref<Node> go, float duration, Callback<> func)
      : TweenData(go, duration), func(std::move(func)) {}
  void Begin() override { func(); }
  Callback<> func;
};

// Starts each step once the steps before it have had their time, at most one more in a frame.
class TweenArray : public UITweener {
 public:
  using Steps = std::vector<std::shared_ptr<TweenData>>;
  static TweenArray& Begin(Node& go, float duration, Steps tweens);

 protected:
  void Sample(float factor, bool finished) override;

 private:
  void Start(size_t index);

  Steps steps_;
  size_t started_ = 0;
};

// Starts the clip player beside it, once.
class AnimationDelayPlay : public Component {
 public:
  Field<float> delayTime{"delayTime", 0};
  void OnUpdate() override;
};

}  // namespace game

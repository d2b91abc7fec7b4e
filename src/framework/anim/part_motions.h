#pragma once

#include <optional>

#include "engine/pointer.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "framework/anim/number_effect.h"

// Small movements that a layout puts on its nodes.
namespace game {

// A curve as a layout writes it: [[time, value], ...], joined by straight lines. Without points it is the
// time.
using CurvePoints = std::vector<Vec2>;
float Evaluate(const CurvePoints& curve, float time);

// Flies an object to a target, in real time. Its own node is on only meanwhile.
class MoveToTargetAnimation : public Component {
 public:
  Field<Node> moveObject{"moveObject"};
  Field<Node> target{"target"};
  Field<float> duration{"duration", 1};
  Field<CurvePoints> posCurve{"posCurve"};
  Field<CurvePoints> scaleCurve{"scaleCurve"};    // empty: full size
  Field<CurvePoints> activeCurve{"activeCurve"};  // shown above 0.5; empty: always

  void Play(Callback<> callback = {});  // from where the object was at the first play
  void Play(Vec3 start, Vec3 end, Callback<> playEndCB);
  bool IsPlaying() const { return isPlay_; }
  void OnUpdate() override;

 private:
  std::optional<Vec3> orgPos_;
  Vec3 start_, moveVector_;
  float myTime_ = 0;
  bool isPlay_ = false;
  Callback<> playEndCallBack_;
};

enum class PartsAnimationMode : int32_t { XAxisAnimation, YAxisAnimation, ScaleAnimation };
template <>
struct EnumNames<PartsAnimationMode> {
  using enum PartsAnimationMode;
  static constexpr std::pair<std::string_view, PartsAnimationMode> kAll[] = {
      {"XAxisAnimation", XAxisAnimation},
      {"YAxisAnimation", YAxisAnimation},
      {"ScaleAnimation", ScaleAnimation}};
};

// Slides or grows its node into place, whenever that is switched on or `clickObject` is clicked.
class PartsAnimationCtrl : public Component {
 public:
  Field<PartsAnimationMode> partsAnimationMode{"partsAnimationMode"};
  Field<Node> clickObject{"clickObject"};
  Field<float> partsAnimationDValue{"partsAnimationDValue", 0};  // the offset or scale at the start
  Field<float> partsAnimationTime{"partsAnimationTime", 0.2f};
  Field<CurvePoints> partsAnimationCurve{"partsAnimationCurve"};

  void ResetAnimation();
  void OnResetClick() { ResetAnimation(); }
  void OnWake() override;
  void OnEnable() override { ResetAnimation(); }

 private:
  void ShowAt(float done);
  Vec3 rest_;
};

// Passes a node's clicks on to the animations that restart with them.
class PartsAnimationMountCtrl : public Component, public PointerTarget {
 public:
  static PartsAnimationMountCtrl& Get(Node& node);
  void OnClick() override;
  std::vector<Callback<>> onClick;
};

// A change of power rolls up from 0 and flies away.
class FightPowerChangeAnimation : public Component {
 public:
  Field<NumberEffect> numberAddLabel{"numberAddLabel"};
  Field<NumberEffect> numberReduceLabel{"numberReduceLabel"};
  Field<MoveToTargetAnimation> moveToTarget{"moveToTarget"};

  void Play(int64_t num);
  void Stop();

 private:
  Routine RollAndFly(Ref<NumberEffect> label);
};

}  // namespace game

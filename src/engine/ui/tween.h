#pragma once

#include "engine/base/signal.h"
#include "engine/scene/component.h"
#include "engine/scene/node.h"
#include "engine/ui/event_list.h"

namespace game {

enum class Easing { Linear, EaseIn, EaseOut, EaseInOut, BounceIn, BounceOut, Overshoot };
template <>
struct EnumNames<Easing> {
  static constexpr std::pair<std::string_view, Easing> kAll[] = {
      {"linear", Easing::Linear},       {"easeIn", Easing::EaseIn},     {"easeOut", Easing::EaseOut},
      {"easeInOut", Easing::EaseInOut}, {"bounceIn", Easing::BounceIn}, {"bounceOut", Easing::BounceOut},
      {"overshoot", Easing::Overshoot}};
};
float Ease(Easing easing, float ratio);

// Leads something from one value to another. A node has one tween of a kind: starting again reuses it.
class UITweener : public Component {
 public:
  enum class Style { Once, Loop, PingPong };

  Field<Style> style{"style", Style::Once};
  Field<Easing> easing{"easing", Easing::Linear};
  Field<float> duration{"duration", 1};
  Field<float> delay{"delay", 0};
  Field<bool> ignoreTimeScale{"ignoreTimeScale", true};
  Field<EventList> onFinished{"onFinished"};  // may be changed while it runs
  Signal<float> onSample;                     // told with the eased ratio, after the value is applied

  // From where it stands towards either end.
  void PlayForward() { Play(true); }
  void PlayReverse() { Play(false); }
  void Play(bool forward);
  void Toggle() { Play(factor_ <= 0 || !forward_); }
  // To the end where it begins, at once.
  void ResetToBeginning();
  void Finish();
  float Factor() const { return factor_; }  // 0 to 1

  void OnEnable() override;
  void OnDisable() override;

 protected:
  virtual void Apply(float ratio) = 0;
  // Starts from the present value; a duration of 0 ends inside the call.
  void Begin(float seconds);

 private:
  void Advance();
  void Sample();

  float factor_ = 0;
  float waited_ = 0;
  bool forward_ = true;
  bool started_ = false;
};
template <>
struct EnumNames<UITweener::Style> {
  static constexpr std::pair<std::string_view, UITweener::Style> kAll[] = {
      {"once", UITweener::Style::Once},
      {"loop", UITweener::Style::Loop},
      {"pingPong", UITweener::Style::PingPong}};
};

// The kinds differ in what they read and write.
template <class T, class Kind>
class TweenOf : public UITweener {
 public:
  Field<T> from{"from"};
  Field<T> to{"to"};

  // Leads the node's own value to `to`.
  static Kind& Start(Node& node, float seconds, T to) {
    Ref<Kind> old = node.GetComponent<Kind>();
    Kind& tween = old ? *old : node.AddComponent<Kind>();
    tween.from = tween.Value();
    tween.to = to;
    tween.Begin(seconds);
    return tween;
  }

 protected:
  void Apply(float ratio) override { static_cast<Kind*>(this)->SetValue(Mix(from, to, ratio)); }

 private:
  // Overshoot is kept.
  static float Mix(float a, float b, float t) { return a * (1 - t) + b * t; }
  static Vec3 Mix(Vec3 a, Vec3 b, float t) { return a * (1 - t) + b * t; }
  static Color Mix(Color a, Color b, float t) {
    return {Mix(a.r, b.r, t), Mix(a.g, b.g, t), Mix(a.b, b.b, t), Mix(a.a, b.a, t)};
  }
};

class TweenPosition : public TweenOf<Vec3, TweenPosition> {
 public:
  Vec3 Value() const;
  void SetValue(Vec3 position);
};
class TweenRotation : public TweenOf<Vec3, TweenRotation> {
 public:
  Vec3 Value() const;  // degrees
  void SetValue(Vec3 angles);
};
class TweenScale : public TweenOf<Vec3, TweenScale> {
 public:
  Vec3 Value() const;
  void SetValue(Vec3 scale);
};
// Of the widget or panel beside it.
class TweenAlpha : public TweenOf<float, TweenAlpha> {
 public:
  float Value() const;
  void SetValue(float alpha);
};
class TweenColor : public TweenOf<Color, TweenColor> {
 public:
  Color Value() const;
  void SetValue(Color color);
};
// A number that its listeners use.
class TweenValue : public TweenOf<float, TweenValue> {
 public:
  float Value() const { return value_; }
  void SetValue(float value);
  Signal<float> onValue;

 private:
  float value_ = 0;
};

}  // namespace game

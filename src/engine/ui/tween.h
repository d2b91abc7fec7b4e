#pragma once

#include "engine/animation/easing.h"
#include "engine/base/signal.h"
#include "engine/scene/component.h"
#include "engine/scene/node.h"
#include "engine/ui/event_list.h"

namespace game {

enum class TweenStyle { Once, Loop, PingPong };
template <>
struct EnumNames<TweenStyle> {
  static constexpr std::pair<std::string_view, TweenStyle> kAll[] = {
      {"once", TweenStyle::Once}, {"loop", TweenStyle::Loop}, {"pingPong", TweenStyle::PingPong}};
};

// Goes from 0 to 1 within a time and hands each step to its kind. It plays while it is enabled.
class UITweener : public Component {
 public:
  using Style = TweenStyle;

  Field<Style> style{"style", Style::Once};
  Field<Easing> easing{"easing", Easing::Linear};
  Field<float> duration{"duration", 1};
  Field<float> delay{"delay", 0};
  Field<bool> ignoreTimeScale{"ignoreTimeScale", true};
  // Frames between two steps. Scenery that rests together leaves whole frames as they are.
  Field<int> rest{"rest", 0};
  Field<EventList> onFinished{"onFinished"};  // may change while it runs

  // The node's tween of this kind, or a new one, playing once from the start.
  template <class T>
  static T& Begin(Node& node, float seconds) {
    const Ref<T> old = node.GetComponent<T>();
    T& tween = old ? *old : node.AddComponent<T>();
    tween.Restart(seconds);
    return tween;
  }

  // From where it stands to either end.
  void PlayForward() { Play(true); }
  void PlayReverse() { Play(false); }
  void Play(bool forward);
  // To the end from which it comes.
  void ResetToBeginning();
  // To the end to which it goes; `onFinished` runs inside the call.
  void Finish();

  // For whoever leads it by a clock of their own: it stops, and stands as it does so long after its start.
  void ShowAt(float seconds);
  float Length() const { return delay + duration; }

  void OnEnable() override;
  void OnDisable() override;

 protected:
  // `factor` is eased and may leave 0 to 1.
  virtual void Sample(float factor, bool finished) = 0;

 private:
  void Restart(float seconds);
  void Advance();

  float factor_ = 0;
  float waited_ = 0;
  bool forward_ = true;
};

// Leads one value of the node from `from` to `to`. The kinds say which.
template <class T, class Kind>
class TweenOf : public UITweener {
 public:
  Field<T> from{"from"};
  Field<T> to{"to"};

  // From the present value. Without a duration it ends inside the call.
  static Kind& Start(Node& node, float seconds, T to) {
    Kind& tween = Begin<Kind>(node, seconds);
    tween.from = tween.Value();
    tween.to = to;
    if (seconds <= 0) tween.Finish();
    return tween;
  }

 protected:
  void Sample(float factor, bool /*finished*/) override {
    static_cast<Kind*>(this)->SetValue(Mix(from, to, factor));
  }

 private:
  // Unlike Lerp it keeps what goes beyond the ends.
  static float Mix(float a, float b, float t) { return a * (1 - t) + b * t; }
  static Vec3 Mix(Vec3 a, Vec3 b, float t) { return a * (1 - t) + b * t; }
  static Color Mix(Color a, Color b, float t) {
    return {Mix(a.r, b.r, t), Mix(a.g, b.g, t), Mix(a.b, b.b, t), Mix(a.a, b.a, t)};
  }
};

class TweenPosition : public TweenOf<Vec3, TweenPosition> {
 public:
  Vec3 Value() const { return node().Position(); }
  void SetValue(Vec3 position) { node().SetPosition(position); }
};

class TweenRotation : public TweenOf<Vec3, TweenRotation> {  // in degrees
 public:
  Vec3 Value() const { return node().Rotation().Angles(); }
  void SetValue(Vec3 angles) { node().SetAngles(angles); }
};

class TweenScale : public TweenOf<Vec3, TweenScale> {
 public:
  Vec3 Value() const { return node().Scale(); }
  void SetValue(Vec3 scale) { node().SetScale(scale); }
};

// Of the widget beside it, or of the panel.
class TweenAlpha : public TweenOf<float, TweenAlpha> {
 public:
  float Value() const;
  void SetValue(float alpha);
};

// A number for its listeners.
class TweenValue : public TweenOf<float, TweenValue> {
 public:
  Signal<float> onValue;

  float Value() const { return value_; }
  void SetValue(float value) {
    value_ = value;
    onValue(value);
  }

 private:
  float value_ = 0;
};

}  // namespace game

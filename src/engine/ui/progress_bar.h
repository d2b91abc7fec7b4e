#pragma once

#include "engine/pointer.h"
#include "engine/ui/event_list.h"
#include "engine/ui/sprite.h"

namespace game {

enum class BarDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom };
template <>
struct EnumNames<BarDirection> {
  static constexpr std::pair<std::string_view, BarDirection> kAll[] = {
      {"leftToRight", BarDirection::LeftToRight},
      {"rightToLeft", BarDirection::RightToLeft},
      {"bottomToTop", BarDirection::BottomToTop},
      {"topToBottom", BarDirection::TopToBottom}};
};

// Shows a value from 0 to 1 as a part of its foreground, and carries a thumb along.
class UIProgressBar : public Component {
 public:
  float Value() const;
  void SetValue(float value);

  Field<UIBasicSprite> foreground{"foreground"};
  Field<Node> thumb{"thumb"};
  Field<BarDirection> direction{"direction", BarDirection::LeftToRight};
  Field<int> steps{"steps", 0};           // 0: any value
  Field<EventList> onChange{"onChange"};  // brings the value along

  void OnWake() override;
  void OnFieldSet() override { Show(); }

 protected:
  // The part of the length that is covered.
  virtual Vec2 Covered() const { return {0, Value()}; }
  bool IsVertical() const { return direction >= BarDirection::BottomToTop; }
  bool IsInverted() const {
    return direction == BarDirection::RightToLeft || direction == BarDirection::TopToBottom;
  }
  void Show();
  // Where a touch lies along the bar, 0 to 1.
  float ValueAt(Vec3 world_point) const;

 private:
  Field<float> value_{"value", 1};
};

// A progress bar that is pulled by its thumb or pressed anywhere.
class UISlider : public UIProgressBar, public PointerTarget {
 public:
  Field<EventList> onDragFinished{"onDragFinished"};

  void OnWake() override;
  void OnPress(bool pressed) override;
  void OnDrag(Vec2 delta) override;

 protected:
  void FollowTouch();
  virtual float ValueFor(float place) { return place; }
};

// Shows which part of something long is in view: `size` is that part.
class UIScrollBar : public UISlider {
 public:
  float BarSize() const { return size_; }
  void SetBarSize(float size);

  void OnPress(bool pressed) override;

 protected:
  Vec2 Covered() const override;
  float ValueFor(float place) override;

 private:
  Field<float> size_{"size", 1};
  float grip_ = 0;  // where on the bar the finger lies
};

}  // namespace game

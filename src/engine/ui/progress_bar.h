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

// Shows a value from 0 to 1 as a part of its foreground, and carries a thumb along. A level one is filled as
// the box around it reads: from the right, unless that keeps its order.
class UIProgressBar : public Component {
 public:
  Field<UIBasicSprite> foreground{"foreground"};
  Field<Node> thumb{"thumb"};
  Field<BarDirection> direction{"direction", BarDirection::LeftToRight};
  Field<int> steps{"steps", 0};           // 0: any value
  Field<EventList> onChange{"onChange"};  // brings the value along

  float Value() const { return value_; }
  // Notifies nobody when `notify` is off.
  void SetValue(float value, bool notify = true);
  // How far from its left or lower end the bar reaches at this value, 0 to 1.
  float ReachAt(float value) const { return IsReversed() ? 1 - value : value; }

  void OnWake() override { Show(); }
  void OnFieldSet() override { Show(); }

 protected:
  // From where to where the bar is filled, 0 to 1.
  virtual Vec2 Filled() const { return {0, value_}; }
  void Show();
  // Where a point lies along the bar, 0 to 1.
  float PlaceOf(Vec3 world_point) const;

 private:
  bool IsVertical() const { return direction >= BarDirection::BottomToTop; }
  virtual bool TurnsWithBox() const { return true; }
  bool IsReversed() const;

  Field<float> value_{"value", 1};
};

// A progress bar that is set by pressing or dragging.
class UISlider : public UIProgressBar, public PointerTarget {
 public:
  Field<EventList> onDragFinished{"onDragFinished"};

  void OnWake() override;
  void OnPress(bool pressed) override;
  void OnDrag(Vec2 delta) override;

 protected:
  virtual void Grip(float /*place*/) {}
  virtual float ValueAt(float place) const { return place; }

 private:
  void FollowTouch(bool grip);
};

// Shows which part of something long is in view.
class UIScrollBar : public UISlider {
 public:
  float BarSize() const { return size_; }
  void SetBarSize(float size);

 protected:
  Vec2 Filled() const override;
  void Grip(float place) override;
  float ValueAt(float place) const override;

 private:
  bool TurnsWithBox() const override { return false; }
  float Length() const;

  Field<float> size_{"size", 1};
  float grip_ = 0;  // where on the bar the finger lies
};

}  // namespace game

/*
 * Turns a value into the drawn part of a sprite and the place of a thumb, and turns touches back
 * into a value. SetValue() stores and Show() draws what Filled() gives; a slider runs the other
 * way, from the touched point through PlaceOf() and ValueAt() to SetValue(). The scroll bar
 * replaces Filled(), Grip() and ValueAt(), so that the value moves a piece of some length instead
 * of an end.
 */
#include "engine/ui/progress_bar.h"

#include <cmath>

#include "engine/scene/node.h"
#include "engine/ui/box.h"
#include "engine/ui/system.h"

namespace game {
namespace {

const ComponentClass<UIProgressBar> kProgressBar;
const ComponentClass<UISlider> kSlider;
const ComponentClass<UIScrollBar> kScrollBar;

constexpr float kShortest = 0.08f;  // a bar that can still be seen and gripped

// What its ends are measured on.
Ref<UIWidget> FrameOf(const UIProgressBar& bar) {
  return bar.foreground ? Ref<UIWidget>(bar.foreground) : bar.node().GetComponent<UIWidget>();
}

}  // namespace

void UIProgressBar::SetValue(float value, bool notify) {
  value = std::clamp(value, 0.0f, 1.0f);
  // With 5 steps there are 4 intervals: 0.6 becomes 2.4, is rounded to 2 and gives 0.5.
  if (steps > 1) value = std::round(value * static_cast<float>(steps - 1)) / static_cast<float>(steps - 1);
  // Compared after rounding, so a drag within one step neither redraws nor notifies.
  if (value == value_) return;
  value_ = value;
  Show();
  if (notify && !onChange.Empty()) onChange.Run({game::Value(value)});
}

bool UIProgressBar::IsReversed() const {
  const bool reversed = direction == BarDirection::RightToLeft || direction == BarDirection::TopToBottom;
  if (IsVertical() || !TurnsWithBox()) return reversed;
  const auto around = node().Parent() ? node().Parent()->GetComponentInParent<UIBox>() : Ref<UIBox>();
  return reversed != (around && around->Turned());
}

void UIProgressBar::Show() {
  Vec2 filled = Filled();
  // Mirrors the part and swaps its ends to keep the smaller one first: {0, 0.3} becomes {0.7, 1}.
  if (IsReversed()) filled = {1 - filled.y, 1 - filled.x};
  if (foreground) {
    const float length = filled.y - filled.x;
    if (foreground->Type() == SpriteType::Filled) {
      foreground->SetFillAmount(length);
    } else {
      foreground->SetDrawnPart(IsVertical() ? Rect{0, filled.x, 1, length} : Rect{filled.x, 0, length, 1});
    }
  }
  const Ref<UIWidget> frame = FrameOf(*this);
  const Node* around = thumb ? thumb->Parent() : nullptr;
  if (!frame || !around) return;
  if (frame->onSizeChange.Empty()) frame->onSizeChange.Add(this, &UIProgressBar::Show);
  const Rect box = frame->Box();
  // The end that moves with the value: in a reversed bar the filled part grows towards its lower
  // end.
  const float end = IsReversed() ? filled.x : filled.y;
  const Vec3 place =
      around->FromWorld(frame->node().ToWorld().Point({box.x + box.width * end, box.y + box.height * end}));
  const Vec3 old = thumb->Position();
  thumb->SetPosition(IsVertical() ? Vec3{old.x, place.y, old.z} : Vec3{place.x, old.y, old.z});
}

float UIProgressBar::PlaceOf(Vec3 world_point) const {
  const Ref<UIWidget> frame = FrameOf(*this);
  if (!frame) return 0;
  const Rect box = frame->Box();
  const Vec3 point = frame->node().FromWorld(world_point);
  const float length = IsVertical() ? box.height : box.width;
  if (length <= 0) return 0;
  const float place = (IsVertical() ? point.y - box.y : point.x - box.x) / length;
  // Mirrored like Show(), so that places and Filled() count from the same end.
  return std::clamp(IsReversed() ? 1 - place : place, 0.0f, 1.0f);
}

void UISlider::OnWake() {
  MakeTouchable(node());
  UIProgressBar::OnWake();
}

void UISlider::OnPress(bool pressed) {
  if (pressed) {
    FollowTouch(true);
  } else if (Enabled()) {
    onDragFinished.Run();
  }
}

void UISlider::OnDrag(Vec2 /*delta*/) { FollowTouch(false); }

void UISlider::FollowTouch(bool grip) {
  const auto point = UISystem::TouchedPoint(node());
  if (!Enabled() || !point) return;
  const float place = PlaceOf(*point);
  // Before ValueAt(), which in a scroll bar subtracts the grip that is set here.
  if (grip) Grip(place);
  SetValue(ValueAt(place));
}

void UIScrollBar::SetBarSize(float size) {
  size = std::clamp(size, 0.0f, 1.0f);
  if (size == size_) return;
  size_ = size;
  Show();
}

float UIScrollBar::Length() const { return std::max<float>(size_, kShortest); }

Vec2 UIScrollBar::Filled() const {
  // The value spreads over the room that the piece leaves free: at length 0.2, value 0.5 fills 0.4
  // to 0.6.
  const float start = Value() * (1 - Length());
  return {start, start + Length()};
}

// Pressed beside the bar, its middle comes to the finger.
void UIScrollBar::Grip(float place) {
  const Vec2 filled = Filled();
  grip_ = place >= filled.x && place <= filled.y ? place - filled.x : Length() / 2;
}

float UIScrollBar::ValueAt(float place) const {
  // The reverse of Filled(): at length 0.2, place 0.5 and grip 0.1 give 0.4 / 0.8 = 0.5. A piece
  // of full length has no room to move and would divide by zero, so the value stays.
  return Length() < 1 ? (place - grip_) / (1 - Length()) : Value();
}

}  // namespace game

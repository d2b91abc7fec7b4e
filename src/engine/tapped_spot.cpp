#include "engine/tapped_spot.h"

#include <algorithm>

#include "engine/pointer.h"
#include "engine/scene/world.h"

namespace game {
namespace {

constexpr double kQuick = 0.4;     // seconds between two taps of an impatient finger
constexpr double kHurrying = 0.8;  // and of one that hurries a show
constexpr double kSeen = 2;        // after which the player has seen what has come
constexpr double kRest = 0.5;      // of what spends, once it has appeared
constexpr double kAwaited = 0.25;  // the same, if the last tap has brought it up elsewhere
constexpr double kRequest = 1;     // the most that one takes, while a show takes longer
constexpr double kWatched = 5;     // a show may end only then, with other buttons
constexpr float kStrays = 40;      // how far an impatient finger does
constexpr float kButton = 100;     // and how far apart two taps on one button may be

bool IsSameSpot(Vec2 first, Vec2 second) { return (second - first).Length() <= kStrays; }

// At least: the finger may have come right after the frame before.
double Since(double moment) {
  const FrameClock& clock = World::Current().Clock();
  return clock.real_time - static_cast<double>(clock.real_delta) - moment;
}

bool HearsTaps(const Node& node) {
  return std::ranges::any_of(node.Components(),
                             [](Component* part) { return dynamic_cast<PointerTarget*>(part) != nullptr; });
}

}  // namespace

bool TappedSpot::IsTooSoon() {
  if (!minds_haste || !PointerEvents::Exists()) return false;
  TappedSpot& spot = PointerEvents::Current().Spot();
  return spot.Ignores(spot.IsStrange() && spot.SinceTapThere() < kQuick);
}

bool TappedSpot::IsTooSoonToSpend(double appeared_at) {
  if (!minds_haste || !PointerEvents::Exists()) return false;
  TappedSpot& spot = PointerEvents::Current().Spot();
  const double pause = spot.IsStrange() ? kHurrying : kQuick;
  if (spot.Ignores(Since(spot.came_at_) < kQuick || spot.SinceTapThere() < pause)) return true;
  const auto& touch = PointerEvents::Current().CurrentTouch();
  const bool is_awaited = touch && (touch->position - spot.last_.place).Length() > kButton &&
                          appeared_at - spot.last_.at < kRequest;
  return Since(appeared_at) < (is_awaited ? kAwaited : kRest);
}

bool TappedSpot::IsTooSoonToOrder() {
  if (!minds_haste || !PointerEvents::Exists()) return false;
  TappedSpot& spot = PointerEvents::Current().Spot();
  return spot.Ignores(spot.SinceTapThere() < kHurrying);
}

bool TappedSpot::Ignores(bool is_too_soon) {
  const auto& touch = PointerEvents::Current().CurrentTouch();
  const bool is_there = touch && IsSameSpot(touch->position, spot_.place);
  is_ignored_ = is_too_soon && is_there && came_at_ > kLongAgo;
  return is_ignored_;
}

bool TappedSpot::IsTooNew(Vec2 point) const {
  return IsSameSpot(point, spot_.place) && Since(came_at_) < kQuick &&
         (!is_back_ || SinceTapThere() < kQuick);
}

bool TappedSpot::IsStrange() const { return !is_back_ && Since(came_at_) < kSeen; }

bool TappedSpot::GoesOn(Vec2 point) const {
  return IsSameSpot(point, last_.place) && Since(last_.at) < kWatched;
}

bool TappedSpot::Means(const PointerTouch& touch) const {
  if (touch.current == touch.pressed) return true;
  const bool is_shield = touch.current && !HearsTaps(*touch.current);
  return touch.pressed && !is_shield && !GoesOn(touch.position) &&
         std::ranges::count(PointerEvents::Current().AllAt(touch.position), touch.pressed.Get()) > 0;
}

double TappedSpot::SinceTapThere() const {
  return Since((IsSameSpot(last_.place, spot_.place) ? last_ : spot_).at);
}

void TappedSpot::Watch() {
  if (Input::Current().Pressed(Key::Escape)) *this = {};  // what comes now was not begun by the tap
  if (SinceTapThere() > kWatched) return;
  const Ref<Node> node = PointerEvents::Current().Topmost(spot_.place).node;
  const double now = World::Current().Clock().real_time;
  // What shields the screen during a later request goes again and leaves nothing new.
  const bool is_later_shield = node && !HearsTaps(*node) && Since(spot_.at) > kQuick;
  if (node == topmost_ || is_later_shield) return;
  topmost_ = node;
  came_at_ = now;
  is_back_ = node == pressed_ && now - spot_.at < kRequest;
}

void TappedSpot::Note(const Touch& touch, bool is_heard) {
  const bool is_ignored = std::exchange(is_ignored_, false);
  if (touch.canceled || (touch.position - touch.start).Length() > DragSlack(touch.id)) return;
  last_ = {touch.position, World::Current().Clock().real_time};
  const Ref<Node> tapped = is_heard ? PointerEvents::Current().Selected() : nullptr;
  if (tapped && !HearsTaps(*tapped)) return;
  if ((is_ignored || !tapped) && IsSameSpot(touch.position, spot_.place)) return;
  spot_ = last_;
  pressed_ = topmost_ = tapped;
  came_at_ = kLongAgo;
  is_back_ = false;
}

}  // namespace game

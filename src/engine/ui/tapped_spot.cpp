#include "engine/ui/tapped_spot.h"

#include <algorithm>

#include "engine/scene/component_class.h"
#include "engine/scene/world.h"

namespace game {
namespace {

// Seconds after a tap in which something new on its spot is guarded. What the tap began may be a show of some
// seconds, and end only then with other buttons.
constexpr double kWatched = 5;
constexpr double kGuard = 0.4;  // seconds for which it can't be tapped
constexpr double kPause = 0.8;  // between two taps of which the second doesn't go on from the first
constexpr double kShortPause = 0.4;
constexpr double kSeen = 2;  // after which the player has seen what has come, unless he taps on in haste
constexpr double kNothingNew = 1e9;
constexpr double kRequest = 1;  // the most that one takes, while a show takes longer
// The most that one frame takes off the guard. The slow frame that loads a panel would end it at once.
constexpr double kLongestStep = 0.1;
constexpr double kLongAgo = -1e9;
constexpr float kStrays = 100;  // how far two taps on one button may lie apart

bool HearsTaps(const Node& node) {
  return std::ranges::any_of(node.Components(),
                             [](Component* part) { return dynamic_cast<PointerTarget*>(part) != nullptr; });
}

}  // namespace

static const ComponentClass<TappedSpot> kTappedSpotClass;
static Ref<TappedSpot> the_spot;

void TappedSpot::AddTo(World& world) {
  Node& node = world.NewNode("TappedSpot");
  world.KeepAlive(node);
  node.AddComponent<TappedSpot>();
}

void TappedSpot::OnWake() {
  the_spot = this;
  world().At(Phase::Pointer).Add(this, &TappedSpot::NoteTaps);
  PointerEvents::Current().AddHitTester(*this);
  PointerEvents::Current().tapped.Add(this, &TappedSpot::ClickCovered);
}

void TappedSpot::OnDestroy() {
  if (PointerEvents::Exists()) PointerEvents::Current().RemoveHitTester(*this);
}

PointerHit TappedSpot::HitAt(Vec2 point) {
  if (looks_beneath_ || !IsSameSpot(point, spot_)) return {};
  GuardWhatIsNew();
  const bool presses_again = IsBack() && world().Clock().real_time - last_tap_ >= kShortPause;
  return {new_for_ < kGuard && !presses_again ? &node() : nullptr};
}

// What the last tap has pressed may be back from its request, to be pressed once more.
bool TappedSpot::IsBack() const {
  return pressed_ && topmost_ == pressed_ && world().Clock().real_time - new_for_ - tapped_at_ < kRequest;
}

bool TappedSpot::GoesOn() {
  return GoesOnWithin(kPause, kSeen, kGuard) || GoesOnWithin(kShortPause, kNothingNew, kGuard);
}
bool TappedSpot::GoesOnQuickly() { return GoesOnWithin(kShortPause, kSeen, 0); }

bool TappedSpot::Awaits(double appeared_at) {
  const Shared<PointerTouch> touch = the_spot ? PointerEvents::Current().CurrentTouch() : nullptr;
  return touch && (touch->position - the_spot->last_place_).Length() > kStrays &&
         appeared_at - the_spot->last_anywhere_ < kRequest;
}

// What is back rests for so long.
bool TappedSpot::GoesOnWithin(double pause, double seen, double rest) {
  const Shared<PointerTouch> touch = the_spot ? PointerEvents::Current().CurrentTouch() : nullptr;
  if (!touch || !IsSameSpot(touch->position, the_spot->spot_)) return false;
  TappedSpot* const spot = the_spot.Get();
  const double since = spot->world().Clock().real_time - spot->last_tap_;
  spot->changed_nothing_ = spot->IsBack() ? spot->new_for_ < rest : spot->new_for_ < seen && since < pause;
  return spot->changed_nothing_;
}

// Hands the touch to what lies beneath, as if the finger had come down there.
void TappedSpot::OnDragStart() {
  PointerEvents& events = PointerEvents::Current();
  const Shared<PointerTouch> touch = events.CurrentTouch();
  const Vec2 now = std::exchange(touch->position, touch->position - touch->total);
  const PointerHit hit = Beneath(touch->position);
  touch->camera = hit.camera;
  touch->last = touch->current = touch->pressed = touch->dragged = hit.node;
  new_for_ = kNothingNew;
  events.Select(hit.node);
  PointerEvents::Notify(touch->pressed, &PointerTarget::OnPress, true);
  touch->position = now;
  touch->current = Beneath(now).node;
  if (touch->dragged) events.dragStarted(*touch->dragged);
  PointerEvents::Notify(touch->dragged, &PointerTarget::OnDragStart);
}

void TappedSpot::ClickCovered(const PointerTouch& touch) {
  was_covered_ = touch.current != touch.pressed;
  const bool is_shield = touch.current && touch.current != &node() && !HearsTaps(*touch.current);
  if (!touch.pressed || touch.current == touch.pressed || touch.pressed == &node() || is_shield) return;
  const bool is_second =
      world().Clock().real_time - last_tap_ < kWatched && IsSameSpot(touch.position, spot_);
  const std::vector<Node*> below = PointerEvents::Current().AllAt(touch.position);
  if (!is_second && std::ranges::count(below, touch.pressed.Get()) > 0)
    PointerEvents::Notify(touch.pressed, &PointerTarget::OnClick);
}

void TappedSpot::NoteTaps() {
  const FrameClock& clock = world().Clock();
  if (Input::Current().Pressed(Key::Escape)) {  // what comes now was not begun by the tap
    tapped_at_ = last_tap_ = kLongAgo;
    new_for_ = kNothingNew;
  }
  new_for_ += std::min<double>(clock.real_delta, kLongestStep);
  for (const Touch& touch : Input::Current().Touches()) {
    const bool is_tap = (touch.position - touch.start).Length() <= DragSlack(touch.id);
    if (!touch.ended || touch.canceled || !is_tap) continue;
    last_place_ = touch.position;
    last_anywhere_ = clock.real_time;
    const Ref<Node> tapped = PointerEvents::Current().Selected();
    const bool is_there = IsSameSpot(touch.position, spot_);
    if (is_there) last_tap_ = clock.real_time;
    // After a tap that has changed nothing, such as one that the guard has taken, the guard goes on.
    const bool did_nothing = std::exchange(changed_nothing_, false) ||
                             (is_there && (tapped == &node() || (new_for_ < kGuard && !IsBack())));
    if (did_nothing || (tapped && !HearsTaps(*tapped))) continue;
    tapped_at_ = last_tap_ = clock.real_time;
    spot_ = touch.position;
    topmost_ = tapped;
    pressed_ = was_covered_ ? nullptr : tapped;
    new_for_ = kNothingNew;
    checked_frame_ = -1;
  }
  GuardWhatIsNew();
}

void TappedSpot::GuardWhatIsNew() {
  const FrameClock& clock = world().Clock();
  if (clock.real_time - last_tap_ > kWatched || checked_frame_ == clock.frame) return;
  checked_frame_ = clock.frame;
  const Ref<Node> node = Beneath(spot_).node;
  // What shields the screen during a later request goes again and leaves nothing new.
  if (node && !HearsTaps(*node) && clock.real_time - tapped_at_ > kGuard) return;
  if (node != topmost_) new_for_ = 0;
  topmost_ = node;
}

PointerHit TappedSpot::Beneath(Vec2 point) {
  looks_beneath_ = true;
  const PointerHit hit = PointerEvents::Current().HitAt(point);
  looks_beneath_ = false;
  return hit;
}

}  // namespace game

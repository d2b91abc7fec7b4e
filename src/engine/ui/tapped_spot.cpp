#include "engine/ui/tapped_spot.h"

#include <algorithm>

#include "engine/scene/component_class.h"
#include "engine/scene/world.h"

namespace game {
namespace {

constexpr double kGuard = 0.4;     // seconds for which nothing new can be tapped
constexpr double kQuick = 0.4;     // between two taps of an impatient finger
constexpr double kHurrying = 0.8;  // and of one that hurries a show
constexpr double kSeen = 2;        // after which the player has seen what has come
constexpr double kRequest = 1;     // the most that one takes, while a show takes longer
constexpr double kNothingNew = 1e9;
constexpr double kLongAgo = -1e9;
// Seconds after a tap in which the spot is watched. What the tap began may be a show of some seconds, and end
// only then with other buttons.
constexpr double kWatched = 5;
// The most that one frame adds. The slow frame that loads a panel would end the guard at once.
constexpr double kLongestStep = 0.1;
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
  PointerEvents::Current().tapped.Add(this, &TappedSpot::HandleTap);
}

void TappedSpot::OnDestroy() {
  if (PointerEvents::Exists()) PointerEvents::Current().RemoveHitTester(*this);
}

bool TappedSpot::IsTooSoonFor(Target target) const {
  const bool is_fresh = new_for_ < kGuard, is_seen = new_for_ >= kSeen, is_quick = SinceTapThere() < kQuick;
  if (new_for_ >= kNothingNew) return false;
  if (IsBack()) return is_fresh && (is_quick || target == Target::Spender);
  switch (target) {
    case Target::Any: return is_fresh;
    case Target::Button: return is_quick && !is_seen;
    case Target::Spender: return is_quick || (SinceTapThere() < kHurrying && !is_seen);
  }
  return false;
}

bool TappedSpot::IsBack() const {
  const double came_at = world().Clock().real_time - new_for_;
  return pressed_ && topmost_ == pressed_ && came_at - spot_.at < kRequest;
}

double TappedSpot::SinceTapThere() const {
  return world().Clock().real_time - (IsSameSpot(last_.place, spot_.place) ? last_ : spot_).at;
}

bool TappedSpot::Ignores(Target target) {
  const Shared<PointerTouch> touch = the_spot ? PointerEvents::Current().CurrentTouch() : nullptr;
  if (!touch || !IsSameSpot(touch->position, the_spot->spot_.place)) return false;
  return the_spot->is_ignored_ = the_spot->IsTooSoonFor(target);
}

bool TappedSpot::Awaits(double appeared_at) {
  const Shared<PointerTouch> touch = the_spot ? PointerEvents::Current().CurrentTouch() : nullptr;
  return touch && (touch->position - the_spot->last_.place).Length() > kStrays &&
         appeared_at - the_spot->last_.at < kRequest;
}

PointerHit TappedSpot::HitAt(Vec2 point) {
  if (looks_beneath_ || !IsSameSpot(point, spot_.place)) return {};
  NoteWhatIsNew();
  return {IsTooSoonFor(Target::Any) ? &node() : nullptr};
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

// Clicks what a first tap has pressed, though something has come up over it.
void TappedSpot::HandleTap(const PointerTouch& touch) {
  clicked_ = touch.current == touch.pressed ? touch.pressed : nullptr;
  const bool is_shield = touch.current && touch.current != &node() && !HearsTaps(*touch.current);
  if (clicked_ || !touch.pressed || touch.pressed == &node() || is_shield) return;
  const bool is_second = SinceTapThere() < kWatched && IsSameSpot(touch.position, spot_.place);
  const std::vector<Node*> below = PointerEvents::Current().AllAt(touch.position);
  if (!is_second && std::ranges::count(below, touch.pressed.Get()) > 0)
    PointerEvents::Notify(touch.pressed, &PointerTarget::OnClick);
}

void TappedSpot::NoteTaps() {
  if (Input::Current().Pressed(Key::Escape)) {  // what comes now was not begun by the tap
    last_.at = spot_.at = kLongAgo;
    new_for_ = kNothingNew;
  }
  const FrameClock& clock = world().Clock();
  new_for_ += std::min<double>(clock.real_delta, kLongestStep);
  for (const Touch& touch : Input::Current().Touches()) {
    const bool is_tap = (touch.position - touch.start).Length() <= DragSlack(touch.id);
    if (!touch.ended || touch.canceled || !is_tap) continue;
    last_ = {touch.position, clock.real_time};
    const Ref<Node> tapped = PointerEvents::Current().Selected(), clicked = std::exchange(clicked_, nullptr);
    const bool is_guarded = tapped == &node() || (new_for_ < kGuard && !IsBack());
    const bool did_nothing =
        std::exchange(is_ignored_, false) || (is_guarded && IsSameSpot(touch.position, spot_.place));
    if (did_nothing || (tapped && !HearsTaps(*tapped))) continue;
    spot_ = last_;
    pressed_ = clicked;
    topmost_ = tapped;
    new_for_ = kNothingNew;
    checked_frame_ = -1;
  }
  NoteWhatIsNew();
}

void TappedSpot::NoteWhatIsNew() {
  const FrameClock& clock = world().Clock();
  if (SinceTapThere() > kWatched || std::exchange(checked_frame_, clock.frame) == clock.frame) return;
  const Ref<Node> node = Beneath(spot_.place).node;
  // What shields the screen during a later request goes again and leaves nothing new.
  if (node && !HearsTaps(*node) && clock.real_time - spot_.at > kGuard) return;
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

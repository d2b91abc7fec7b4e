#include "engine/ui/tapped_spot.h"

#include <algorithm>

#include "engine/scene/component_class.h"
#include "engine/scene/world.h"

namespace game {
namespace {

constexpr double kWatched = 3, kRest = 0.4;  // seconds
constexpr double kLongestStep = 0.1;         // or the frame that loads something would end its rest
constexpr float kSameSpot = 40;

}  // namespace

static const ComponentClass<TappedSpot> kTappedSpotClass;

void TappedSpot::AddTo(World& world) {
  Node& node = world.NewNode("TappedSpot");
  world.KeepAlive(node);
  node.AddComponent<TappedSpot>();
}

void TappedSpot::OnWake() {
  world().At(Phase::Pointer).Add(this, &TappedSpot::NoteTaps);
  PointerEvents::Current().AddHitTester(*this);
}

void TappedSpot::OnDestroy() {
  if (PointerEvents::Exists()) PointerEvents::Current().RemoveHitTester(*this);
}

PointerHit TappedSpot::HitAt(Vec2 point) {
  if (looking_ || (point - spot_).Length() > kSameSpot) return {};
  Look();
  return {rest_ > 0 ? &node() : nullptr};
}

// The finger goes on as if it had come down on what lies beneath.
void TappedSpot::OnDragStart() {
  PointerEvents& events = PointerEvents::Current();
  const Shared<PointerTouch> touch = events.CurrentTouch();
  const Vec2 now = std::exchange(touch->position, touch->position - touch->total);
  const PointerHit hit = Beneath(touch->position);
  touch->camera = hit.camera;
  touch->last = touch->current = touch->pressed = touch->dragged = hit.node;
  rest_ = 0;
  events.Select(hit.node);
  PointerEvents::Notify(touch->pressed, &PointerTarget::OnPress, true);
  touch->position = now;
  touch->current = Beneath(now).node;
  if (touch->dragged) events.dragStarted(*touch->dragged);
  PointerEvents::Notify(touch->dragged, &PointerTarget::OnDragStart);
}

void TappedSpot::NoteTaps() {
  rest_ = std::max(0.0, rest_ - std::min<double>(world().Clock().real_delta, kLongestStep));
  for (const Touch& touch : Input::Current().Touches()) {
    const bool is_tap = (touch.position - touch.start).Length() <= DragSlack(touch.id);
    if (!touch.ended || touch.canceled || !is_tap) continue;
    tapped_ = world().Clock().real_time;
    if (rest_ > 0 && (touch.position - spot_).Length() <= kSameSpot) continue;
    spot_ = touch.position;
    there_ = PointerEvents::Current().Selected();
    rest_ = 0;
    looked_ = -1;
  }
  Look();
}

void TappedSpot::Look() {
  const FrameClock& clock = world().Clock();
  if (clock.real_time - tapped_ > kWatched || std::exchange(looked_, clock.frame) == clock.frame) return;
  const Ref<Node> node = Beneath(spot_).node;
  if (std::exchange(there_, node) != node) rest_ = kRest;
}

PointerHit TappedSpot::Beneath(Vec2 point) {
  looking_ = true;
  const PointerHit hit = PointerEvents::Current().HitAt(point);
  looking_ = false;
  return hit;
}

}  // namespace game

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
  looking_ = true;
  const Ref<Node> node = PointerEvents::Current().HitAt(spot_).node;
  looking_ = false;
  if (std::exchange(there_, node) != node) rest_ = kRest;
}

}  // namespace game

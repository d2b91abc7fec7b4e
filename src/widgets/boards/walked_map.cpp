/*
 * Moves a marker over a scaled map and lets the view follow. WalkTo drives the marker, its hops
 * and the view from one progress value. Look turns a map point into a shift of the scroll view,
 * held back at the map's edges. OnLateUpdate refits the map when the view's size changes and looks
 * again at the last point.
 */
#include "widgets/boards/walked_map.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/scene/component_class.h"
#include "framework/anim/capped_time.h"

namespace game {
namespace {

constexpr float kHopTime = 0.32f, kHopHeight = 6, kHopTilt = 4;  // seconds, units, degrees

const ComponentClass<WalkedMap> kWalkedMapClass;

}  // namespace

void WalkedMap::StandAt(Vec2 point) {
  marker_->SetPosition(Vec3(point));
  Tread(0);
  Look(point, true);
}

Routine WalkedMap::WalkTo(Vec2 point, float seconds) {
  const Vec3 from = marker_->Position(), to(point);
  // A walk straight up or down keeps the side the figure faced before.
  if (to.x != from.x) figure_->SetScale(Vec3(to.x < from.x ? -1 : 1, 1, 1));
  // A whole number of hops ends the walk on the ground: 1 second gives 3.125, rounded to 3. A very
  // short walk still gets one.
  const float steps = std::max(1.f, std::round(seconds / kHopTime));
  Routine walking = Over(seconds, [=, this](float done) {
    marker_->SetPosition(Lerp(from, to, done));
    Tread(steps * done);
    LookAt(marker_->Position().Xy());
  });
  co_await std::move(walking);
}

void WalkedMap::Tread(float steps) {
  const float swing = std::sin(steps * std::numbers::pi_v<float>);
  // The height takes the swing without its sign, so each step is a hop upwards, while the tilt
  // below changes sides from step to step.
  figure_->SetPosition({0, std::abs(swing) * kHopHeight, 0});
  figure_->SetAngles({0, 0, swing * kHopTilt});
}

void WalkedMap::OnLateUpdate() {
  const Vec2 place = view_->Panel().FinalClipRegion().Size();
  if (place == place_) return;
  place_ = place;
  // A map of 1000 by 800 in a view of 1200 by 600 is scaled by 1.2, so that it fills the width; it
  // is not shrunk below 1.
  map_->node().SetScale(std::max({1.f, place.x / map_->Width(), place.y / map_->Height()}));
  Look(seen_, true);
}

void WalkedMap::Look(Vec2 point, bool at_once) {
  seen_ = point;
  const Rect region = view_->Panel().FinalClipRegion();
  const float scale = map_->node().Scale().x;
  // The point in one direction, or the one next to it at which the map still fills the view.
  const auto held = [scale](float at, float map_length, float view_length) {
    // A map 1000 long at scale 1.2 in a view of 800 may shift 200 either way. A map no longer than
    // the view stays centred.
    const float room = std::max(0.f, (map_length * scale - view_length) / 2);
    return std::clamp(at * scale, -room, room);
  };
  constexpr float kNearEdge = 200;
  // The furthest point that keeps 200 units from the right edge while the view rests at the left
  // one. A map 1000 wide with 600 in sight starts at -500, so this is -100.
  const float left = -map_->Width() / 2, last_in_sight = left + region.width / scale - kNearEdge;
  const float x = point.x < std::min(restsUntil, last_in_sight) ? left : point.x;
  const float free_rows = keepsRows ? region.height / 4 / scale : 0;  // up and down from the middle
  // Only what exceeds the free rows moves the view: with 200 free, a point at 250 counts as 50,
  // one at 150 as 0.
  const float beyond_rows = std::max(0.f, std::abs(point.y) - free_rows);
  const Vec2 middle = map_->node().Position().Xy() +
                      Vec2{held(x, map_->Width(), region.width),
                           held(std::copysign(beyond_rows, point.y), map_->Height(), region.height)};
  const Vec3 way(region.Centre() - middle);
  constexpr float kSpringStrength = 6;
  if (!at_once) return view_->SpringTo(view_->node().Position() + way, kSpringStrength);
  // A spring still running would pull the view on towards its old target.
  view_->DisableSpring();
  view_->MoveRelative(way);
}

}  // namespace game

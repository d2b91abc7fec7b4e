/*
 * Works out how the map lies under the screen and moves its node accordingly. FocusTo() and
 * CancelFocus() only glide zoomed_ between 0 and 1; OnLateUpdate() turns that value and the focus
 * into scale and position, so a new screen size is followed too.
 */
#include "features/campaign/map_camera.h"

#include "engine/animation/easing.h"
#include "engine/scene/component_class.h"
#include "engine/ui/widget.h"
#include "framework/anim/capped_time.h"
#include "shell/guide.h"

namespace game::campaign {

MapView MapView::Of(Vec2 mapSize, Vec2 screen, Vec2 wanted, float distance) {
  // A map of 1000 by 2000 under a screen of 1200 by 1800 needs 1.2 to cover it, and 1.5 at a
  // distance of 0.8. The screen then sees 800 across, which leaves the centre 100 to either side.
  const float scale = std::max({1.f, screen.x / mapSize.x, screen.y / mapSize.y}) / distance;
  const auto held = [&](float place, float map, float seen) {
    const float room = std::max(0.f, (map - seen / scale) / 2);
    return std::clamp(place, -room, room);
  };
  return {{held(wanted.x, mapSize.x, screen.x), held(wanted.y, mapSize.y, screen.y)}, scale};
}

void FbLevelMapCameraControl::OnLateUpdate() {
  const MapView view = MapView::Of(mapSize, node().GetComponent<UIWidget>()->Size(), focus_ * zoomed_,
                                   std::lerp(1.f, float{nearFocus}, zoomed_));
  const Vec3 position{-view.centre.x * view.scale, -view.centre.y * view.scale, 0};
  if (myCamera->Scale().x == view.scale && myCamera->Position() == position) return;
  myCamera->SetScale(view.scale);
  myCamera->SetPosition(position);
}

void FbLevelMapCameraControl::FocusTo(Vec2 focusPos, Callback<> callback) {
  if (std::exchange(has_focused_, true)) return;
  focus_ = focusPos;
  StartRoutine(Zoom(1, focusTime, std::move(callback)));
}

void FbLevelMapCameraControl::CancelFocus(Callback<> callback) {
  // Stops a zoom that is still going in, whose callback then does not run; the way out starts from
  // where it got to.
  StopRoutines();
  StartRoutine(Zoom(0, cancelFocusTime, std::move(callback)));
}

void FbLevelMapCameraControl::ResetCameraPos() {
  StopRoutines();
  zoomed_ = 0;
  has_focused_ = false;
}

Routine FbLevelMapCameraControl::Zoom(float to, float seconds, Callback<> callback) {
  const float from = zoomed_;
  Routine gliding =
      Over(seconds, [=, this](float done) { zoomed_ = std::lerp(from, to, Ease(Easing::EaseInOut, done)); });
  co_await std::move(gliding);
  // Cleared only at the end of the way out, so until then FocusTo() and swipes are ignored. It is
  // set before the callback, which may thus focus again.
  has_focused_ = to > 0;
  if (callback) callback();
}

void FbLevelMapCameraControl::OnDragEnd() {
  constexpr float kSwipe = 120;
  if (!enable_drag_ || has_focused_ || !BeginnersGuideLogic::IsPlayerFree() || !onSwipe) return;
  // A swipe must be clearly sideways: (-150, 60) goes to the next map, (-150, 80) does nothing.
  if (std::abs(dragged_.x) >= kSwipe && std::abs(dragged_.x) > 2 * std::abs(dragged_.y))
    onSwipe(dragged_.x < 0 ? 1 : -1);
}

static const ComponentClass<FbLevelMapCameraControl> kMapCameraClass;

}  // namespace game::campaign

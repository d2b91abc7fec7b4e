#pragma once

#include "engine/pointer.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game::campaign {

// How a map lies under the screen: the map's point in the middle, and screen units per map unit.
struct MapView {
  // `distance` is 1 at rest and less when zoomed in. The view never leaves the map.
  static MapView Of(Vec2 mapSize, Vec2 screen, Vec2 wanted, float distance);
  Vec2 centre;
  float scale = 1;
};

// Keeps the map over the whole screen, zooms in on a point and out again, and reports swipes. The map is
// flat, so it is the map's node that moves.
class FbLevelMapCameraControl : public Component, public PointerTarget {
 public:
  Field<Vec2> mapSize{"mapSize"};
  Field<Node> myCamera{"myCamera"};  // the node with the map
  Field<float> nearFocus{"nearFocus", 0.8f};
  Field<float> focusTime{"focusTime", 1};
  Field<float> cancelFocusTime{"cancelFocusTime", 1};
  Callback<int> onSwipe;  // 1 for the next map, -1 for the one before

  void FocusTo(Vec2 focusPos, Callback<> callback = {});  // ignored until CancelFocus() has ended
  void CancelFocus(Callback<> callback = {});
  void ResetCameraPos();
  void EnableMapDrag(bool enabled) { enable_drag_ = enabled; }

  void OnLateUpdate() override;
  void OnDragStart() override { dragged_ = {}; }
  void OnDrag(Vec2 delta) override { dragged_ = dragged_ + delta; }
  void OnDragEnd() override;

 private:
  Routine Zoom(float to, float seconds, Callback<> callback);

  Vec2 focus_, dragged_;
  float zoomed_ = 0;  // 0 to 1
  bool has_focused_ = false, enable_drag_ = false;
};

}  // namespace game::campaign

#pragma once

#include <limits>

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/ui/scroll_view.h"

namespace game {

// A board or map that is larger than its place. Its marker walks from point to point and the view follows; a
// finger may look around. Points count from the map's middle. The piece is `WalkedMap`.
//
//   map->StandAt(PlaceOf(cell));
//   ...
//   Routine walking = map->WalkTo(PlaceOf(next));
//   co_await std::move(walking);
class WalkedMap : public Component {
 public:
  static constexpr float kStepTime = 1;  // from one point to the next

  void StandAt(Vec2 point);  // at once
  Routine WalkTo(Vec2 point, float seconds = kStepTime);
  // Brings the point as near to the middle as the map's edges allow.
  void LookAt(Vec2 point) { Look(point, false); }

  // Up and down the view moves only for who leaves its middle half, so that most rows stay in sight.
  bool keepsRows = false;
  // The view stays at the map's left edge until the marker has come this far, or would soon leave it.
  float restsUntil = std::numeric_limits<float>::lowest();

  void OnLateUpdate() override;

 private:
  void Look(Vec2 point, bool at_once);
  void Tread(float steps);

  Field<UIScrollView> view_{"view"};
  Field<UIWidget> map_{"map"};
  Field<Node> marker_{"marker"};
  Field<Node> figure_{"figure"};  // the part of the marker that hops
  Vec2 seen_, place_;             // the point in the middle; the size of the view
};

}  // namespace game

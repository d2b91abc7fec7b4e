#pragma once

#include <optional>

#include "engine/base/math.h"

namespace game::battle {

// The slanted view of the table on which the board lies. It maps the scene (x right, y up, z away) to the
// flat stage, whose units are those of the logical screen and whose origin is the camera's rest position.
class TableView {
 public:
  explicit TableView(const Rect& field) : field_(field) {}

  const Rect& Field() const { return field_; }
  float ScaleAt(float z) const;  // stage units per scene unit
  // Heights stay upright, as paper figures do.
  Vec2 ToStage(Vec3 point) const;
  std::optional<Vec3> ToGround(Vec2 stage) const;  // nullopt at and above the horizon
  Rect Background() const;                         // what the camera may be dragged over

 private:
  Rect field_;
};

}  // namespace game::battle

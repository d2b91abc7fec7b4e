#pragma once

#include "engine/ui/proportions.h"
#include "engine/ui/sprite.h"

namespace game {

// Shows the whole picture in the room that the layout gives it, in its own proportions, and standing where
// the widget's pivot lies. Frames fill their room.
inline void FitPicture(UIBasicSprite& widget) {
  const Vec2 box = widget.WrittenSize(), picture = widget.NaturalSize();
  const bool has_room = box.x > 0 && box.y > 0 && picture.x > 0 && picture.y > 0;
  if (!has_room || !(widget.MinimumSize() == Vec2())) return widget.SetDrawnPart({0, 0, 1, 1});
  const Vec2 size = FittedInto(box, picture), corner = PartOf(widget.GetPivot()) * (box - size);
  widget.SetDrawnPart({corner.x / box.x, corner.y / box.y, size.x / box.x, size.y / box.y});
}

}  // namespace game

/*
 * Translates a skill's target row into the mark that shows its reach on the ground; the shape in
 * `castRange` decides which columns become radius, length, width or angle.
 */
#include "battle/view/aim_mark.h"

#include <algorithm>

#include "battle/sim/skills/skill_enums.h"
#include "enums/modes.h"
#include "tables/rows/skills.h"

namespace game::battle {
namespace {

constexpr float kThinnestLine = 40;

}  // namespace

AimMark MarkOfArea(const SkillTargetTemplateVO& area, Vec3 center, Vec3 direction) {
  using Shape = SkillRangeType;
  using enum ECircleType;
  // What the two columns mean depends on the shape: for a line `castRadius` is the length, for a
  // sector the radius.
  const auto size = static_cast<float>(area.castRadius), angle = static_cast<float>(area.castAngle);
  switch (Shape{area.castRange}) {
    case Shape::Line:
    case Shape::Rectangle:
      // A `castAngle` of 25 gives a width of 40, one of 60 stays 60.
      return {.type = SkillRangeLine,
              .center = center,
              .length = size,
              .width = std::max(angle, kThinnestLine),  // these shapes keep it in `castAngle`
              .direction = direction};
    case Shape::Sector:
      return {
          .type = SkillRangeSector, .center = center, .radius = size, .angle = angle, .direction = direction};
    case Shape::ThroughScreen: return {.type = ThroughScreen, .center = center, .width = size};
    case Shape::ThroughScreenUpDown: return {.type = ThroughScreenUpDown, .center = center, .width = size};
    case Shape::RangeX:
      return {.type = RangeX, .center = center, .length = size, .width = static_cast<float>(area.minRadius)};
    case Shape::FullScreen: return {.type = FullScreen};
    // Shapes not listed above are drawn as full circles.
    default:
      if (size == 0) return {.type = FullScreen};
      return {.type = SkillPointCircle, .center = center, .radius = size, .angle = 360};
  }
}

}  // namespace game::battle

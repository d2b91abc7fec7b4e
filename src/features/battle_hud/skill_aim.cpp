/*
 * Turns a skill held over the field into the mark to draw and the command to give. Both take the
 * direction from the same function, so a line is cast the way it was drawn.
 */
#include "features/battle_hud/skill_aim.h"

#include "battle/sim/geometry.h"
#include "battle/sim/skills/skill_enums.h"
#include "tables/rows/skills.h"

namespace game::battle_hud {
namespace {

Vec3 AimDirection(const SkillAim& aim) {
  const Vec3 direction = battle::Flat(aim.point - aim.caster).Unit();
  // A point right on the caster has no direction, so a fixed one stands in.
  return direction == Vec3() ? Vec3(0, 0, -1) : direction;
}

}  // namespace

battle::AimMark SkillAim::Mark() const {
  using enum battle::ECircleType;
  // Lines and areas around the caster start at him, whatever the finger points at.
  const bool from_caster = battle::SkillRangeCenter{target.castCenter} == battle::SkillRangeCenter::mine ||
                           battle::SkillRangeType{target.castRange} == battle::SkillRangeType::Line;
  battle::AimMark mark = battle::MarkOfArea(target, from_caster ? caster : point, AimDirection(*this));
  if (mark.type != SkillPointCircle) return mark;
  if (isHealSkill) mark.type = HealRange;
  // Comes last, so that a forbidden place outweighs the healing mark.
  if (forbidden) mark.type = SkillRangeForbid;
  return mark;
}

battle::Command SkillAim::Order(int32_t post) const {
  // For a line, `point` carries a direction and not a place.
  if (battle::SkillRangeType{target.castRange} == battle::SkillRangeType::Line)
    return {.kind = battle::CommandKind::CastSkillDir, .post = post, .point = AimDirection(*this)};
  return {.kind = battle::CommandKind::CastSkill, .post = post, .point = point};
}

}  // namespace game::battle_hud

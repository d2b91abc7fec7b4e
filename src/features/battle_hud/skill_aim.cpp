#include "features/battle_hud/skill_aim.h"

#include "battle/sim/geometry.h"
#include "battle/sim/skills/skill_enums.h"
#include "tables/rows/skills.h"

namespace game::battle_hud {
namespace {

constexpr float kThinnestLine = 40;

Vec3 AimDirection(const SkillAim& aim) {
  const Vec3 direction = battle::Flat(aim.point - aim.caster).Unit();
  return direction == Vec3() ? Vec3(0, 0, -1) : direction;
}

}  // namespace

battle::AimMark SkillAim::Mark() const {
  using Shape = battle::SkillRangeType;
  using enum battle::ECircleType;
  const bool around_caster = battle::SkillRangeCenter{target.castCenter} == battle::SkillRangeCenter::mine;
  const Vec3 center = around_caster ? caster : point, direction = AimDirection(*this);
  const auto size = static_cast<float>(target.castRadius), angle = static_cast<float>(target.castAngle);
  switch (Shape{target.castRange}) {
    case Shape::Line:
    case Shape::Rectangle:
      return {.type = SkillRangeLine,
              .center = Shape{target.castRange} == Shape::Line ? caster : center,
              .length = size,
              .width = std::max(angle, kThinnestLine),
              .direction = direction};
    case Shape::Sector:
      return {
          .type = SkillRangeSector, .center = center, .radius = size, .angle = angle, .direction = direction};
    case Shape::ThroughScreen: return {.type = ThroughScreen, .center = point, .width = size};
    case Shape::ThroughScreenUpDown: return {.type = ThroughScreenUpDown, .center = point, .width = size};
    case Shape::RangeX:
      return {
          .type = RangeX, .center = center, .length = size, .width = static_cast<float>(target.minRadius)};
    case Shape::FullScreen: return {.type = FullScreen};
    default:
      // A circle without a radius reaches everybody.
      if (target.castRadius == 0) return {.type = FullScreen};
      return {.type = forbidden     ? SkillRangeForbid
                      : isHealSkill ? HealRange
                                    : SkillPointCircle,
              .center = center,
              .radius = size};
  }
}

battle::Command SkillAim::Order(int32_t post) const {
  if (battle::SkillRangeType{target.castRange} == battle::SkillRangeType::Line)
    return {.kind = battle::CommandKind::CastSkillDir, .post = post, .point = AimDirection(*this)};
  return {.kind = battle::CommandKind::CastSkill, .post = post, .point = point};
}

}  // namespace game::battle_hud

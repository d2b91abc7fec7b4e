#pragma once

#include <cstdint>

#include "engine/base/math.h"

namespace game {
struct SkillTargetTemplateVO;
}

namespace game::battle {

// The comments name the fields of AimMark that a kind reads.
enum class ECircleType : int32_t {
  HeroMoveRange,        // center, radius
  HeroAttackRange,      // center, radius
  SkillPointCircle,     // center, radius
  SkillRangeForbid,     // center, radius; red
  SkillRangeLine,       // center: where it starts, direction, length, width
  HealRange,            // center, radius
  SkillRangeSector,     // center, direction, radius, innerRadius, angle
  HeroSkillRange,       // center, radius
  ThroughScreen,        // center, width: a band from left to right
  FullScreen,           // the whole field
  RangeX,               // center, length, width: two crossed bars
  ThroughScreenUpDown,  // center, width: a band from front to back
};

// A mark on the ground, in scene units.
struct AimMark {
  ECircleType type = ECircleType::SkillPointCircle;
  Vec3 center{};
  float radius = 0, innerRadius = 0;
  float length = 0, width = 0;
  float angle = 0;  // degrees
  Vec3 direction{1, 0, 0};
};

// The area of a skill around a point; a circle without a radius reaches everybody.
AimMark MarkOfArea(const SkillTargetTemplateVO& area, Vec3 center, Vec3 direction);

}  // namespace game::battle

#pragma once

#include "battle/sim/commands.h"
#include "battle/view/aim_mark.h"

namespace game {
struct SkillTargetTemplateVO;
}

namespace game::battle_hud {

// A skill held over the field.
struct SkillAim {
  const SkillTargetTemplateVO& target;
  Vec3 caster, point;
  bool isHealSkill = false;
  bool forbidden = false;  // a summon beside the road

  // The area that the cast would cover.
  battle::AimMark Mark() const;
  battle::Command Order(int32_t post) const;
};

}  // namespace game::battle_hud

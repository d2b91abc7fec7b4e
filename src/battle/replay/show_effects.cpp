/*
 * Picks the effect to show for an attack or a skill, giving a worn skin the chance to replace it.
 * EffectOfShow finds which column of the hero's skills the show came from and takes the skin's
 * matching column; IsSameSkill lets a levelled skill still match its first level.
 */
#include "battle/replay/show_effects.h"

#include <algorithm>
#include <array>

#include "tables/rows/skills.h"
#include "tables/rows/skins.h"

namespace game::replay {

bool IsSameSkill(int32_t skillId, int32_t originId) {
  constexpr int32_t kMostLevels = 100;  // rows that lead in a circle
  for (int32_t level = 0; level < kMostLevels && originId > 0; ++level) {
    if (originId == skillId) return true;
    const auto row = SkillTemplateVODataCenter::GetTemplateVO(originId, false);
    // A missing row gives 0, which ends the walk along the levels.
    originId = row ? row->nextLevelSkillId : 0;
  }
  return false;
}

int32_t EffectOfShow(const Fighter& hero, int32_t showId, int32_t effectId) {
  const auto skin =
      hero.entry.skinId > 0 ? skinTemplateVODataCenter::GetTemplateVO(hero.entry.skinId, false) : nullptr;
  const auto skills = skin ? HeroSkillTemplateVODataCenter::GetTemplateVO(hero.entry.heroId, false) : nullptr;
  // Without a skin the skills are not even looked up, so this one check covers both missing rows.
  if (!skills) return effectId;
  // A 0 in the skin's column keeps the show's own effect.
  const auto own = [&](int32_t replaced) { return replaced != 0 ? replaced : effectId; };
  const std::array attacks = {skills->attackSkillPVP1, skills->attackSkillPVP2, skills->attackSkillPVP3};
  // All three attacks share one replacement.
  if (std::ranges::count(attacks, showId) > 0) return own(skin->attackSkillPVP1);
  const std::array<std::pair<int32_t, int32_t>, 5> casts = {{{skills->skillPVP1, skin->skillPVP1},
                                                             {skills->skillPVP2, skin->skillPVP2},
                                                             {skills->skillPVP3, skin->skillPVP3},
                                                             {skills->skillPVP4, skin->skillPVP4},
                                                             {skills->skillPVP5, skin->skillPVP5}}};
  for (const auto& [origin, replaced] : casts) {
    if (IsSameSkill(showId, origin)) return own(replaced);
  }
  return effectId;
}

}  // namespace game::replay

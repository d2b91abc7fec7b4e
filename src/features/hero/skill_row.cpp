/*
 * Fills one row for a skill, grey until the hero's level reaches `learned_at`.
 */
#include "features/hero/skill_row.h"

#include "engine/format.h"

namespace game {

static const ComponentClass<SkillRow> kSkillRowClass("SkillRow");

void SkillRow::Show(std::string_view picture, std::string_view name, int32_t learned_at, int32_t hero_level) {
  const bool known = hero_level >= learned_at;
  icon->SetSprite(picture);
  icon->SetGray(!known);
  caption->SetText(name);
  // Learned at 20, a hero of level 45 shows rank 1 + 25 / 10 = 3.
  state->SetText(known ? Format("Rank {0}", 1 + (hero_level - learned_at) / 10)
                       : Format("From level {0}", learned_at));
}

}  // namespace game

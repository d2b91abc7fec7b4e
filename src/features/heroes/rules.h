#pragma once

#include <span>
#include <vector>

#include "data/heroes/hero_data.h"
#include "shell/amount.h"
#include "tables/rules/heroes.h"

// The decisions of the hero screens, apart from their widgets.
namespace game {
struct SkillUpTemplateVO;
struct heroExpTemplateVO;
}  // namespace game

namespace game::heroes {

// The nearest owned key before (-1) or after (1) this one; 0 at either end or for a key outside the list.
int64_t NeighbourKey(std::span<const int64_t> keys, int64_t key, int direction);

enum Tab : int32_t { kAttributeTab, kEquipmentTab, kSoulGearTab, kStarUpTab, kSkinTab, kBondTab, kTabCount };
bool IsTabOpen(int32_t tab, const HeroData& hero);

// What stands between a hero and its next level.
struct LevelStep {
  enum Kind { kPlain, kAdvance, kAtCap, kNoRow } kind = kNoRow;
  Ptr<const heroExpTemplateVO> row = nullptr;
};
LevelStep NextLevelStep(const HeroData& hero);
// What that level adds to the hero's attributes; nothing at the cap, or if its level is lent.
HeroAttributes NextLevelGain(const HeroData& hero);

// The descriptions of a skill's later levels.
struct SkillLevelLine {
  int32_t level = 0;
  std::string_view key;
  bool reached = false;
  int32_t hint_level = 0;  // the hero level that the line names; 0 for no hint
  bool operator==(const SkillLevelLine&) const = default;
};
// base_level: the level of the skill that the row upgrades.
std::vector<SkillLevelLine> SkillLevelLines(const SkillUpTemplateVO& row, int32_t base_level, bool is_open,
                                            int32_t hero_level);

}  // namespace game::heroes

#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace game {

// The hero levels after which the skill opens, and then gains each level.
std::vector<int32_t> SkillThresholds(int32_t first_skill);
// A hero's skill grows with the hero: the id of the level that a hero of this level has of it.
int32_t SkillAtHeroLevel(int32_t first_skill, int32_t hero_level);
// The hero level that opens the skill; 0 where the table names none.
int32_t SkillOpenLevel(int32_t first_skill);

// Ids as in "101|102"; whatever is no number is left out.
std::vector<int32_t> ReadIds(std::string_view text, char separator = '|');
int32_t FirstId(std::string_view text, char separator = '|');  // 0 without any

}  // namespace game

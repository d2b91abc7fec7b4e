#pragma once

#include <cstdint>
#include <string>

// Names of heroes, camps, skill kinds and attributes; empty for a number that has none.
namespace game {

enum class EmHeroAttributes : int32_t;
struct HeroData;

std::string NameWithAdvances(const HeroData& hero);  // "Fox +4"

std::string BonusAttributeName(int32_t attribute);  // as companions and beast souls number them

namespace MUtils {
std::string GetHeroAttibuteName(EmHeroAttributes attr, bool colon);  // "Error" beyond the first twelve
std::string GetCampName(int32_t campType);
std::string GetSkillTypeDesc(int32_t skillType);
}  // namespace MUtils

}  // namespace game

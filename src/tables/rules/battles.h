#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "tables/groups.h"

namespace game {

struct BattleNormalSetVO;
struct hardConfigureTemplateVO;

// The percent of their hit points that monsters of the elite transcript have against a team of this power.
int32_t EliteHpPercent(int64_t power);

// The wave of an elite transcript battle, with what the mode has of its own.
BattleNormalSetVO EliteWave(const BattleNormalSetVO& wave);

// The difficulty steps of a nightmare wave, the easiest first.
std::vector<const hardConfigureTemplateVO*> NightmareSteps(int32_t wave);

// Rewards as in "8,1001,5|2,0,100": kind, id and count. Whatever is not three numbers is left out.
std::vector<Reward> ReadRewards(std::string_view text);

}  // namespace game

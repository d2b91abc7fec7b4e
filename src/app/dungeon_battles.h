#pragma once

#include <cstdint>
#include <vector>

namespace game {

namespace battle {
struct BattleSetup;
}

// The boxes in force in the grid-map run: every buff obtained, and the debuffs that the player has chosen.
std::vector<int32_t> GridRunBuffs();
std::vector<int32_t> GridRunDebuffs();

// What the grid map, the club, the war highest and team fighting do differently from the campaign.
void FillDungeonSetup(battle::BattleSetup& setup);

}  // namespace game

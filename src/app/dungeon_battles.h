#pragma once

#include <cstdint>
#include <vector>

namespace game {

namespace battle {
struct BattleSetup;
}

// The boxes in force in the labyrinth: every buff obtained, and the debuffs that the player has chosen.
std::vector<int32_t> LabyrinthBuffs();
std::vector<int32_t> LabyrinthDebuffs();

// What the labyrinth, the expedition, the club, Summit War and team fights do differently from the campaign.
void FillDungeonSetup(battle::BattleSetup& setup);

}  // namespace game

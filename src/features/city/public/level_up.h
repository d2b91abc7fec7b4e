#pragma once

namespace game::city {

// Congratulates on the levels that are new since the last time.
void ShowLevelUp();
// The player knows what this level and those before it gave.
void NoteLevel();
// After a login: what the player had not seen yet when he left the game counts as new.
void RecallUnseenLevels();

}  // namespace game::city

#pragma once

#include "engine/task.h"

namespace game {

class GameContent;

// Reads the assets of the table package and starts their load, which StepTables carries on.
KXTask<> ReadTablePackage(GameContent& content);
bool StepTables(double seconds);  // true once the load has ended
bool TablesAreUsable();

// All of it inside the call. Throws GameError if the game cannot run with these tables.
void LoadTables(GameContent& content);

}  // namespace game

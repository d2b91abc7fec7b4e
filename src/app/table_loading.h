#pragma once

namespace game {

class GameContent;

// Loads all tables of the content inside the call.
void LoadTables(GameContent& content);

}  // namespace game

#pragma once

#include "shell/game_state.h"

namespace game {

class LoadingManager;

// Changes the game state and starts the load that the request needs. Ignored while a scene loads.
void StartScene(const SceneRequest& request, LoadingManager& loader);

std::string_view PanelOfScene(GameState state);  // of a scene without a level; empty for others

}  // namespace game

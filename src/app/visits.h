#pragma once

#include <string>

namespace game {

// The names that --scene takes, with commas between them.
std::string SceneNames();

// The sample player who can enter it.
std::string PlayerFor(const std::string& scene);
// Enters that scene as the player who is signed in. Throws GameError for an unknown name.
void VisitScene(const std::string& name);

}  // namespace game

#pragma once

#include <string_view>

#include "framework/panels/panel_places.h"
#include "shell/game_state.h"

namespace game {

// A scene through which the player has come to the present one, with its panels as he left them. Fights are
// none of these. Whoever starts a scene by name begins anew there.
struct Stop {
  GameState state{};
  SceneStart scene = SceneStart::City;
  PanelPlaces places = {};
};

Stop LastStop();  // the city, if there is none
// The panels open once the scene has changed.
void ReturnTo(SceneStart scene, PanelPlaces places, const Args& args = {});
// To the scene before this one. If this one is a panel that was open there, that one stays closed.
void GoBack(std::string_view own_panel = {});

// A panel of the city, above what the player left open there, or above `below`.
void OpenInCity(std::string_view panel, Args args = {}, std::string_view below = {});

// For the scenes: notes what is left, before its panels go.
void NoteSceneChange(GameState next);
// What opens after a scene change, and on what it stands.
PanelPlaces TakeWayTo(const ChangeScenePanel& wanted);

}  // namespace game

/*
 * One table pairs scene names with the functions that start them. VisitScene searches it and
 * SceneNames lists it, so a new row is at once accepted and named in the error text.
 */
#include "app/visits.h"

#include <algorithm>

#include "panels/UIADGamePanel.h"
#include "shell/game_state.h"

namespace game {
namespace {

// The lambdas capture nothing, which lets them turn into plain function pointers in a constant
// table.
constexpr std::pair<std::string_view, void (*)()> kScenes[] = {
    {"summit_war", [] { GameStateManager::Instance().Start(SceneStart::Warhighest); }},
    {"tower", [] { GameStateManager::Instance().Start(SceneStart::Tower); }},
    {"club", [] { GameStateManager::Instance().Start(SceneStart::Club); }},
    {"advert_game",
     [] { GameStateManager::Instance().StartWithPanel(SceneStart::ADGame, panels::UIADGamePanel, false); }}};

}  // namespace

// Names are not checked here: an unknown one gets "veteran" too.
std::string PlayerFor(const std::string& scene) { return scene == "club" ? "member" : "veteran"; }

std::string SceneNames() {
  std::string names;
  for (const auto& [name, enter] : kScenes) names += Join(names.empty() ? "" : ", ", name);
  return names;
}

void VisitScene(const std::string& name) {
  const auto found = std::ranges::find(kScenes, name, &std::pair<std::string_view, void (*)()>::first);
  if (found == std::end(kScenes)) throw GameError(Join("\"", name, "\" is none of ", SceneNames()));
  found->second();
}

}  // namespace game

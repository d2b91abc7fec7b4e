/*
 * Remembers the scenes the player came through as a list of stops, each with its open panels.
 * NoteSceneChange adds the scene that is left and cuts the list where a known scene is reached
 * again. GoBack and OpenInCity build a way from these stops, ReturnTo stores it and starts the
 * scene, and TakeWayTo hands it out after the change.
 */
#include "data/pvp/journey.h"

#include <algorithm>

#include "core/lifetime.h"
#include "enums/game_flow.h"
#include "framework/ui_context.h"
#include "panels/ClubMainUIPanel.h"
#include "panels/FbSpecialWaveDetailUIpanel.h"
#include "panels/FbWaveDetailPanel.h"
#include "panels/InfiniteTowerPanel.h"
#include "panels/MainCityPanel.h"
#include "panels/SceneUIPanelCity.h"
#include "panels/WarHighestChoosePanel.h"
#include "panels/WarHighestPveUIpanel.h"

namespace game {
namespace {

using enum GameState;

// All others are the city, or nothing to come back to.
constexpr std::pair<GameState, SceneStart> kScenes[] = {
    {GS_TOWER, SceneStart::Tower}, {GS_WARHIGHEST, SceneStart::Warhighest}, {GS_CLUB, SceneStart::Club}};
// These are only panels, which stand as well on those of the scene before.
constexpr GameState kMadeOfPanels[] = {GS_ARENA,       GS_ORNAMENT,       GS_LADDER_MATCH,
                                       GS_CLUB_BATTLE, GS_CLUB_ARMY_BOSS, GS_LEVELMAP};

// These come by themselves with their scene or map.
constexpr std::string_view kCompanions[] = {
    panels::MainCityPanel,      panels::SceneUIPanelCity,          panels::ClubMainUIPanel,
    panels::InfiniteTowerPanel, panels::WarHighestChoosePanel,     panels::WarHighestPveUIpanel,
    panels::FbWaveDetailPanel,  panels::FbSpecialWaveDetailUIpanel};

struct Journey {
  std::vector<Stop> stops;
  PanelPlaces awaited;  // once the scene has changed
};
PerLogin<Journey> journey;

PanelPlaces PresentPlaces() {
  PanelPlaces places;
  if (!UiContext::Exists()) return places;
  const UIPanelManager& panels = UIPanelManagerLocal::Instance();
  for (const PanelStack::Entry& entry : panels.Stack().Entries()) {
    const auto panel = panels.TryGetPanel(entry.id);
    if (panel && std::ranges::count(kCompanions, entry.id) == 0)
      std::ranges::move(PlacesOf(*panel), std::back_inserter(places));
  }
  return places;
}

void CutAt(PanelPlaces& places, std::string_view panel) {
  // Takes away the panel and what stood above it: A, B, C cut at B leaves A. Without the panel
  // nothing is erased.
  places.erase(std::ranges::find(places, panel, &PanelPlace::id), places.end());
}

}  // namespace

Stop LastStop() { return journey->stops.empty() ? Stop{.state = GS_CITY} : journey->stops.back(); }

void ReturnTo(SceneStart scene, PanelPlaces places, const Args& args) {
  // The top panel is announced here and compared again in TakeWayTo. It must be read before the
  // places are moved away.
  if (!places.empty()) GameStateManager::Instance().SetChangeScenePanel(places.back().id, places.back().args);
  journey->awaited = std::move(places);
  if (scene == SceneStart::LevelMap && args.empty())
    return GameStateManager::Instance().StartLevelMapScene(GameStateManager::Instance().WaveID);
  ScenePort::Get().Start({.scene = scene, .args = args});
}

void GoBack(std::string_view own_panel) {
  Stop stop = LastStop();
  CutAt(stop.places, own_panel);
  ReturnTo(stop.scene, std::move(stop.places));
}

void OpenInCity(std::string_view panel, Args args, std::string_view below) {
  const auto city = std::ranges::find(journey->stops, SceneStart::City, &Stop::scene);
  // A copy, so the city's stop stays as it was noted. If the panel was already open there, it is
  // cut out and added again with the new arguments.
  PanelPlaces places = city == journey->stops.end() ? PanelPlaces() : city->places;
  CutAt(places, panel);
  // Replaces the noted places altogether instead of adding to them.
  if (!below.empty()) places = {{.id = std::string(below)}};
  places.push_back({.id = std::string(panel), .args = std::move(args)});
  ReturnTo(SceneStart::City, std::move(places));
}

void NoteSceneChange(GameState next) {
  std::vector<Stop>& stops = journey->stops;
  const GameStateManager& game = GameStateManager::Instance();
  const GameState state = game.GetCurState();
  if (std::ranges::count(kMadeOfPanels, state) > 0) {
    // Panels of such a state join the stop before it, so there has to be one. It is added before
    // the reference to the last stop is taken, since growing the vector would invalidate that.
    if (stops.empty()) stops.push_back({.state = GS_CITY});
    PanelPlaces &before = stops.back().places, present = PresentPlaces();
    // Avoids listing panels twice: with A, B noted and B, C present, the cut leaves A and the
    // result is A, B, C.
    if (!present.empty()) CutAt(before, present.front().id);
    std::ranges::move(present, std::back_inserter(before));
  } else if (!game.IsInBattle() && !game.IsIn(GameState::GS_LOGIN) && state != GS_ADGAME) {
    const auto scene = std::ranges::find(kScenes, state, &std::pair<GameState, SceneStart>::first);
    const bool is_city = scene == std::end(kScenes);
    stops.push_back({is_city ? GS_CITY : state, is_city ? SceneStart::City : scene->second, PresentPlaces()});
  }
  // The city is where each journey begins.
  const auto reached = next == GS_CITY ? stops.begin() : std::ranges::find(stops, next, &Stop::state);
  stops.erase(reached, stops.end());
}

PanelPlaces TakeWayTo(const ChangeScenePanel& wanted) {
  // Taken out even if it does not match the wanted panel, so that an outdated way cannot serve a
  // later change.
  PanelPlaces way = std::exchange(journey->awaited, {});
  if (!way.empty() && way.back().id == wanted.id) return way;
  way.clear();
  if (!wanted.OpenWhenClosePanelID.empty()) way.push_back({.id = wanted.OpenWhenClosePanelID});
  way.push_back({.id = wanted.id, .args = wanted.args});
  return way;
}

}  // namespace game

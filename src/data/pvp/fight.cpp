#include "data/pvp/fight.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/campaign/map_position.h"
#include "data/open_panels.h"
#include "data/role/role_data_center.h"
#include "data/under_way.h"
#include "framework/panels/panel_class.h"
#include "panels/CompetitiveEntrancePVPUIpanel.h"
#include "panels/CompetitiveEntranceUIpanel.h"

namespace game {
namespace {

constexpr int32_t kFoughtWave = -1;

struct Fights {
  Fight current, last;
  bool isRunning = false;  // the current one
  UnderWay request;
};
PerLogin<Fights> fights;

// The scene in which the player stands, as it was.
WayBack Here() {
  using enum GameState;
  constexpr std::pair<GameState, SceneStart> kScenes[] = {
      {GS_TOWER, SceneStart::Tower},       {GS_WARHIGHEST, SceneStart::Warhighest},
      {GS_CLUB, SceneStart::Club},         {GS_CLUB_BATTLE, SceneStart::ClubBattle},
      {GS_ARENA, SceneStart::Arena},       {GS_CLUB_ARMY_BOSS, SceneStart::ArmyBoss},
      {GS_ORNAMENT, SceneStart::Ornament}, {GS_LADDER_MATCH, SceneStart::LadderMatch},
      {GS_LEVELMAP, SceneStart::LevelMap}};
  const GameState state = GameStateManager::Instance().GetCurState();
  const auto found = std::ranges::find(kScenes, state, &std::pair<GameState, SceneStart>::first);
  if (found == std::end(kScenes)) return {.scene = SceneStart::City};
  if (state != GS_LEVELMAP) return {.scene = found->second};
  return {.args = {MapPosition::Current().curWaveID, kFoughtWave, false}, .scene = found->second};
}

// The list of modes through which the player has come.
std::string_view ListOfModes() {
  for (const std::string_view list :
       {panels::CompetitiveEntranceUIpanel, panels::CompetitiveEntrancePVPUIpanel}) {
    if (IsLocalPanelOpen(list)) return list;
  }
  return {};
}

bool HasOwnPanel(SceneStart scene) {
  return scene != SceneStart::Tower && scene != SceneStart::Warhighest && scene != SceneStart::Club;
}

}  // namespace

const Fight& CurrentFight() { return fights->current; }
Fight& LastFight() { return fights->last; }

void PrepareFight(Fight fight) {
  const WayBack origin = fights->isRunning ? fights->current.back : Here();
  WayBack& back = fight.back;
  if (!back.scene && back.panel.empty()) back = origin;
  if (!back.scene && origin.scene && !HasOwnPanel(*origin.scene)) back.scene = origin.scene;
  if (!back.panel.empty() && back.below.empty())
    back.below = fights->isRunning ? origin.below : ListOfModes();
  fights->current = std::move(fight);
  fights->isRunning = false;
}

RequestEnded BeginFight(Fight fight, std::function<void()> failed) {
  // One that is begun from a result leaves the player there if it is refused.
  const auto before = fights->isRunning ? std::optional(fights->current) : std::nullopt;
  PrepareFight(std::move(fight));
  return fights->request.Begin(0, [before, failed = std::move(failed)] {
    fights->current = before.value_or(Fight());
    fights->isRunning = before.has_value();
    if (failed) failed();
  });
}

void LeaveFight() {
  const WayBack back = CurrentFight().back;
  const bool is_closed = back.function != 0 && RoleDataCenter::IsInPunished(back.function);
  if (!is_closed && PanelClasses::Find(back.panel))
    GameStateManager::Instance().SetChangeScenePanel(back.panel, back.below, back.args);
  const SceneStart scene = back.scene.value_or(SceneStart::City);
  if (scene == SceneStart::LevelMap && back.args.empty())
    return GameStateManager::Instance().StartLevelMapScene(kFoughtWave, kFoughtWave, false);
  ScenePort::Get().Start({.scene = scene, .args = back.args});
}

void EnterFight(std::optional<BattleType> played) {
  const bool is_campaign = played == BattleType::NORMAL_BATTLE || played == BattleType::NEWNIGHTMARE_BATTLE;
  if (played && CurrentFight().type != *played)
    PrepareFight({.type = *played, .back = is_campaign ? WayBack{.scene = SceneStart::LevelMap} : WayBack()});
  fights->isRunning = true;
}

void EndFight() {
  if (std::exchange(fights->isRunning, false)) fights->last = std::exchange(fights->current, {});
}

}  // namespace game

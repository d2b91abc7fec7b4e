/*
 * Links game states to the controllers that run their scenes, in two steps: ControllerOf turns a
 * state into a kind, and ClassOfController turns the kind into the class registered for it. The
 * rest is the base controller's handling of building clicks and its access to the loaded level.
 */
#include "shell/level_manager.h"

#include "engine/scene/node.h"
#include "enums/game_flow.h"
#include "shell/game_state.h"

namespace game {
namespace {

// constinit has the table zeroed before any dynamic initialization, so controllers in other source
// files can register from static objects in whatever order. The bound follows ADGame, which is 8
// and gives 9 entries; a kind added after it needs a new bound.
constinit const ClassInfo* controller_classes[static_cast<size_t>(SceneController::ADGame) + 1] = {};

}  // namespace

// A release leaves the recorded press alone, because the click that needs it is still to come.
void LevelManagerBase::OnBuildingPress(EmBuildingName name, int32_t functionID, bool isPress) {
  if (isPress) pressed_building_ = {name, functionID};
}

void LevelManagerBase::OnBuildingClick() {
  // Takes the press out before the call, so a second click without a new press does nothing.
  if (const auto pressed = std::exchange(pressed_building_, std::nullopt)) {
    OnBuildingFunctionCall(pressed->first, pressed->second);
  }
}

Ref<Node> LevelManagerBase::LevelNode() { return ScenePort::Get().LevelNode(); }

Ref<LevelRoot> LevelManagerBase::levelInfo() {
  const Ref<Node> level = LevelNode();
  return level ? level->GetComponentInChildren<LevelRoot>(Inactive::Include) : Ref<LevelRoot>();
}

SceneController ControllerOf(GameState state) {
  using enum GameState;
  using enum SceneController;
  constexpr std::pair<GameState, SceneController> kControllers[] = {
      {GS_LOGIN, Login},          {GS_CITY, City},
      {GS_ARENA, City},           {GS_ORNAMENT, City},
      {GS_LEVELMAP, City},        {GS_LADDER_MATCH, City},
      {GS_BATTLE_PVE, Battle},    {GS_CLUB_PVE, Battle},
      {GS_ELITECOPY_PVE, Battle}, {GS_WARHIGHEST_PVE, Battle},
      {GS_NEWNIGHTMARE, Battle},  {GS_TEAMFIGHTING_PVE, Battle},
      {GS_BATTLE_PVP, PVP},       {GS_CLUB_PVP, PVP},
      {GS_ELITECOPY_PVP, PVP},    {GS_CLUB, Club},
      {GS_CLUB_BATTLE, Club},     {GS_CLUB_ARMY_BOSS, Club},
      {GS_TOWER, InfiniteTower},  {GS_WARHIGHEST, Warhighest},
      {GS_ADGAME, ADGame}};
  for (const auto& [served, controller] : kControllers) {
    if (served == state) return controller;
  }
  // A state without a row, such as GS_SPLASH, has no controller kind of its own.
  return None;
}

const ClassInfo& ClassOfController(SceneController kind) {
  const ClassInfo* type = controller_classes[static_cast<size_t>(kind)];
  return type ? *type : ClassOf<LevelManagerBase>();
}

void SetClassOfController(SceneController kind, const ClassInfo& type) {
  // Keeps only the address, so the ClassInfo must outlive the table; a later registration for the
  // same kind replaces the earlier one.
  controller_classes[static_cast<size_t>(kind)] = &type;
}

}  // namespace game

/*
 * Lets a script take the place of the native controller of a scene. TakeOverController exchanges
 * the class registered for a kind of controller; a ScriptLevelManager made from it asks the
 * scripts on waking which class to run. From then on the loading steps are forwarded to script
 * methods of the same name, while scripts can call back into a controller through the bound
 * members.
 */
#include "scripting/binding.h"
#include "scripting/carrier.h"
#include "shell/game_state.h"
#include "shell/level_manager.h"

// Scenes that a script controls.
namespace game::scripting {
namespace {

// A scene controller whose class is a script's. The steps without a result are empty in the base.
class ScriptLevelManager : public LevelManagerBase, public Carrier {
 public:
  // The loader makes a controller once the state that it serves is current.
  void OnWake() override {
    // A script class that is already set is kept; otherwise the scripts choose one by the kind of
    // controller.
    if (!script_.empty()) return;
    const SceneController kind = ControllerOf(GameStateManager::Instance().GetCurState());
    script_ = ILRContext::CallStaticFunc<std::string>("Host", "ControllerClass", {kind});
  }

  void InitUIPanel() override { Forward("InitUIPanel"); }
  void InitializeLevel() override { Forward("InitializeLevel"); }
  void InitLevelAttData() override { Forward("InitLevelAttData"); }
  void PreLoadMonsters() override { Forward("PreLoadMonsters"); }
  void PreLoadNewGuideHeros() override { Forward("PreLoadNewGuideHeros"); }
  bool PreLoadInHeros(bool force) override { return IsDone(Forward("PreLoadInHeros", {force})); }
  void GetMainFilesToBeDownload() override { Forward("GetMainFilesToBeDownload"); }
  void PreLoadUI() override { Forward("PreLoadUI"); }
  void LoadSoundFile() override { Forward("LoadSoundFile"); }
  void StartLevel() override { Forward("StartLevel"); }
  bool StartLevelOver() override { return IsDone(Forward("StartLevelOver")); }
  void Release(bool half) override { Forward("Release", {half}); }
  void OnBuildingFunctionCall(EmBuildingName name, int32_t functionID) override {
    Forward("OnBuildingFunctionCall", {name, functionID});
  }

 private:
  // Only an explicit false means not yet done. A missing script method and one that returns
  // nothing both count as done, so loading does not wait for a step that the script leaves out.
  static bool IsDone(const std::optional<Value>& result) { return !result || result->Or(true); }
};

const ComponentClass<ScriptLevelManager> kScriptLevelManagerClass;

// Returns the number of the kind of controller that it took over.
SceneController TakeOverController(GameState state) {
  const SceneController kind = ControllerOf(state);
  if (kind == SceneController::None) throw GameError(Join("no scene for state ", static_cast<int>(state)));
  // The capture looks up the old class when the lambda is made, so this has to stand before
  // SetClassOfController; after it, the script class itself would be restored.
  ScriptDomain::Current().OnDispose(
      [kind, &old = ClassOfController(kind)] { SetClassOfController(kind, old); });
  SetClassOfController(kind, ClassOf<ScriptLevelManager>());
  return kind;
}

const BoundModule kControllerHost("Host", {{"TakeOverController",
                                            [](GameState state) { return TakeOverController(state); }}});

const BoundClass kBoundController(
    IsA<LevelManagerBase>,
    {{"OnBuildingPress", [](LevelManagerBase& level, EmBuildingName name, int32_t functionID,
                            bool isPress) { level.OnBuildingPress(name, functionID, isPress); }},
     {"OnBuildingClick", [](LevelManagerBase& level) { level.OnBuildingClick(); }}},
    {{"levelNode", [](LevelManagerBase&) { return LevelManagerBase::LevelNode(); }}});

}  // namespace
}  // namespace game::scripting

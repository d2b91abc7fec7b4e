#pragma once

#include <optional>

#include "engine/scene/component.h"
#include "engine/scene/component_class.h"

namespace game {

enum class GameState : int32_t;
enum class EmBuildingName : int32_t;

// At the root of a level's template. The loader skips both steps when the level is already loaded.
class LevelRoot : public Component {
 public:
  virtual void InitMark() {}
  virtual void BeginLoadMarkAssets() {}
};

// Runs one kind of scene, on the root node that outlives all scenes. A full load calls the steps in the order
// in which they stand here; the fast ones call only InitUIPanel and StartLevel.
class LevelManagerBase : public Component {
 public:
  static constexpr UpdateGroup kUpdateGroup = UpdateGroup::Scene;

  virtual void InitUIPanel() {}  // as soon as it is current, before the old scene is released
  virtual void InitializeLevel() {}
  virtual void InitLevelAttData() {}
  virtual void PreLoadMonsters() {}
  virtual void PreLoadNewGuideHeros() {}
  virtual bool PreLoadInHeros(bool /*force*/) { return true; }
  virtual void GetMainFilesToBeDownload() {}
  virtual void PreLoadUI() {}
  virtual void LoadSoundFile() {}
  virtual void StartLevel() {}                    // every asset that was requested has arrived
  virtual bool StartLevelOver() { return true; }  // asked every frame until the scene may be shown
  virtual void LeftCity() {}                      // GS_CITY ends: the moment to remember the camera
  virtual void Release(bool /*half*/) {}          // `half` keeps what the next fight can reuse

  // A building's function runs at the click that follows its press, unless a drag comes between.
  void OnBuildingPress(EmBuildingName name, int32_t functionID, bool isPress);
  void OnBuildingDrag() { pressed_building_.reset(); }
  void OnBuildingClick();
  virtual void OnBuildingFunctionCall(EmBuildingName, int32_t /*functionID*/) {}

  // A copy of the template that is named like the level, or an empty node where the content has no such
  // template. It ends with the level. Null before InitializeLevel and after a fast load.
  static Ref<Node> LevelNode();
  static Ref<LevelRoot> levelInfo();

 private:
  std::optional<std::pair<EmBuildingName, int32_t>> pressed_building_;
};

// The classes of controllers; several game states share one.
enum class SceneController { None, Login, City, Battle, PVP, InfiniteTower, Club, Warhighest, ADGame };
SceneController ControllerOf(GameState state);

// The class that serves a kind of scene; LevelManagerBase where there is no other.
const ClassInfo& ClassOfController(SceneController kind);
void SetClassOfController(SceneController kind, const ClassInfo& type);

// Beside the controller's code: static const SceneControllerClass<LevelManagerCity>
// kX(SceneController::City);
template <class T>
struct SceneControllerClass {
  explicit SceneControllerClass(SceneController kind) { SetClassOfController(kind, ClassOf<T>()); }
};

}  // namespace game

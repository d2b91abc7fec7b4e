#pragma once

#include "engine/task.h"
#include "shell/level_manager.h"

namespace game::city {

// Runs the city, and the screens that need no scene of their own: arena, ornaments, level map, ladder.
class LevelManagerCity : public LevelManagerBase {
 public:
  void InitUIPanel() override;
  void StartLevel() override;
  bool StartLevelOver() override { return isStartLevelOver_; }
  void LeftCity() override;
  void OnBuildingFunctionCall(EmBuildingName buildingName, int32_t functionID) override;

  static void AskForDots();

 private:
  KXTask<> OpenCityScreens();

  bool isStartLevelOver_ = false;
};

}  // namespace game::city

#pragma once

#include "widgets/scene/visited_scene.h"

// Summit War: a contest of the week, whose levels are fought in waves with lent heroes for the highest score.
namespace game::war_highest {

// The mode's main panel, through its ScreenSlot.
class MapScreen {
 public:
  virtual ~MapScreen() = default;
  virtual void ShowLevelInFront() = 0;
};

// The week's levels as their bosses on a ring. The one in front is chosen.
class LevelManagerWarhighest : public VisitedScene {
 public:
  static Ref<LevelManagerWarhighest> instance();

  void StartLevel() override;

  void ClickOneLevel(int index);

 private:
  KXTask<> Begin();
  void CreateBosses();
};

}  // namespace game::war_highest

#pragma once

#include <cstdint>

#include "engine/scene/node.h"

// The city's two screens as others reach them, through their ScreenSlot.
namespace game::city {

// The buttons around the city.
class CityButtons {
 public:
  virtual ~CityButtons() = default;
  virtual void EnableFunctionBtn(int32_t functionID, bool bEnable, bool bShow) = 0;
  virtual Ref<Node> GetFunctionBtn(int32_t functionID) = 0;
};

// The labels of the buildings, which stand over the scene.
class CityLabels {
 public:
  virtual ~CityLabels() = default;
  virtual void UnlockBuilding(int32_t functionID) = 0;
  virtual Ref<Node> GetBuilding(int32_t functionID) = 0;  // its label
  virtual void SynchronizePos() = 0;
  // Makes the building of a function that has just opened stand out for a moment. False if there is none.
  virtual bool PlayGlint(int32_t functionID) = 0;
};

// The scene alone, which is off behind the title.
void ShowStage(bool shown);

}  // namespace game::city

#pragma once

#include "engine/scene/component.h"

namespace game {

// Beside a UISuperGrid: lets its cells pop up when the list comes in sight, and when it shows others.
class CellEntrance : public Component {
 public:
  void OnEnable() override { Play(); }
  void Play() { due_ = true; }  // as soon as there are cells
  void OnLateUpdate() override;

 private:
  bool due_ = false;
};

}  // namespace game

#pragma once

#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

class Camera;

// A menu over a point of the battle scene, with a button for a tower and one to sell it. Neither does more
// than write to the log. Without a menu in the scene nothing happens.
class TowerMenuPanel : public Component {
 public:
  static void ShowMenu(const Node& towerPoint);
  static void Hide();

  void OnStart() override;
  void OnClickTower();
  void OnClickSell();

 private:
  static inline Ref<TowerMenuPanel> instance_;
  Field<Camera> uiCamera{"uiCamera"};
};

}  // namespace game

/*
 * Moves a single menu to a point of the battle scene through static calls. OnStart makes the
 * instance known and hides it, so a call before that has no effect.
 */
#include "widgets/tower_menu_panel.h"

#include "engine/draw/camera.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"

namespace game {

static const ComponentClass<TowerMenuPanel, &TowerMenuPanel::OnClickTower, &TowerMenuPanel::OnClickSell>
    kTowerMenuClass;

void TowerMenuPanel::ShowMenu(const Node& towerPoint) {
  if (!instance_) return;
  const Vec3 on_screen = Camera::Main()->WorldToScreen(towerPoint.WorldPosition());
  instance_->node().SetActive(true);
  // The two cameras share only the screen point. The depth from the main camera is dropped.
  instance_->node().SetWorldPosition(instance_->uiCamera->ScreenToWorld({on_screen.x, on_screen.y, 0}));
}

void TowerMenuPanel::Hide() {
  if (instance_) instance_->node().SetActive(false);
}

void TowerMenuPanel::OnStart() {
  instance_ = this;
  Hide();
}

void TowerMenuPanel::OnClickTower() { LogInfo("OnClickTower"); }
void TowerMenuPanel::OnClickSell() { LogInfo("OnClickSell"); }

}  // namespace game

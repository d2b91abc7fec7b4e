#include "engine/draw/camera.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"

namespace game {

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
static const ComponentClass<TowerMenuPanel, &TowerMenuPanel::OnClickTower, &TowerMenuPanel::OnClickSell>
    kTowerMenuClass;

void TowerMenuPanel::ShowMenu(const Node& towerPoint) {
  if (!instance_) return;
  const Vec3 on_screen = Camera::Main()->WorldToScreen(towerPoint.WorldPosition());
  instance_->node().SetActive(true);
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

#include "engine/draw/screen.h"
#include "engine/scene/component_class.h"
#include "engine/ui/panel.h"

namespace game {
namespace {

// Makes the region of a panel as high as the screen. For layouts only.
class UIAutoSetPanelClipRegion : public Component {
 public:
  void OnStart() override {
    const auto panel = node().GetComponent<UIPanel>();
    const Vec2 size = panel->clipSize;
    panel->clipSize = Vec2{size.x, MainScreen().height};
  }
};

// Shows `tall` where the screen is so much higher than a phone's that a page would end in blank paper. For
// layouts only.
class TallScreen : public Component {
 public:
  void OnWake() override { OnUpdate(); }
  void OnUpdate() override { tall_->SetActive(MainScreen().height >= kTall); }

 private:
  static constexpr float kTall = 840;
  Field<Node> tall_{"tall"};
};

const ComponentClass<UIAutoSetPanelClipRegion> kFitRegionClass;
const ComponentClass<TallScreen> kTallScreenClass;

}  // namespace
}  // namespace game

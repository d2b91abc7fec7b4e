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

const ComponentClass<UIAutoSetPanelClipRegion> kFitRegionClass;

}  // namespace
}  // namespace game

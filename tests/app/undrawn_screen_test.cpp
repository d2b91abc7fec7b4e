#include <gtest/gtest.h>

#include "engine/ui/sprite.h"
#include "framework/panels/panel_class.h"
#include "framework/ui_context.h"
#include "support/interface.h"
#include "support/program.h"

namespace game {
namespace {

// A screen that nobody has made a layout for yet. It is shown in a plain flow, before a wall.
class Plain : public UIPanelCtrlBase {
 public:
  Plain() { isFullscreen = true; }
};
const PanelClass<Plain> kPlain("Test/Plain");

TEST(UndrawnScreen, StandsBeforeAWall) {
  Interface interface;
  const Program program;
  UiContext context(interface.world, interface.root);
  context.scene.OpenPanel("Test/Plain");
  interface.Frames(2);
  const auto wall = context.scene.TryGetPanel("Test/Plain")->node().GetComponentInChildren<UI2DSprite>();
  ASSERT_TRUE(wall);
  EXPECT_TRUE(wall->Sprite2D());
}

}  // namespace
}  // namespace game

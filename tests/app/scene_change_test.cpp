/*
 * Checks that the bundles of a screen leave the cache with it, while a bundle whose asset is kept
 * by the content stays.
 */
#include <gtest/gtest.h>

#include "engine/draw/atlas.h"
#include "framework/ui_context.h"
#include "panels/UILoginBgPanel.h"
#include "support/interface.h"
#include "support/program.h"

namespace game {
namespace {

TEST(SceneChange, TakesThePicturesOfItsScreensAlong) {
  Interface interface;
  Program program;
  UiContext context(interface.world, interface.root);
  KXResourceManager& manager = program.content.Manager();
  // With no room for spare bundles, one stays cached only while it is in use.
  manager.Cache().PreferedCacheSize = 0;
  const auto has_witch = [&] { return manager.Cache().Find("art_heroes_witch.bundle") != nullptr; };
  program.content.Keep<Atlas>({"ui"});

  context.scene.OpenPanel(panels::UILoginBgPanel);
  interface.Frames(2);
  // The panel is still in the map here, so its bundle must survive this first leave.
  manager.DoLeaveScene();
  EXPECT_TRUE(has_witch());
  context.scene.ReleasePanelMap();
  manager.DoLeaveScene();
  EXPECT_FALSE(has_witch());
  EXPECT_TRUE(manager.Cache().Find("art_ui.bundle"));
}

}  // namespace
}  // namespace game

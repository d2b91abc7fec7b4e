/*
 * Checks two helpers that decorate widgets which lists use over and over: one writes a player's
 * name with its colour and marks, the other puts a frame with an effect around a head icon. Both
 * are called twice on the same widgets, since a repeated call must not add up, and then with other
 * values, which must clear what the first call left.
 */
#include "widgets/texts/player_name.h"

#include <gtest/gtest.h>

#include "engine/ui/label.h"
#include "support/panels.h"
#include "support/tables.h"
#include "widgets/pictures/icon_effect.h"
#include "widgets/pictures/image_ctrl.h"

namespace game {
namespace {

struct PlayerTagTest : testing::Test, Panels {};

TEST_F(PlayerTagTest, AReusedNameLabelNeitherDriftsNorKeepsOldMarks) {
  LoadTables({{"nameColourTemplateVO", "id,colour\n2,00ff00\n"}});
  UILabel& label = Add<UILabel>("name", nullptr, {10, 5, 0});
  constexpr bool kIsChampion = true, kHasBlueDiamond = true;
  for (int time = 0; time < 2; ++time) MUtils::SetPlayerName(&label, "Ann", kIsChampion, 0, kHasBlueDiamond);
  EXPECT_EQ(label.Text(), "[ff0000]Ann[-]");
  // The marks push the name from 10 to 118, counted from its first place. Counted from the current
  // one, the second call would end at 226.
  EXPECT_EQ(label.node().Position().x, 118);
  EXPECT_EQ(label.node().Find("imblueDiamond")->Position().x, -70);

  constexpr int32_t kGreen = 2;  // a colour of the table
  MUtils::SetPlayerName(&label, "Bob", !kIsChampion, kGreen);
  EXPECT_EQ(label.Text(), "[00ff00]Bob[-]");
  EXPECT_EQ(label.node().Position().x, 10);
  // The mark is hidden rather than removed, so it is still found here.
  EXPECT_FALSE(label.node().Find("imchampion")->IsActive());
}

TEST_F(PlayerTagTest, AFrameLiesAboveItsIconAndShowsOnlyItsOwnEffect) {
  LoadTables({{"HeadPortraitFrameTemplateVO", "ID,effectname\n1,glow\n2,\n"}});
  source.layouts["glow"] = R"({"name": "glow"})";
  UIImageCtrl& frame = Add<UIImageCtrl>("frame");
  UIImageCtrl& icon = Add<UIImageCtrl>("icon");
  frame.uiSprite().SetDepth(10);
  icon.uiSprite().SetDepth(12);
  MUtils::SetHeadIconFrame(1, &frame, 2, &icon);
  MUtils::SetHeadIconFrame(1, &frame, 2, &icon);
  // The frame started below the icon, so the two depths change places. The second call finds them
  // in order and must not swap them back.
  EXPECT_EQ(frame.uiSprite().Depth(), 12);
  EXPECT_EQ(icon.uiSprite().Depth(), 10);
  ASSERT_EQ(frame.node().Children().size(), 1u);
  EXPECT_EQ(frame.node().Children()[0]->Scale().x, 2);
  MUtils::SetHeadIconFrame(2, &frame);
  // Frame 2 has no effect, and the old one is gone from the children once a frame has passed.
  Frame();
  EXPECT_TRUE(frame.node().Children().empty());
}

}  // namespace
}  // namespace game

/*
 * Checks that panels and grids work when no layout has been drawn for them. GiftPanel names its
 * parts through Field members, fills its list and starts its timer in OnOpen, and is opened by its
 * registered path. The tests then run frames and use the parts as a player would. The grid test
 * builds its own cell and follows the entrance effect, which holds drags back until it ends.
 */
#include <gmock/gmock.h>

#include "core/calendar.h"
#include "framework/panels/panel_class.h"
#include "framework/ui_context.h"
#include "support/interface.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game {
namespace {

class GiftCell : public UISuperGridItemCtrl {
 public:
  // The list must hold std::string, the type that is asked for here.
  void SetInfo() override { title->SetText(*Data<std::string>()); }

  Field<UILabel> title{"title"};
  Field<UIImageCtrl> icon{"icon"};
};
const ComponentClass<GiftCell> kUndrawnCell;

class GiftPanel : public UIPanelCtrlBase {
 public:
  void OnOpen(const Args& /*args*/) override {
    gifts->SetInfoList(std::vector<std::string>(500, "Lantern"), giftItem);
    tabs->OnTabSelected = {this, &GiftPanel::OnTab};
    // In milliseconds, on the steady clock that the test replaces.
    left->StartCountDown(Deadline::In(5000));
  }
  void OnTakeClick() { ++taken; }
  void OnTab(int index) { tab = index; }

  Field<UITabCtrl> tabs{"tabs"};
  Field<UISuperGrid> gifts{"gifts"};
  Field<GiftCell> giftItem{"giftItem"};
  Field<UICountDownTimer> left{"left"};
  Field<UIButton3> takeBtn{"takeBtn"};
  int taken = 0, tab = -1;
};
// The click handler is tied to the panel by this argument, while OnTab is attached in OnOpen.
const PanelClass<GiftPanel, &GiftPanel::OnTakeClick> kPanel("Test/GiftPanel");

TEST(GridEntranceTest, CellsComeInWhileDragsWait) {
  Interface interface;
  UiContext context(interface.world, interface.root);
  auto& sample = interface.Add<UIWidget>("cell");
  const Ref<GiftCell> cell = &sample.node().AddComponent<GiftCell>();
  // This cell is put together by hand, so its label has to be set before SetInfo uses it.
  cell->title = &sample.node().AddComponent<UILabel>();
  auto& grid = interface.Add<UISuperGrid>("grid", &interface.Add<UIScrollView>("view").node());
  grid.isPlayTimelineEffect = true;
  grid.delayTime = 0.5f;
  const auto alpha = [&] { return grid.itemObjList()[0]->node().GetComponent<UIWidget>()->Alpha(); };
  grid.SetInfoList(std::vector<std::string>{"one", "two"}, cell);
  interface.Frame(0.25);
  // Half of the delay has passed: the cell is there but still invisible, and drags are held.
  EXPECT_EQ(alpha(), 0);
  EXPECT_TRUE(context.drags.Held());

  // A page that is left meanwhile blocks nothing, and its cells come in again.
  grid.node().SetActive(false);
  EXPECT_FALSE(context.drags.Held());
  grid.node().SetActive(true);
  interface.Frames(4, 0.25);
  EXPECT_EQ(alpha(), 1);
  EXPECT_FALSE(context.drags.Held());

  // Nor does a list that is emptied meanwhile.
  grid.delayPlayTime = 0.1f;
  grid.SetInfoList(std::vector<std::string>{"one"}, cell);
  // The list is emptied before a frame has run, so no cell is left to finish the entrance. The
  // hold must end all the same.
  grid.SetInfoList(std::vector<std::string>{}, cell);
  interface.Frames(6, 0.25);
  EXPECT_FALSE(context.drags.Held());
}

TEST(UndrawnPanelTest, WorksWithItsListsTabsAndTimers) {
  Interface interface;
  // Deadlines now follow the simulated time, so the text of the timer doesn't depend on how fast
  // the test runs.
  SetSteadyClock([] { return static_cast<int64_t>(World::Current().Clock().real_time * 1000); });
  UiContext context(interface.world, interface.root);
  context.scene.OpenPanel("Test/GiftPanel");
  interface.Frames(20);
  const auto panel = interface.world.FindComponent<GiftPanel>();
  ASSERT_TRUE(panel);
  const auto& cells = panel->gifts->itemObjList();
  ASSERT_GT(cells.size(), 4u);
  // Of 500 entries, just those near the view get cells.
  EXPECT_LT(cells.size(), 20u);
  EXPECT_EQ(static_cast<GiftCell&>(*cells[0]).title->Text(), "Lantern");
  EXPECT_FALSE(panel->giftItem->node().IsActive());
  // Less than a second has passed, and the remaining fraction is cut off: a bit more than 4 s
  // reads as 4.
  EXPECT_EQ(panel->left->node().GetComponent<UILabel>()->Text(), "00:00:04");

  panel->takeBtn->OnClick();
  EXPECT_EQ(panel->taken, 1);
  panel->tabs->cellList[2]->OnClick();
  EXPECT_EQ(panel->tab, 2);
}

}  // namespace
}  // namespace game

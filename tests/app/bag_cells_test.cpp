/*
 * Puts items of a veteran's bag into the cells of the widget gallery and checks the price, the
 * compose button and which filter is on after each tap.
 */
#include "app/widget_gallery.h"
#include "data/bag/bag_data_center.h"
#include "widgets/items/bag_filters.h"
#include "widgets/waiting/item_cells.h"

namespace game {
namespace {

class BagCellsTest : public WidgetGalleryTest {
 protected:
  BagCellsTest() : WidgetGalleryTest("veteran") {}
};

TEST_F(BagCellsTest, TheySellFilterAndCompose) {
  Show("BagCells");
  Part<UIBagSellItemDetail>("sellItem").Show(BagDataCenter::GetItemByID(112));
  auto& detail = Part<FragmentDetailTab>("fragmentDetail");
  detail.RefreshDetail(BagDataCenter::GetFragmentInBag().front());
  EXPECT_EQ(Part<UIBagSellItemDetail>("sellItem").money->Text(), "4,600");
  EXPECT_TRUE(detail.button->isEnabled());

  // A second tap switches a filter off.
  auto& filters = Part<UIBagBottomTabCtr>("filters");
  // Each pair is the filter tapped and the tab expected: the second tap on 3 gives 0.
  const std::pair<int32_t, int32_t> taps[] = {{2, 2}, {3, 3}, {3, 0}, {1, 1}};
  for (const auto& [tap, expected] : taps) {
    Tap(Join("filter", tap));
    EXPECT_EQ(filters.currentTab(), expected);
  }
  LeavePicture("bag cells");
  // With this off, a second click on filter 1, still on from the last tap, leaves it on.
  filters.AllCheckOff = false;
  filters.OnCellClicked(1);
  EXPECT_EQ(filters.currentTab(), 1);
}

}  // namespace
}  // namespace game

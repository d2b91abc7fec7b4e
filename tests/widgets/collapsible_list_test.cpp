/*
 * Checks lists whose items unfold a content next to their title bar, mainly by comparing where the
 * items start. Make builds a list around one sample item and collects the clicks it reports; Set
 * then fills the list and says which item is open, and frames run until the folding has finished.
 * The sideways list is tested in both reading directions and reports through the data hub instead
 * of clicks.
 */
#include "widgets/lists/collapsible_list.h"

#include <gmock/gmock.h>

#include "data_types/HorizontalCollapseEvent.h"
#include "data_types/HorizontalCollapseSetDataEvent.h"
#include "engine/draw/text_direction.h"
#include "engine/ui/box.h"
#include "engine/ui/scroll_view.h"
#include "shell/data_hub.h"
#include "support/interface.h"

namespace game {
namespace {

using testing::ElementsAre;

// Title bars of 40, contents of 100 behind a gap of 5, and 10 between the items.
struct CollapsibleListTest : testing::Test, Interface {
  template <class List, class Item>
  List& Make(Node* parent = nullptr) {
    auto& list = Add<List>("list", parent);
    list.itemGap = 10;
    auto& item = Add<Item>("sample", &list.node());
    item.titleContentGap = 5;
    item.titleBar = &Add<UIWidget>("title", &item.node()).node();
    item.titleBar->template GetComponent<UIWidget>()->SetSize({40, 40});
    item.content = &Add<UIWidget>("content", &item.node()).node();
    item.content->template GetComponent<UIWidget>()->SetSize({100, 100});
    list.onItemClick = [this](CollapsibleItem& clicked) { clicks.push_back(clicked.myIndex); };
    return list;
  }
  // Measures the distance from the list's origin, so the sign of the direction does not matter.
  // Inactive items, left over from a longer fill, are skipped.
  static std::vector<float> Starts(const CollapsibleList& list) {
    std::vector<float> starts;
    for (const auto& item : list.itemList) {
      if (item->node().IsActive()) starts.push_back(item->node().Position().Length());
    }
    return starts;
  }
  std::vector<int> clicks;
};

TEST_F(CollapsibleListTest, AFillOpensWhatItIsTold) {
  auto& list = Make<UICollapsibleListCtrl, UICollapsibleListItemCtrlBase>();
  // A closed item takes 40 + 10 = 50 and an open one 40 + 5 + 100 + 10 = 155, so with item 1 open
  // the third starts at 50 + 155 = 205. An open index equal to the count unfolds all three. The
  // order matters, as kKeepStates builds on the fill before it.
  const struct {
    int count, open;            // the item that is unfolded: 100 high, below a title of 50
    std::vector<float> starts;  // of the items, from the top
  } kFills[] = {{4, CollapsibleList::kCollapseAll, {0, 50, 100, 150}},
                {4, 1, {0, 50, 205, 255}},
                {3, CollapsibleList::kKeepStates, {0, 50, 205}},
                {3, 3, {0, 155, 310}},
                {0, 0, {}}};
  for (const auto& fill : kFills) {
    list.Set(fill.count, {}, fill.open);
    EXPECT_EQ(Starts(list), fill.starts) << fill.open;
  }
  // Shorter fills hide items and keep them: the longest fill had 4.
  EXPECT_EQ(list.itemList.size(), 4u);
  EXPECT_THROW(list.Set(5, {}, 0, false, /*isSetParam=*/false), GameError);
}

TEST_F(CollapsibleListTest, ATapUnfoldsInCappedStepsAndReportsAtTheEnd) {
  auto& list = Make<UICollapsibleListCtrl, UICollapsibleListItemCtrlBase>();
  list.Set(3, {});
  Frame();
  Tap({0, -50});
  // A click on another title during the animation is ignored, so item 0 stays closed.
  list.itemList[0]->OnTitleBarClicked();
  const float before = Starts(list)[2];
  // Even a long frame moves the item below by just 20 of the 105 it has to go.
  Frame(0.1);
  EXPECT_NEAR(Starts(list)[2] - before, 20, 0.01);
  EXPECT_THAT(clicks, testing::IsEmpty());
  Frames(8);
  EXPECT_THAT(Starts(list), ElementsAre(0, 50, 205));
  EXPECT_THAT(clicks, ElementsAre(1));

  list.Set(3, {}, CollapsibleList::kCollapseAll, /*needHidePreItem=*/true);
  Tap({0, -100});
  EXPECT_FALSE(list.IsAnimating());
  EXPECT_THAT(clicks, ElementsAre(1, 2));
}

TEST_F(CollapsibleListTest, AnInterruptedItemDoesNotStayHalfOpen) {
  auto& list = Make<UICollapsibleListCtrl, UICollapsibleListItemCtrlBase>();
  list.Set(3, {}, 0);
  list.itemList[0]->HideClick();
  Frames(2);
  // Comes while item 0 is still folding; item 0 must nevertheless end up closed, with its content
  // inactive.
  list.itemList[1]->ClickTitleBar();
  Frames(8);
  EXPECT_THAT(Starts(list), ElementsAre(0, 50, 205));
  EXPECT_FALSE(list.itemList[0]->content->IsActive());
}

TEST_F(CollapsibleListTest, ASidewaysListTellsTheHubAndBringsItemsIntoSight) {
  DynamicDataCenter hub;
  for (const bool from_right : {false, true}) {
    SCOPED_TRACE(from_right);
    SetReadsFromRight(from_right);
    Node& view = NewNode("view", &Add<UIBox>("box").node());
    view.AddComponent<UIPanel>().clipSize = Vec2{200, 200};
    view.AddComponent<UIScrollView>().movement = ScrollMovement::Horizontal;
    auto& list = Make<UIHorizontalCollapsibleListCtrl, UIHorizontalCollapsibleListItemCtrlBase>(&view);
    list.Set(8, {});
    Frames(5, 0.1);
    EXPECT_TRUE(hub.HasReceived(EmDataType::HorizontalCollapseSetDataEvent));
    EXPECT_EQ(list.ExpandIndex(), -1);

    list.itemList[1]->OnTitleBarClicked();
    Frames(8);
    EXPECT_TRUE(hub.HasReceived(EmDataType::HorizontalCollapseEvent));
    EXPECT_EQ(list.ExpandIndex(), 1);
    EXPECT_THAT(clicks, testing::IsEmpty());
    EXPECT_EQ(list.JudgeMoveSelectItem(0), 0);
    list.SelectItem(list.JudgeMoveSelectItem(4));
    // With item 1 open, item 4 starts at 4 * 50 + 105 = 305, and half of its title of 40 reaches
    // 20 further. Read from the right, the two margins swap and change sign.
    EXPECT_NEAR(from_right ? -list.LeftMargin() : list.RightMargin(), 305 + 20, 0.01);
    list.ScrollIntoView(1, 0);
    EXPECT_NEAR(from_right ? -list.RightMargin() : list.LeftMargin(), 50, 0.01);
    view.Destroy();
  }
  // The direction is set outside the fixture, so it would carry over into later tests.
  SetReadsFromRight(false);
}

}  // namespace
}  // namespace game

/*
 * Checks how interface nodes get their places and how a screen written as JSON comes to life.
 * Grids, tables and widget edges are set up in code, laid out by a direct call or by a frame, and
 * compared with positions relative to the parent. The template test goes from text through parsing
 * and instantiation to taps and a clone, with Shop noting what the buttons call. The last test
 * asks why a tap cannot reach a node.
 */
#include "engine/ui/layout.h"

#include <gmock/gmock.h>

#include "engine/scene/box_collider.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/dump.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "support/interface.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class UILayoutTest : public testing::Test, protected Interface {
 protected:
  UILayoutTest() { UILabel::SetDefaultFont(&font); }
  // Direct children alone, in child order, each position relative to the parent.
  static std::vector<Vec3> Places(const Node& parent) {
    std::vector<Vec3> places;
    for (const Node* child : parent.Children()) places.push_back(child->Position());
    return places;
  }
};

TEST_F(UILayoutTest, AGridClosesUpAtOnceOverWhatIsHiddenOrDying) {
  auto& grid = Add<UIGrid>("grid");
  grid.maxPerLine = 1;
  grid.cellHeight = 10;
  std::vector<Ref<Node>> cells;
  for (const char* name : {"1", "2", "3", "4"}) cells.push_back(&NewNode(name, &grid.node()));
  Frame();
  EXPECT_EQ(cells[3]->Position(), Vec3(0, -30));
  cells[1]->SetActive(false);
  // A destroyed node can still be read until the next frame, yet the grid must skip it at once:
  // cell 4 goes from the fourth place at -30 to the second at -10.
  cells[2]->Destroy();
  grid.Reposition();
  EXPECT_EQ(cells[0]->Position(), Vec3(0, 0));
  EXPECT_EQ(cells[3]->Position(), Vec3(0, -10));
  EXPECT_EQ(cells[2]->Name(), "3");
  Frame();
  EXPECT_EQ(cells[2], nullptr);
  EXPECT_THROW(cells[2]->Name(), GameError);
  cells[1]->SetActive(true);
  // Moves nothing yet: cell 4 stays at -10 until the frame lays out 1, 2 and 4, which makes it
  // third at -20.
  grid.RepositionLater();
  EXPECT_EQ(cells[3]->Position(), Vec3(0, -10));
  Frame();
  EXPECT_EQ(cells[3]->Position(), Vec3(0, -20));
}

TEST_F(UILayoutTest, GridsGrowFromTheirPivot) {
  auto& grid = Add<UIGrid>("grid");
  grid.maxPerLine = 2;
  grid.cellWidth = 100;
  grid.cellHeight = 50;
  for (const char* name : {"1", "2", "3"}) NewNode(name, &grid.node());
  grid.pivot = Pivot::Center;
  grid.Reposition();
  // Two columns 100 apart and two rows 50 apart are centred as a full block, so the lone third
  // cell keeps to the left column.
  EXPECT_THAT(Places(grid.node()), ElementsAre(Vec3(-50, 25), Vec3(50, 25), Vec3(-50, -25)));
  // From here maxPerLine counts the cells of a column: two go down, the third opens a column at x
  // = 100.
  grid.arrangement = UIGrid::Arrangement::Vertical;
  grid.pivot = Pivot::TopLeft;
  grid.Reposition();
  EXPECT_THAT(Places(grid.node()), ElementsAre(Vec3(0, 0), Vec3(0, -50), Vec3(100, 0)));
}

TEST_F(UILayoutTest, ATableIsAsLargeAsWhatStandsInIt) {
  auto& table = Add<UITable>("table");
  table.columns = 2;
  table.padding = Vec2{5, 5};
  for (const char* text : {"a", "bbb", "cc", "d"}) Add<UILabel>(text, &table.node()).SetText(text);
  // A letter is 10 wide. The second column begins at 5 + 20 + 5 + 5 = 35, so "bbb" has its middle
  // at 50 and "d" at 40.
  table.Reposition();
  // Columns of 20 and 30 and rows of 20, with 5 around each cell; labels are placed by their middle.
  EXPECT_THAT(Places(table.node()), ElementsAre(Vec3(10, -15), Vec3(50, -15), Vec3(15, -45), Vec3(40, -45)));
}

TEST_F(UILayoutTest, EdgesFollowTheBoxAround) {
  auto& card = Add<UIWidget>("card", nullptr, {100, 0});
  card.SetSize({200, 100});
  auto& line = Add<UIWidget>("line", &card.node());
  line.SetSize({0, 20});
  // The first number is a share of the parent's size, the second an offset from there: left at 0 +
  // 10 and right at 200 - 10 leave 180, and a top at 50 - 5 with a height of 20 puts the middle at
  // 35.
  line.left = Edge{0, 10, true};
  line.right = Edge{1, -10, true};
  line.top = Edge{1, -5, true};
  Frame();
  EXPECT_EQ(line.Size(), Vec2(180, 20));
  EXPECT_EQ(line.node().Position(), Vec3(0, 35));
  card.SetWidth(300);
  Frame();
  EXPECT_EQ(line.Width(), 280);
  line.node().SetScale({-1, 1, 1});
  card.SetWidth(200);
  Frame();
  EXPECT_EQ(line.Width(), 180) << "mirrored, it fills as much";
  auto& corner = Add<UIWidget>("corner");
  corner.SetSize({40, 40});
  corner.right = Edge{1, -16, true};
  corner.bottom = Edge{0, 16, true};
  MainScreen().pixel_width = 1600;
  Frames(2);
  // Half the screen is 800 x 360; less 16 of margin and 20 for half the widget, that leaves 764
  // and 324.
  EXPECT_EQ(corner.node().Position(), Vec3(764, -324));
}

class Shop : public Component {
 public:
  void OnBuy(int32_t count, Node* button) { bought.push_back(Join(count, " by ", button->Name())); }
  void OnClose() { bought.push_back("close"); }
  Field<UILabel> title{"title"};
  std::vector<std::string> bought;
};
// Makes the class known to templates as TestShop, and its two methods callable from the onClick
// texts.
const ComponentClass<Shop, &Shop::OnBuy, &Shop::OnClose> kShop("TestShop");

TEST_F(UILayoutTest, ATemplateSaysInAFewWordsWhatAScreenIs) {
  std::vector<std::string> errors;
  const auto screen = Template::Parse(R"json({
    "name": "Shop", "layer": "UI",
    "components": [{"type": "UIPanel", "depth": 10}, {"type": "TestShop"}],
    "children": [
      {"name": "title", "pos": [0, 200], "components": [{"type": "UILabel", "text": "Shop", "color": "3B2A33"}]},
      {"name": "buy",
       "components": [{"type": "UIWidget", "width": 200, "height": 60, "left": 16, "bottom": 16},
                      {"type": "UIButton", "onClick": "..:OnBuy(3)"}],
       "children": [{"name": "caption", "components": [{"type": "UILabel", "text": "Buy"}]}]},
      {"name": "close", "pos": [500, 300],
       "components": [{"type": "UIWidget"}, {"type": "UIButton", "onClick": ["..:OnClose", "..:OnClose"]}]}]
  })json",
                                      "shop", nullptr, errors);
  EXPECT_THAT(errors, IsEmpty());
  Node& shop = screen->Instantiate(&root.node());
  Frame();
  // The lower left corner, counted from that of the screen: 16 + 100 - 15 = 101 and 16 + 30 - 10 =
  // 36.
  EXPECT_THAT(DumpWidgets(), HasSubstr("UI/Shop/buy/caption UILabel \"Buy\" 101,36 30x20\n"));
  Tap({-524, -314});
  Tap({500, 300});
  // The clone starts with an empty list, and its buttons call its own Shop: the third tap adds to
  // copy and leaves the three entries of shop alone.
  Node& copy = shop.Clone(&root.node());
  shop.SetActive(false);
  Tap({-524, -314});
  const auto bought = [](Node& node) { return node.GetComponent<Shop>()->bought; };
  EXPECT_THAT(bought(shop), ElementsAre("3 by buy", "close", "close"));
  EXPECT_THAT(bought(copy), ElementsAre("3 by buy"));
  EXPECT_EQ(copy.GetComponent<Shop>()->title->Text(), "Shop");
  copy.GetComponent<Shop>()->title->Set("text", Value("Market"));
  Frame();
  EXPECT_THAT(DumpWidgets(), HasSubstr("\"Market\""));
}

TEST_F(UILayoutTest, ANodeOutOfReachSaysWhatKeepsFingersAway) {
  const auto add = [&](std::string_view name, Node* parent, Vec3 place) -> Node& {
    auto& label = Add<UILabel>(name, parent, place);
    label.SetText("A");
    label.node().AddComponent<BoxCollider>();
    return label.node();
  };
  Node& shop = add("shop", nullptr, {0, 200});
  add("buy", &shop, {0, -100});
  Frame();
  EXPECT_TRUE(PointToTap("shop/buy"));
  EXPECT_THAT(WhyOutOfReach("sell"), HasSubstr("no such node"));
  add("cover", nullptr, {0, 100});
  Frame();
  EXPECT_THAT(WhyOutOfReach("shop/buy"), HasSubstr("shop/buy lies under UI/cover"));
  shop.SetPosition({9000, 0});
  Frame();
  EXPECT_THAT(WhyOutOfReach("shop/buy"), HasSubstr("outside the screen"));
  // The shop still stands at 9000, but being switched off is the reason given, and without a frame
  // in between.
  shop.SetActive(false);
  EXPECT_THAT(WhyOutOfReach("shop/buy"), HasSubstr("UI/shop is switched off"));
}

}  // namespace
}  // namespace game

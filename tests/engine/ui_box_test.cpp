/*
 * Checks how boxes arrange their children and how templates turn into nodes. A test writes a scene
 * as JSON, Show parses it, hangs it below the root and runs a frame, and Place reads back where a
 * named node has ended up, measured against the shown box. Templates refer to one another by name
 * through the shared map of pieces, and parsing errors gather in one list. Tests that turn the
 * reading direction put it back at their end.
 */
#include <gmock/gmock.h>

#include <map>

#include "engine/draw/text_direction.h"
#include "engine/scene/palette.h"
#include "engine/scene/template.h"
#include "engine/ui/box.h"
#include "engine/ui/label.h"
#include "engine/ui/localize.h"
#include "engine/ui/scroll_view.h"
#include "support/allocations.h"
#include "support/interface.h"

namespace game {
namespace {

class BoxLayoutTest : public testing::Test, protected Interface {
 protected:
  BoxLayoutTest() {
    UILabel::SetDefaultFont(&font);
    Define("Thing", R"({"components": [{"type": "UIWidget", "width": 40, "height": 20}]})");
    Define("Text", R"({"components": [{"type": "UILabel"}]})");
    Define("Box",
           R"({"components": [{"type": "UIWidget", "pivot": "topLeft"}, {"type": "UIBox", "gap": 10}]})");
  }
  // Looking up an unknown name gives null and leaves an empty entry in the map. The returned
  // reference holds until the same name is defined again, which destroys the old template.
  Template& Define(const std::string& name, const std::string& json) {
    const auto find = [this](std::string_view piece, const ClassInfo&) {
      return pieces[std::string(piece)].get();
    };
    auto parsed = Template::Parse(json, name, find, errors);
    return *(pieces[name] = std::move(parsed));
  }
  // The old tree goes before its template is replaced, and the frame at the end lets the layout
  // run, so places can be read at once.
  void Show(const std::string& json) {
    if (shown) shown->DestroyNow();
    shown = &Define("shown", json).Instantiate(&root.node());
    Frame();
  }
  // "left,top widthxheight" from the box's upper left corner, downwards.
  std::string Place(std::string_view name) {
    // An empty name means the shown node itself. The y axis points up, hence the minus sign: a top
    // edge at -30 is printed as 30.
    const Node& node = name.empty() ? *shown : *shown->FindInTree(name);
    const Rect box = node.GetComponent<UIWidget>()->BoxIn(*shown);
    return Join(std::lround(box.x), ",", std::lround(-box.Top()), " ", std::lround(box.width), "x",
                std::lround(box.height));
  }

  std::map<std::string, std::unique_ptr<Template>> pieces;
  std::vector<std::string> errors;
  Ref<Node> shown;
};

// Padding runs top, right, bottom, left, so two Things make a column 4 + 40 + 2 = 46 wide and 1 +
// 20 + 10 + 20 + 3 = 54 high. In the row of 310 the gap leaves 300, which grow 1 and 2 divide into
// 100 and 200.
TEST_F(BoxLayoutTest, ChildrenFindTheirPlaces) {
  const std::string thing = R"("piece": "Thing")",
                    long_text = R"("piece": "Text", "text": "aaaa bbbb cccc dddd")";
  // A grid of 130 less its gap makes two cells of 60, with 10 free on each side of a Thing; 80 is
  // too narrow for two columns. A zoomed child counts with its visible size, here 20x10. A child
  // with a pos takes no room: its middle lies at 100,0, so its left edge is at 80 and its top at
  // -10.
  const struct {
    std::string box, a, b, places;
  } cases[] = {
      {R"("padding": [1, 2, 3, 4])", thing, thing, "0,0 46x54 | 4,1 40x20 | 4,31 40x20"},
      {R"("flow": "row", "height": 40)", thing, thing, "0,0 90x40 | 0,10 40x20 | 50,10 40x20"},
      {R"("flow": "row", "width": 200, "justify": "end")", thing, thing,
       "0,0 200x20 | 110,0 40x20 | 160,0 40x20"},
      {R"("flow": "row", "width": 200, "justify": "stretch")", thing, thing,
       "0,0 200x20 | 0,0 40x20 | 160,0 40x20"},
      {R"("flow": "row", "width": 310)", thing + R"(, "width": 0, "grow": 1)",
       thing + R"(, "width": 0, "grow": 2)", "0,0 310x20 | 0,0 100x20 | 110,0 200x20"},
      {R"("width": 100)", long_text, thing + R"(, "alignSelf": "end")",
       "0,0 100x70 | 0,0 100x40 | 60,50 40x20"},
      {R"("maxWidth": 150)", long_text + R"(, "maxLines": 1)", thing,
       "0,0 150x50 | 0,0 150x20 | 55,30 40x20"},
      // The longer label gives way.
      {R"("flow": "row", "width": 190)", long_text, R"("piece": "Text", "text": "eeeeeeee")",
       "0,0 190x40 | 0,0 100x40 | 110,10 80x20"},
      {R"("flow": "grid", "width": 130)", thing, thing, "0,0 130x20 | 10,0 40x20 | 80,0 40x20"},
      {R"("flow": "grid", "width": 80)", thing, thing, "0,0 80x50 | 20,0 40x20 | 20,30 40x20"},
      {R"("gap": 0)", thing + R"(, "zoom": 0.5)", thing, "0,0 40x30 | 10,0 20x10 | 0,10 40x20"},
      {R"("gap": 5)", thing + R"(, "pos": [100, 0])", thing, "0,0 40x20 | 80,-10 40x20 | 0,0 40x20"}};
  for (const auto& [box, a, b, places] : cases) {
    Show(Join(R"({"piece": "Box", )", box, R"(, "children": [{"name": "a", )", a, R"(}, {"name": "b", )", b,
              "}]}"));
    EXPECT_EQ(Join(Place(""), " | ", Place("a"), " | ", Place("b")), places) << box;
  }
  EXPECT_THAT(errors, testing::IsEmpty());
}

// The padding leaves 180 of the 200. Gaps, value and icon need 90, so the caption grows from 40 to
// 90, and in a turned row it ends at 190, the inner right edge.
TEST_F(BoxLayoutTest, RowsBeginAtTheRightWhereOneReadsFromThere) {
  SetReadsFromRight(true);
  for (const auto& [order, places] : {std::pair("false", "100,0 90x20 | 60,0 30x20 | 10,0 40x20"),
                                      {"true", "10,0 90x20 | 110,0 30x20 | 150,0 40x20"}}) {
    Show(Join(R"({"piece": "Box", "flow": "row", "width": 200, "padding": [0, 10], "keepsOrder": )", order,
              R"(, "children": [{"piece": "Text", "name": "caption", "text": "aaaa", "grow": 1},
      {"piece": "Text", "name": "value", "text": "555"}, {"piece": "Thing", "name": "icon"}]})"));
    EXPECT_EQ(Join(Place("caption"), " | ", Place("value"), " | ", Place("icon")), places);
  }
  // Grids fill line by line, and their last line begins there as well.
  for (const auto& [order, places] : {std::pair("false", "60,0 40x20 | 5,0 40x20 | 60,30 40x20"),
                                      {"true", "0,0 40x20 | 55,0 40x20 | 0,30 40x20"}}) {
    // Each column is 45 wide. Turned, the first one runs from 55 to 100 and "start" means its
    // right side, so a begins at 60 and b at 5.
    Show(Join(
        R"({"piece": "Box", "flow": "grid", "columns": 2, "width": 100, "align": "start", "keepsOrder": )",
        order, R"(, "children": [{"piece": "Thing", "name": "a"}, {"piece": "Thing", "name": "b"},
      {"piece": "Thing", "name": "c"}]})"));
    EXPECT_EQ(Join(Place("a"), " | ", Place("b"), " | ", Place("c")), places);
  }
  // What scrolls follows the box around it, and its beginning is in sight even if it is too long.
  const struct {
    int width;
    const char *order, *places;
  } kScrolled[] = {{200, "false", "160,0 40x20 | 110,0 40x20"},
                   {200, "true", "0,0 40x20 | 50,0 40x20"},
                   {80, "false", "40,0 40x20 | -10,0 40x20"},
                   {80, "true", "0,0 40x20 | 50,0 40x20"}};
  // The content is 90 long. In a box of 80 the turned row keeps its right end in sight, so b hangs
  // out on the left at -10.
  for (const auto& [width, order, places] : kScrolled) {
    Show(Join(R"({"piece": "Box", "flow": "row", "scrolled": "inner", "width": )", width,
              R"(, "keepsOrder": )", order,
              R"(, "children": [{"piece": "Box", "name": "inner", "flow": "row", "children": [
      {"piece": "Thing", "name": "a"}, {"piece": "Thing", "name": "b"}]}]})"));
    EXPECT_EQ(Join(Place("a"), " | ", Place("b")), places) << width;
  }
  // Other tests count on rows that begin at the left. A failed EXPECT does not return, so this
  // line is still reached.
  SetReadsFromRight(false);
}

TEST_F(BoxLayoutTest, AMenuHangsFromTheOuterEndOfItsButton) {
  // The menu takes no room in the row. The button covers 60 to 100, and 5 beyond its right end
  // puts the menu at 65 to 105; turned, the button covers 0 to 40 and the menu begins at -5.
  for (const auto& [from_right, menu] : {std::pair(false, "65,-10 40x20"), {true, "-5,-10 40x20"}}) {
    SetReadsFromRight(from_right);
    Show(R"({"piece": "Box", "flow": "row", "gap": 20, "children": [
      {"piece": "Thing", "name": "title"}, {"piece": "Thing", "name": "button"},
      {"piece": "Thing", "name": "menu", "anchor": "/button", "right": 5}]})");
    EXPECT_EQ(Place("menu"), menu);
  }
  SetReadsFromRight(false);
}

TEST_F(BoxLayoutTest, NumbersStayBelowTheirHeadingWhereTheRowIsTurned) {
  // Two digits are 20 wide, so aligned right in 100 they begin at 80. In a turned row "right"
  // becomes the left edge.
  for (const auto& [from_right, left] : {std::pair(false, 80), {true, 0}}) {
    SetReadsFromRight(from_right);
    Show(R"({"piece": "Box", "flow": "row", "children": [
      {"piece": "Text", "text": "55", "width": 100, "align": "right"}]})");
    EXPECT_EQ(std::lround(shown->GetComponentInChildren<UILabel>()->Layout().Lines()[0].left), left);
  }
  SetReadsFromRight(false);
}

TEST_F(BoxLayoutTest, AChangeDeepInsideRearrangesAllAndARestCostsNoMemory) {
  Show(R"({"piece": "Box", "width": 100, "children": [
    {"piece": "Box", "children": [{"piece": "Text", "name": "text"}]}, {"piece": "Thing", "name": "below"}]})");
  EXPECT_EQ(Place("below"), "30,0 40x20");
  UILabel& text = *shown->GetComponentInChildren<UILabel>();
  // Within 100 this breaks into two lines, so the Thing moves down by 40 + 10. While the text is
  // empty, hidden or destroyed, the inner box takes neither height nor gap.
  text.SetText("aaaa bbbb cccc");
  Frame();
  EXPECT_EQ(Place("below"), "30,50 40x20");
  // Place builds strings, so the count is taken after it, with nothing but the resting frames in
  // between.
  const size_t allocations = Allocations();
  Frames(3);
  EXPECT_EQ(Allocations(), allocations);
  text.SetShown(false);
  Frame();
  EXPECT_EQ(Place("below"), "30,0 40x20");
  text.SetShown(true);
  text.SetText("aaaa");
  Frame();
  EXPECT_EQ(Place("below"), "30,30 40x20");
  text.node().Destroy();
  Frame();
  EXPECT_EQ(Place(""), "0,0 100x20");
}

TEST_F(BoxLayoutTest, AListTakesTheRoomOfItsRowsUnlessItHasNone) {
  Show(R"({"piece": "Box", "width": 40, "height": 200, "children": [
    {"piece": "Box", "name": "list"}, {"piece": "Thing", "name": "below"}]})");
  for (const auto& [rows, place] : {std::pair(70.0f, "0,80 40x20"), {0.0f, "0,0 40x20"}}) {
    shown->FindInTree("list")->GetComponent<UIBox>()->WantHeight(rows);
    Frame();
    EXPECT_EQ(Place("below"), place) << rows;
  }
}

TEST_F(BoxLayoutTest, ScrolledContentKeepsItsLengthAndComesBackWhenItShrinks) {
  Show(R"({"piece": "Box", "maxHeight": 100, "scrolled": "view/inner", "children": [
    {"name": "view", "components": [{"type": "UIPanel", "clipFrame": ".."}, {"type": "UIScrollView"},
                                    {"type": "UIScrollArea", "view": ".", "content": "inner"}], "children": [
      {"piece": "Box", "name": "inner", "children": [{"piece": "Thing", "name": "long", "height": 500}]}]}]})");
  EXPECT_EQ(Place("") + " | " + Place("inner"), "0,0 40x100 | 0,0 40x500");
  // Scrolled to its end, content of 500 stands 400 above the view's top. With 150 left it has to
  // come back to 100 - 150 = -50.
  shown->GetComponentInChildren<UIScrollView>()->SetDragAmount(0, 1);
  shown->FindInTree("long")->GetComponent<UIWidget>()->SetHeight(150);
  Frames(2);
  EXPECT_EQ(Place("inner"), "0,-50 40x150");
}

TEST_F(BoxLayoutTest, APieceTakesChildrenKeysAndNamedColours) {
  Define("Frame", R"({"slot": "card/body", "children": [{"name": "card", "children": [
    {"name": "body"}, {"name": "foot"}, {"piece": "Text", "name": "title"}]}]})");
  Define("WideFrame", R"({"piece": "Frame", "scale": 2})");
  // The children go through both pieces into the slot, card/body, which makes two nodes called
  // title. The key and the colour must reach the piece's own title and not the one handed in.
  Show(R"({"piece": "WideFrame", "children": [{"piece": "Text", "name": "title"}], "key": "Hello",
           "title.color": "lack 50%", "foot.children": [{"piece": "Thing", "name": "ok", "width": 7}]})");
  EXPECT_THAT(errors, testing::IsEmpty());
  const UILabel& title = *shown->Find("card/title")->GetComponent<UILabel>();
  EXPECT_EQ(title.Text(), "Hello");
  EXPECT_EQ(title.GetColor(), palette::kLack.WithAlpha(0.5f));
  EXPECT_FALSE(shown->Find("card/body/title")->GetComponent<UILocalize>());
  EXPECT_EQ(shown->Find("card/foot/ok")->GetComponent<UIWidget>()->Width(), 7);
}

TEST_F(BoxLayoutTest, ABadNameOrDeepNestingIsAnErrorNotTheEnd) {
  Show(R"({"children": [{"name": 1}, {"name": "kept"}]})");
  EXPECT_TRUE(shown->Find("kept"));
  // A reader that recursed without a limit could exhaust the stack on this. Each of the two Show
  // calls adds one error, in this order.
  Show(R"({"pos":)" + std::string(100000, '[') + std::string(100000, ']') + "}");
  EXPECT_THAT(errors,
              testing::ElementsAre(testing::HasSubstr(" name: "), testing::HasSubstr("nested too deeply")));
}

}  // namespace
}  // namespace game

/*
 * Makes the default look of the toolkit's widgets and ties it to their types through static
 * FieldPiece objects. Each function given to one receives a Row, draws what surrounds the widget,
 * and adds row.type rather than a fixed class to a node that bears the field's name. Parts a
 * widget refers to, such as a toggle's mark or an input's label, are made here and assigned to it
 * directly. Numbers in the examples below are for a row 600 wide.
 */
#include "engine/scene/box_collider.h"
#include "engine/scene/world.h"
#include "engine/ui/input_field.h"
#include "engine/ui/layout.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/toggle.h"
#include "framework/layout/completion.h"
#include "framework/layout/paper.h"

// How the toolkit's widgets look where nobody has drawn them: a strip of paper with the name of the field at
// the left and the widget at the right. Each FieldPiece names the height of its strip.
namespace game {
namespace {

constexpr float kPieceMargin = 14;

// The caption ends at `share` of the row's width, margin included: with 0.45 it runs from 14 to
// 270. Widgets that need more or less room at the right pass another share.
void AddCaption(const FieldPiece::Row& row, float share = 0.45f) {
  paper::Sheet(row.node, "strip", "ui/well", {0, 0, row.width, row.height});
  paper::Text(row.node, "caption", {kPieceMargin, 0, row.width * share - kPieceMargin, row.height},
              Caption(row.field), paper::Type::Text, 20, paper::kQuietText);
}

// Where the widget itself lies.
paper::Place RightSide(const FieldPiece::Row& row, float width, float height) {
  // Centred vertically, one margin from the right edge: a 64 by 64 frame in a row 76 high lies at
  // (522, 6).
  return {row.width - kPieceMargin - width, (row.height - height) / 2, width, height};
}

// The component joins a UIWidget that Box has sized to the whole row. Both registrations below
// have height 0, so such fields add nothing to the layout's height.
Component& Plain(const FieldPiece::Row& row) {
  return paper::Box(row.node, row.field, {0, 0, row.width, row.height}).AddComponent(row.type);
}
const FieldPiece kPanel(ClassOf<UIPanel>(), 0, Plain);
const FieldPiece kCollider(ClassOf<BoxCollider>(), 0, Plain);

// Takes a bare node instead of a Box, since row.type brings the widget itself; a Box would put a
// second one beside it. MakeLabel builds on this too.
Component& MakeWidget(const FieldPiece::Row& row) {
  Node& node = row.node.world().NewNode(row.field, &row.node);
  return node.AddComponent(row.type);
}
const FieldPiece kWidget(ClassOf<UIWidget>(), 0, MakeWidget);

Component& MakeLabel(const FieldPiece::Row& row) {
  AddCaption(row);
  auto& label = dynamic_cast<UILabel&>(MakeWidget(row));
  // With its pivot at the right, the label hangs from the middle of the right margin. It is 316
  // wide and so reaches back to 270, just where the caption ends.
  label.node().SetPosition({row.width - kPieceMargin, -row.height / 2});
  label.SetPivot(Pivot::Right);
  constexpr float kAir = 2;  // above and below two lines
  label.SetSize({row.width * 0.55f - kPieceMargin, row.height - 2 * kAir});
  paper::Set(label, paper::Type::Strong, 20, paper::kText);
  return label;
}
const FieldPiece kLabel(ClassOf<UILabel>(), 48, MakeLabel);

Component& MakePicture(const FieldPiece::Row& row) {
  AddCaption(row);
  constexpr float kFrame = 64, kEdge = 6;
  Node& frame = paper::Sheet(row.node, "frame", "ui/quality_none", RightSide(row, kFrame, kFrame)).node();
  Node& node = row.node.world().NewNode(row.field, &frame);
  // The middle of the frame, (32, -32), as nodes count y upwards. The picture is 52 by 52, which
  // leaves an edge of 6 of the frame to be seen around it.
  node.SetPosition({kFrame / 2, -kFrame / 2});
  auto& picture = dynamic_cast<UIWidget&>(node.AddComponent(row.type));
  picture.SetSize({kFrame - 2 * kEdge, kFrame - 2 * kEdge});
  return picture;
}
const FieldPiece kSprite(ClassOf<UISprite>(), 76, MakePicture);
const FieldPiece kTexture(ClassOf<UITexture>(), 76, MakePicture);
const FieldPiece k2DSprite(ClassOf<UI2DSprite>(), 76, MakePicture);

Component& MakeToggle(const FieldPiece::Row& row) {
  AddCaption(row, 0.8f);
  Node& node = paper::Sheet(row.node, row.field, "ui/box_off", RightSide(row, 40, 40)).node();
  node.AddComponent<BoxCollider>();
  auto& toggle = dynamic_cast<UIToggle&>(node.AddComponent(row.type));
  // The mark covers the whole box, so while it shows, the sprite of the empty box lies beneath it.
  toggle.mark = &paper::Sheet(node, "mark", "ui/box_on", {0, 0, 40, 40});
  return toggle;
}
const FieldPiece kToggle(ClassOf<UIToggle>(), 56, MakeToggle);

Component& MakeBar(const FieldPiece::Row& row) {
  AddCaption(row);
  const float width = row.width * 0.5f;
  Node& node = paper::Sheet(row.node, row.field, "ui/life_slot", RightSide(row, width, 20)).node();
  node.AddComponent<BoxCollider>();
  auto& bar = dynamic_cast<UIProgressBar&>(node.AddComponent(row.type));
  // Inset by 3 on each side of the slot: 294 by 14 within 300 by 20.
  bar.foreground = &paper::Sheet(node, "foreground", "ui/strip_green", {3, 3, width - 6, 14});
  return bar;
}
const FieldPiece kBar(ClassOf<UIProgressBar>(), 44, MakeBar);

Component& MakeInput(const FieldPiece::Row& row) {
  AddCaption(row, 0.35f);
  // The input is 372 wide and starts at 214, while the caption's share of 0.35 ends at 210. Change
  // the two shares together, or the texts may meet.
  const float width = row.width * 0.62f;
  Node& node = paper::Sheet(row.node, row.field, "ui/plate", RightSide(row, width, 44)).node();
  node.AddComponent<BoxCollider>();
  auto& input = dynamic_cast<UIInput&>(node.AddComponent(row.type));
  input.label = &paper::Text(node, "text", {12, 0, width - 24, 44}, "", paper::Type::Text, 20);
  return input;
}
const FieldPiece kInput(ClassOf<UIInput>(), 60, MakeInput);

// An area with its name above it.
Node& MakeArea(const FieldPiece::Row& row) {
  constexpr float kHeading = 30;
  paper::Text(row.node, "caption", {kPieceMargin, 0, row.width - 2 * kPieceMargin, kHeading},
              Caption(row.field), paper::Type::Text, 20, paper::kQuietText);
  Node& well =
      paper::Sheet(row.node, "well", "ui/well", {0, kHeading, row.width, row.height - kHeading}).node();
  // The box inside the well carries the field's name, so it is the node that the component goes
  // on. For a piece 190 high it is 572 by 132: 30 go to the heading and 14 to each margin.
  return paper::Box(
      well, row.field,
      {kPieceMargin, kPieceMargin, row.width - 2 * kPieceMargin, row.height - kHeading - 2 * kPieceMargin});
}

Component& MakeLayout(const FieldPiece::Row& row) { return MakeArea(row).AddComponent(row.type); }
const FieldPiece kGrid(ClassOf<UIGrid>(), 190, MakeLayout);
const FieldPiece kTable(ClassOf<UITable>(), 190, MakeLayout);

Component& MakeScrollView(const FieldPiece::Row& row) {
  Node& area = MakeArea(row);
  const Vec2 size = area.GetComponent<UIWidget>()->Size();
  area.AddComponent<BoxCollider>();
  auto& panel = area.AddComponent<UIPanel>();
  panel.clipSize = size;
  // The area's origin is its upper left corner, so the clip's centre lies half the size to the
  // right and down: (286, -81) for an area of 572 by 162.
  panel.clipCenter = Vec2{size.x / 2, -size.y / 2};
  return area.AddComponent(row.type);
}
const FieldPiece kScrollView(ClassOf<UIScrollView>(), 220, MakeScrollView);

}  // namespace
}  // namespace game

/*
 * Lays out the children of a node, either as a grid of equal cells or as a table that measures its
 * contents. A request runs at once through Reposition or waits in one shared list until RunWaiting
 * empties it. Either way the children are picked and sorted first, then handed to the subclass's
 * Arrange, and onReposition fires last, so its listeners see the finished places.
 */
#include "engine/ui/layout.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "engine/scene/node.h"
#include "engine/ui/spring.h"

namespace game {
namespace {

const ComponentClass<UIGrid, &UIGrid::Reposition> kGrid;
const ComponentClass<UITable, &UITable::Reposition> kTable;

std::vector<Ref<UILayout>> waiting;

}  // namespace

void UILayout::RepositionLater() {
  // The flag keeps a layout from entering the list twice, however often it asks.
  if (std::exchange(waiting_, true)) return;
  waiting.push_back(this);
}

bool UILayout::AnyWaiting() { return !waiting.empty(); }

void UILayout::RunWaiting() {
  // The list is swapped for an empty one first, so a layout that asks again during this loop joins
  // the next round and doesn't disturb the iteration. For the same reason waiting_ is cleared
  // before Reposition.
  for (const Ref<UILayout>& layout : std::exchange(waiting, {})) {
    if (!layout) continue;
    layout->waiting_ = false;
    if (layout->Running()) Guarded("layout", [&] { layout->Reposition(); });
  }
}

std::vector<Node*> UILayout::GetChildList() const {
  std::vector<Node*> children;
  for (Node* child : node().Children()) {
    if (!hideInactive || (child->IsActive() && !child->UiHidden())) children.push_back(child);
  }
  // Stable, so children that compare equal keep the order they have under the node.
  const auto sort = [&](auto before) { std::stable_sort(children.begin(), children.end(), before); };
  switch (sorting) {
    case Sorting::None: break;
    case Sorting::Alphabetic: sort([](Node* a, Node* b) { return a->Name() < b->Name(); }); break;
    case Sorting::Horizontal: sort([](Node* a, Node* b) { return a->Position().x < b->Position().x; }); break;
    case Sorting::Vertical: sort([](Node* a, Node* b) { return a->Position().y > b->Position().y; }); break;
  }
  return children;
}

int UILayout::GetIndex(const Node& child) const {
  const std::vector<Node*> children = GetChildList();
  const auto found = std::find(children.begin(), children.end(), &child);
  return found == children.end() ? -1 : static_cast<int>(found - children.begin());
}

void UILayout::Reposition() {
  Arrange(GetChildList());
  onReposition();
}

void UIGrid::Arrange(const std::vector<Node*>& children) {
  const int count = static_cast<int>(children.size());
  const int line = maxPerLine > 0 ? std::min<int>(maxPerLine, count) : count;
  // Has to come before the division, as line is 0 without children.
  if (count == 0) return;
  // Rounds up: 7 children at 3 per line take 3 lines.
  const int lines = (count + line - 1) / line;
  const bool across = arrangement == Arrangement::Horizontal;
  const Vec2 cells = {static_cast<float>((across ? line : lines) - 1),
                      static_cast<float>((across ? lines : line) - 1)};
  // Measured in steps between cells, hence the minus 1 above. With three columns of 200 and a
  // pivot part of 0.5 in x, start.x is -(0.5 * 2 * 200) = -200, and the columns stand at -200, 0
  // and 200.
  const Vec2 start = -(Vec2{PartOf(pivot).x, PartOf(pivot).y - 1} * cells * Vec2{cellWidth, cellHeight});
  for (int i = 0; i < count; ++i) {
    Node& child = *children[static_cast<size_t>(i)];
    const float column = static_cast<float>(across ? i % line : i / line);
    const float row = static_cast<float>(across ? i / line : i % line);
    const Vec3 place = {start.x + column * cellWidth, start.y - row * cellHeight, child.Position().z};
    if (animateSmoothly && arranged_) {
      SpringPosition::Begin(child, place, 15);
    } else {
      child.SetPosition(place);
    }
  }
  arranged_ = true;
}

void UITable::Arrange(const std::vector<Node*>& children) {
  const size_t line = columns > 0 ? static_cast<size_t>(static_cast<int>(columns)) : children.size();
  if (children.empty()) return;
  std::vector<Rect> boxes;  // around each child's origin
  std::vector<float> widths(std::min(line, children.size()));
  std::vector<float> heights((children.size() + line - 1) / line);
  for (size_t i = 0; i < children.size(); ++i) {
    Rect box = BoundsOf(*children[i], node()).value_or(Rect());
    box.x -= children[i]->Position().x;
    box.y -= children[i]->Position().y;
    boxes.push_back(box);
    widths[i % line] = std::max(widths[i % line], box.width + 2 * padding.x);
    heights[i / line] = std::max(heights[i / line], box.height + 2 * padding.y);
  }
  const Vec2 whole = {std::accumulate(widths.begin(), widths.end(), 0.0f),
                      std::accumulate(heights.begin(), heights.end(), 0.0f)};
  const Vec2 corner = {-PartOf(pivot).x * whole.x, (1 - PartOf(pivot).y) * whole.y};
  Vec2 used;
  for (size_t i = 0; i < children.size(); ++i) {
    const Vec2 cell = {widths[i % line], heights[i / line]};
    const Vec2 spare = cell - Vec2{2, 2} * padding - boxes[i].Size();
    // The alignment splits the spare room: a cell 100 wide with padding 5 and a box 60 wide has 30
    // to spare, and a part of 0.5 puts 15 of it on the left.
    const Vec2 low = {corner.x + used.x + padding.x + spare.x * PartOf(cellAlignment).x,
                      corner.y - used.y - cell.y + padding.y + spare.y * PartOf(cellAlignment).y};
    children[i]->SetPosition({low.x - boxes[i].x, low.y - boxes[i].y, children[i]->Position().z});
    used.x += cell.x;
    if (i % line == line - 1) used = {0, used.y + cell.y};
  }
}

}  // namespace game

/*
 * Moves scroll content to chosen cells, feeds a scroll bar from a known total height, and recycles
 * a line of widgets into an endless strip. In the first class, a request that finds cells works
 * out a target from the panel's clip region, moves the content there and then rewrites the
 * selected state of the cells. The other two classes work on their own, and the strip relies on
 * its list staying in the order of the layout.
 */
#include "widgets/waiting/scroll_views.h"

#include <algorithm>

#include "engine/format.h"
#include "engine/scene/component_class.h"
#include "engine/ui/layout.h"
#include "engine/ui/panel.h"

namespace game {
namespace {

const ComponentClass<UIScrollViewEx> kEx;
const ComponentClass<UILoopScrollViewBar> kBar;
const ComponentClass<LoopScrollView> kLoop;

constexpr float kStrength = 6;

}  // namespace

// Null means no grid or a grid without cells; only the former is logged. MoveToCell and Mark use
// the result unchecked, so their callers test it first.
UISuperGrid* UIScrollViewEx::Grid(std::string_view wanted_for) {
  const auto grid = node().GetComponentInChildren<UISuperGrid>();
  if (!grid) LogError(node().Name(), " has no UISuperGrid attached, so it cannot support ", wanted_for);
  return grid && !grid->itemObjList().empty() ? grid.Get() : nullptr;
}

// The panel's correction is added to where the content stands now, so the result is a position and
// not a shift. It is rounded to whole units.
Vec2 UIScrollViewEx::GetInViewMovement(const UIWidget& child) const {
  Vec2 way = Panel().ConstrainOffset(child.BoxIn(node()));
  if (way.Length() > 1) {
    if (CanMoveVertically()) way.x = 0;
    if (CanMoveHorizontally()) way.y = 0;
  }
  const Vec2 place = node().Position().Xy() + way;
  return {std::nearbyint(place.x), std::nearbyint(place.y)};
}

void UIScrollViewEx::MoveTo(Vec2 target, bool withAnim) {
  const Vec3 place = node().Position();
  // The coordinate across the scrolling direction stays as it is, whatever the caller worked out.
  if (CanMoveVertically()) target.x = place.x;
  if (CanMoveHorizontally()) target.y = place.y;
  if (withAnim) {
    SpringTo(Vec3(target), kStrength);
  } else {
    MoveRelative(Vec3(target) - place);
  }
}

void UIScrollViewEx::Mark(int dataIndex) {
  for (const auto& cell : Grid("selection")->itemObjList()) {
    cell->SetSelectedState(cell->nDataIndex == dataIndex);
  }
}

void UIScrollViewEx::MoveToCell(size_t place, bool withAnim) {
  const auto& cells = Grid("selection")->itemObjList();
  MoveTo(GetInViewMovement(*cells[place]->node().GetComponent<UIWidget>()), withAnim);
  Mark(static_cast<int>(place));
}

void UIScrollViewEx::MoveToFirst(bool withAnim) {
  if (Grid("MoveToFirst")) MoveToCell(0, withAnim);
}

void UIScrollViewEx::MoveToEnd(bool withAnim) {
  if (const UISuperGrid* grid = Grid("MoveToEnd")) MoveToCell(grid->itemObjList().size() - 1, withAnim);
}

void UIScrollViewEx::SelectItem(int selectindex, Vec3 offset, bool withAnim) {
  const UISuperGrid* grid = Grid("SelectItem");
  if (!grid) return;
  const auto& cells = grid->itemObjList();
  if (selectindex < 0) return MoveToFirst(false);
  if (static_cast<size_t>(selectindex) >= cells.size()) return MoveToEnd(false);
  const Vec2 place = node().Position().Xy();
  const Vec2 middle = Panel().FinalClipRegion().Centre();
  // With the middle at y -200, the cell at -500 and the content at 100, the target is -200 + 500 +
  // 100 = 400.
  Vec2 target = middle - node().FromWorld(cells[selectindex]->node().WorldPosition()).Xy() + place;
  // No further than where an end comes into sight.
  const Vec2 first = GetInViewMovement(*cells.front()->node().GetComponent<UIWidget>());
  const Vec2 last = GetInViewMovement(*cells.back()->node().GetComponent<UIWidget>());
  target.x = std::clamp(target.x, std::min(first.x, last.x), std::max(first.x, last.x));
  // Upwards the last cell's position is the limit, downwards the first's: from 0 towards 420 with
  // last.y at 300 gives 300. The offset is added after this and may pass the limit.
  target.y = target.y > place.y ? std::min(target.y, last.y) : std::max(target.y, first.y);
  MoveTo(target + offset.Xy(), withAnim);
  Mark(selectindex);
}

void UILoopScrollViewBar::UpdateScrollbars() {
  if (!verticalScrollBar || BoundsY <= 0) return;
  // Taken once, because Bounds() covers just the cells that exist and would shift as they are
  // reused.
  if (!boundsMax_) boundsMax_ = Bounds().Top();
  const Rect view = Panel().FinalClipRegion();
  // With the upper end at 0, BoundsY 1000 and a view from -500 to -100, 100 is hidden above and
  // 500 below; with the view's 400 that makes 1000.
  UIScrollView::UpdateScrollbars(verticalScrollBar, *boundsMax_ - view.Top(),
                                 view.y - (*boundsMax_ - BoundsY), BoundsY, view.height, false);
}

void LoopScrollView::SetItems(const std::vector<Ref<Node>>& items) {
  itemList_.clear();
  for (const Ref<Node>& item : items) {
    item->SetName(Format("{0}_{1:D3}", perfix, itemList_.size()));
    itemList_.push_back(item->GetComponent<UIWidget>());
  }
}

void LoopScrollView::OnLateUpdate() {
  const auto grid = node().GetComponent<UIGrid>();
  if (itemList_.size() < 2 || !grid) return;
  const bool first = itemList_.front()->IsVisible(), last = itemList_.back()->IsVisible();
  // With both ends in sight, or neither, there is no side to fill. Otherwise one widget changes
  // ends per frame.
  if (first == last) return;
  const Vec3 step = grid->arrangement == UIGrid::Arrangement::Horizontal ? Vec3(grid->cellWidth, 0)
                                                                         : Vec3(0, -grid->cellHeight);
  if (first) {
    // With cells 100 wide and the front at 0, the back widget goes to -100. The rotation then
    // makes it the front, so list order and positions still agree.
    itemList_.back()->node().SetPosition(itemList_.front()->node().Position() - step);
    std::rotate(itemList_.begin(), itemList_.end() - 1, itemList_.end());
  } else {
    itemList_.front()->node().SetPosition(itemList_.back()->node().Position() + step);
    std::rotate(itemList_.begin(), itemList_.begin() + 1, itemList_.end());
  }
}

}  // namespace game

/*
 * Lays cells along a line that wraps around, and turns it by drags, clicks and steps. One number,
 * curMoveValue_, says how far the line has turned; a cell's phase is that number plus its
 * CenterOffSet, and the cell at phase 0.5 stands in the middle. Cells pass their input to the
 * controller, which either jumps to a value at once or springs there over several updates. A
 * spring changes center_ when it starts, but SetSelectState() tells the cells only at the next
 * jump, which is also how a spring ends.
 */
#include "widgets/lists/scroll_loop.h"

#include "engine/animation/curve.h"
#include "engine/scene/world.h"
#include "engine/ui/play_sound.h"

namespace game {
namespace {

const ComponentClass<UIScrollLoopItemCtrlBase> kScrollLoopItemClass;
const ComponentClass<UIScrollLoopCtrl, &UIScrollLoopCtrl::OnLeftBtnClick, &UIScrollLoopCtrl::OnRightBtnClick>
    kScrollLoopClass;

// From -0.5 to 0.5; cells crowd at the ends.
float PlaceOnLoop(float phase) {
  // Only the fraction counts, so -0.1 and 0.9 are the same place. A phase of 0.5 gives 0, the
  // middle, and 0.25 gives 0.15625 - 0.5 = -0.34375.
  const float t = phase - std::floor(phase);
  return t * t * (3 - 2 * t) - 0.5f;
}

// Cells grow from the ends of the line towards `peak_at`.
float ScaleOnLoop(float phase, float peak_at, float peak) {
  constexpr float kSmallest = 0.3f, kSlope = 1.4f;
  static AnimationCurve curve;
  curve.keys = {{0, kSmallest, kSlope, kSlope}, {peak_at, peak, kSlope, kSlope}};
  // The remainder folds the phase around the peak: with `peak_at` 0.5, both 0.25 and 0.75 are read
  // at 0.25. With 0 it would be NaN, hence the constant size.
  return peak_at > 0 ? curve.Evaluate(std::abs(std::remainder(phase, 2 * peak_at))) : peak;
}

}  // namespace

void UIScrollLoopItemCtrlBase::UpdateItem(float posValue, float scaleValue) {
  node().SetPosition({posValue, 0, 0});
  node().SetScale({scaleValue, scaleValue, 1});
}

void UIScrollLoopItemCtrlBase::OnDrag(Vec2 delta) {
  if (scrollCtrl) scrollCtrl->OnDragScrollStart(delta);
}

void UIScrollLoopItemCtrlBase::OnDragEnd() {
  if (scrollCtrl) scrollCtrl->OnDragScrollEnd();
}

void UIScrollLoopItemCtrlBase::OnClick() {
  if (!scrollCtrl) return;
  SoundClick(node(), kTapSound);
  scrollCtrl->SetTargetItemIndex(*this);
}

void UIScrollLoopCtrl::ClearObjList() {
  DestroyCells(cells_);
  stacked_.clear();
  center_ = marked_ = nullptr;
  springing_ = false;
}

void UIScrollLoopCtrl::Fill(const std::vector<CellData>& entries, Node& sample, int centerIndex) {
  ClearObjList();
  sample.SetActive(false);
  for (const CellData& entry : entries) {
    Cell& cell = CopyCell<Cell>(sample, node(), Join(cells_.size()));
    // The cell knows its controller before SetDataInfo() runs, but gets OffsetIndex and
    // CenterOffSet only from SetItemListPos() below.
    cell.scrollCtrl = this;
    cells_.push_back(&cell);
    cell.SetDataInfo(entry);
  }
  stacked_ = cells_;
  SetItemListPos(centerIndex);
}

void UIScrollLoopCtrl::SetItemListPos(int centerIndex) {
  const int count = static_cast<int>(cells_.size()), middle = (count - 1) / 2;
  if (count == 0) return;
  disFactor_ = std::nearbyint(10000.0f / static_cast<float>(count)) * 0.0001f;
  for (int i = 0; i < count; ++i) {
    cells_[i]->OffsetIndex = i;
    // Five cells get -0.4, -0.2, 0, 0.2 and 0.4; four get -0.5, -0.25, 0 and 0.25.
    cells_[i]->CenterOffSet = disFactor_ * static_cast<float>(i - (count - 1) + middle);
    cells_[i]->SetSelectState(false);
  }
  center_ = cells_[centerIndex >= 0 && centerIndex < count ? centerIndex : middle];
  marked_ = nullptr;
  // Brings the chosen cell to phase 0.5. It is marked anew, since marked_ was emptied above.
  JumpTo(0.5f - center_->CenterOffSet);
}

void UIScrollLoopCtrl::UpdateLoopCtrl(float value) {
  const float length = cellWidth * static_cast<float>(cells_.size());
  for (const Ref<Cell>& cell : cells_) {
    const float phase = value + cell->CenterOffSet;
    cell->UpdateItem(PlaceOnLoop(phase) * length, ScaleOnLoop(phase, scaleBack, scaleFront));
  }
  StackCells();
}

// Larger cells lie on top.
void UIScrollLoopCtrl::StackCells() {
  const auto scale = [](const Ref<Cell>& cell) { return cell->node().Scale().x; };
  if (std::ranges::is_sorted(stacked_, {}, scale)) return;
  std::ranges::sort(stacked_, {}, scale);
  const int last = static_cast<int>(node().Children().size()) - 1;
  // Each goes to the end in turn, smallest first, so the largest finishes last.
  for (const Ref<Cell>& cell : stacked_) cell->node().SetSiblingIndex(last);
}

void UIScrollLoopCtrl::MarkCenter() {
  if (marked_ == center_) return;
  if (marked_) marked_->SetSelectState(false);
  marked_ = center_;
  if (center_) center_->SetSelectState(true);
}

void UIScrollLoopCtrl::JumpTo(float value) {
  springing_ = false;
  curMoveValue_ = value;
  UpdateLoopCtrl(value);
  MarkCenter();
}

void UIScrollLoopCtrl::SpringTo(float value, Cell& center) {
  center_ = &center;
  // From here on curMoveValue_ is the goal, while OnUpdate() draws the values on the way to it.
  startMoveValue_ = std::exchange(curMoveValue_, value);
  springTimer_ = 0;
  springing_ = true;
}

void UIScrollLoopCtrl::OnUpdate() {
  if (!springing_) return;
  springTimer_ += world().Clock().delta;
  // Lands exactly on the goal and marks the choice. With a duration of 0 this returns before the
  // division.
  if (springTimer_ >= springDuration) return JumpTo(curMoveValue_);
  UpdateLoopCtrl(Lerp(startMoveValue_, curMoveValue_, springTimer_ / springDuration));
}

void UIScrollLoopCtrl::OnDragScrollStart(Vec2 delta) {
  if (delta.x != 0) JumpTo(curMoveValue_ + delta.x * moveFactor);
}

// The way is measured around the loop, so that a cell just beyond its seam counts as near.
void UIScrollLoopCtrl::OnDragScrollEnd() {
  if (cells_.empty()) return;
  const auto way = [this](const Ref<Cell>& cell) {
    return std::remainder(0.5f - cell->CenterOffSet - curMoveValue_, 1.0f);
  };
  const Ref<Cell> nearest =
      std::ranges::min(cells_, {}, [&](const Ref<Cell>& cell) { return std::abs(way(cell)); });
  // With five cells and a value of 0.62, the second cell (-0.2) needs 0.7 and is nearest, so the
  // line turns by 0.08.
  SpringTo(curMoveValue_ + way(nearest), *nearest);
}

void UIScrollLoopCtrl::SetTargetItemIndex(Cell& cell) {
  if (springing_ || !center_ || center_ == &cell) return;
  const float phase = curMoveValue_ + cell.CenterOffSet;
  // The turn is at most half the loop. With five cells and a value of 0.5, the last cell is at
  // phase 0.9, so the goal is 0.1.
  SpringTo(curMoveValue_ + 0.5f - (phase - std::floor(phase)), cell);
}

void UIScrollLoopCtrl::Step(int by) {
  const int count = static_cast<int>(cells_.size());
  // Adding `count` keeps the index from going negative: from 0, a step of -1 among five gives 4.
  if (center_) SetTargetItemIndex(*cells_[(center_->OffsetIndex + by + count) % count]);
}

}  // namespace game

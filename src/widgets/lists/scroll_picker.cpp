/*
 * Lines up cells at a fixed pitch and moves them so that the selected one comes to rest on the
 * node's origin. Every movement goes through PlaceAround(), which derives all places from that of
 * the selected cell. Drags shift this place and may change the selection on the way; releasing or
 * clicking starts a spring, which OnUpdate() runs down to 0.
 */
#include "widgets/lists/scroll_picker.h"

#include "engine/scene/world.h"
#include "engine/ui/play_sound.h"

namespace game {

static const ComponentClass<UIScrollPickerItemCtrlBase> kScrollPickerItemClass;
static const ComponentClass<UIScrollPickerCtrl> kScrollPickerClass;

void UIScrollPickerItemCtrlBase::OnItemClicked() {
  if (!ctrl) return;
  SoundClick(node(), kTapSound);
  ctrl->Select(mIndex, true);
}

void UIScrollPickerItemCtrlBase::OnDragStart() {
  if (ctrl) ctrl->OnDragStart();
}

void UIScrollPickerItemCtrlBase::OnDrag(Vec2 delta) {
  if (ctrl) ctrl->OnDrag(delta);
}

void UIScrollPickerItemCtrlBase::OnDragEnd() {
  if (ctrl) ctrl->OnDragEnd();
}

void UIScrollPickerCtrl::ClearObjList() {
  DestroyCells(cells_);
  infos_.clear();
  springing_ = false;
}

void UIScrollPickerCtrl::Fill(std::vector<CellData> entries, Node& sample, int selectedIndex) {
  ClearObjList();
  sample.SetActive(false);
  for (CellData& entry : entries) infos_.push_back({static_cast<int>(infos_.size()), std::move(entry)});
  for (const UIScrollPickerItemInfo& info : infos_) {
    Cell& cell = CopyCell<Cell>(sample, node(), Join(info.mIndex));
    cell.ctrl = this;
    cell.mIndex = info.mIndex;
    cells_.push_back(&cell);
    cell.SetInfo(info);
  }
  curSelectIndex_ = 0;
  Select(selectedIndex, false);
}

void UIScrollPickerCtrl::Select(int index, bool moveTo) {
  if (cells_.empty()) return;
  // An index beyond the list becomes the first or last. The check for an empty list has to come
  // first, as the upper limit would be -1.
  curSelectIndex_ = std::clamp(index, 0, static_cast<int>(cells_.size()) - 1);
  springing_ = false;
  moveTo ? StartSpring(cells_[curSelectIndex_]->node().Position()) : Reposition();
}

void UIScrollPickerCtrl::StartSpring(Vec3 position) {
  spring_from_ = Along(position);
  springTimer_ = 0;
  springing_ = true;
}

void UIScrollPickerCtrl::PlaceAround(float selected_at) {
  const float reach = SCALE_POS_FACTOR * CellSize();
  for (const Ref<Cell>& cell : cells_) {
    // With a pitch of 110 and the selected cell at -30, the next one is at 80.
    const float at = selected_at + static_cast<float>(cell->mIndex - curSelectIndex_) * Pitch();
    cell->node().SetPosition(IsVertical() ? Vec3(0, -at) : Vec3(at, 0));
    // At half the reach, a pickedItemScale of 1.5 gives 1.25. Without a cell size there is no
    // reach to divide by.
    cell->node().SetScale(reach > 0 ? Lerp(pickedItemScale, 1, std::abs(at) / reach) : 1);
  }
}

void UIScrollPickerCtrl::OnDrag(Vec2 delta) {
  if (cells_.empty()) return;
  const auto at = [this](const Ref<Cell>& cell) { return Along(cell->node().Position()); };
  // The first cell can't pass the origin forwards, nor the last one backwards: with the first at
  // 0, a drag of 30 becomes 0.
  const float way = std::max(std::min(Along(Vec3(delta)), -at(cells_.front())), -at(cells_.back()));
  PlaceAround(at(cells_[curSelectIndex_]) + way);
  const Ref<Cell> nearest =
      std::ranges::min(cells_, {}, [&](const Ref<Cell>& cell) { return std::abs(at(cell)); });
  // In the gap between two cells neither is near enough, and the old choice stays. With a size of
  // 100, a cell must come nearer than 50.
  if (nearest->mIndex == curSelectIndex_ || std::abs(at(nearest)) >= SCALE_POS_FACTOR * CellSize()) return;
  curSelectIndex_ = nearest->mIndex;
  LogInfo("seleced item changed: Cur = ", curSelectIndex_);
  OnScrollPickerSelectChanged{on_change_}(*nearest, curSelectIndex_);  // a copy, since it may fill anew
}

void UIScrollPickerCtrl::OnUpdate() {
  constexpr float kLongestStep = 0.05f;
  if (testBtn) {
    testBtn = false;
    Set<std::string>({"a0", "a1", "a2", "a3", "a4", "a5"}, testItemPrefab, 0);
  }
  if (!springing_) return;
  // A slow frame counts as 0.05 s at most, so that it can't swallow the whole spring.
  springTimer_ += std::min(world().Clock().delta, kLongestStep);
  springing_ = springTimer_ < springDuration;
  // The last update places the cell at exactly 0, and a duration of 0 never reaches the division.
  PlaceAround(springing_ ? spring_from_ * (1 - springTimer_ / springDuration) : 0);
}

}  // namespace game

/*
 * Keeps one record per item and hands the whole list to the grid after a change. InitList has to
 * come first, as it stores the template that every later Update passes on. The selection is held
 * twice, as selectedInfoIndex_ and as a flag in the record, which a cell reads when its data is
 * set; the methods here change both together. Scrolling by moveOffset runs apart from this, in
 * OnUpdate.
 */
#include "widgets/waiting/super_list.h"

#include "engine/scene/component_class.h"

namespace game {

static const ComponentClass<UISuperList> kList;
static const ComponentClass<UISuperListItemCtrl> kItem;

void UISuperList::InitList(const CellTemplate& cell, Ref<Node> handle, std::string_view clickFunc) {
  item_ = cell.node;
  SetCallBackFunction(handle, clickFunc);
}

void UISuperList::Update(bool bResetPos) {
  SetInfoList(infoList_, item_, {.varyH = varySize, .bResetPos = bResetPos});
}

void UISuperList::CreateList(int count) {
  // A count of zero or less leaves the list empty. The records are new, so none is flagged as
  // selected.
  infoList_.clear();
  while (infoCount() < count) infoList_.push_back(MakeShared<UISuperListItemInfo>());
  selectedInfoIndex_ = -1;
  Update(true);
}

void UISuperList::ClearList() {
  infoList_.clear();
  selectedInfoIndex_ = -1;
  ClearObjList();
}

void UISuperList::AddItem() {
  infoList_.push_back(MakeShared<UISuperListItemInfo>());
  Update(false);
}

void UISuperList::RemoveItem(int infoIndex) {
  if (infoIndex < 0 || infoIndex >= infoCount()) {
    LogError("UISuperList:RemoveItem infoIndex(", infoIndex, ") >= infoCount(", infoCount(), ")");
    return;
  }
  infoList_.erase(infoList_.begin() + infoIndex);
  // The order matters: once this has set -1, the next test cannot hold. With 5 selected, removing
  // 2 makes it 4, and removing 5 leaves nothing selected.
  if (infoIndex == selectedInfoIndex_) selectedInfoIndex_ = -1;
  if (infoIndex < selectedInfoIndex_) --selectedInfoIndex_;
  Update(false);
}

void UISuperList::SetMoveSpeed(float speed) {
  // 5 becomes 20 and -5 becomes -20, while 0 is stored as it is. OnUpdate applies the same minimum
  // again.
  moveSpeed_ = speed == 0 ? 0 : std::copysign(std::max(std::abs(speed), MOVESPEED_MIN), speed);
}

// The direction is that of the way that is left, so that a speed of the other sign cannot run away.
void UISuperList::OnUpdate() {
  if (!isMoving) return;
  // An offset of 50 at speed 20 goes in steps of 20, 20 and 10. The last step is exactly what is
  // left, so the comparison with 0 below is met.
  const float length = std::min(std::max(std::abs(moveSpeed_), MOVESPEED_MIN), std::abs(moveOffset));
  const float step = std::copysign(length, moveOffset);
  const bool has_room = isHorizontally ? (step > 0 ? CheckMoveRight() : CheckMoveLeft())
                                       : (step > 0 ? CheckMoveDown() : CheckMoveUp());
  if (has_room) scrollview()->MoveRelative(isHorizontally ? Vec3(step, 0) : Vec3(0, step));
  // Counted down even when there was no room to move, so the movement ends at the edge too.
  moveOffset -= step;
  if (moveOffset != 0) return;
  isMoving = false;
  moveSpeed_ = 0;
  if (scrollview()) scrollview()->RestrictWithinBounds(false);
}

int UISuperList::SelectItem(int infoIndex) {
  if (infoList_.empty()) return -1;
  infoIndex = std::clamp(infoIndex, 0, infoCount() - 1);
  // Cleared before the new flag is set, so that choosing the same item again leaves it selected.
  if (selectedInfoIndex_ >= 0) infoList_[selectedInfoIndex_]->isSelected = false;
  selectedInfoIndex_ = infoIndex;
  infoList_[infoIndex]->isSelected = true;
  UISuperGrid::SelectItem(infoIndex);
  return infoIndex;
}

}  // namespace game

/*
 * Shows a long list through a fixed number of cells that travel over the slots in
 * circlePositionList. MoveUp and MoveDown begin a step, OnUpdate carries the cells to their new
 * slots, and at the end of a step a cell from one end of `items_` can go to the other with the
 * next entry. `items_` stays in the order of the slots, on which all of this depends. ScrollTo
 * repeats such steps until its item is in focus.
 */
#include "widgets/lists/circle_scroll_loop.h"

#include "engine/animation/easing.h"
#include "engine/scene/world.h"

namespace game {

static const ComponentClass<UICircleScrollLoopItemBase> kCircleItemClass;
static const ComponentClass<UICircleScrollLoopCtrl, &UICircleScrollLoopCtrl::MoveUp,
                            &UICircleScrollLoopCtrl::MoveDown>
    kCircleLoopClass;

void UICircleScrollLoopItemBase::OnWake() { MakeTouchable(node()); }

// This works on the alpha and not on the node, so a cell without an entry is unseen but still
// keeps its slot and moves along.
void UICircleScrollLoopItemBase::SetActive(bool shown) {
  if (!widget) widget = node().GetComponent<UIWidget>();
  if (widget) widget->SetAlpha(shown ? 1 : 0);
}

void UICircleScrollLoopCtrl::ClearObjList() {
  DestroyCells(items_);
  // This also ends a step under way; otherwise OnUpdate would go on moving the destroyed cells.
  step_ = 0;
  scrollItem_ = nullptr;
  scrollCallback_ = {};
}

void UICircleScrollLoopCtrl::Fill(std::vector<CellData> entries, Node& sample, int startPosindex) {
  ClearObjList();
  itemDataList_.clear();
  for (CellData& entry : entries) itemDataList_.push_back({std::move(entry), DataCount(), false, {}});
  // The number of cells doesn't depend on the entries. With fewer entries, SetData makes the
  // remaining cells transparent.
  for (int i = 0; i < ItemCount; ++i) {
    Item& item = CopyCell<Item>(sample, node(), "");
    item.scrollCtrl = this;
    items_.push_back(&item);
    PutOnSlot(item, startPosindex + i);
    SetData(i, i);
  }
}

void UICircleScrollLoopCtrl::SetData(int objIndex, int dataIndex) {
  Item& item = *items_.at(objIndex);
  const bool exists = dataIndex >= 0 && dataIndex < DataCount();
  item.SetActive(exists);
  // A cell without an entry keeps its old index, which is why GetLastDataIndex looks only at
  // active cells.
  if (!exists) return;
  item.node().SetName(Join(dataIndex));
  item.CurDataIndex = dataIndex;
  item.SetInfo(itemDataList_[dataIndex]);
}

Ref<Node> UICircleScrollLoopCtrl::SlotOf(const Item& item) const {
  const int slot = item.CurrentPositionIndex;
  return slot >= 0 && slot < std::ssize(circlePositionList) ? circlePositionList[slot] : nullptr;
}

// An item beyond the slots waits unseen on the last one.
void UICircleScrollLoopCtrl::PutOnSlot(Item& item, int slot) {
  item.CurrentPositionIndex = slot;
  item.node().SetActive(static_cast<bool>(SlotOf(item)));
  if (circlePositionList.empty()) return;
  const Node& place = SlotOf(item) ? *SlotOf(item) : *circlePositionList.back();
  item.node().SetPosition(place.Position());
  item.node().SetScale(place.Scale());
}

bool UICircleScrollLoopCtrl::FocusShows(int dataIndex) const {
  const Ref<Item> focus = GetItem(kFocusSlot);
  return focus && focus->CurDataIndex == dataIndex;
}

void UICircleScrollLoopCtrl::MoveUp() {
  if (!isMove() && !items_.empty() && CanMoveUp()) BeginStep(-1);
}

void UICircleScrollLoopCtrl::MoveDown() {
  if (isMove() || items_.empty() || !CanMoveDown()) return;
  // The last cell is about to be used again at the front, so it vanishes before the step. SetData
  // shows it again there if it has an entry.
  items_.back()->SetActive(false);
  BeginStep(1);
}

void UICircleScrollLoopCtrl::BeginStep(int step) {
  step_ = step;
  step_time_ = 0;
  for (const Ref<Item>& item : items_) {
    // The slot numbers change at once and the positions follow in OnUpdate. During a step,
    // CurrentPositionIndex therefore already tells where a cell is going.
    item->CurrentPositionIndex += step;
    item->from_position_ = item->node().Position();
    item->from_scale_ = item->node().Scale();
    item->node().SetActive(static_cast<bool>(SlotOf(*item)));
  }
}

void UICircleScrollLoopCtrl::OnUpdate() {
  constexpr float kStepSeconds = 0.4f;
  if (!isMove()) return;
  step_time_ += world().Clock().real_delta;
  // The limit makes a long frame end exactly on the slot and not beyond it.
  const float done = std::min(step_time_ / kStepSeconds, 1.0f);
  for (const Ref<Item>& item : items_) {
    const Ref<Node> slot = SlotOf(*item);
    if (!slot) continue;
    item->node().SetPosition(Lerp(item->from_position_, slot->Position(), Ease(Easing::EaseOut, done)));
    item->node().SetScale(Lerp(item->from_scale_, slot->Scale(), done));
  }
  if (done < 1) return;
  // The step is cleared first, since FollowRequest below may begin the next one. After a step up,
  // the first cell goes to the end only if it has left slot 0. If it started on slot 1, it is now
  // on 0 and stays.
  if (std::exchange(step_, 0) > 0) {
    MoveLastToFirst();
  } else if (items_.front()->CurrentPositionIndex < 0) {
    MoveFirstToEnd();
  }
  FollowRequest();
}

void UICircleScrollLoopCtrl::MoveLastToFirst() {
  // Both numbers come from the cell that is first now, so they have to be read before the
  // rotation.
  const int slot = items_.front()->CurrentPositionIndex - 1, entry = items_.front()->CurDataIndex - 1;
  std::ranges::rotate(items_, items_.end() - 1);
  PutOnSlot(*items_.front(), slot);
  SetData(0, entry);
}

void UICircleScrollLoopCtrl::MoveFirstToEnd() {
  const int slot = items_.back()->CurrentPositionIndex + 1, entry = GetLastDataIndex() + 1;
  std::ranges::rotate(items_, items_.begin() + 1);
  PutOnSlot(*items_.back(), slot);
  SetData(static_cast<int>(items_.size()) - 1, entry);
}

void UICircleScrollLoopCtrl::ScrollTo(Item& item, Callback<> callback) {
  // A new request replaces an earlier one, whose callback is then dropped. During a step it waits
  // for the end of OnUpdate.
  scrollItem_ = &item;
  scrollCallback_ = std::move(callback);
  if (!isMove()) FollowRequest();
}

void UICircleScrollLoopCtrl::FollowRequest() {
  if (!scrollItem_) return;
  const int slot = GetItemIndex(*scrollItem_);
  if (slot == 0) MoveDown();
  if (slot > kFocusSlot) MoveUp();
  // A step that has begun brings control back here when it ends. If none began, the item has
  // arrived or can't get nearer, and the request is over.
  if (isMove()) return;
  scrollItem_ = nullptr;
  // The request is cleared before the call, so the callback may itself ask for another scroll.
  const Callback<> arrived = std::exchange(scrollCallback_, {});
  if (slot == kFocusSlot) arrived();
}

int UICircleScrollLoopCtrl::GetItemIndex(const Item& item) const {
  // An item of another list or one being destroyed gives -1, for which FollowRequest neither moves
  // nor calls back.
  return item.scrollCtrl.Get() == this && !item.node().Dying() ? item.CurrentPositionIndex : -1;
}

Ref<UICircleScrollLoopItemBase> UICircleScrollLoopCtrl::GetItem(int slot) const {
  for (const Ref<Item>& item : items_) {
    if (item->CurrentPositionIndex == slot) return item;
  }
  return nullptr;
}

int UICircleScrollLoopCtrl::GetLastDataIndex() const {
  const auto shown =
      std::find_if(items_.rbegin(), items_.rend(), [](const auto& item) { return item->IsActive(); });
  return shown == items_.rend() ? 0 : (*shown)->CurDataIndex;
}

}  // namespace game

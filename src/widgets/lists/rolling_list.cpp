/*
 * Rolls a fixed set of rows upwards and reuses the one that leaves at the top as the new last row.
 * SetList() decides whether the entries overflow the area and Reposition() puts the rows at their
 * start; OnUpdate() then calls Roll() while rolling is enabled. The entry on top is counted
 * separately from the rows, so any number of entries can pass through.
 */
#include "widgets/lists/rolling_list.h"

#include "framework/anim/capped_time.h"

namespace game {

static const ComponentClass<UICirculationRollingListItemBase> kRollingRowClass;
static const ComponentClass<UICirculationRollingList> kRollingListClass;

void UICirculationRollingListItemBase::SetData(int dataIndex, const CellData& /*dataList*/) {
  LogInfo("UICirculationRollingListItemBase.SetData: dataIndex = ", dataIndex);
}

void UICirculationRollingList::SetList(int dataCount, CellData dataList) {
  if (itemArray.empty()) {
    for (Row* row : node().GetComponentsInChildren<Row>(Inactive::Include)) itemArray.push_back(row);
  }
  dataCount_ = static_cast<size_t>(std::max(dataCount, 0));
  dataList_ = std::move(dataList);
  top_entry_ = 0;
  // The last row needs no gap: an area of 100 with rows of 20 and gaps of 5 fits 105 / 25, thus 4
  // rows, and a fifth entry overflows.
  overflows_ = dataCount > 0 && Pitch() > 0 && TruncTo<int>((rollAreaHeight + itemGap) / Pitch()) < dataCount;
  enableRoll_ = overflows_;
  rest_ = rests;
  Reposition();
}

void UICirculationRollingList::Renew(int dataCount, CellData dataList, int added) {
  // Entry 3 becomes 5 after 2 additions. At 0 the list stays at its beginning and shows the new
  // ones.
  const size_t top = top_entry_ > 0 ? top_entry_ + static_cast<size_t>(std::max(added, 0)) : 0;
  SetList(dataCount, std::move(dataList));
  if (!overflows_) return;
  top_entry_ = top % dataCount_;
  Reposition();
}

void UICirculationRollingList::Reposition() {
  rollItemList_ = itemArray;
  for (size_t i = 0; i < rollItemList_.size(); ++i) {
    Node& row = rollItemList_[i]->node();
    const float y = (rollAreaHeight - itemHeight) / 2 - static_cast<float>(i) * Pitch();
    row.SetPosition({row.Position().x, y, row.Position().z});
    row.SetActive(overflows_ || i < dataCount_);
    if (row.IsActive()) rollItemList_[i]->SetData(EntryOf(i), dataList_);
  }
}

void UICirculationRollingList::OnUpdate() {
  if (reposition) {
    reposition = false;
    Reposition();
  } else if (enableRoll_ && !rollItemList_.empty()) {
    Roll();
  }
}

void UICirculationRollingList::Roll() {
  if (rest_ > 0) {
    rest_ -= CappedDelta();
    return;
  }
  const Vec3 way = {0, CappedDelta() * rollSpeed};
  for (const Ref<Row>& row : rollItemList_) row->node().SetPosition(row->node().Position() + way);
  const Ref<Row> top = rollItemList_.front();
  if (top->node().Position().y < (rollAreaHeight + itemHeight) / 2) return;
  if (rests > 0) {  // exactly there
    // In that same area the limit is 60: a top row at 61 gives -4, which lifts the rows by 4 and
    // puts the next one at 40, its starting place.
    const Vec3 beyond = {0, top->node().Position().y - (rollAreaHeight + itemHeight) / 2 - itemGap};
    for (const Ref<Row>& row : rollItemList_) row->node().SetPosition(row->node().Position() - beyond);
    rest_ = rests;
  }
  top->node().SetPosition(rollItemList_.back()->node().Position() - Vec3(0, Pitch()));
  std::ranges::rotate(rollItemList_, rollItemList_.begin() + 1);
  // Must advance before EntryOf() picks the entry for the new last row.
  top_entry_ = (top_entry_ + 1) % dataCount_;
  top->SetData(EntryOf(rollItemList_.size() - 1), dataList_);
}

}  // namespace game

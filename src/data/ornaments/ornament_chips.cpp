/*
 * Keeps the player's stacks of chips and works out from them what can be composed. A full list
 * replaces the store, while an update removes, appends or patches stacks by key; both end by
 * publishing. OrnementCanComposite then goes from the stacks to the ornaments they belong to,
 * keeps those with enough chips, and lights or clears the red dot.
 */
#include "data/dots/dots.h"
#include "data/lists.h"
#include "data/missing_rows.h"
#include "data/ornaments/ornament_data_center.h"
#include "data/ornaments/ornament_rules.h"
#include "data/publish.h"
#include "data_types/ORNAMENTCHIPS_INFO.h"
#include "enums/red_points.h"
#include "framework/ui_context.h"
#include "tables/by_column.h"
#include "tables/rows/ornaments.h"

namespace game {
namespace {

// Returned by reference, so that changes through it reach the shared state.
auto& OwnedChips() { return OrnamentDataCenter::State().ornamentsChipLst; }

}  // namespace

void OrnamentDataCenter::SetOrnamentChipsData(const GC_Get_OrnamentsChipInfo_List_Msg& msg) {
  std::vector<Shared<OrnamentChipsDataInfo>> stacks;
  // Built aside first, so that the store changes in a single step.
  for (const auto& record : ItemsOf(msg.updateOrnamentsChipList)) stacks.push_back(MakeChips(record));
  OwnedChips().Replace(std::move(stacks));
  Publish(EmDataType::ORNAMENTCHIPS_INFO);
}

void OrnamentDataCenter::UpdateOrnamentChipsData(const GC_UpDate_OrnamentsChipInfo_List_Msg& msg) {
  for (const auto& record : ItemsOf(msg.updateOrnamentsChipList)) {
    // One status holds for the whole message, so every record in it takes the same branch. A
    // removal needs only the key.
    if (msg.statusType == UpdateDelete) OwnedChips().Remove(record->key);
    if (msg.statusType == UpdateAdd) OwnedChips().Append(MakeChips(record));
    // Only the record is exchanged. The row stays as it was found by MakeChips, so a stack must
    // keep its code for as long as it lives.
    if (msg.statusType == UpdateModify)
      OwnedChips().Patch(record->key,
                         [&](OrnamentChipsDataInfo& stack) { stack.OrnamentChipsInfo = record; });
  }
  Publish(EmDataType::ORNAMENTCHIPS_INFO);
}

Shared<OrnamentChipsDataInfo> OrnamentDataCenter::MakeChips(const Shared<OrnamentsChipInfo>& record) {
  auto stack = MakeShared<OrnamentChipsDataInfo>();
  stack->OrnamentChipsInfo = record;
  stack->ornamentsTempVO = OrnamentsTemplateVODataCenter::GetTemplateVO(record->code, false);
  // A stack without a row is kept. GetOrnamentChipCount still counts it by its code, but
  // GetOrnamentChipsInBag and GetComposableOrnaments pass it over. The miss is logged once per
  // code.
  if (!stack->ornamentsTempVO && IsFirstMiss(OrnamentsTemplateVO::table, record->code))
    LogError("客户端饰品碎片表里没有服务器发过来的ID = ", record->code, "的饰品碎片");
  return stack;
}

int32_t OrnamentDataCenter::GetOrnamentChipCount(int32_t id) {
  int32_t count = 0;
  for (const auto& stack : OwnedChips()) {
    // Several stacks may hold the same code, and their counts add up: 3 and 4 give 7.
    if (stack->OrnamentChipsInfo->code == id) count += stack->OrnamentChipsInfo->count;
  }
  return count;
}

Shared<OrnamentChipsDataInfo> OrnamentDataCenter::GetOrnamentChipsInBag(int32_t id) {
  return OwnedChips().FindIf(
      [=](const auto& stack) { return stack.ornamentsTempVO && stack.ornamentsTempVO->ornamentsID == id; });
}

bool OrnamentDataCenter::IsOrnmentChipsEnough(const OrnamentsTemplateVO& ornament) {
  // A `stack` below 1 asks for no chips, so such an ornament passes without a look at the bag.
  // Otherwise one complete set is enough.
  return ornament.stack < 1 || ornaments::CompleteSets(ornament) > 0;
}

// Those of which the player has a chip, and the basic ones, which are always there.
std::vector<const OrnamentsTemplateVO*> OrnamentDataCenter::GetComposableOrnaments() {
  std::vector<const OrnamentsTemplateVO*> rows;
  const auto offer = [&](Ptr<const OrnamentsTemplateVO> row) {
    // Drops missing rows and repeats. Two stacks can lead to the same ornament, and a basic one
    // may already be in the list; rows are compared by address.
    if (row && !Contains(rows, &*row)) rows.push_back(&*row);
  };
  for (const auto& stack : OwnedChips()) {
    // Whole-number division turns a chip id into the id of its ornament, so all chip ids within
    // one block of kChipIdsPerOrnament lead to the same row.
    if (stack->ornamentsTempVO)
      offer(RowLoggedOnce<OrnamentsTemplateVO>(stack->ornamentsTempVO->ornamentsID /
                                               OrnamentDataCenter::kChipIdsPerOrnament));
  }
  for (const OrnamentsTemplateVO* row : AllBy<&OrnamentsTemplateVO::basis>(1)) offer(row);
  return rows;
}

// Lights the dot of what can be composed, or puts it out.
void OrnementCanComposite() {
  const auto ids = MakeShared<List<Value>>();
  for (const OrnamentsTemplateVO* row : OrnamentDataCenter::GetComposableOrnaments()) {
    if (OrnamentDataCenter::IsOrnmentChipsEnough(*row)) ids->push_back(row->ornamentsID);
  }
  // Nothing to compose puts the dot out; an empty list is never dispatched.
  if (ids->empty()) return ClearDot(EmRedPointType::OrnementCanComposite);
  UiContext::Current().redPoints.eventDispatcher.DispatchEvent(DotKey(EmRedPointType::OrnementCanComposite),
                                                               MakePayload(1, ids));
}

}  // namespace game

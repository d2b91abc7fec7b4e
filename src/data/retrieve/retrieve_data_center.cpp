/*
 * Holds the list of entries picked for splitting, which the screens fill, read and clear through
 * these static methods. Lookups go by item id and take the first match.
 */
#include "data/retrieve/retrieve_data_center.h"

#include "core/lifetime.h"
#include "data/lists.h"
#include "enums/items.h"

namespace game {
namespace {

PerLogin<std::vector<Shared<ItemInfo>>> chooseSplitList;

int32_t IndexInSplitList(int32_t id) {
  return IndexWhere(*chooseSplitList, [&](const auto& entry) { return entry->itemId == id; });
}

}  // namespace

const std::vector<Shared<ItemInfo>>& RetrieveDataCenter::GetSplitList() { return *chooseSplitList; }

void RetrieveDataCenter::AddToSplitList(Shared<ItemInfo> itemInfo) {
  // Has to run before the push, or it would find the new entry itself. Adding fragment 7 with
  // count 10 and later with 25 leaves one entry, at the end, with 25.
  DeleteFromSplitListById(itemInfo);
  chooseSplitList->push_back(std::move(itemInfo));
}

void RetrieveDataCenter::DeleteFromSplitListById(const Shared<ItemInfo>& itemInfo) {
  const auto kind = static_cast<EItemType>(itemInfo->itemType);
  if (kind != EItemType::HeroDebris && kind != EItemType::HeroDebrisNotSingle) return;
  const int32_t index = IndexInSplitList(itemInfo->itemId);
  if (index >= 0) chooseSplitList->erase(chooseSplitList->begin() + index);
}

int32_t RetrieveDataCenter::GetCountFromSplitListById(int32_t itemId) {
  const auto entry = EntryAt(*chooseSplitList, IndexInSplitList(itemId));
  // An id that is not in the list counts as 0.
  return entry ? entry->count : 0;
}

void RetrieveDataCenter::ReleaseSplitList() { chooseSplitList->clear(); }

}  // namespace game

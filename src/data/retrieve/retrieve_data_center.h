#pragma once

#include <cstdint>
#include <vector>

#include "data/items/item_entry.h"

namespace game {

// The heroes and fragments chosen for splitting, kept between the retrieve screens.
class RetrieveDataCenter {
 public:
  static const std::vector<Shared<ItemInfo>>& GetSplitList();
  // Fragments replace their earlier entry; only they can be deleted.
  static void AddToSplitList(Shared<ItemInfo> itemInfo);
  static void DeleteFromSplitListById(const Shared<ItemInfo>& itemInfo);
  static int32_t GetCountFromSplitListById(int32_t itemId);
  static void ReleaseSplitList();
};

}  // namespace game

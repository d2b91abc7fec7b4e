#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// What every shop screen asks about costs and goods. Kinds are EItemType values.
namespace game::ShopUtil {

int64_t GetCostOwnNum(int32_t itemType, int32_t sellId);
int64_t GetItemNum(int32_t itemType, int32_t itemId);

struct GoodsLook {
  std::string_view nameID;
  int32_t grade = 0;
  int32_t picture = 0;
  bool isGoldPurpleHero = false;
};
GoodsLook GetItemInfo(int32_t itemType, int32_t itemID);

}  // namespace game::ShopUtil

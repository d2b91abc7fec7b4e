#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// What every shop screen asks about costs and goods. Kinds are EItemType values.
namespace game::ShopUtil {

// How many the player has: of what a price asks for, and of what is for sale. A kind that shops never take or
// never sell counts as 0.
int64_t GetCostOwnNum(int32_t itemType, int32_t sellId);
int64_t GetItemNum(int32_t itemType, int32_t itemId);

struct GoodsLook {
  std::string_view nameID;
  int32_t grade = 0;
  int32_t picture = 0;
  bool isGoldPurpleHero = false;  // a fragment of an awakened hero, who has a golden frame
};
GoodsLook GetItemInfo(int32_t itemType, int32_t itemID);

}  // namespace game::ShopUtil

#pragma once

#include <span>
#include <vector>

#include "features/shop/public/shop_tabs.h"

namespace game::shop {

std::vector<Ptr<const Shop>> Shops();  // in the order of their tabs

// The shops with a screen of their own. Each has a layout made of the piece `ShopScreen`.
struct ShopScreenRow {
  std::string_view panel;
  std::span<const GoodsShelf> shelves;
};
std::span<const ShopScreenRow> ShopScreens();

}  // namespace game::shop

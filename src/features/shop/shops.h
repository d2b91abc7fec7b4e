#pragma once

#include <span>
#include <vector>

#include "features/shop/public/goods_page.h"

namespace game::shop {

// A tab of the combined shop. One without shelves shows the ShopPage of its number, and is hidden if there is
// none.
struct Shop {
  Tab tab;
  std::string_view name;
  int32_t picture = 0;          // of an image row; 0: the currency
  bool (*is_open)() = nullptr;  // null: always
  std::span<const GoodsShelf> shelves = {};
};

// Adds tabs to the combined shop. A further shop needs no more than a file with its own:
//
//   constexpr GoodsShelf kShelf[] = {{.type = 40, .name = "Shop_Harvest", .currency = EItemType::Honor}};
//   constexpr Shop kShop[] = {{.tab = Tab{20}, .name = "Shop_Harvest", .shelves = kShelf}};
//   const ShopTabs kTab(kShop);
class ShopTabs {
 public:
  explicit ShopTabs(std::span<const Shop> shops);
};
std::vector<Ptr<const Shop>> Shops();  // in the order of their tabs

// The shops with a screen of their own. Each has a layout made of the piece `ShopScreen`.
struct ShopScreenRow {
  std::string_view panel;
  std::span<const GoodsShelf> shelves;
};
std::span<const ShopScreenRow> ShopScreens();

}  // namespace game::shop

#pragma once

#include <span>
#include <string_view>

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

// Adds tabs to the combined shop. A further shop needs no more than a file with its own, beside the screens
// of its topic. Its goods are the rows of `PvPshopTemplateVO` with the shelf's type as their `shopType`; a
// type and a tab are numbers that no other shop has. `GoTo("City/CombineShopPanel,20")` leads there.
//
//   constexpr shop::GoodsShelf kShelf[] = {
//       {.type = 40, .name = "Harvest_Shop", .currency = EItemType::Honor}};
//   constexpr shop::Shop kShop[] = {{.tab = shop::Tab{20}, .name = "Harvest_Shop", .shelves = kShelf}};
//   const shop::ShopTabs kTab(kShop);
class ShopTabs {
 public:
  explicit ShopTabs(std::span<const Shop> shops);
};

}  // namespace game::shop

#pragma once

#include <span>
#include <vector>

#include "data/shop/goods_state.h"
#include "features/shop/public/goods_cell.h"
#include "features/shop/public/shop.h"
#include "widgets/buttons/page_dots.h"
#include "widgets/buttons/pager.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/kept_places.h"
#include "widgets/grid/super_grid.h"
#include "widgets/texts/count_down_timer.h"

namespace game {
struct constantTemplateVO;
}

namespace game::shop {

enum class GoodsOrder { Usual, Table, SoldOutLast, HighVipFirst };

// The goods of one shop type, on a tab of their own if the shop has several.
struct GoodsShelf {
  int32_t type = 0;  // the goods' shopType, such as a ShopDataCenter::ShopType
  std::string_view name = {};
  EItemType currency{};
  int32_t constantTemplateVO::*item = nullptr;  // the column that names the currency's item
  int32_t item_id = 0;                          // or the item itself
  bool drops_bought_up = false;                 // what can never be bought again
  GoodsOrder order = GoodsOrder::Usual;
  int32_t vip_ahead = 99;  // how many VIP levels above the player's are shown
  std::string_view (*note)() = nullptr;

  Amount Currency() const;
};
ShopDataCenter::Offers GoodsOn(const GoodsShelf& shelf, ShopDataCenter::Offers offers, const Buyer& buyer);

// A list of goods, which follows its shop by itself. With a Pager it shows eight at a time. The piece is
// `GoodsList`.
class GoodsList : public ScreenPart {
 public:
  void Show(const GoodsShelf& shelf);
  void OnEnable() override;

 private:
  void Redraw() { Fill({}); }
  void Fill(GridUpdate how);
  void ShowClock();
  void ShowPages(int32_t count);

  Field<UISuperGrid> goods{"goodsGrid"};
  Field<UIShopItemDetail> cell{"goods"};
  Field<Node> renewal{"renewal"};
  Field<UICountDownTimer> countDownTimer{"countDownTimer"};
  Field<UILabel> shelfNote{"shelfNote"};
  Field<Pager> pager{"pager"};
  Field<PageDots> dots{"pageDots"};
  GoodsShelf shelf_;
  KeptPlaces places_;
  int32_t vip_ = 0;  // the player's, for which the goods were arranged
  int32_t page_ = 0;
};

// The shelves of a shop behind tabs. The piece is `GoodsPage`.
class GoodsPage : public ShopPage {
 public:
  void SetShelves(std::span<const GoodsShelf> shelves) { shelves_ = shelves; }
  void Open(int32_t inner_tab) override;
  Amount Currency() const override;

 private:
  void OnTab(int index);

  Field<UITabCtrl> tabs{"shelfTabs"};
  Field<GoodsList> list{"goodsList"};
  std::span<const GoodsShelf> shelves_;
};

}  // namespace game::shop

/*
 * Fills the two goods lists of the market screen, one from the gold shop and one from the gift
 * shop, and then selects the tab that the opener asked for.
 */
#include "features/shop/public/goods_page.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/TotalShop.h"

namespace game::shop {
namespace {

constexpr GoodsShelf kGoods{.type = ShopDataCenter::GOLD_SHOP, .vip_ahead = 0};
constexpr GoodsShelf kGifts{
    .type = ShopDataCenter::GIFT_SHOP, .order = GoodsOrder::HighVipFirst, .vip_ahead = 3};

// The city's market: goods, special offers and gifts for VIP levels.
class UITotalShop : public PanelOf<panels::TotalShop> {
 public:
  void OnOpen(int32_t tab) override {
    // Both are filled whichever tab is asked for, since no later tab change is handled here.
    market->Show(kGoods);
    gifts->Show(kGifts);
    tabctrl->SelectTab(tab);
  }

 private:
  Field<UITabCtrl> tabctrl{"tabctrl"};
  Field<GoodsList> market{"market"};
  Field<GoodsList> gifts{"gifts"};
};
const PanelClass<UITotalShop> kMarketPanel(panels::TotalShop);
const PanelSample kMarketSample(panels::TotalShop, {.player = "veteran"});

}  // namespace
}  // namespace game::shop

/*
 * Runs the club's shop page, whose tabs each stand for an entry of one constant table. The entry's
 * function decides whether the tab may be opened, and its shelf tells the goods list what to sell.
 * A player's tap goes through OnTabWanted, which selects the tab or explains why it is closed; the
 * selection then swaps the goods list and the special offers.
 */
#include "data/club/club_data_center.h"
#include "data/shop/shop_data_center.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "features/shop/public/goods_page.h"
#include "shell/toast.h"
#include "tables/rows/club.h"
#include "widgets/buttons/tabs.h"

namespace game::club_gifts {
namespace {

// One of the shop's tabs.
struct ClubShop {
  // Goods need a shelf type other than 0, as OnTabSelected takes 0 for the tab of offers.
  EmClubFunctionID function;
  shop::GoodsShelf shelf = {};  // none for the offers of the day
};
// The order must match that of the tabs, since a tab's index picks its entry.
constexpr ClubShop kShops[] = {
    {EmClubFunctionID::NormalShop,
     {.type = ShopDataCenter::CLUB_NORMAL_SHOP,
      .currency = EItemType::ClubContribute,
      .drops_bought_up = true,
      .vip_ahead = 0}},
    {EmClubFunctionID::PickBuyShop},
    {EmClubFunctionID::AwardShop,
     {.type = ShopDataCenter::CLUB_REWARD_SHOP, .currency = EItemType::ClubContribute, .vip_ahead = 0}}};

// The club's shops for badges, each of which opens with the club's level. The piece is `ClubShop`.
class UIClubShopPanel : public shop::ShopPage {
 public:
  void Open(int32_t inner_tab) override {
    tabs->CheckTabCanSelected = {this, &UIClubShopPanel::OnTabWanted};
    tabs->OnTabSelected = {this, &UIClubShopPanel::OnTabSelected};
    // HasTab must come first, because IsOpen indexes the table unchecked. With three shops, -1 or
    // 3 falls back to tab 0, as does a closed one.
    const bool open = HasTab(inner_tab) && IsOpen(inner_tab);
    tabs->SelectTab(open ? inner_tab : 0);
  }
  Amount Currency() const override { return {EItemType::ClubContribute, 0, 0}; }

 private:
  static bool HasTab(int index) { return index >= 0 && index < std::ssize(kShops); }
  static bool IsOpen(int index) { return ClubDataCenter::IsClubFunctionOpened(kShops[index].function); }

  // A closed shop leaves the one before in sight.
  void OnTabWanted(int index) {
    if (IsOpen(index)) return tabs->SelectTab(index);
    const auto row =
        ClubFunctionTemplateVODataCenter::GetTemplateVO(static_cast<int32_t>(kShops[index].function), false);
    // A function without a row leaves the tap without an answer.
    if (row) Toast(row->clickTips);
  }
  void OnTabSelected(int index) {
    const bool sells_offers = kShops[index].shelf.type == 0;
    goods->node().SetActive(!sells_offers);
    offers->SetActive(sells_offers);
    if (!sells_offers) goods->Show(kShops[index].shelf);
  }

  Field<UITabCtrl> tabs{"clubShopTabs"};
  Field<shop::GoodsList> goods{"goodsList"};
  Field<Node> offers{"specialOffers"};
};
const ComponentClass<UIClubShopPanel> kShopClass;

}  // namespace
}  // namespace game::club_gifts

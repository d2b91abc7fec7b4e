/*
 * Brings the shops together in one panel, where a list at the side chooses the shop and one of
 * several page components shows it. Shops with shelves share the goods page, while the others need
 * a page with their own tab value; OpenShops leaves out those that have neither. Opening the panel
 * and clicking a shop both end in Show, which switches the pages, opens the inner tab and sets the
 * money bar to the page's currency.
 */
#include <algorithm>

#include "data/activities/activity_details.h"
#include "data/arena/arena_data_center.h"
#include "data/items/item_info.h"
#include "data/role/role_data_center.h"
#include "data/shop/shop_dots.h"
#include "data_types/NEW_FUNCTION_OPEN.h"
#include "enums/functions.h"
#include "enums/guide.h"
#include "features/shop/shops.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/CombineShopPanel.h"
#include "shell/guide.h"
#include "shell/texts.h"
#include "widgets/grid/refill_tabs.h"
#include "widgets/money/money_bar.h"

namespace game::shop {
namespace {

// A shop in the list at the side.
class ShopTabCell : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto shop = Data<Shop>();
    const Amount currency = shop->shelves.empty() ? Amount() : shop->shelves.front().Currency();
    // A shop without a picture of its own borrows the icon of its first shelf's currency. With no
    // shelves either, the lookup runs on a default Amount.
    icon->SetImage(shop->picture > 0 ? shop->picture : AppearanceOf(currency.kind, currency.id).iconID);
    caption->SetText(TextOf(shop->name));
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { chosen->SetActive(selected); }

 private:
  Field<UIImageCtrl> icon{"icon"};
  Field<UILabel> caption{"caption"};
  Field<Node> chosen{"chosen"};
};
const ComponentClass<ShopTabCell> kTabCellClass;

// All shops for what play earns.
class CombineShopPanel : public PanelOf<panels::CombineShopPanel> {
 public:
  void OnOpen(Tab wanted, int32_t inner_tab) override {
    shopList->SetItemCallbackAction({this, &CombineShopPanel::OnShopClick});
    // This has to come before Show below, because the goods page calls onCurrency as soon as a tab
    // is selected.
    for (ShopPage* page : Pages()) page->onCurrency = {this, &CombineShopPanel::ShowMoney};
    const ShopTabs shops = OpenShops();
    shopList->SetInfoList(shops, shopTab, {.bResetPos = true});
    const auto place = [&](Tab tab) {
      return std::ranges::find(shops, tab, [](const auto& shop) { return shop->tab; });
    };
    auto shown = place(wanted);
    // If the wanted shop is not open, the Mystery shop takes its place, and if that is closed too,
    // the first in the list. The position found is also the index in the grid, which was filled
    // from the same vector.
    if (shown == shops.end()) shown = place(Tab::Mystery);
    if (shown == shops.end()) shown = shops.begin();
    Show(static_cast<int>(shown - shops.begin()), inner_tab);
    // The goods of the arena open with the player's level there, which is 0 until the arena has been asked.
    if (ArenaDataCenter::State().arenaLv == 0) ArenaDataCenter::RequestArenaList(/*wait=*/false);
    CheckMainCityShopCloseRP();
    Watch(EmDataType::NEW_FUNCTION_OPEN, &CombineShopPanel::ShowShops);
  }
  // The money bar is set again from the remembered currency, so the page need not be asked.
  void OnResume() override { ShowMoney(currency_); }

 private:
  using ShopTabs = std::vector<Ptr<const Shop>>;

  ShopTabs OpenShops() {
    ShopTabs shops = Shops();
    // A shop without an is_open test counts as open. The second condition keeps a rule that Show
    // relies on: it dereferences the result of PageOf without checking it.
    std::erase_if(shops,
                  [this](const auto& shop) { return (shop->is_open && !shop->is_open()) || !PageOf(*shop); });
    return shops;
  }
  void ShowShops() { RefillTabs(*shopList, OpenShops(), shopTab); }

  std::vector<ShopPage*> Pages() const { return node().GetComponentsInChildren<ShopPage>(Inactive::Include); }
  ShopPage* PageOf(const Shop& shop) {
    // Shelves decide first, so a shop that has them gets the goods page whatever its tab value.
    // For the others the result may be null.
    if (!shop.shelves.empty()) return &*goodsPage;
    const auto pages = Pages();
    const auto page = std::ranges::find(pages, static_cast<int>(shop.tab),
                                        [](const ShopPage* one) { return int{one->tab}; });
    return page == pages.end() ? nullptr : *page;
  }

  void OnShopClick(UISuperGridItemCtrl& cell) {
    // A click on the shop already chosen does nothing; otherwise it would throw the player back to
    // the first inner tab.
    if (cell.nDataIndex != shopList->selectedIndex()) Show(cell.nDataIndex, 0);
  }
  void Show(int index, int32_t inner_tab) {
    const Shop& shop = *shopList->GetBaseData<Shop>(index);
    shopList->SelectItem(index);
    ShopPage& shown = *PageOf(shop);
    for (ShopPage* page : Pages()) page->node().SetActive(page == &shown);
    // Must come before Open, which labels the tabs from these shelves. The page keeps a span and
    // no copy, so the shop's shelves have to outlive their use there. A shop without shelves
    // clears the span.
    goodsPage->SetShelves(shop.shelves);
    shown.Open(inner_tab);
    // Read after Open, because the goods page derives its currency from the tab that Open selects.
    ShowMoney(shown.Currency());
    rebate->SetActive(shop.tab == Tab::Mystery && ActivityDetails::IsShowRechargeRebate());
    if (shop.tab == Tab::Mystery)
      BeginnersGuideLogic::TryOpenGuide(EmGuideEvent::FirstOpenFunction,
                                        static_cast<int32_t>(EmFunctionID::MysteriousShop));
  }
  void ShowMoney(const Amount& currency) {
    currency_ = currency;
    UIMoneyPanel::ShowMoney(*this, currency.kind, currency.id);
  }

  Field<UISuperGrid> shopList{"shopList"};
  Field<ShopTabCell> shopTab{"shopTab"};
  Field<GoodsPage> goodsPage{"goodsPage"};
  Field<Node> rebate{"rebate"};
  Amount currency_;
};
const PanelClass<CombineShopPanel> kCombinedPanel(panels::CombineShopPanel);
const PanelSample kCombinedSample(panels::CombineShopPanel, {.player = "veteran"});

}  // namespace

// The arguments match those of OnOpen. The call is qualified because ordinary lookup of Open in
// this namespace would stop at this function.
void Open(Tab tab, int32_t inner_tab) { game::Open(panels::CombineShopPanel, tab, inner_tab); }

}  // namespace game::shop

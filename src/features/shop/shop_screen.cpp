#include <algorithm>

#include "features/shop/shops.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/GoldenLeafShopPanel.h"
#include "widgets/money/money_bar.h"

namespace game::shop {
namespace {

// A shop with a screen of its own. All of these share the class, and open with the number of a shelf.
class ShopScreen : public PanelOf<panels::GoldenLeafShopPanel> {
 public:
  void OnOpen(int32_t shelf) override {
    goodsPage->onCurrency = {this, &ShopScreen::ShowMoney};
    const auto& shelves = std::ranges::find(ShopScreens(), PanelID(), &ShopScreenRow::panel)->shelves;
    goodsPage->SetShelves(shelves);
    goodsPage->Open(shelf);
    shelfTabs->SetActive(shelves.size() > 1);  // a single one is what the title says
  }
  void OnResume() override { ShowMoney(goodsPage->Currency()); }

 private:
  void ShowMoney(const Amount& currency) { UIMoneyPanel::ShowMoney(*this, currency.kind, currency.id); }

  Field<GoodsPage> goodsPage{"goodsPage"};
  Field<Node> shelfTabs{"shelfTabs"};
};
const ComponentClass<ShopScreen> kScreenClass;

const struct ScreenClasses {
  ScreenClasses() {
    for (const ShopScreenRow& row : ShopScreens()) {
      PanelClasses::Add(row.panel, ClassOf<ShopScreen>(), __FILE__);
      PanelSample(row.panel, {.player = "veteran"});
    }
  }
} kScreenClasses;

}  // namespace
}  // namespace game::shop

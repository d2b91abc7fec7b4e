#include <algorithm>

#include "features/shop/shops.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/GoldenLeafShopPanel.h"
#include "widgets/money/money_bar.h"

namespace game::shop {
namespace {

class ShopScreen : public PanelOf<panels::GoldenLeafShopPanel> {  // they all open with a shelf
 public:
  void OnOpen(int32_t shelf) override {
    goodsPage->onCurrency = {this, &ShopScreen::ShowMoney};
    goodsPage->SetShelves(std::ranges::find(ShopScreens(), PanelID(), &ShopScreenRow::panel)->shelves);
    goodsPage->Open(shelf);
  }
  void OnResume() override { ShowMoney(goodsPage->Currency()); }

 private:
  void ShowMoney(const Amount& currency) { UIMoneyPanel::ShowMoney(*this, currency.kind, currency.id); }

  Field<GoodsPage> goodsPage{"goodsPage"};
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

#include <algorithm>

#include "features/shop/shops.h"
#include "framework/panels/panel_class.h"
#include "widgets/money/money_bar.h"

namespace game::shop {
namespace {

// Optional argument: the shelf.
class ShopScreen : public UIPanelCtrlBase {
 public:
  void OnOpen(const Args& args) override {
    goodsPage->onCurrency = {this, &ShopScreen::ShowMoney};
    goodsPage->SetShelves(std::ranges::find(ShopScreens(), PanelID(), &ShopScreenRow::panel)->shelves);
    goodsPage->Open(ArgumentAt<int32_t>(args, 0));
  }
  void OnResume() override { ShowMoney(goodsPage->Currency()); }

 private:
  void ShowMoney(const Amount& currency) { UIMoneyPanel::ShowMoney(*this, currency.kind, currency.id); }

  Field<GoodsPage> goodsPage{"goodsPage"};
};
const ComponentClass<ShopScreen> kScreenClass("ShopScreen");

const struct ScreenClasses {
  ScreenClasses() {
    for (const ShopScreenRow& row : ShopScreens())
      PanelClasses::Add(row.panel, ClassOf<ShopScreen>(), __FILE__);
  }
} kScreenClasses;

}  // namespace
}  // namespace game::shop

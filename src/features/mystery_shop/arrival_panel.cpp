/*
 * Tells the player that the black market is open, and leads to it with one button that closes the
 * notice behind it.
 */
#include "features/mystery_shop/offers.h"
#include "features/shop/public/shop.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/BlackMarketOpenTipPanel.h"

namespace game::mystery_shop {
namespace {

// The black market has come to town.
class UIBlackMarketOpenTipPanel : public PanelOf<panels::BlackMarketOpenTipPanel> {
 public:
  void OnOpen() override {}
  void OnOpenBlackMarketBtnClick() {
    // The number, 1, names the inner tab of the mystery shop's page.
    shop::Open(shop::Tab::Mystery, static_cast<int32_t>(Market::Black));
    ClosePanel();
  }
};
const PanelClass<UIBlackMarketOpenTipPanel, &UIBlackMarketOpenTipPanel::OnOpenBlackMarketBtnClick>
    kArrivalPanel(panels::BlackMarketOpenTipPanel);

}  // namespace
}  // namespace game::mystery_shop

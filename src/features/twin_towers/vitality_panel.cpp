/*
 * Supplies the shared purchase panel with the goods, price and limits for tower vitality, and
 * sends the order. Goods reads the player's status and the constant table; Order passes the chosen
 * count on to the server.
 */
#include "data/twin_towers/double_tower_data_center.h"
#include "enums/items.h"
#include "features/shop/public/purchase_panel.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/DoubleTowerBuyPopupPanel.h"
#include "shell/toast.h"
#include "tables/rows/twin_towers.h"

namespace game::twin_towers {
namespace {

using Tower = DoubleClimbTowerDataCenter;

// Buys the vitality that each fight in the twin towers costs.
class DoubleTowerBuyVitPanel : public PanelOf<panels::DoubleTowerBuyPopupPanel, shop::PurchasePanel> {
 public:
  void OnOpen() override {}

 protected:
  shop::Purchase Goods() const override {
    const auto status = Tower::GetInitMsg();
    const auto constants = Tower::GetConstantTemplate();
    // Until both the status and the constants are there, the purchase is empty.
    if (!status || !constants) return {};
    // The price is copied into the function, which therefore does not need the constants later. It
    // is widened to 64 bits before multiplying, so a large count cannot overflow: at 50 diamonds,
    // 3 cost 150. With a top of 10 and 4 already bought, 6 are left.
    return {.thing = {EItemType::DoubleTowerVit, 0, 1},
            .cost = [price = constants->diamondNum](
                        int32_t count) { return Cost(EItemType::Diamond, 0, int64_t{price} * count); },
            .left = constants->staminaTop - status->physicalBuyTime,
            .allowed = constants->staminaTop,
            .done = "doubleTower23"};
  }
  void Order(int32_t count, const RequestEnded& ended) override {
    TeamclimbCGMessage::CG_Buy_TeamClimb_Physical(count, true, ended);
  }
};
const PanelClass<DoubleTowerBuyVitPanel> kVitalityPanel(panels::DoubleTowerBuyPopupPanel);
// The status is requested beforehand, because Goods has nothing to offer without it.
const PanelSample kVitalitySample(panels::DoubleTowerBuyPopupPanel,
                                  {.player = "veteran",
                                   .before = [] { TeamclimbCGMessage::CG_Show_TeamClimb_Info(); }});

}  // namespace
}  // namespace game::twin_towers

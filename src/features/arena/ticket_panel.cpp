/*
 * Fills the shared purchase panel with one kind of goods, the season arena's ticket, taking its
 * kind and price from the current season's row and sending the order.
 */
#include "data/arena/arena_new_data_center.h"
#include "enums/items.h"
#include "features/shop/public/purchase_panel.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/ArenaPanel_new_BuyPanel.h"
#include "shell/toast.h"
#include "tables/rows/arena.h"

namespace game::arena {
namespace {

// Sells tickets for further fights in the season arena, for gems.
class ArenaPanel_new_BuyPanel : public PanelOf<panels::ArenaPanel_new_BuyPanel, shop::PurchasePanel> {
 public:
  void OnOpen() override {}

 protected:
  shop::Purchase Goods() const override {
    const auto season = ArenaNewDataCenter::GetArenaSeasonTimeTemplateVO();
    // Without a season row there is no price, so an empty purchase is returned.
    if (!season) return {};
    const Cost one(EItemType::Diamond, 0, season->unitPrice);
    // `one` is copied into the lambda, which outlives this call. The price grows evenly: at 20
    // gems each, 3 tickets cost 60.
    return {.thing = {season->costItemType, season->costItemId, 1},
            .cost = [one](int32_t count) { return one.Times(count); },
            .done = "ArenaPanel_new_BuyPanel_buyTip"};
  }
  void Order(int32_t count, const RequestEnded& ended) override {
    // `ended` is passed along with the request, so the purchase panel can learn how it went.
    ArenanewCGMessage::CG_BuyChallange_Arenanew(count, true, ended);
  }
};
const PanelClass<ArenaPanel_new_BuyPanel> kTicketPanel(panels::ArenaPanel_new_BuyPanel);

}  // namespace
}  // namespace game::arena

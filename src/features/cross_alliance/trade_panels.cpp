/*
 * Two panels trade in marching orders. The first lists what can be bought: orders at a price that
 * depends on earlier purchases, and packs for money; it asks for the offers on opening and
 * rebuilds the list when they arrive. The second exchanges orders for strength or for a fort's
 * morale, with a stepper whose count drives the shown gain, the price and the button. Both read
 * their limits and rates from the war's constants.
 */
#include <algorithm>

#include "data/charge/charge_data_center.h"
#include "data/lists.h"
#include "data_types/CrossAllianceRechargeInfoUpdate.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "features/cross_alliance/war_actions.h"
#include "framework/panels/close_when_done.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UICrossAllianceBuyPopupPanel.h"
#include "panels/UICrossAllianceMainBuyPopupPanel.h"
#include "shell/texts.h"
#include "tables/rows/charge.h"
#include "tables/rows/cross_alliance.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/count_stepper.h"
#include "widgets/items/pack_list.h"
#include "widgets/items/price.h"
#include "widgets/parts/show.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::cross_alliance {
namespace {

// Marching orders for a price that rises, and packs for money.
class UICrossAllianceRechagerPanel : public PanelOf<panels::UICrossAllianceMainBuyPopupPanel> {
 public:
  void OnOpen() override {
    // Set before the offers are asked for, so the list can pass on a purchase as soon as it shows
    // packs.
    offers_->onBuy = &UICrossAllianceRechagerPanel::Buy;
    Watch(EmDataType::CrossAllianceRechargeInfoUpdate, &UICrossAllianceRechagerPanel::Redraw);
    AskWith(&UICrossAllianceRechagerPanel::Ask);
  }

 private:
  void Ask() { CrossmineCGMessage::CG_Show_CrossMine_Charge(); }
  static constexpr int32_t kForPrice = 0;  // the kind of the request that buys orders
  static constexpr int32_t kOnSale = 0;    // an offer's state

  static Pack OrdersOf(const CrossMineChargeData& offer) {
    const auto& constants = War::Constants();
    const bool on_sale = offer.state == kOnSale;
    // The price of the next purchase, or once there is none, that of the last.
    const int32_t purchase = std::max(on_sale ? offer.buyCount + 1 : offer.buyCount, 1);
    const auto tier = crossAllianceCodeTemplateVODataCenter::GetTemplateVO(purchase, true);
    Pack pack{.id = offer.chargeId,
              .rewards = {{EItemType::NormalItem, constants.specialProps, 1}},
              .left = on_sale && tier ? constants.purchases - offer.buyCount : 0,
              .title = TextOf("crossAlliance142")};
    if (tier) pack.price = Cost(EItemType{tier->codeType}, tier->codeId, tier->codeNum);
    return pack;
  }
  static Pack PackOf(const CrossMineChargeData& offer) {
    const auto row = crossAllianceChargeTemplateVODataCenter::GetTemplateVO(offer.chargeId, true);
    // A pack without a row keeps its entry in the list with just its id, and nothing left to buy.
    if (!row) return {.id = offer.chargeId};
    const auto product = ChargeDataCenter::GetChargeTemplateVOByStatus(row->payShop);
    return {.id = offer.chargeId,
            .rewards = row->rewards(),
            .left = offer.state == kOnSale ? row->limit - offer.buyCount : 0,
            .product = product,
            .title = product ? TextOf(product->nameLangId) : ""};
  }

  void Redraw() {
    // A copy of the list, so that sorting leaves the store's own order alone.
    auto offers = War::State().crossAllianceChargeList;
    std::ranges::sort(offers, {}, [](const auto& offer) {
      // Sorts by state first, then puts the orders ahead of the packs, because false sorts before
      // true, then goes by id. Packs 7 and 3 with state 0 and the orders with state 1 come out as
      // 3, 7, orders; with the orders at state 0 too, they lead.
      return std::tuple(offer->state, offer->chargeId != War::DIAMOND_CHARGE_ID, offer->chargeId);
    });
    std::vector<Pack> packs;
    for (const auto& offer : offers)
      packs.push_back(offer->chargeId == War::DIAMOND_CHARGE_ID ? OrdersOf(*offer) : PackOf(*offer));
    offers_->Show(packs);
  }

  static void Buy(const Pack& pack) {
    // Orders are bought one at a time, as the next one may have another price.
    if (pack.id == War::DIAMOND_CHARGE_ID) return CrossmineCGMessage::CG_CrossMine_BuyProp(kForPrice, 1);
    ChargeDataCenter::ChooseWayToCharge(*pack.product);
  }

  Field<PackList> offers_{"packs"};
};

// Exchanges marching orders for the player's strength, or for the morale of one of his forts.
class UICrossAllianceExchangeResPanel : public PanelOf<panels::UICrossAllianceBuyPopupPanel> {
 public:
  // The fort is read for morale alone, so for strength it may be empty, but a caller who asks for
  // morale must pass one.
  void OnOpen(int32_t gain, Shared<CrossMineFortData> fort) override {
    gain_ = Gain{gain};
    fort_ = fort;
    const auto& constants = War::Constants();
    const int64_t held = War::GetMilitaryItemNumber();
    // For strength all orders held may be spent; for morale OrdersForMorale also takes into
    // account the fort's morale, its top and the gain per order.
    const int64_t most = gain_ == Gain::Strength ? held
                                                 : OrdersForMorale(held, fort_->morale, constants.moraleTop,
                                                                   constants.exchangeMorale);
    strength_->SetActive(gain_ == Gain::Strength);
    part::ShowImage(morale_, gain_ == Gain::Strength ? 0 : constants.moraleIcon);
    // Redraw is reached through this callback and OnOpen does not call it directly, so it has to
    // be set before Reset.
    stepper_->onChange = {this, &UICrossAllianceExchangeResPanel::Redraw};
    // The lower limit drops to 0 when no order can be used, so it does not exceed the upper one: 7
    // usable orders give 1 and 7, none gives 0 and 0.
    stepper_->Reset(std::min<int64_t>(most, 1), most, 1);
  }

  void OnTip() {
    gain_ == Gain::Strength ? ShowTip(Tip::Strength, *strength_) : ShowTip(Tip::Morale, morale_->node());
  }
  void OnExchange() {
    const auto count = static_cast<int32_t>(stepper_->Count());
    // Repeats the check behind the disabled button, so a count of 0 is not sent. The closing
    // callback is made after it, once a request is certain to go out.
    if (!War::CheckMayAct() || count < 1) return;
    const RequestEnded closed = CloseWhenDone(*this);
    if (gain_ == Gain::Strength)
      return CrossmineCGMessage::CG_CrossMine_BuyProp(kForOrders, count, true, closed);
    CrossmineCGMessage::CG_CrossMine_BuyMorale(count, fort_->manorId, fort_->fortId, true, closed);
  }

 private:
  static constexpr int32_t kForOrders = 1;  // the kind of the request that exchanges them

  void Redraw() {
    const auto& constants = War::Constants();
    const int64_t count = stepper_->Count();
    const bool strength = gain_ == Gain::Strength;
    // The gain grows evenly with the count: 3 orders at 10 strength each show 30. The price below
    // is the same 3 orders.
    gained_->SetText(TextOf(strength ? "Alliance_GainsStrength" : "Alliance_GainsMorale",
                            count * (strength ? constants.exchangeStrength : constants.exchangeMorale)));
    price_->Show({EItemType::NormalItem, constants.specialProps, count});
    exchange_->SetIsEnabled(count > 0);
  }

  Gain gain_ = Gain::Strength;
  Shared<CrossMineFortData> fort_;
  Field<Node> strength_{"strengthIcon"};
  Field<UIImageCtrl> morale_{"moraleIcon"};
  Field<UILabel> gained_{"gained"};
  Field<CountStepper> stepper_{"stepper"};
  Field<PriceCtrl> price_{"price"};
  Field<UIButton3> exchange_{"exchange"};
};

const PanelClass<UICrossAllianceRechagerPanel> kOffersPanel(panels::UICrossAllianceMainBuyPopupPanel);
const PanelClass<UICrossAllianceExchangeResPanel, &UICrossAllianceExchangeResPanel::OnTip,
                 &UICrossAllianceExchangeResPanel::OnExchange>
    kExchangePanel(panels::UICrossAllianceBuyPopupPanel);
const PanelSample kOffersSample(panels::UICrossAllianceMainBuyPopupPanel, {.player = "leader"});
// The fort is left out, which works because the exchange for strength does not read it.
const PanelSample kExchangeSample(panels::UICrossAllianceBuyPopupPanel,
                                  {.player = "leader",
                                   .before = [] { AskForWar(); },
                                   .args = [] { return Args{static_cast<int32_t>(Gain::Strength)}; }});

}  // namespace
}  // namespace game::cross_alliance

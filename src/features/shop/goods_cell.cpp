/*
 * Shows an offer of a shop in a cell and leads the player through buying it, either with one
 * question or through a panel that asks how many. The cell keeps no state of its own: drawing and
 * buying both ask StateOf anew. Offers are looked up again by id after a wait, because the list
 * may have been replaced in the meantime. The gift cell reuses all this and adds a condition on
 * the VIP level.
 */
#include "features/shop/public/goods_cell.h"

#include "data/items/quality.h"
#include "data/role/role_data_center.h"
#include "data/shop/goods_state.h"
#include "engine/scene/component_class.h"
#include "features/shop/public/goods_rules.h"
#include "features/shop/public/purchase_panel.h"
#include "framework/dots/function_switches.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ShopMulBuy.h"
#include "shell/ask.h"
#include "shell/format_number.h"
#include "shell/pop_tips.h"
#include "shell/texts.h"
#include "tables/rows/shop.h"
#include "widgets/buttons/button3.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_text.h"
#include "widgets/parts/write.h"

namespace game::shop {
namespace {

const ComponentClass<UIShopItemDetail, &UIShopItemDetail::OnButtonClick> kGoodsCellClass;

// The price before, where it is known, unless it rises with each purchase.
std::string FormerPriceOf(const ShopData& offer) {
  const int32_t price = offer.tmpl->originalPrice;
  // An empty string stands for no former price. An offer without a discount has none to show
  // either, even where the table holds an original price.
  if (price <= 0 || DiscountOf(offer) == 0 || offer.tmpl->isIncreasing == 1) return {};
  return Join("[s]", MUtils::FormatNumber(price), "[/s]");
}

// The VIP level that allows more of it, which the dialog that asks how many tells.
std::optional<VipGain> GainOf(const ShopData& offer) {
  // Having no gain also steers Buy: a sold-out offer then gets the note from CheckOne and not the
  // panel.
  if (offer.tmpl->isGrowth <= 0 || FunctionOpenMgr::Current().hideInReview) return std::nullopt;
  return NextLimitGain(*offer.tmpl, RoleDataCenter::Info().vipLv);
}

}  // namespace

void UIShopItemDetail::SetInfo() {
  const auto offer = Data<ShopData>();
  const Amount goods = offer->Goods();
  iconCtrl->SetInfo(goods.id, goods.kind, goods.count);
  nameLabel->SetText(AppearanceOf(goods.kind, goods.id).Name());
  const GoodsState state = StateOf(offer, Buyer::Player());
  // One label carries the state's note in every case; the colour below sets a locked offer apart.
  promptLabel->SetText(state.note);
  const bool is_locked = state.sale == GoodsState::Sale::Locked;
  promptLabel->SetColor(is_locked ? palette::kLack : palette::kQuiet);
  part::Show(soldOut, state.sale == GoodsState::Sale::SoldOut);
  part::Show(locked, is_locked);
  buyBtn->Show(offer->CostOf(1));
  buyBtn->node().GetComponent<UIButton3>()->SetIsEnabled(state.IsForSale());
  part::ShowText(formerPrice, {FormerPriceOf(*offer)});
  const int32_t discount = DiscountOf(*offer);
  part::Show(discountGo, discount > 0);
  part::Write(discountLabel, {"-", discount, "%"});
  // The discount mark has precedence, so the two marks never show together. mallInfo may be null,
  // hence the test before its field is read.
  part::Show(hotGo, discount == 0 && offer->mallInfo && offer->mallInfo->isHotSale == 1);
}

bool UIShopItemDetail::CheckOne() {
  const auto offer = Data<ShopData>();
  const GoodsState state = StateOf(offer, Buyer::Player());
  // There are two ways to fail: an offer that is not for sale pops up the state's note, while one
  // that is for sale leaves the verdict to its own Check for a single piece.
  if (state.IsForSale()) return offer->Check(1);
  UIPopTipsManager::PopText(state.note);
  return false;
}

Routine UIShopItemDetail::Buy() {
  const auto offer = Data<ShopData>();
  const int32_t left = offer->GetCanBuyNum();
  const bool is_sold_out = StateOf(offer, Buyer::Player()).sale == GoodsState::Sale::SoldOut;
  // Comes before CheckOne, which would turn a sold-out offer away. The panel can still tell which
  // VIP level would allow more.
  if (is_sold_out && GainOf(*offer)) co_return Open(panels::ShopMulBuy, offer);
  if (!CheckOne()) co_return;
  // Asking how many is worthwhile if there is a choice. With one left, that takes a higher VIP
  // level that allows more; otherwise the player must be able to pay for two. With five left and
  // the means for one, the simple question below is asked.
  if (left == 1 ? GainOf(*offer).has_value() : offer->CostOf(2).Enough())
    co_return Open(panels::ShopMulBuy, offer);
  const Cost price = offer->CostOf(1);
  const auto asking = Ask(BuyQuestion(offer->Goods()), price);
  const bool agreed = co_await asking;
  const auto now = ShopDataCenter::Find(offer->id);
  // The offer may have gone or changed its price while the question was open. The purchase goes
  // ahead only if the price for one is still what the player agreed to; otherwise nothing is
  // bought.
  if (agreed && now && now->CostOf(1) == price) now->Buy(1);
}

namespace {

// A gift for a VIP level. One that is out of reach leads to the gem shop.
class UIShopItemDetail_Gift : public UIShopItemDetail {
 public:
  void SetInfo() override {
    // The base has to run first, because it writes promptLabel too and would overwrite the VIP
    // hint set below.
    UIShopItemDetail::SetInfo();
    const PvPshopTemplateVO& row = *Data<ShopData>()->tmpl;
    const bool reached = RoleDataCenter::Info().vipLv >= row.vip;
    buyBtn->node().SetActive(reached);
    // With hideInReview set, a gift out of reach shows neither button, just the hint.
    rechargeBtn->SetActive(!reached && !FunctionOpenMgr::Current().hideInReview);
    if (!reached) promptLabel->SetText(TextOf("Shop_VIPGift_VipLimit", row.vip));
    worth->SetActive(reached);
    originalPrice->SetText(TextOf("shop_original_price", row.price));
  }

 private:
  Field<Node> rechargeBtn{"rechargeBtn"};
  Field<Node> worth{"worth"};
  Field<UILabel> originalPrice{"originalPrice"};
};
const ComponentClass<UIShopItemDetail_Gift, &UIShopItemDetail_Gift::OnButtonClick> kGiftCellClass;

// How many of an offer, beginning with a count.
class UIShopMulBuy : public PanelOf<panels::ShopMulBuy, PurchasePanel> {
 public:
  void OnOpen(Shared<ShopData> offer, int32_t count) override {
    offer_ = std::move(offer);
    // A count of 0 or less begins at 1.
    start_ = std::max(count, 1);
  }

 protected:
  // The list may have come anew.
  Purchase Goods() const override {
    const auto offer = offer_ ? ShopDataCenter::Find(offer_->id) : nullptr;
    // An empty Purchase tells the base panel that the offer is no longer in the list.
    if (!offer) return {};
    return {.thing = offer->Goods(),
            .cost = [offer](int32_t count) { return offer->CostOf(count); },
            .left = offer->GetCanBuyNum(),
            .allowed = offer->tmpl->isGrowth > 0 ? offer->GetLimitBuyNum() : 0,
            .gain = GainOf(*offer),
            .start = start_};
  }
  void Order(int32_t count, const RequestEnded& ended) override {
    ShopDataCenter::Find(offer_->id)->Buy(count, ended);
  }

 private:
  Shared<ShopData> offer_;
  int32_t start_ = 1;
};
const PanelClass<UIShopMulBuy> kMulBuyPanel(panels::ShopMulBuy);
const PanelSample kMulBuySample(panels::ShopMulBuy, {.args = [] {
                                  return Args{FirstOf(ShopDataCenter::ShopList(ShopDataCenter::GOLD_SHOP))};
                                }});

}  // namespace
}  // namespace game::shop

/*
 * Carries a purchase through its last steps: it shows what is to be bought, starts the payment the
 * player picks, and lets him report the outcome. The two payment panels share a base that fills
 * the labels and keeps the product until a button is pressed. A press closes the panel first and
 * then hands the kept product to Purchases, so a product must have been shown before a button can
 * buy anything. The result panel keeps just the payment mode it was opened with.
 */
#include "data/charge/charge_data_center.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "enums/payment.h"
#include "features/charge/products.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/QuorrinPayPanel.h"
#include "panels/RechrgeResultPanel.h"
#include "panels/VanTorPanel.h"
#include "platform/payment/purchases.h"
#include "shell/texts.h"
#include "tables/rows/charge.h"
#include "widgets/items/item_marks.h"
#include "widgets/parts/show_text.h"

namespace game::charge {
namespace {

// What is about to be bought, and the ways to pay for it.
class PaymentPanel : public UIPanelCtrlBase {
 protected:
  void Show(Ptr<const ChargeTemplateVO> product) {
    product_ = product;
    // The null is stored before this return, so a button pressed afterwards buys nothing, while
    // the labels keep their former texts.
    if (!product) return;
    MUtils::SetSprite(icon, product->iconID);
    productName->SetText(TextOf(product->nameLangId));
    // A card counts all that it pays over its run: 300 at once and 100 a day for 30 days make
    // 3300. A card without an end gives 0, which leaves the line empty.
    const int64_t gems =
        product->isMonthCard > 0 ? GemsOf(*product) : product->awardNum + product->notFirstGive;
    part::ShowText(contents,
                   {gems > 0 ? TextOf("Pay_Contents", gems) : ""});  // a pack was told of where it is sold
    price->SetText(TextOf("Pay_Price", ChargeDataCenter::GetPriceWithMultilanguage(product->ID)));
  }
  const Ptr<const ChargeTemplateVO>& product() const { return product_; }

 private:
  Field<UISprite> icon{"icon"};
  Field<UILabel> productName{"productName"};
  Field<UILabel> contents{"contents"};
  Field<UILabel> price{"price"};
  Ptr<const ChargeTemplateVO> product_;
};

// Chooses between the payment of the device's store and one outside of it.
class VantorChoosePanel : public PanelOf<panels::VanTorPanel, PaymentPanel>, public PaymentChoiceScreen {
 public:
  void OnOpen(int32_t product) override {
    // With 0 nothing is looked up and product_ stays as it was; SetChargeTmpl can then bring the
    // product.
    if (product > 0) Show(ChargeDataCenter::GetChargeTemplateVOByStatus(product));
  }
  void SetChargeTmpl(const ChargeTemplateVO& product) override { Show(&product); }

  void OnIAPBtnClick() { Pay(false); }
  void OnThreeTypeCLick() { Pay(true); }

 private:
  void Pay(bool outside) {
    // Set before SDKRecharge, so that the purchase starts with the choice of this press. The value
    // stays after the panel has closed.
    ChargeDataCenter::isChooseVantor = outside;
    ClosePanel();
    // The product is read after ClosePanel, so closing must leave this object and its product_
    // intact.
    if (product()) Purchases::SDKRecharge(*product());
  }
};

// The two shops of a payment partner. Both take the same order.
class QuorrinPayPanel : public PanelOf<panels::QuorrinPayPanel, PaymentPanel> {
 public:
  void OnOpen(int32_t product) override { Show(ChargeDataCenter::GetChargeTemplateVOByStatus(product)); }
  void OnPaySheJiaoClick() { Pay(); }
  void OnPayMaiMaiClick() { Pay(); }

 private:
  void Pay() {
    ClosePanel();
    if (product()) Purchases::Recharge(*product());
  }
};

// Where only the player knows whether the payment went through.
class RechargeResultPanel : public PanelOf<panels::RechrgeResultPanel> {
 public:
  void OnOpen(RECHARGE_MODE mode) override { mMode_ = mode; }
  void OnSuccessBtnClick() {
    // In any other mode a press on success closes the panel and reports nothing.
    if (mMode_ == RECHARGE_MODE::NORMAL_PAY) Purchases::OnBuySuccess();
    ClosePanel();
  }
  void OnFailBtnClick() { ClosePanel(); }

 private:
  RECHARGE_MODE mMode_ = RECHARGE_MODE::NORMAL_PAY;
};

const PanelClass<VantorChoosePanel, &VantorChoosePanel::OnIAPBtnClick, &VantorChoosePanel::OnThreeTypeCLick>
    kPaymentChoice(panels::VanTorPanel);
const PanelClass<QuorrinPayPanel, &QuorrinPayPanel::OnPaySheJiaoClick, &QuorrinPayPanel::OnPayMaiMaiClick>
    kPartnerPayment(panels::QuorrinPayPanel);
Args PouchOfDiamonds() { return Args{102}; }
const PanelSample kPaymentChoiceSample(panels::VanTorPanel, {.args = PouchOfDiamonds});
const PanelSample kPartnerPaymentSample(panels::QuorrinPayPanel, {.args = PouchOfDiamonds});
const PanelClass<RechargeResultPanel, &RechargeResultPanel::OnSuccessBtnClick,
                 &RechargeResultPanel::OnFailBtnClick>
    kPaymentResult(panels::RechrgeResultPanel);

}  // namespace
}  // namespace game::charge

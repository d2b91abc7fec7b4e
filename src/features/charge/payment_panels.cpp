#include "data/charge/charge_data_center.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "enums/payment.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_sample.h"
#include "panels/RechrgeResultPanel.h"
#include "panels/VanTorPanel.h"
#include "platform/payment/purchases.h"
#include "shell/texts.h"
#include "tables/rows/recharge.h"
#include "widgets/items/item_marks.h"

namespace game::charge {
namespace {

// What is about to be bought, and the ways to pay for it.
class VantorChoosePanel : public UIPanelCtrlBase, public PaymentChoiceScreen {
 public:
  void OnOpen(const Args& args) override {
    if (args.empty()) return;
    if (const auto row = ChargeDataCenter::GetChargeTemplateVOByStatus(args[0].Or(0))) SetChargeTmpl(*row);
  }

  void SetChargeTmpl(const ChargeTemplateVO& product) override {
    chargeTmpl_ = &product;
    MUtils::SetSprite(icon, product.iconID);
    productName->SetText(TextOf(product.nameLangId));
    contents->SetText(TextOf("Pay_Contents", product.awardNum));
    price->SetText(TextOf("Pay_Price", ChargeDataCenter::GetPriceWithMultilanguage(product.ID)));
  }

  void OnIAPBtnClick() { Pay(false); }
  void OnThreeTypeCLick() { Pay(true); }

 private:
  void Pay(bool outside) {
    ChargeDataCenter::isChooseVantor = outside;
    ClosePanel();
    if (chargeTmpl_) Purchases::SDKRecharge(*chargeTmpl_);
  }

  Field<UISprite> icon{"icon"};
  Field<UILabel> productName{"productName"};
  Field<UILabel> contents{"contents"};
  Field<UILabel> price{"price"};
  Ptr<const ChargeTemplateVO> chargeTmpl_;
};

// Where only the player knows whether the payment went through.
class RechargeResultPanel : public UIPanelCtrlBase {
 public:
  void OnOpen(const Args& args) override { mMode_ = ArgumentAt(args, 0, RECHARGE_MODE::NORMAL_PAY); }
  void OnSuccessBtnClick() {
    if (mMode_ == RECHARGE_MODE::NORMAL_PAY) Purchases::OnBuySuccess();
    ClosePanel();
  }
  void OnFailBtnClick() { ClosePanel(); }

 private:
  RECHARGE_MODE mMode_ = RECHARGE_MODE::NORMAL_PAY;
};

const PanelClass<VantorChoosePanel, &VantorChoosePanel::OnIAPBtnClick, &VantorChoosePanel::OnThreeTypeCLick>
    kPaymentChoice(UIPanelDefine::VanTorPanel);
const PanelSample kPaymentChoiceSample(UIPanelDefine::VanTorPanel, {.args = [] {
                                         constexpr int32_t kPouchOfDiamonds = 102;
                                         return Args{kPouchOfDiamonds};
                                       }});
const PanelClass<RechargeResultPanel, &RechargeResultPanel::OnSuccessBtnClick,
                 &RechargeResultPanel::OnFailBtnClick>
    kPaymentResult(UIPanelDefine::RechrgeResultPanel);

}  // namespace
}  // namespace game::charge

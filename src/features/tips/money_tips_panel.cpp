#include "data/role/role_data_center.h"
#include "engine/ui/label.h"
#include "features/tips/public/money_prompt.h"
#include "framework/panels/open_panel.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "panels/ImpressPanel.h"
#include "panels/UIMoneyTipsPanel.h"
#include "panels/UIRechargePanel.h"
#include "shell/texts.h"

namespace game::tips {
namespace {

class UIMoneyTipsPanel : public UIPanelCtrlBase {
 public:
  void OnOpen(const Args& args) override {
    prompt_ = nullptr;
    for (const Prompt& prompt : kPrompts) {
      if (prompt.kind == args.at(0).As<ENoticType>()) prompt_ = &prompt;
    }
    if (!prompt_) return ClosePanel();
    contentLabel->SetText(TextOf(prompt_->text, args.at(1).As<int32_t>()));
    okLabel->SetText(TextOf(prompt_->ok));
    checkButton->SetActive(args.at(2).As<bool>());
    mhandleObj_ = args.at(3).Or(Ref<Node>());
    mhandleFun_ = args.at(4).As<std::string>();
  }
  void OnClose() override { mhandleObj_ = nullptr; }
  void OnOkClick() { (this->*prompt_->act)(); }
  void Cancel() { ClosePanel(); }

 private:
  void GoToColectCoin() {
    if (!RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::Impress)) return;
    UIPanelManagerLocal::Instance().ClearPanel(true);
    MUtils::OpenPanel(UIPanelDefine::ImpressPanel);
    ClosePanel();
  }
  void Recharge() {
    if (RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::Recharge)) {
      MUtils::OpenPanel(UIPanelDefine::UIRechargePanel);
    }
    ClosePanel();
  }
  // Closes first, since the screen may answer with another prompt.
  void SureCost() {
    const Ref<Node> screen = mhandleObj_;
    const std::string method = mhandleFun_;
    ClosePanel();
    if (screen && !method.empty()) screen->Send(method);
  }

  struct Prompt {
    ENoticType kind;
    std::string_view text, ok;
    void (UIMoneyTipsPanel::*act)();
  };
  static constexpr Prompt kPrompts[] = {
      {ENoticType::CoinLess, "MoneyNotic_CoinLess", "MoneyNotic_Jump", &UIMoneyTipsPanel::GoToColectCoin},
      {ENoticType::GoldLess, "MoneyNotic_GoldLess", "MoneyNotic_Rechagre", &UIMoneyTipsPanel::Recharge},
      {ENoticType::CoinEnough, "MoneyNotic_CoinEnough", "MoneyNotic_Sure", &UIMoneyTipsPanel::SureCost},
      {ENoticType::GoldEnough, "MoneyNotic_GoldEnough", "MoneyNotic_Sure", &UIMoneyTipsPanel::SureCost}};

  Field<UILabel> contentLabel{"contentLabel"};
  Field<UILabel> okLabel{"okLabel"};
  Field<Node> checkButton{"checkButton"};
  Ptr<const Prompt> prompt_;
  Ref<Node> mhandleObj_;
  std::string mhandleFun_;
};

const PanelClass<UIMoneyTipsPanel, &UIMoneyTipsPanel::OnOkClick, &UIMoneyTipsPanel::Cancel> kMoneyTips(
    UIPanelDefine::UIMoneyTipsPanel);
const PanelSample kMoneyTipsSample(UIPanelDefine::UIMoneyTipsPanel, {.args = [] {
                                     return Args{ENoticType::GoldEnough, 50, true, nullptr, ""};
                                   }});

}  // namespace

void ShowMoneyPrompt(ENoticType noticType, int32_t costNum, bool showCheckBtn, const Ref<Node>& handleObj,
                     std::string_view handleFun) {
  UIPanelManagerGlobal::Instance().OpenPanel(UIPanelDefine::UIMoneyTipsPanel,
                                             {noticType, costNum, showCheckBtn, handleObj, handleFun});
}

}  // namespace game::tips

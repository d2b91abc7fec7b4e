/*
 * Shows one of four money prompts, picked by kind from a table that pairs each kind with its text,
 * its button's caption and the method that the button runs. Opening looks up the row and keeps a
 * pointer to it, and the confirm button calls through that pointer. The rows for lacking money
 * lead to another screen; those for a cost send the kept method name to the kept node.
 */
#include "data/role/role_data_center.h"
#include "engine/ui/label.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "panels/ImpressPanel.h"
#include "panels/UIMoneyTipsPanel.h"
#include "panels/UIRechargePanel.h"
#include "shell/texts.h"

namespace game::tips {
namespace {

// Says that coins or gems are lacking and leads to more, or asks to confirm a cost. A confirmation calls the
// method of the handler.
class UIMoneyTipsPanel : public PanelOf<panels::UIMoneyTipsPanel> {
 public:
  void OnOpen(ENoticType kind, int32_t cost, bool showsTick, Ref<Node> handler, std::string method) override {
    prompt_ = nullptr;
    for (const Prompt& prompt : kPrompts) {
      if (prompt.kind == kind) prompt_ = &prompt;
    }
    // A kind without a row closes the panel before a label is touched. OnOkClick() relies on this,
    // as it uses prompt_ without a check.
    if (!prompt_) return ClosePanel();
    contentLabel->SetText(TextOf(prompt_->text, cost));
    okLabel->SetText(TextOf(prompt_->ok));
    checkButton->SetActive(showsTick);
    mhandleObj_ = handler;
    mhandleFun_ = method;
  }
  void OnClose() override { mhandleObj_ = nullptr; }
  void OnOkClick() { (this->*prompt_->act)(); }
  void Cancel() { ClosePanel(); }

 private:
  void GoToColectCoin() {
    // If the function is still locked, the prompt stays open. Recharge() closes it in either case.
    if (!RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::Impress)) return;
    // Has to come before Open(), or the new screen would be among those closed.
    UIPanelManagerLocal::Instance().CloseAllButFirstScreen();
    Open(panels::ImpressPanel);
    ClosePanel();
  }
  void Recharge() {
    if (RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::Recharge)) {
      Open(panels::UIRechargePanel);
    }
    ClosePanel();
  }
  // Closes first, since the screen may answer with another prompt.
  void SureCost() {
    // Copies, because OnClose() clears the node, and another prompt opened in answer would
    // overwrite both members.
    const Ref<Node> screen = mhandleObj_;
    const std::string method = mhandleFun_;
    ClosePanel();
    // Without a node or a method name, confirming just closes the prompt.
    if (screen && !method.empty()) screen->Send(method);
  }

  struct Prompt {
    ENoticType kind;
    std::string_view text, ok;
    void (UIMoneyTipsPanel::*act)();
  };
  // A new kind needs a row here. If a kind stood here twice, the last row would win, as the search
  // does not stop at the first.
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
    panels::UIMoneyTipsPanel);
const PanelSample kMoneyTipsSample(panels::UIMoneyTipsPanel, {.args = [] {
                                     return Args{ENoticType::GoldEnough, 50, true, nullptr, ""};
                                   }});

}  // namespace

}  // namespace game::tips

/*
 * Shows the player's marching orders and war strength, with buttons to get more of either. Two
 * update events lead to Redraw, which sets the count and runs or stops the countdown to the next
 * refill. The countdown keeps its time while transparent, and a separate tag component on the
 * counter reports presses that make it visible.
 */
#include "data/items/item_tips.h"
#include "data_types/CrossAllianceMainPanelUpdate.h"
#include "data_types/CrossAllianceRefreshStrength.h"
#include "engine/pointer.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "features/cross_alliance/war_actions.h"
#include "framework/panels/screen_part.h"
#include "panels/UICrossAllianceMainBuyPopupPanel.h"
#include "shell/format_time.h"
#include "tables/rows/cross_alliance.h"
#include "widgets/items/price.h"
#include "widgets/money/money_ctrl.h"
#include "widgets/parts/show_count.h"
#include "widgets/texts/count_down_timer.h"

namespace game::cross_alliance {
namespace {

// The player's marching orders and his strength in the war, which comes back by time. The piece is
// `WarSupplies`.
class WarSupplies : public ScreenPart {
 public:
  void OnEnable() override {
    orders_->InitMoney(EItemType::NormalItem, War::Constants().specialProps);
    wait_->ShowAs("crossAlliance7");
    // Hidden from the start, since the text is to appear on a press.
    ShowWait(false);
    Watch({EmDataType::CrossAllianceMainPanelUpdate, EmDataType::CrossAllianceRefreshStrength},
          &WarSupplies::Redraw);
    AskWith(&WarSupplies::Ask);
  }

  void OnAddOrders() {
    if (War::CheckMayAct()) Open(panels::UICrossAllianceMainBuyPopupPanel);
  }
  void OnAddStrength() {
    if (War::CheckMayAct()) OfferOrders(Gain::Strength);
  }
  void OnStrengthTip() {
    if (!War::CheckMayAct()) return;
    // At full strength there is no time to tell, so the item's description is shown instead of the
    // tip with the countdown.
    if (IsRested())
      return MUtils::ShowItemPoptips(EItemType::CrossAllianceStrength, War::Constants().allianceStrength,
                                     &strength_->node());
    ShowTip(Tip::Strength, strength_->node());
  }
  // Only while a finger rests on the strength; the time runs on unseen.
  void ShowWait(bool shown) {
    // Transparency is used rather than switching the node off, so the timer goes on counting.
    // Fullness is judged at the moment of the press; Redraw does not touch the transparency.
    wait_->node().GetComponent<UILabel>()->SetAlpha(shown && !IsRested() ? 1.0F : 0.0F);
  }

 private:
  void Ask() { AskForWar(); }
  // Strength above the limit counts as full too.
  static bool IsRested() { return War::CurrentPhysical() >= War::Constants().strength; }

  void Redraw() {
    part::ShowCount(strength_, War::CurrentPhysical(), War::Constants().strength);
    // Until the base data has arrived there is no refresh time to count from, so the timer is
    // stopped just as at full strength.
    if (!War::State().crossAllianceBaseData || IsRested()) return wait_->SetCounting(false);
    // The same sum as in NextStrength of the tip panel; the two have to change together, or
    // counter and tip would show different times.
    wait_->StartCountDown(Deadline::At(War::StrengthRefreshTime() + War::Constants().restoreStrength));
  }

  Field<UIMoneyCtrl> orders_{"orders"};
  Field<UILabel> strength_{"strengthNum"};
  Field<UICountDownTimer> wait_{"wait"};
};

// The counter that a finger rests on.
class StrengthTag : public Component, public PointerTarget {
 public:
  // Press and release both arrive here, so lifting the finger hides the time again. The tag must
  // sit below a WarSupplies in the tree, because the parent found there is used without a check.
  void OnPress(bool pressed) override { node().GetComponentInParent<WarSupplies>()->ShowWait(pressed); }
};

const ComponentClass<WarSupplies, &WarSupplies::OnAddOrders, &WarSupplies::OnAddStrength,
                     &WarSupplies::OnStrengthTip>
    kSuppliesClass;
const ComponentClass<StrengthTag> kTagClass;

}  // namespace
}  // namespace game::cross_alliance

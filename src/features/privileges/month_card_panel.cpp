/*
 * Fills a panel of cards from the products on sale and the player's own cards, and does so again
 * when the card data changes. The panel hands each card product, with the player's record of it,
 * to an item. The item works out whether the card runs and whether it may be renewed, and from
 * that chooses between the owned mark and the button.
 */
#include "data/go_to.h"
#include "data_types/MONTH_CARD_DATA.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "features/charge/public/sales.h"
#include "features/privileges/cards.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/MonthCardPanel.h"
#include "panels/UIRechargePanel.h"
#include "shell/texts.h"
#include "tables/rows/charge.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/pack_list.h"

namespace game::privileges {
namespace {

using Charges = ChargeDataCenter;

// What a card gives, and how long the player's own still runs.
class MonthCardItemCtrl : public Component {
 public:
  void SetInfo(const ChargeTemplateVO& card, const Shared<MonthCardInfo>& own) {
    constexpr int32_t kRuns = 1;
    const bool held = own && own->status == kRuns;
    const int32_t days = held ? Charges::GetMonthCardRemainTimeInt(*own) : 0;
    // A running general week card with 6 days left renews, so the owned mark is hidden and the
    // button says MonthCard_Renew; with 7 it has the mark and no button. A card that does not run
    // has the button in any case.
    const bool renews = held && MayRenew(EmMonthCardType{card.isMonthCard}, days);
    cardName->SetText(TextOf(card.nameLangId));
    atOnce->SetText(TextOf("MonthCard_Charge_Get_Coin", card.awardNum));
    daily->SetText(Format("{0:N0}", card.monthCardDailyGet));
    // A record that is not running is passed as null, so the timer treats it like no card at all.
    charge::ShowTimeLeft(*remaining, held ? own : nullptr);
    owned->SetActive(held && !renews);
    buy->node().SetActive(!held || renews);
    buy->label->SetText(TextOf(renews ? "MonthCard_Renew" : "MonthCard_ToShop"));
  }
  void OnBtnRechargeClick() { GoTo(panels::UIRechargePanel); }

 private:
  Field<UILabel> cardName{"cardName"};
  Field<UILabel> atOnce{"atOnce"};
  Field<UILabel> daily{"daily"};
  Field<UICountDownTimer> remaining{"remaining"};
  Field<Node> owned{"owned"};
  Field<UIButton3> buy{"buy"};
};

// The first two cards that are sold. Their buttons lead to the recharge screen, where they are bought.
class UIMonthCardPanel : public PanelOf<panels::MonthCardPanel> {
 public:
  void OnOpen() override { Watch(EmDataType::MONTH_CARD_DATA, &UIMonthCardPanel::UpdateMonthCard); }

 private:
  void UpdateMonthCard() {
    size_t shown = 0;
    for (const auto& product : Charges::GetChargeStatusTempData()) {
      // The layout's list sets how many cards fit: products beyond it are skipped, and items
      // beyond the products stay as they were.
      if (product->isMonthCard >= 1 && shown < cards.size())
        cards[shown++]->SetInfo(*product, Charges::GetMonthCardInfo(product->statusID));
    }
  }

  Field<std::vector<Ref<MonthCardItemCtrl>>> cards{"cards"};
};

const ComponentClass<MonthCardItemCtrl, &MonthCardItemCtrl::OnBtnRechargeClick> kMonthCardClass;
const PanelClass<UIMonthCardPanel> kMonthCardsPanel(panels::MonthCardPanel);

}  // namespace
}  // namespace game::privileges

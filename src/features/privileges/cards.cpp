/*
 * Draws the week and month cards. Each card part picks its product through CardOnOffer, shows its
 * name, price and gems, and hands that same product to charge::Buy when its button is clicked.
 * CardOnOffer chooses between the general card and the newcomers' card by what was bought before.
 * MayRenew sets how late in its run a card may be bought again.
 */
#include "features/privileges/cards.h"

#include "data/items/rewards.h"
#include "data_types/MONTH_CARD_DATA.h"
#include "engine/scene/component_class.h"
#include "enums/items.h"
#include "features/charge/public/sales.h"
#include "features/privileges/public/privilege_ctrl.h"
#include "panels/UIHelpPanel.h"
#include "shell/texts.h"
#include "tables/rows/charge.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/pack_list.h"
#include "widgets/parts/show_text.h"

namespace game::privileges {
namespace {

using Charges = ChargeDataCenter;
using enum EmMonthCardType;

// A card that pays gems every day: what it gives, what it costs, and how long the player's still runs.
class PrivilegeCtrl_MonthWeek : public ScreenPart {
 public:
  // Picks the pair of card types that CardOnOffer chooses from; false, the default, means the
  // month pair.
  Field<bool> isWeekCard{"isWeekCard", false};

  void OnEnable() override { Watch(EmDataType::MONTH_CARD_DATA, &PrivilegeCtrl_MonthWeek::UpdateRecharge); }
  void OnClickGo() { charge::Buy(card_); }

 private:
  void UpdateRecharge() {
    card_ = isWeekCard ? CardOnOffer(GeneralWeekCardType, FirstWeekCardType)
                       : CardOnOffer(GeneralMonthCardType, FirstMonthCardType);
    if (!card_) return;
    TitleLab->SetText(TextOf(card_->nameLangId));
    GoBtnLab->SetText(PriceOf(card_));
    awardCtrlUp->ShowAwards(Rewards{
        {EItemType::ActivityDiamond, 0, card_->awardNum},
        {EItemType::ActivityVipnumber, 0,
         card_->getVIPExp}}.ToRewardData());
    awardCtrlDown->ShowAwards(
        Rewards{{EItemType::ActivityDiamond, 0, card_->monthCardDailyGet}}.ToRewardData());
    const bool runs = charge::ShowTimeLeft(*countDownCtrl, Charges::GetMonthCardInfo(card_->statusID));
    // The general card's price appears between [s] tags only when no time is left to show and
    // GeneralCardOf finds a card. Otherwise the text is emptied, so that an old price does not
    // linger.
    const auto general = runs ? nullptr : charge::GeneralCardOf(*card_);
    specialObj->SetActive(general != nullptr);
    part::ShowText(specialPrice, {general ? Join("[s]", PriceOf(general), "[/s]") : ""});
  }

  Field<UILabel> TitleLab{"TitleLab"};
  Field<AwardGridCtrl> awardCtrlUp{"awardCtrlUp"};
  Field<AwardGridCtrl> awardCtrlDown{"awardCtrlDown"};
  Field<UICountDownTimer> countDownCtrl{"countDownCtrl"};
  Field<Node> specialObj{"specialObj"};
  Field<UILabel> specialPrice{"specialPrice"};
  Field<UILabel> GoBtnLab{"GoBtnLab"};
  Charges::Product card_;
};
const ComponentClass<PrivilegeCtrl_MonthWeek, &PrivilegeCtrl_MonthWeek::OnClickGo> kCardClass;

// Both cards side by side, which the layout says.
class MonthWeekCardPrivileFrame : public PrivilegeCtrlBase {
 public:
  void OnHelpClick() {
    Open(panels::UIHelpPanel, Join(TextOf("monthlyCardTips8"), "\n", TextOf("monthlyCardTips9")));
  }
};
const ComponentClass<MonthWeekCardPrivileFrame, &MonthWeekCardPrivileFrame::OnHelpClick> kCardsClass;

}  // namespace

Charges::Product CardOnOffer(EmMonthCardType general, EmMonthCardType first) {
  const auto of_general = Charges::GetMonthCardInfoByMonthType(general),
             of_first = Charges::GetMonthCardInfoByMonthType(first);
  const auto bought = [](const Shared<MonthCardInfo>& card) { return card && card->historyBuyTimes > 0; };
  if (bought(of_general)) return Charges::GetChargeTemplateVOByStatus(of_general->rechargeId);
  if (bought(of_first) && !of_general) return Charges::GetChargeTemplateVOByMonthCardType(general);
  // Also reached when the first card was bought but the general one has a record with
  // historyBuyTimes 0: the first card's product is still returned.
  if (of_first) return Charges::GetChargeTemplateVOByStatus(of_first->rechargeId);
  return Charges::GetChargeTemplateVOByMonthCardType(first, general);
}

bool MayRenew(EmMonthCardType card, int32_t days) {
  constexpr int32_t kWeek = 7, kMonth = 30;
  // Strictly fewer days: a general week card may be renewed with 6 days left but not with 7, a
  // general month card with 29 but not with 30. Other types get the limit 0, so they cannot be
  // renewed even at 0 days.
  return days < (card == GeneralWeekCardType ? kWeek : card == GeneralMonthCardType ? kMonth : 0);
}

}  // namespace game::privileges

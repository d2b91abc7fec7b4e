/*
 * Holds the small steps that screens selling for money share: starting a purchase, finding a
 * card's general counterpart and showing how long a card still runs. The functions keep no state
 * of their own and read what they need from ChargeDataCenter.
 */
#include "features/charge/public/sales.h"

#include "enums/items.h"
#include "features/activities/public/activity_view.h"
#include "shell/toast.h"
#include "tables/rows/charge.h"

namespace game::charge {

void Buy(const ChargeDataCenter::Product& product) {
  if (!product) return Toast("Pay_Unavailable");
  ChargeDataCenter::ChooseWayToCharge(*product);
}

ChargeDataCenter::Product GeneralCardOf(const ChargeTemplateVO& product) {
  using enum EmMonthCardType;
  switch (EmMonthCardType{product.isMonthCard}) {
    case FirstMonthCardType:
      return ChargeDataCenter::GetChargeTemplateVOByMonthCardType(GeneralMonthCardType);
    case FirstWeekCardType: return ChargeDataCenter::GetChargeTemplateVOByMonthCardType(GeneralWeekCardType);
    default: return nullptr;
  }
}

bool ShowTimeLeft(UICountDownTimer& timer, const Shared<MonthCardInfo>& card) {
  // The card may be null here, as it is for products that are no running card. ShowTimeLeft relies
  // on 0 days and 0 remaining for it, since card is dereferenced below once either is positive.
  const auto [days, remain] = ChargeDataCenter::GetMonthCardRemainTime(card);
  const bool runs = days > 0 || remain > 0;
  timer.node().SetActive(runs);
  // Stops a countdown left from an earlier call, which could otherwise write over the text with
  // the days.
  timer.SetCounting(false);
  if (days > 0) {
    timer.SetText(TextOf("Charge_LeftDays", days));
  } else if (runs) {
    activities::ShowTimeLeft(timer, card->endTime);
  }
  return runs;
}

}  // namespace game::charge

#pragma once

#include "data/charge/charge_data_center.h"
#include "widgets/texts/count_down_timer.h"

// What every screen that sells for money needs.
namespace game::charge {

// Null, a product that this edition doesn't sell, only tells the player so.
void Buy(const ChargeDataCenter::Product& product);

// The general card of which this one is the cheaper first purchase; null for anything else.
ChargeDataCenter::Product GeneralCardOf(const ChargeTemplateVO& product);

// How long a card still runs, in days and on its last day as a clock. False if it doesn't.
bool ShowTimeLeft(UICountDownTimer& timer, const Shared<MonthCardInfo>& card);

}  // namespace game::charge

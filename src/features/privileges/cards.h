#pragma once

#include "data/charge/charge_data_center.h"

// Week and month cards, which bring gems each day.
namespace game::privileges {

// The general card from its first purchase on, and before that the one for newcomers. Null if neither is
// sold.
ChargeDataCenter::Product CardOnOffer(EmMonthCardType general, EmMonthCardType first);

// Whether a card that still runs for so many whole days may be bought again already.
bool MayRenew(EmMonthCardType card, int32_t days);

}  // namespace game::privileges

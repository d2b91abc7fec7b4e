#pragma once

#include "data/charge/charge_data_center.h"

namespace game::privileges {

// The general card from its first purchase on, and before that the one for newcomers. Null if neither is
// sold.
ChargeDataCenter::Product CardOnOffer(EmMonthCardType general, EmMonthCardType first);

}  // namespace game::privileges

#pragma once

#include "data/dots/city_dots.h"

namespace game {

// Whoever has seen the offer hears of it again on the next day.
inline constexpr DailyGate kFirstPurchaseDotGate{"mainCityFirstRechargeTimeRp"};

}  // namespace game

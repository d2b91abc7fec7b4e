#pragma once

#include "core/deadline.h"

namespace game {

// The dot of the city's shop. The second puts it out: the player has looked, and sees it again on the next
// day.
void CheckMainCityShopRP();
void CheckMainCityShopCloseRP();
bool IsBlackMarketInTown();
void CloseBlackMarket();  // it has left the city, with its dot
// Asks for the special-price shop again when it is renewed.
void PriceShopUpdate(Deadline renewed);

}  // namespace game

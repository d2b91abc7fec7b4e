#pragma once

namespace game {

// The dots of the city's privileges. The second puts them out for today: the player has looked.
void CheckMainCityPrivilegeRP();
void CheckMainCityPricilegeCloseRP();

}  // namespace game

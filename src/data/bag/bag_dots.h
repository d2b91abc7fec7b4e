#pragma once

namespace game {

void CheckGiftPackageRP();  // the bag's first tab, while it holds gifts to open
// The city's bag button, for gifts and fragments that compose; at most once a game day.
void CheckMainCityBagRedPoint();
void ShowMainCityBagRP(bool isShow);
void CheckEquipmentToCompose();  // for copies that can be made into better equipment

}  // namespace game

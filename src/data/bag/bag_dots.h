#pragma once

namespace game {

void CheckGiftPackageRP();
// At most once a game day.
void CheckMainCityBagRedPoint();
void ShowMainCityBagRP(bool isShow);
void CheckEquipmentToCompose();

}  // namespace game

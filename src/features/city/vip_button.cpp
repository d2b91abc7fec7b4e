/*
 * Puts the icon and name of the VIP level after the player's own on a button, through SetIcon,
 * which the watch on PLAYERINFO calls.
 */
#include "features/city/vip_button.h"

#include "data/role/role_data_center.h"
#include "engine/scene/component_class.h"
#include "enums/data_types.h"
#include "enums/functions.h"
#include "features/city/public/main_city.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/rows/recharge.h"
#include "tables/static_data_center.h"

namespace game::city {
namespace {

const ComponentClass<VipButtonCtrl> kVipButtonClass;

}  // namespace

void VipButtonCtrl::OnEnable() { Watch(EmDataType::PLAYERINFO, &VipButtonCtrl::Redraw); }

bool VipButtonCtrl::SetIcon() {
  const auto next = StaticDataCenter::GetNextVipWithIcon(RoleDataCenter::Info().vipLv);
  // The city's screen disables and hides the button by its function ID, and the icon and name keep
  // their last values.
  if (!next) {
    ScreenSlot<CityButtons>::Call(&CityButtons::EnableFunctionBtn, static_cast<int32_t>(EmFunctionID::VIP),
                                  /*bEnable=*/false, /*bShow=*/false);
    return false;
  }
  btnIcon->SetImage(next->iconId);
  btnName->SetText(TextOf(next->languageId));
  return true;
}

}  // namespace game::city

#include "data/role/role_data_center.h"
#include "data/role/store_review.h"
#include "data_types/FIRST_RECHARGE_DATA.h"
#include "data_types/PLAYERINFO.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "enums/functions.h"
#include "features/city/function_buttons.h"
#include "features/city/public/main_city.h"
#include "framework/panels/screen_part.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/rows/charge.h"
#include "tables/static_data_center.h"
#include "widgets/pictures/image_ctrl.h"

// They wait for a layout of the city's buttons that names them.
namespace game::city {
namespace {

// A button of the city that shows the player's next VIP level. Without one it goes. The piece is `VipButton`.
class VipButtonCtrl : public ScreenPart {
 public:
  void OnEnable() override;
  bool SetIcon();  // whether there is a next level

 private:
  void Redraw() { SetIcon(); }

  Field<UILabel> btnName{"btnName"};
  Field<UIImageCtrl> btnIcon{"btnIcon"};
};

// Gone on a server that a store reviews.
class HideInReview : public Component {
 public:
  void OnStart() override { node().SetActive(!IsIOSAuditServer()); }
};

// In the city's scene: despite its name only there on such a server.
class MainCityHideInReview : public Component {
 public:
  void OnStart() override { node().SetActive(IsIOSAuditServer()); }
};

// Shows the button beside it for as long as the first recharge is offered.
class FirstRechargeCtrl : public Component {
 public:
  void OnStart() override {
    subscriptions_.Watch(EmDataType::FIRST_RECHARGE_DATA, {this, &FirstRechargeCtrl::OnFirstRechargeData});
    OnFirstRechargeData();
  }

 private:
  void OnFirstRechargeData() {
    if (const auto button = node().GetComponent<FunctionBtnCtrl>()) node().SetActive(button->IsEnabled());
  }

  Subscriptions subscriptions_;
};
const ComponentClass<HideInReview> kHideInReviewClass;
const ComponentClass<MainCityHideInReview> kShownInReviewClass;
const ComponentClass<FirstRechargeCtrl> kFirstRechargeCtrlClass;
const ComponentClass<VipButtonCtrl> kVipButtonClass;

}  // namespace

void VipButtonCtrl::OnEnable() { Watch(EmDataType::PLAYERINFO, &VipButtonCtrl::Redraw); }

bool VipButtonCtrl::SetIcon() {
  const auto next = StaticDataCenter::GetNextVipWithIcon(RoleDataCenter::Info().vipLv);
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

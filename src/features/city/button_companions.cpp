#include "data/charge/charge_data_center.h"
#include "data/dots/city_dots.h"
#include "data/role/role_screens.h"
#include "engine/pointer.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "protocol/charge.h"
#include "shell/screen_slot.h"
#include "shell/server_clock.h"
#include "ui/framework/prefs/player_prefer_entries.h"
#include "ui/widgets/texts/count_down_timer.h"

namespace game::city {
namespace {

// Counts down the offer for a first purchase, and takes its button away at the end.
class MainCityUIFirstRechargeBtnCdTime : public Component {
 public:
  void OnUpdate() override {
    const auto& offer = ChargeDataCenter::State().firstRechargeDayInfo;
    const int64_t end = offer && offer->chargeFirst == 0 ? offer->surplusTime : 0;
    if (std::exchange(end_, end) == end) return;
    timer->node().SetActive(end > ServerNow());
    if (end > ServerNow())
      timer->StartCountDown(end - ServerNow(), {this, &MainCityUIFirstRechargeBtnCdTime::endTimer});
  }

 private:
  void endTimer() {
    ScreenSlot<MainCityScreen>::Call(&MainCityScreen::RefreshTopBtn, EmFunctionID::FisrtRecharge);
  }

  Field<UICountDownTimer> timer{"timer"};
  int64_t end_ = -1;  // of the count-down that runs
};

// Marked as new the first time that a role sees it.
class MainCityUIPanelPrivilegeBtn : public Component, public PointerTarget {
 public:
  void OnStart() override {
    constexpr std::string_view kSeen = "MainCityUIPanelPrivilegeBtnNewState";
    newActivityObj->SetActive(PlayerPreferEntries::GetInt(kSeen, 0) == 0);
    if (IsShown()) PlayerPreferEntries::SetInt(kSeen, 1);
  }
  void OnClick() override { newActivityObj->SetActive(false); }

 private:
  Field<Node> newActivityObj{"newActivityObj"};
};

// Gone on a server that a store reviews.
class HideInReview : public Component {
 public:
  void OnStart() override { node().SetActive(!IsIOSAuditServer()); }
};

const ComponentClass<MainCityUIFirstRechargeBtnCdTime> kFirstRechargeClass(
    "MainCityUIFirstRechargeBtnCdTime");
const ComponentClass<MainCityUIPanelPrivilegeBtn> kPrivilegeButtonClass("MainCityUIPanelPrivilegeBtn");
const ComponentClass<HideInReview> kHideInReviewClass("HideInReview");

}  // namespace
}  // namespace game::city

#include "engine/scene/node.h"
#include "enums/data_types.h"
#include "features/city/function_buttons.h"
#include "framework/panels/subscriptions.h"

namespace game::city {
namespace {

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

const ComponentClass<FirstRechargeCtrl> kFirstRechargeCtrlClass;

}  // namespace
}  // namespace game::city

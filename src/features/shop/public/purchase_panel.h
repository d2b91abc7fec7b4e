#pragma once

#include <functional>
#include <optional>

#include "data/items/cost.h"
#include "framework/panels/panel.h"
#include "net/request_sink.h"
#include "widgets/buttons/count_stepper.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/price.h"
#include "widgets/players/vip_privilege_tip.h"

namespace game::shop {

constexpr int32_t kAnyNumber = -1;

// What a dialog sells.
struct Purchase {
  Amount thing;                       // one of it; none closes the dialog
  std::function<Cost(int32_t)> cost;  // of so many together, which the earlier ones may have made dearer
  int32_t left = kAnyNumber;
  int32_t at_once = 9999;  // the most of them together
  int32_t allowed = 0;     // of which these are left, where the player is told
  std::optional<VipGain> gain = {};
  int32_t start = 1;
  std::string_view done = {};  // the key of what a toast says once it is bought
};
// The largest count that stock and purse allow.
int32_t MostOf(const Purchase& purchase);

// Asks how many: goods, tickets, further tries. Each screen of this kind is a subclass, and a layout made of
// the piece `PurchaseDialog`:
//
//   class TicketPanel : public PurchasePanel {
//     Purchase Goods() const override {
//       const Cost one(EItemType::Diamond, 0, 20);
//       return {.thing = Ticket(), .cost = [one](int32_t count) { return one.Times(count); }};
//     }
//     void Order(int32_t count, const RequestEnded& ended) override {
//       ArenanewCGMessage::CG_BuyChallange_Arenanew(count, true, ended);
//     }
//   };
class PurchasePanel : public UIPanelCtrlBase {
 public:
  void OnResume() override;
  void CloseClick() override;

 protected:
  virtual Purchase Goods() const = 0;
  virtual void Order(int32_t count, const RequestEnded& ended) = 0;

 private:
  int32_t Count() const { return static_cast<int32_t>(stepper->Count()); }
  void Offer(int64_t count);
  int32_t FirstCount();
  void Redraw() { Offer(stepper->Count()); }
  void OnCount();
  void OnLimit(CountStepper::Limit limit);
  void OnConfirm();

  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<UILabel> nameLabel{"nameLabel"};
  Field<UILabel> ownNum{"ownNum"};
  Field<CountStepper> stepper{"stepper"};
  Field<PriceCtrl> price{"price"};
  Field<UIButton3> confirm{"confirm"};
  Field<Node> vipInfo{"vipInfo"};
  Field<UILabel> vipLabel{"vipLabel"};
  Field<VipPrivilegeTipCtrl> vipGain{"vipGain"};
  Purchase goods_;
  Amount refused_;  // the last order, if it was, with its count
};

}  // namespace game::shop

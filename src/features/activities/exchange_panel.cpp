/*
 * Lets the player choose how many times to take one offer of an exchange market. OnOpen keeps the
 * activity and the offer; Goods describes the offer to the shop's purchase panel, and Order sends
 * the chosen count.
 */
#include "data/activities/activity_details.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "enums/activities.h"
#include "features/activities/exchange.h"
#include "features/shop/public/purchase_panel.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/OperationActiviyMulBuy.h"

namespace game::activities {
namespace {

// How often something is exchanged.
class UIOperationActivityMulExchange : public PanelOf<panels::OperationActiviyMulBuy, shop::PurchasePanel> {
 public:
  void OnOpen(Shared<ActivityList> activity, Shared<ExchangeActivityItemBean> offer) override {
    entry_ = activity;
    offer_ = offer;
    limit->SetText(LimitText(*offer));
  }

 private:
  shop::Purchase Goods() const override {
    // Captured by value in the cost function below, which can thus be called after Goods has
    // returned.
    const Cost unit = FirstOf(offer_->afterConsumeList);
    return {.thing = FirstOf(offer_->itemRewardList),
            .cost = [=](int32_t count) { return unit.Times(count); },
            .left = HasLimit(*offer_) ? LeftOf(*offer_) : shop::kAnyNumber,
            .at_once = 100};
  }
  void Order(int32_t count, const RequestEnded& ended) override {
    // The offer's item id stands where other activities send the id of an entry, and ended is
    // passed on with the request.
    ActivityCGMessage::CG_Get_ActivityReward(entry_->activityId, offer_->itemId, count, true, ended);
  }

  Field<UILabel> limit{"limit"};
  Shared<ActivityList> entry_;
  Shared<ExchangeActivityItemBean> offer_;
};
const PanelClass<UIOperationActivityMulExchange> kCountPanel(panels::OperationActiviyMulBuy);
const PanelSample kCountSample(
    panels::OperationActiviyMulBuy,
    {.before = [] { ActivityDetails::RequestActivityDetail(ActivityType::EXCHANGE_ACTIVITY); },
     .args =
         [] {
           const auto market = ListedActivities::GetActivityByTYpe(ActivityType::EXCHANGE_ACTIVITY);
           // The offer is read from the detail, hence the request for it beforehand; the list must
           // have at least one offer.
           return Args{market->activityListData,
                       market->activityExchangeDetail->exchangeActivityItemList->front()};
         }});

}  // namespace
}  // namespace game::activities

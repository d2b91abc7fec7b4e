/*
 * Shows two kinds of offers: things exchanged for other things, and the day's deals for money. For
 * exchanges, ExchangeView sorts the offers into a grid, and a tap ends in Exchange, which either
 * sends a request for one or opens the panel that asks how many. FestivalOf decides between these
 * two ways, and also the order of the offers and whether the player's currency is shown. DealsView
 * builds its packs from the table rows and takes from the activity just which ones were bought.
 */
#include "features/activities/exchange.h"

#include <algorithm>

#include "data/charge/charge_data_center.h"
#include "data/items/item_info.h"
#include "data/items/owned.h"
#include "data/lists.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "enums/activities.h"
#include "features/activities/public/activity_view.h"
#include "panels/OperationActiviyMulBuy.h"
#include "shell/toast.h"
#include "tables/rows/activities.h"
#include "tables/rows/charge.h"
#include "widgets/items/pack_list.h"
#include "widgets/parts/show_text.h"

namespace game::activities {
// With 10 allowed and 3 used, an offer that resets shows the 7 left, and one that doesn't shows 7
// and 10. An offer without a limit gets a text without numbers.
std::string LimitText(const ExchangeActivityItemBean& offer) {
  if (!HasLimit(offer)) return TextOf("Operation_activity_ecchange_limit");
  if (offer.resetType != 0) return TextOf("OperationActivityExchangeNum", LeftOf(offer));
  return TextOf("OperationActivityPeriodExchangeNum", LeftOf(offer), offer.canExchangeTimes);
}

namespace {

// Festival markets, which have a currency of their own. A tap there exchanges one at once, while others ask
// how many. Beside each stands its number in the request.
constexpr std::pair<ActivityType, int32_t> kFestivals[] = {{ActivityType::CHANGE_ACTIVITY, 1},
                                                           {ActivityType::NEW_CHANGE_ACTIVITY, 2}};
// 0 means that the type is no festival, so the numbers in kFestivals must not be 0.
int32_t FestivalOf(ActivityType type) {
  const auto festival = std::ranges::find(kFestivals, type, &std::pair<ActivityType, int32_t>::first);
  return festival == std::end(kFestivals) ? 0 : festival->second;
}

// What can be exchanged, and what for.
class ExchangeItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto offer = Data<ExchangeActivityItemBean>();
    // An empty list gives an Amount of its own default, so an offer without a former price needs
    // no special case here; its label is emptied below unless the count is above 0.
    const Amount award = FirstOf(offer->itemRewardList), former = FirstOf(offer->beforeConsumeList);
    awardIcon->SetInfo(award.id, award.kind, award.count);
    awardName->SetText(GetCommonItemInfo(award.kind, award.id).ColoredName());
    limit->SetText(LimitText(*offer));
    price->Show(FirstOf(offer->afterConsumeList));
    part::ShowText(formerPrice, {former.count > 0 ? Format("[s]{0:N0}[/s]", former.count) : ""});
    // The button and the mark follow the same number: at 1 left the offer can be bought, at 0 it
    // is sold out.
    price->node().GetComponent<UIButton3>()->SetIsEnabled(LeftOf(*offer) > 0);
    soldOut->SetActive(LeftOf(*offer) < 1);
  }
  // A tap on the price counts as a tap on the whole cell.
  void OnBuyClick() { OnClick(); }

 private:
  Field<UIIconCtrl> awardIcon{"awardIcon"};
  Field<UILabel> awardName{"awardName"};
  Field<UILabel> limit{"limit"};
  Field<PriceCtrl> price{"buy"};
  Field<UILabel> formerPrice{"formerPrice"};
  Field<Node> soldOut{"soldOut"};
};
const ComponentClass<ExchangeItem, &ExchangeItem::OnBuyClick> kExchangeItem;

// All offers of a market, with what the player has of its currency.
class ExchangeView : public ActivityView {
 public:
  void OnEnable() override { Watch(EmDataType::ITEM_IN_SLOT, &ExchangeView::ShowOwned); }

 private:
  void Fill() override {
    offers->SetItemCallbackAction({this, &ExchangeView::Exchange});
    std::vector<Shared<ExchangeActivityItemBean>> list;
    if (const auto& detail = activity()->activityExchangeDetail) {
      // A copy of the list, so that sorting leaves the activity's own order alone.
      list = *detail->exchangeActivityItemList;
      CountDownTo(detail->endTime, AtEnd::Remove);
    }
    const bool by_id = FestivalOf(activity()->Type()) != 0;
    // Festivals go by item id. Elsewhere the key is 0 for what can still be had and 1 for what is
    // used up, so the latter sinks to the end; as the sort is stable, offers with equal keys keep
    // the order they came in.
    std::ranges::stable_sort(list, {},
                             [=](const auto& offer) { return by_id ? offer->itemId : LeftOf(*offer) < 1; });
    // Runs between the sort and the grid, so the places are arranged from the sorted list, before
    // it is shown.
    places_.Arrange(list, &ExchangeActivityItemBean::itemId);
    offers->SetInfoList(list, exchangeItem);
    ShowOwned();
  }
  void Leave() override { places_.Forget(); }
  void ShowOwned() {
    // This is also run by the watch on the player's items, which may come when no activity or
    // detail is set.
    const auto detail = activity() ? activity()->activityExchangeDetail : nullptr;
    const bool festival =
        detail && FestivalOf(activity()->Type()) != 0 && !detail->exchangeActivityItemList->empty();
    purse->SetActive(festival);
    if (!festival) return;
    // The first offer's price names the currency for the whole market, so all offers of a festival
    // are taken to cost the same thing.
    const Amount coin = FirstOf(detail->exchangeActivityItemList->front()->afterConsumeList);
    owned->ShowGain({coin.kind, coin.id, OwnedCount(coin.kind, coin.id)});
  }
  void Exchange(UISuperGridItemCtrl& cell) {
    const auto offer = cell.Data<ExchangeActivityItemBean>();
    const int32_t festival = FestivalOf(activity()->Type());
    // Other markets leave the price to the panel that asks for the count, and check just that
    // something is left.
    if (festival == 0) {
      if (LeftOf(*offer) < 1) return Toast("HappyYearActivity_ChangeEnough");
      return Open(panels::OperationActiviyMulBuy, activity()->activityListData, offer);
    }
    // A festival tap spends at once, so all is checked before the request: first the currency,
    // then what is left, then the end. A player who lacks the currency for a used-up offer is told
    // of the currency.
    if (!Cost(FirstOf(offer->afterConsumeList)).Enough()) return Toast("HappyYearActivity_BuyEnough");
    if (LeftOf(*offer) < 1) return Toast("HappyYearActivity_ChangeEnough");
    if (activity()->activityExchangeDetail->endTime <= ServerNow()) return Toast("HappyYearActivity_OutTime");
    ActivityCGMessage::CG_Exchange_Activity(offer->itemId, festival, true);
  }

  Field<UISuperGrid> offers{"offers"};
  Field<ExchangeItem> exchangeItem{"exchangeItem"};
  Field<Node> purse{"ownPurse"};
  Field<PriceCtrl> owned{"owned"};
  KeptPlaces places_;
};
const ComponentClass<ExchangeView> kExchangeView;
const CentrePage kExchangePage("ActivityExchange",
                               {ActivtyTemplateType::Exchange, ActivtyTemplateType::Change,
                                ActivtyTemplateType::New_Change});

// The day's deals for money, which the tables list.
class DealsView : public ActivityView {
 private:
  void Fill() override {
    const auto& detail = activity()->activityDailyRecharge;
    std::vector<Pack> list;
    for (const DayRechargeTemplateVO& deal : DayRechargeTemplateVODataCenter::All()) {
      // Without the detail no deal counts as bought. A deal can be had once, so left is either 1
      // or 0.
      const bool bought = detail && Contains(*detail->charge, deal.ID);
      list.push_back({.id = deal.ID,
                      .rewards = {{deal.itemType, deal.itemId, deal.itemNum}},
                      .left = bought ? 0 : 1,
                      .product = ChargeDataCenter::GetChargeTemplateVOByStatus(deal.ID),
                      .title = TextOf(deal.dayRechargeDisplay1)});
    }
    deals->onBuy = [](const Pack& deal) { ChargeDataCenter::ChooseWayToCharge(*deal.product); };
    deals->Show(list);
    // The end comes from the activity's list data, as the detail may still be missing.
    CountDownTo(activity()->activityListData->endTime, AtEnd::Remove);
  }

  Field<PackList> deals{"packs"};
};
const ComponentClass<DealsView> kDealsView;
const CentrePage kDealsPage("ActivityDeals", {ActivtyTemplateType::DailyRecharge});

}  // namespace
}  // namespace game::activities

/*
 * Turns the entries of an activity into packs and sells them through one view for four kinds of
 * activity. Fill looks its kind up in a table, lets the function named there build and sort the
 * packs, and hands them to the list, which calls Buy for the chosen one. Fill also leaves the end
 * of the sale in end_, which Buy checks before it starts a payment or sends a request. A chain is
 * treated apart, since its time belongs to the current pack and not to the activity.
 */
#include "features/activities/packs.h"

#include <algorithm>
#include <ranges>
#include <tuple>

#include "data/activities/progress_texts.h"
#include "data/charge/charge_data_center.h"
#include "data/lists.h"
#include "enums/activities.h"
#include "features/activities/public/activity_view.h"
#include "shell/toast.h"
#include "tables/rows/activities.h"
#include "tables/rows/charge.h"

namespace game::activities {
namespace {

// The parts of a resident gift's `progress`.
enum GiftPart : size_t { kBought, kLimit, kExperience, kTimeLeft, kStart, kEnd, kGift, kOpenLevel };

// Without a row, nothing of it is on sale.
Pack GiftPack(const ActivityItemBean& item, int32_t GiftsTemplateVO::*request_id) {
  // Only kGift leads to the table row; what has been bought and how often it may be comes from the
  // entry itself.
  const ProgressParts parts(item.progress);
  const auto gift = GiftsTemplateVODataCenter::GetTemplateVO(parts.Int(kGift), false);
  Pack pack{.rewards = item.itemRewardList};
  if (!gift) return pack;
  // Buy sends this id as it stands. The caller picks the column: ID for the packs of a period,
  // statusID for those of a chain.
  pack.id = (*gift).*request_id;
  // A limit of 3 with 1 bought leaves 2; with 4 bought it leaves 0 instead of -1.
  pack.left = std::max<int64_t>(0, parts.Long(kLimit) - parts.Long(kBought));
  // A pack gets either a price or a product. PeriodOrder tells the two sorts apart by the price,
  // Buy by the product.
  if (gift->mode == kForItem) {
    pack.price = Cost(gift->coinType, 0, gift->costitemNum);
  } else {
    pack.product = ChargeDataCenter::GetChargeTemplateVOByStatus(gift->statusID);
  }
  return pack;
}

// Compared from left to right, with false before true. Packs with a price come first, by its
// count; being sold out matters only between equal counts, and the id decides last. So a sold-out
// pack for 10 still stands before one for 20 that is on sale. Packs for money all count as 0.
auto PeriodOrder(const Pack& pack) {
  return std::tuple(!pack.price, pack.price ? pack.price->count : 0, pack.left < 1, pack.id);
}

// A chain's pack is on sale as long as it has time and copies left.
bool IsOnSale(const ActivityItemBean& item) {
  const ProgressParts parts(item.progress);
  return item.rewardState == 0 && parts.Long(kTimeLeft) > 0 && parts.Int(kLimit) > parts.Int(kBought);
}

// Packs for money or for the game's own things, until the activity ends or its next period begins.
class PacksView : public ActivityView {
 private:
  struct Kind {
    ActivtyTemplateType model;
    std::vector<Pack> (*packs)(const OperationActiviyData&);
    AtEnd at_end;
  };
  // Fill uses the result of its search without a test, so every kind that a page below names needs
  // a row here.
  static constexpr Kind kKinds[] = {{ActivtyTemplateType::Common, MoneyPacks, AtEnd::Remove},
                                    {ActivtyTemplateType::LimitRecharge, MoneyPacks, AtEnd::Nothing},
                                    {ActivtyTemplateType::MonthAndWeekGiftBag, PeriodPacks, AtEnd::Nothing},
                                    {ActivtyTemplateType::GrowUpGiftBag, CurrentPack, AtEnd::Nothing}};

  void Fill() override {
    const auto model = ActivtyTemplateType{activity()->activityListData->modelType};
    const Kind& kind = *std::ranges::find(kKinds, model, &Kind::model);
    packs->onBuy = {this, &PacksView::Buy};
    packs->Show(kind.packs(*activity()));
    // Returns before the common count-down, which would put the activity's end in place of the
    // pack's.
    if (model == ActivtyTemplateType::GrowUpGiftBag) return ShowChain();
    if (const auto& detail = activity()->activityItemDetail) CountDownTo(end_ = detail->endTime, kind.at_end);
  }
  void Leave() override { packs->ForgetPlaces(); }
  // Each pack of a chain has its own time and level.
  void ShowChain() {
    const auto& chain = activity()->Items();
    const auto current = CurrentOf(chain);
    // Serves as the stem of a text key here: "Chain" would give "Chain_02", which takes the level
    // as its argument.
    const std::string& name = activity()->activityListData->activityName;
    if (!current) return titleLabel->SetText(TextOf(Join(name, "_01")));  // all are bought
    const ProgressParts parts(current->progress);
    titleLabel->SetText(TextOf(Join(name, "_02"), parts.Int(kOpenLevel)));
    // The time was left when the detail came, which may be shown again later.
    if (std::exchange(chain_, activity()->activityItemDetail) != activity()->activityItemDetail)
      chain_end_ = ServerNow() + parts.Long(kTimeLeft);
    CountDownTo(end_ = chain_end_, AtEnd::Nothing);
  }
  void Buy(const Pack& pack) {
    // Checked at the click, because the packs may still be on show when their time is over. The
    // very second of the end counts as over.
    if (end_ <= ServerNow()) return Toast("LimitActivity_OutTime");
    if (pack.product) return ChargeDataCenter::ChooseWayToCharge(*pack.product);
    ActivityCGMessage::CG_Resident_GiftBuy(pack.id, true);
  }

  Field<PackList> packs{"packs"};
  // end_ belongs to whatever is shown now. chain_end_ is kept apart, so that the same detail shown
  // again keeps its end: 3600 left at 10000 gives 13600, and still does at 10600.
  int64_t end_ = 0, chain_end_ = 0;
  Shared<GC_Show_ActivityDetail_Msg> chain_;
};
const ComponentClass<PacksView> kPacksView;
const CentrePage kPacksPage("ActivityPacks",
                            {ActivtyTemplateType::GrowUpGiftBag, ActivtyTemplateType::MonthAndWeekGiftBag,
                             ActivtyTemplateType::LimitRecharge});
// The kind alone is not enough here: of the Common activities only those of the gift type get this
// layout.
const CentrePage kGiftsPage("ActivityPacks", {ActivtyTemplateType::Common}, ActivityType::GIFT_ACTIVITY);

}  // namespace

std::vector<Pack> MoneyPacks(const OperationActiviyData& activity) {
  constexpr std::string_view kPlain = "0";  // the `param` of a pack that praises neither bonus nor experience
  std::vector<Pack> packs;
  for (const auto& item : activity.Items()) {
    // A `param` other than "0" becomes the bonus text and also sets tells_experience.
    packs.push_back({.id = item->activityItemId,
                     .rewards = item->itemRewardList,
                     .left = ProgressTexts::GetLimitNum(*item),
                     .product = ChargeDataCenter::GetChargeTemplateVOByStatus(IntOrZero(item->jumpTo)),
                     .bonus = item->param == kPlain ? "" : item->param,
                     .tells_experience = item->param != kPlain});
  }
  // Packs on sale come first, each group by id: if 1 is sold out and 2 and 3 are not, the order is
  // 2, 3, 1.
  std::ranges::stable_sort(packs, {}, [](const Pack& pack) { return std::pair(pack.left < 1, pack.id); });
  return packs;
}

std::vector<Pack> PeriodPacks(const OperationActiviyData& activity) {
  std::vector<Pack> packs;
  for (const auto& item : activity.Items()) packs.push_back(GiftPack(*item, &GiftsTemplateVO::ID));
  std::ranges::stable_sort(packs, {}, PeriodOrder);
  return packs;
}

// Fill's title and CurrentPack both rely on this choice, so they speak of the same pack. Null
// comes only from an empty chain.
Shared<ActivityItemBean> CurrentOf(const Items& chain) {
  if (const auto open = FirstWhere(chain, [](const auto& item) { return IsOnSale(*item); })) return open;
  constexpr int32_t kWereOnSale[] = {1, 4};  // an entry's rewardState
  // Searched from the end for the latest one. With the states 4, 1, 0 and no time left on the
  // third, the second is taken. If none matches, the last of the chain stands in.
  for (const auto& item : std::views::reverse(chain)) {
    if (Contains(kWereOnSale, item->rewardState)) return item;
  }
  return chain.empty() ? nullptr : chain.back();
}

std::vector<Pack> CurrentPack(const OperationActiviyData& activity) {
  const auto current = CurrentOf(activity.Items());
  if (!current) return {};
  Pack pack = GiftPack(*current, &GiftsTemplateVO::statusID);
  // Copies may be left when the time is up. Setting them to 0 makes the pack count as sold out.
  if (ProgressParts(current->progress).Long(kTimeLeft) < 1) pack.left = 0;
  return {pack};
}

}  // namespace game::activities

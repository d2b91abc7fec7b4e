/*
 * Gathers three sources of gifts into one sorted list of LimitActivityData, so that the panel can
 * treat them alike. Operators' gifts are taken as they are, activity items are converted with the
 * help of their progress parts, and gift chains are built from table rows. Each converted gift
 * gets a sortVal, and a stable sort at the end sets the order. IsSoldOut and StatusOf then read
 * the common form, whatever the source was.
 */
#include "features/charge/limited_gifts.h"

#include <algorithm>

#include "data/activities/activity_record.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/activities/limited_offers.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "enums/activities.h"
#include "protocol/activity.h"
#include "shell/texts.h"
#include "tables/rows/activities.h"
#include "tables/rows/charge.h"

namespace game::charge {
namespace {

using Gift = Shared<LimitActivityData>;
using enum EmLimitActivityType;

// Leaves each activity 1000 places for its items; with more, they would run into those of the next
// activity.
constexpr int32_t kOrderStep = 1000;  // from one activity to the next

// Where an item's progress tells how often it was bought, how often it may be, when its sale ends and at
// which level it began.
struct Form {
  size_t least;    // parts; with fewer it tells nothing
  size_t end = 0;  // 0: the activity's end
  size_t open_level = 0;
};
// Says which progress parts hold what; parts 0 and 1 are the bought and allowed counts in every
// form. For SpecialGiftBag3, parts 2, 5 and an end time mean bought twice out of five, with its
// own end.
Form FormOf(const OperationActiviyData& activity) {
  if (activity.IsResident()) return {.least = 7, .end = 3, .open_level = 7};
  if (activity.Type() == ActivityType::SpecialGiftBag3) return {.least = 3, .end = 2};
  return {.least = 2};
}

// Picture ids come as a list, and the first is used: "12|15" gives 12.
int32_t FirstPicture(std::string_view ids) { return ProgressParts(ids, '|').Int(0); }

int32_t PictureOf(const OperationActiviyData& activity, const ActivityItemBean& item) {
  if (activity.IsResident()) {
    // For resident activities the type also serves as the key of the function table; without a row
    // the picture is 0.
    const auto row = FunctionTemplateVODataCenter::GetTemplateVO(activity.activityListData->type, false);
    return row ? FirstPicture(row->pictureID) : 0;
  }
  if (activity.Type() == ActivityType::SMALLMONTHCARD) return FirstPicture(item.param);
  return FirstPicture(activity.activityListData->activityPic);
}

Gift GiftOf(const OperationActiviyData& activity, const Shared<ActivityItemBean>& item) {
  const bool is_card = activity.Type() == ActivityType::SMALLMONTHCARD;
  const std::string& name = activity.activityListData->activityName;
  const ProgressParts parts(item->progress);
  const Form form = FormOf(activity);
  const auto gift = MakeShared<LimitActivityData>();
  gift->activityId = activity.activityListData->type;
  gift->limitActivityType = is_card ? SmallMonthCard : LimitActivity;
  gift->activityBean = item;
  gift->activityName = is_card ? name : TextOf(Join(name, "_02"));
  gift->activityImageId = PictureOf(activity, *item);
  // The end of the whole activity holds unless the item's progress brings its own end below.
  gift->surplusTime = activity.activityItemDetail->endTime;
  // Too few parts leave the counts at their defaults, but the gift is still listed.
  if (parts.size() < form.least) return gift;
  gift->buyTimes = parts.Int(0);
  gift->limitTimes = parts.Int(1);
  if (form.end > 0) gift->surplusTime = parts.Long(form.end);
  if (form.open_level > 0) gift->openlevel = parts.Int(form.open_level);
  return gift;
}

// Returns null for a chain without a table row; LimitedGifts skips those.
Gift GiftOf(const GiftChainBean& chain) {
  const auto row = GiftChainGroupTemplateVODataCenter::GetTemplateVO(chain.giftChainId, false);
  if (!row) return nullptr;
  const auto gift = MakeShared<LimitActivityData>();
  gift->limitActivityType = GiftChain;
  gift->surplusTime = chain.interval;
  gift->buyTimes = chain.buyTimes;
  gift->limitTimes = row->Limit;
  // A Limit of 0 in the row means that the chain can be bought without limit, so IsSoldOut stays
  // false for it.
  gift->limitBuyTimes = row->Limit != 0;
  gift->activityName = TextOf(row->ActivityName);
  gift->activityImageId = FirstPicture(row->pictureID);
  // Chains have no item of their own. One is made here because StatusOf and the panel read the
  // status id and rewards from activityBean.
  gift->activityBean = MakeShared<ActivityItemBean>();
  gift->activityBean->itemRewardList = Rewards(row->rewards()).ToRewardData();
  gift->activityBean->jumpTo = Join(row->statusID);
  return gift;
}

}  // namespace

bool IsSoldOut(const LimitActivityData& gift) {
  // With a limit of 5, the fifth purchase makes it sold out; without a limit the counts don't
  // matter.
  return gift.limitBuyTimes && gift.buyTimes >= gift.limitTimes;
}

// Needs an activityBean. The id is kept as text, which is why the chain's statusID is joined into
// a string above.
int32_t StatusOf(const LimitActivityData& gift) { return IntOrZero(gift.activityBean->jumpTo); }

std::vector<Gift> LimitedGifts() {
  const OperationActivityState& state = ActivityStore::State();
  // The list is copied but the gifts are shared with the store, so changing one here would change
  // the stored one.
  std::vector<Gift> gifts(state.giftBagDataByGM.begin(), state.giftBagDataByGM.end());
  for (const auto& activity : LimitedOffers::GetLimitOperationActivityList()) {
    const int32_t type = activity->activityListData->type;
    // The place of the type in LimitActivityID sets the order: at index 2 the items get 2000, 2001
    // and so on.
    int32_t place = kOrderStep * IndexWhere(state.LimitActivityID, [=](int32_t id) { return id == type; });
    for (const auto& item : activity->Items()) {
      gifts.push_back(GiftOf(*activity, item));
      gifts.back()->sortVal = place++;
    }
  }
  // Chains start one step after the last listed activity: with 3 ids they begin at 3000.
  int32_t place = kOrderStep * static_cast<int32_t>(state.LimitActivityID.size());
  if (state.activityGiftChain) {
    for (const auto& chain : ItemsOf(state.activityGiftChain->giftChainBeanList)) {
      const Gift gift = GiftOf(*chain);
      if (!gift) continue;
      gift->sortVal = place++;
      gifts.push_back(gift);
    }
  }
  // Stable, so gifts with equal sortVal stay in the order in which they were added, operators'
  // gifts first.
  std::ranges::stable_sort(gifts, {}, [](const Gift& gift) { return gift->sortVal; });
  return gifts;
}

}  // namespace game::charge

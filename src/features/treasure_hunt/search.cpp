/*
 * Settles what a search costs, asks the player where that is needed, and sends the request.
 * MaySearch has to return true before SendSearch is called, since SendSearch tests nothing itself.
 * Whether gems need a question is a flag kept in TreasureDataCenter for a place and a count; it is
 * set when the items run short and cleared when the player agrees.
 */
#include "features/treasure_hunt/search.h"

#include "data/treasure_hunt/treasure_data_center.h"
#include "enums/items.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "tables/rows/treasure_hunt.h"

// Pays for a search in the treasure hunt, and sends it.
namespace game::treasure_hunt {
namespace {

constexpr int32_t kCountedFree = 1, kTimedFree = 2;  // a row's freeType

Cost ItemsFor(const LotteryTemplateVO& place, Times times) {
  return {place.itemType, place.itemID, times == Times::Ten ? place.itemTenNum : place.itemNum};
}
// By which the store knows that a search shall ask before it takes gems.
int32_t ReminderOf(const LotteryTemplateVO& place, Times times) {
  // Place 20 gives 21 for one search and 30 for ten, so agreeing to one leaves the other's
  // question standing.
  return place.ID + static_cast<int32_t>(times);
}

// Once the items have run out, the next search would take gems without a word.
void RemindOfGems(const LotteryTemplateVO& place, Times times, int64_t used) {
  const Cost items = ItemsFor(place, times);
  // With 12 owned, 10 used and a price of 10, the 2 left are too few and the flag is set.
  if (place.isDiamond == 1 && items.Owned() - used < items.count)
    TreasureDataCenter::RemindOfGems(ReminderOf(place, times), true);
}

}  // namespace

bool IsCountedFree(const LotteryTemplateVO& place, const LotteryInfo& state) {
  return state.freeCdTime.Passed() && place.freeType == kCountedFree;
}

bool IsFreeNow(const LotteryTemplateVO& place, const LotteryInfo& state) {
  if (IsCountedFree(place, state)) return state.leftTimes > 0;
  return state.freeCdTime.Passed() && place.freeType == kTimedFree;
}

Cost CostOf(const LotteryTemplateVO& place, Times times) {
  const Cost items = ItemsFor(place, times);
  // Without gems as a way out, the item price is returned even when unaffordable, and cost.Check()
  // in MaySearch stops the search.
  if (place.isDiamond != 1 || items.Enough()) return items;
  return {EItemType::Diamond, 0, times == Times::Ten ? place.tenNum : place.oneNum};
}

int64_t CostOfTenSingle(const LotteryTemplateVO& place) {
  const bool takes_gems = CostOf(place, Times::Ten).kind == EItemType::Diamond;
  return int64_t{10} * (takes_gems ? place.oneNum : place.itemNum);
}

KXTask<bool> MaySearch(Ptr<const LotteryTemplateVO> place, Times times, bool goes_on) {
  const auto state = TreasureDataCenter::GetLotteryInfo(place->ID);
  if (times == Times::Once && state && IsFreeNow(*place, *state)) {
    RemindOfGems(*place, times, 0);
    co_return true;
  }
  const Cost cost = CostOf(*place, times);
  const bool takes_gems = cost.kind == EItemType::Diamond;
  const bool reminds = takes_gems && TreasureDataCenter::RemindsOfGems(ReminderOf(*place, times));
  if (reminds || (times == Times::Ten && !goes_on)) {
    const auto asking = Ask(TextOf(reminds ? "TreasureUseDiamondTip" : "TreasureTenTimeTip"), cost);
    const bool agreed = co_await asking;
    if (!agreed) co_return false;
    // Cleared only after a yes, so a refusal is followed by the same question next time.
    if (reminds) TreasureDataCenter::RemindOfGems(ReminderOf(*place, times), false);
  }
  if (!cost.Check()) co_return false;
  if (!takes_gems) RemindOfGems(*place, times, cost.count);
  co_return true;
}

void SendSearch(const LotteryTemplateVO& place, Times times) {
  LotteryCGMessage::CG_Lottery(place.ID, static_cast<int32_t>(times), true);
}

}  // namespace game::treasure_hunt

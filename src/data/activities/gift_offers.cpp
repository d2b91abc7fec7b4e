/*
 * Stores the server's gift offers in the shared activity state and publishes a notice once they
 * are in place; the list of gifts to pop up comes without one. Reward messages change the stored
 * offer rather than replace it, and are dropped when HasBase() finds nothing to apply them to.
 * Raised chances in recruiting are not stored here but read from the list of activities on demand,
 * with the id of the frame shown last kept in the player's preferences.
 */
#include "data/activities/gift_offers.h"

#include <algorithm>
#include <unordered_set>

#include "core/split.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/activities/activity_state.h"
#include "data/activities/coustom_gift_bag.h"
#include "data/has_base.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data_types/CoustomGiftBagInit.h"
#include "data_types/GC_Gift_Chain_Msg.h"
#include "data_types/VadiPowerActivity.h"
#include "data_types/VadiPowerActivityAward.h"
#include "data_types/ZiriGiftReward.h"
#include "data_types/ZiriGiftShow.h"
#include "enums/activities.h"
#include "enums/items.h"
#include "framework/prefs/player_prefer_entries.h"
#include "protocol/activity.h"
#include "protocol/answers.h"

namespace game {
namespace {

// The activity whose frame was shown last.
constexpr PlayerPreferEntries::Int kHeroFrameShown{"HeroRecruitUp"}, kPantheonFrameShown{"PantheonRecruitUp"};

bool IsFrameDue(ActivityType type, const PlayerPreferEntries::Int& shown) {
  const int32_t id = ListedActivities::GetActivityIdByType(type);
  // Either a new edition or an unfamiliar id makes the frame due; the id alone would not do, as an
  // edition may reuse the last one's. TakeNewEdition() stands first so that it is used up at every
  // call, even when the id differs as well.
  if (!ListedActivities::TakeNewEdition(type) && id == shown.Get()) return false;
  // Saved before the test for an open activity. With 57 saved and nothing listed, the id is 0, so
  // 0 is saved and the answer is false; if 57 is listed later, it is due again.
  shown.Set(id);
  return ListedActivities::IsActivityOpen(type);
}

const AnswerHandlers kGiftOfferHandlers{
    GiftOffers::OnReceiveGiftChainMsg, GiftOffers::OnThunderGodData,
    GiftOffers::OnThunderGodReward,    GiftOffers::OnReceiveCoustomGiftBagMessage,
    GiftOffers::ReceiveGiftPopList,    GiftOffers::OnRoyalTreasureData,
    GiftOffers::OnRoyalTreasureReward};

}  // namespace

void GiftOffers::OnReceiveGiftChainMsg(const Shared<GC_Gift_Chain_Msg>& msg) {
  State().activityGiftChain = msg;
  Publish(EmDataType::GC_Gift_Chain_Msg, {msg});
}

void GiftOffers::OnThunderGodData(const Shared<GC_Show_Thunder_GodDetail_Msg>& msg) {
  State().vadiPowerActivity = msg;
  Publish(EmDataType::VadiPowerActivity, {msg});
}

void GiftOffers::OnThunderGodReward(const Shared<GC_ThunderGod_Update_Item_Msg>& msg) {
  if (!HasBase(State().vadiPowerActivity, *msg)) return;
  // The message brings just this part, so the rest of the stored offer stays as it came.
  State().vadiPowerActivity->reachStandardActivityItem = msg->reachStandardActivityItem;
  Publish(EmDataType::VadiPowerActivityAward, {msg});
}

void GiftOffers::OnReceiveCoustomGiftBagMessage(const Shared<GC_CustomizedGiftDetail_Msg>& msg) {
  ReceiveCoustomGiftBags(*msg);
  // Must follow the line above, as it reads the front bag's state from the list just filled.
  ReleaseBoughtFrontBag();
  Publish(EmDataType::CoustomGiftBagInit, {msg});
}

void GiftOffers::ReceiveCoustomGiftBags(const GC_CustomizedGiftDetail_Msg& msg) {
  State().CoustomGiftBagList.clear();
  for (const auto& bag : ItemsOf(msg.giftItemList))
    State().CoustomGiftBagList.push_back(MakeShared<CoustomGiftBagData>(bag));
}

void GiftOffers::ReleaseBoughtFrontBag() {
  int32_t& in_front = State().CacheCoustomGiftItemID;
  const auto bag = FirstWhere(State().CoustomGiftBagList,
                              [&](const auto& one) { return one->ActivityItemID == in_front; });
  // A front bag that is missing from the list stays noted; only one that is found and completed is
  // released.
  if (bag && bag->RewardStatus == CoustomGiftBagAwardState::Completed) in_front = 0;
}

void GiftOffers::KeepInFront(int32_t bag) { State().CacheCoustomGiftItemID = bag; }

void GiftOffers::ClearCoustomGiftBagCache() {
  const std::string slots = PlayerPreferEntries::CoustomGiftBagID.Get();
  if (slots.empty()) return;
  // The saved text names the slots whose picks exist: "1203|1204" deletes two picks. The pieces
  // are views into `slots`, which must therefore outlive the loop.
  for (const std::string_view slot : Split(slots, '|', EmptyPieces::Dropped))
    PlayerPreferEntries::CoustomGiftBagAward.Delete(slot);
  PlayerPreferEntries::CoustomGiftBagID.Delete();
}

void GiftOffers::ReceiveGiftPopList(const Shared<GC_Send_Dialog_Msg>& msg) {
  std::vector<int32_t>& gifts = State().GiftPopList;
  // Starts with the kinds already waiting, so repeats are dropped whether they are in the list or
  // within the message. Waiting 3, 5 and a message of 5, 8, 8 give 3, 5, 8, in order of arrival.
  std::unordered_set<int32_t> held(gifts.begin(), gifts.end());
  for (const int32_t gift : ItemsOf(msg->typeList)) {
    if (held.insert(gift).second) gifts.push_back(gift);
  }
}

bool GiftOffers::IsContainGift(int32_t giftId) { return Contains(State().GiftPopList, giftId); }
void GiftOffers::RemoveGiftID(int32_t giftId) { std::erase(State().GiftPopList, giftId); }

void GiftOffers::OnRoyalTreasureData(const Shared<GC_RoyalTreasure_Show_ILR_Msg>& msg) {
  State().ziriGiftData = msg;
  Publish(EmDataType::ZiriGiftShow);
}

void GiftOffers::OnRoyalTreasureReward(const Shared<GC_RoyalTreasure_GetReward_ILR_Msg>& msg) {
  const auto& offer = State().ziriGiftData;
  if (!HasBase(offer, *msg)) return;
  const auto gift = FirstWhere(ItemsOf(offer->royalTreasureDataList),
                               [&](const auto& one) { return one->activityItemId == msg->activityItemId; });
  if (!gift) return LogWarning("reward of the unknown treasure ", msg->activityItemId);
  // The entry belongs to the stored offer, so whoever reads the offer later sees this state too.
  gift->rewardstate = static_cast<int32_t>(ActivityRewardState::Finish);  // chosen, but not paid yet
  Publish(EmDataType::ZiriGiftReward, {gift});
}

std::optional<std::vector<Shared<ItemInfo>>> GiftOffers::OpenRecruitUp() {
  const Activity activity = ListedActivities::GetActivityByTYpe(ActivityType::NEWLIMIT_RECRUIT);
  // No value means that the activity is not listed. One that is listed but has no item detail yet
  // gives an empty list instead.
  if (!activity) return std::nullopt;
  std::vector<Shared<ItemInfo>> heroes;
  for (const auto& item : activity->Items()) {
    // "1021_5" gives hero 1021 with the parameter "5"; without an underscore the parameter is
    // empty.
    const ProgressParts parts(item->progress, '_');
    ItemInfo& hero = *heroes.emplace_back(MakeShared<ItemInfo>());
    hero.itemType = static_cast<int32_t>(EItemType::Hero);
    hero.itemId = parts.Int(0);
    hero.comParam = parts.Text(1);
  }
  return heroes;
}

std::optional<GiftOffers::PantheonUp> GiftOffers::OpenPantheonRecruitUp() {
  const Activity activity = ListedActivities::GetActivityByTYpe(ActivityType::PantheonRecruitUpActivity);
  // Unlike in OpenRecruitUp(), a missing detail also gives no value, because all three fields are
  // taken from it.
  if (!activity || !activity->activityItemDetail) return std::nullopt;
  const GC_Show_ActivityDetail_Msg& detail = *activity->activityItemDetail;
  return PantheonUp{detail.globalRewardList, detail.startTime, detail.endTime};
}

// Asking counts as showing: the id is saved by the call itself, so ask only when the frame can
// really be put up.
bool GiftOffers::TakeHeroRecruitUpFrame() {
  return IsFrameDue(ActivityType::NEWLIMIT_RECRUIT, kHeroFrameShown);
}

bool GiftOffers::TakePantheonRecruitUpFrame() {
  return IsFrameDue(ActivityType::PantheonRecruitUpActivity, kPantheonFrameShown);
}

}  // namespace game

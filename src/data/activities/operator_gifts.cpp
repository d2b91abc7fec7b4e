/*
 * Keeps the operators' gifts in the store's giftBagDataByGM and remembers by name which of them
 * the player has seen. A request empties the list and asks for each key again; each answer then
 * adds or refreshes one gift and publishes the change. IsPopGmGift compares the held gifts with
 * the saved names, and MarkGmGiftsShown replaces those names with the gifts held at that moment.
 */
#include "data/activities/operator_gifts.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "data/activities/activity_record.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/activities/limit_activity_data.h"
#include "data/lists.h"
#include "data/publish.h"
#include "data_types/OperationActivityShowItemDetail_limitActivity.h"
#include "framework/prefs/player_prefer_entries.h"
#include "protocol/activity.h"
#include "protocol/answers.h"

namespace game {
namespace {

constexpr PlayerPreferEntries::Text kOperatorGiftsShown{"GMGIFTPOP"};  // a JSON list of their names

// Another one for each sale of a gift.
std::string NameOf(const LimitActivityDataByGm& gift) { return Join(gift.giftId, "-", gift.surplusTime); }

void GC_Show_Activity_Gift(const Shared<GC_Show_Activity_Gift_Msg>& msg) {
  auto& gifts = ActivityStore::State().giftBagDataByGM;
  auto gift = FirstWhere(gifts, [&](const auto& held) { return held->giftId == msg->giftKey; });
  if (!gift) gift = gifts.emplace_back(MakeShared<LimitActivityDataByGm>());
  gift->giftId = msg->giftKey;
  gift->activityName = msg->giftName;
  gift->surplusTime = msg->endTime;
  gift->limitActivityType = EmLimitActivityType::GMGifts;
  gift->buyTimes = msg->buyNum;
  gift->limitTimes = msg->limitNum;
  gift->activityImageId = IntOrZero(msg->giftBgd);
  gift->activityBean = MakeShared<ActivityItemBean>();
  gift->activityBean->rewardState = msg->state;
  gift->activityBean->itemRewardList = msg->rewardList;
  gift->activityBean->jumpTo = std::to_string(msg->statusId);
  // Comes after the fields are filled, so it also takes out an entry that this answer has just
  // added: with buyNum 3 and limitNum 3 nothing stays to pop up.
  if (msg->buyNum >= msg->limitNum) std::erase(gifts, gift);
  Publish(EmDataType::OperationActivityShowItemDetail_limitActivity, {std::string()});
}

const AnswerHandlers kOperatorGiftHandlers{GC_Show_Activity_Gift};

}  // namespace

void RequestOperatorGifts(const List<int64_t>& keys) {
  ActivityStore::State().giftBagDataByGM.clear();
  for (const int64_t key : keys) ActivityCGMessage::CG_Show_Activity_Gift(key, false);
}

bool IsPopGmGift() {
  // Parsing with exceptions off turns broken text into a value that is no array, and then each
  // held gift counts as not shown. Gift 7 ending at 1000 is sought as "7-1000", so a new end time
  // makes it unseen again.
  const auto shown = nlohmann::json::parse(kOperatorGiftsShown.Get(), nullptr, false);
  return std::ranges::any_of(ActivityStore::State().giftBagDataByGM, [&](const auto& gift) {
    return !shown.is_array() || !Contains(shown, NameOf(*gift));
  });
}

void MarkGmGiftsShown() {
  auto shown = nlohmann::json::array();
  for (const auto& gift : ActivityStore::State().giftBagDataByGM) shown.push_back(NameOf(*gift));
  kOperatorGiftsShown.Set(shown.dump());
}

}  // namespace game

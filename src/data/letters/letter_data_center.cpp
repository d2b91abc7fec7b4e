/*
 * Keeps the latest letter answer and derives from its days how many have been reached and whether
 * the dot should show. A reward answer replaces just the list of days within the stored letter, so
 * a full answer has to come first. Both handlers publish the same data type.
 */
#include "data/letters/letter_data_center.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data_types/LetterData.h"
#include "protocol/answers.h"

namespace game {
namespace {

constexpr int32_t kDayNotReached = 0, kDayClaimable = 1;  // a day's status

PerLogin<LetterDataCenter::Letter> anniversary_letter;

const List<Shared<LetterRewardBean>>& LetterDays() {
  return ItemsOf(anniversary_letter->data ? anniversary_letter->data->LetterRewardBean : nullptr);
}

const AnswerHandlers kLetterHandlers{LetterDataCenter::ReceivedData, LetterDataCenter::ReceivedRewards};

}  // namespace

LetterDataCenter::Letter& LetterDataCenter::State() { return *anniversary_letter; }

void LetterDataCenter::ReceivedData(const Shared<GC_Show_LetterInfo_Msg>& msg) {
  State().data = msg;
  Publish(EmDataType::LetterData);
}

void LetterDataCenter::ReceivedRewards(const Shared<GC_Letter_GetReward_Msg>& msg) {
  if (!State().data) return;
  State().data->LetterRewardBean = msg->LetterRewardBean;
  Publish(EmDataType::LetterData);
}

// Counts each status other than 0, so claimable days are included: 1, 1 and 0 give 2.
int32_t LetterDataCenter::DaysReached() {
  return static_cast<int32_t>(
      std::ranges::count_if(LetterDays(), [](const auto& day) { return day->status != kDayNotReached; }));
}

int32_t LetterDataCenter::RewardDotState() {
  if (!State().data) return -1;
  // Becomes 1 if a day is waiting to be claimed, otherwise 0.
  return std::ranges::any_of(LetterDays(), [](const auto& day) { return day->status == kDayClaimable; });
}

}  // namespace game

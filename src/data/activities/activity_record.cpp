/*
 * Answers questions about one running activity from its entry and item detail, mostly by cutting
 * the items' progress texts into parts. The ladder is refreshed inside the record and handed out
 * shared, so an earlier holder sees the new values too.
 */
#include "data/activities/activity_record.h"

#include <algorithm>

#include "core/deadline.h"
#include "core/split.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "engine/text.h"

namespace game {
namespace {

template <class T>
void PutAt(std::vector<T>& list, size_t position, T value) {
  // Grows the list by at most one place, so `position` may not exceed its size; the ladder's
  // counter rises by one from 0 and keeps to that.
  if (position == list.size()) list.emplace_back();
  list[position] = std::move(value);
}

}  // namespace

bool OperationActiviyData::HasEnded() const {
  const int64_t end = activityListData->endTime;
  // An end of 0 means none, and the moment of the end itself already counts as ended.
  return !IsResident() && end > 0 && end <= ServerNow();
}

const List<Shared<ActivityItemBean>>& OperationActiviyData::Items() const {
  return ItemsOf(activityItemDetail ? activityItemDetail->activityItemBeanList : nullptr);
}

Shared<ActivityItemBean> OperationActiviyData::GetBeanInRange(int32_t iParam) const {
  return FirstWhere(Items(), [=](const Shared<ActivityItemBean>& item) {
    const ProgressParts band(item->progress);
    // Both ends belong to the band: "4#10" takes ranks 4 and 10, but not 11.
    return band.size() == 2 && band.Int(0) <= iParam && iParam <= band.Int(1);
  });
}

Shared<OperationActiviyData::MyReward> OperationActiviyData::MyRewardData() {
  if (!activityItemDetail || !activityItemDetail->activityItemBeanList) return nullptr;
  if (!selfRewardData) selfRewardData = MakeShared<MyReward>();
  MyReward& ladder = *selfRewardData;
  size_t position = 0;
  for (const auto& item : Items()) {
    const ProgressParts step(item->progress, ':');
    // Skipped items use up no position, so the three lists stay parallel. "100:35" gives threshold
    // 100 and current 35.
    if (step.size() != 2) continue;
    PutAt(ladder.selfRewardData, position, item);
    PutAt(ladder.selfRewardValue, position, step.Int(0));
    PutAt(ladder.selfRewardState, position, item->rewardState);
    ladder.current = step.Int(1);
    ladder.max = std::max(ladder.max, step.Int(0));
    ++position;
  }
  return selfRewardData;
}

ProgressParts::ProgressParts(std::string_view progress, char separator)
    : parts_(Split(progress, separator, EmptyPieces::Kept)) {}

int32_t ProgressParts::Int(size_t index) const { return IntOrZero(Text(index)); }
int64_t ProgressParts::Long(size_t index) const { return ParseNumber<int64_t>(Text(index)).value_or(0); }

int32_t IntOrZero(std::string_view text) { return ParseNumber<int32_t>(text).value_or(0); }

}  // namespace game

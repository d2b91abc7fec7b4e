#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "data/activities/activity_store.h"
#include "protocol/activity.h"

namespace game {

enum class ActivityType : int32_t;

// A running activity: its entry in the server's list, and the details that have come since.
struct OperationActiviyData : Record {
  // The id of activities that the client builds from the function table, and of its own entries.
  static constexpr int32_t kResidentId = -1;

  // The personal ladder of a ranking activity.
  struct MyReward : Record {
    std::vector<Shared<ActivityItemBean>> selfRewardData;
    std::vector<int32_t> selfRewardValue, selfRewardState;
    int32_t current = 0;
    int32_t max = 0;  // the largest threshold seen so far
  };

  explicit OperationActiviyData(Shared<ActivityList> entry) : activityListData(std::move(entry)) {}

  ActivityType Type() const { return ActivityType{activityListData->type}; }
  bool IsResident() const { return activityListData->activityId == kResidentId; }
  bool HasEnded() const;  // by its entry; the next period of a resident one begins at once
  const List<Shared<ActivityItemBean>>& Items() const;  // of the item detail; empty without one

  // The item whose progress "first#last" spans the rank, or null.
  Shared<ActivityItemBean> GetBeanInRange(int32_t iParam) const;
  // Brings the ladder up to date from the items with a progress "threshold:current". Null without items.
  Shared<MyReward> MyRewardData();

  Shared<ActivityList> activityListData;  // never null
  Shared<GC_Show_ActivityDetail_Msg> activityItemDetail;
  Shared<GC_Show_ExchangeDetail_Msg> activityExchangeDetail;
  Shared<GC_Show_GodGamblingDetail_Msg> activityJumpDetail;
  Shared<GC_Show_Daily_Deal_Detail_Msg> activityDailyRecharge;
  Shared<GC_Show_NoGlobalNormalDetail_Msg> activityNoGlobalNormalDetail;
  Shared<MyReward> selfRewardData;
};

// An activity that the client adds by itself. The row is one of the function table, or of one like it.
template <class Row>
Shared<OperationActiviyData> MakeResidentActivity(const Row& row, int32_t type) {
  const auto entry = MakeShared<ActivityList>();
  entry->activityId = OperationActiviyData::kResidentId;
  entry->activityKind = ActivityStore::kCentreKind;
  entry->activityType = row.TypeID;
  entry->modelType = row.statusID;
  entry->type = type;
  entry->activityPic = row.pictureID;
  entry->activityName = row.ActivityName;
  entry->activityNotice = row.langActivityName3;
  return MakeShared<OperationActiviyData>(entry);
}

// The parts of an item's `progress`. A missing part is empty, and one that is no number reads as 0. The text
// must outlive it.
class ProgressParts {
 public:
  explicit ProgressParts(std::string_view progress, char separator = '#');

  size_t size() const { return parts_.size(); }
  std::string_view Text(size_t index) const { return index < size() ? parts_[index] : std::string_view(); }
  int32_t Int(size_t index) const;
  int64_t Long(size_t index) const;

 private:
  std::vector<std::string_view> parts_;
};

// 0 for a text that is no number.
int32_t IntOrZero(std::string_view text);

}  // namespace game

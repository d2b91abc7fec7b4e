#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "protocol/activity.h"

// Activities of targets to reach, some of whose rewards the player chooses from a pool.
namespace game {

// One reward slot of a target.
struct NewReachActivityOneRewardData : Record {
  Shared<ActivityOptionalItemNData> target;
  Shared<OptionalItemLibNData> OneRewardData;
  int32_t pos = 0;

  int32_t GetIndex() const { return pos + 1; }
  int32_t GetPoolID() const { return OneRewardData->libId; }
  int32_t GetRewardState() const { return target->rewardState; }
  const List<Shared<RewardData>>& GetRewardList() const;  // the options
  Shared<RewardData> GetReward() const { return OneRewardData->itemReward; }
  bool IsFixedReward() const { return GetRewardList().empty(); }
  bool HaveReward() const;
};

// One target.
struct NewReachActivityItemData : Record {
  using Slots = std::vector<Shared<NewReachActivityOneRewardData>>;

  Shared<GC_Show_UpStandardActivityDetail_Msg> detail;
  Shared<ActivityOptionalItemNData> AnItemData;
  Slots RewardList;

  int32_t GetActivityID() const { return detail->activityId; }
  int32_t GetActivityItemID() const { return AnItemData->activityItemId; }
  const std::string& GetJumpTo() const { return AnItemData->jumpTo; }
  int32_t GetRewardState() const { return AnItemData->rewardState; }
  std::string GetTitle() const;
  const Slots& GetRewardList() const { return RewardList; }
  Slots GetOptionalRewardList() const;
  bool IsSelectComplete() const;
  bool IsLastPoll() const { return detail->lunXunNum >= detail->lunXunCount; }
};

struct NewReachActivityData : Record {
  explicit NewReachActivityData(const Shared<GC_Show_UpStandardActivityDetail_Msg>& msg);

  int32_t ActivityID;
  int64_t StartTime, EndTime;
  int32_t CurrentDay;
  int32_t ActivityPollNum, ActivityPollMaxNum;  // the current cycle, and how many there are
  std::vector<Shared<NewReachActivityItemData>> ItemList;

  int64_t TimeLeft() const;  // milliseconds; negative afterwards
};

class NewReachActivityControl {
 public:
  struct Activities {
    std::map<int32_t, Shared<NewReachActivityData>> ActivityDic;  // the last detail of each listed type
    Shared<NewReachActivityData> CurrentActivityData;

    // Set by the screens.
    bool GetReward = false;  // a claim was sent, so the list keeps its scroll position
  };
  static Activities& State();

  static void ReceiveReachActivityDetailMsg(const Shared<GC_Show_UpStandardActivityDetail_Msg>& msg);
  static Shared<NewReachActivityData> GetActivityData(int32_t activityType);  // null before its detail
  static void SwitchOffNewDots();  // those that mark these activities as new
};

}  // namespace game

#pragma once

#include <cstdint>

#include "protocol/activity.h"

namespace game {

// Tasks for the first days, whose number earns further rewards.
class AchieveActivityDataCenter {
 public:
  struct Tasks {
    Shared<GC_Show_GrowthTaskActivityDetail_Msg> data;
  };
  static Tasks& State();
  static void ReceivedData(const Shared<GC_Show_GrowthTaskActivityDetail_Msg>& msg);
  static void CollectReward(int32_t rewardInstId);  // of a task, a score or a day's pack
  static int32_t RewardDotState();                  // for the dot; -1 before the first answer
};

}  // namespace game

#pragma once

#include <cstdint>

#include "protocol/activity.h"
#include "protocol/letter.h"

// Two activities that unlock their rewards day by day. HasCanGetReward() is the count of the activity's dot,
// or -1 before its first answer.
namespace game {

// Tasks for the first days, whose number earns further rewards.
class AchieveActivityDataCenter {
 public:
  struct Tasks {
    Shared<GC_Show_GrowthTaskActivityDetail_Msg> data;
  };
  static Tasks& State();
  static void ReceivedData(const Shared<GC_Show_GrowthTaskActivityDetail_Msg>& msg);
  static void GetReward(int32_t rewardInstId);  // of a task, a score or a day's pack
  static int32_t HasCanGetReward();
};

// The anniversary letter.
class LetterDataCenter {
 public:
  struct Letter {
    Shared<GC_Show_LetterInfo_Msg> data;
    bool activityOver = false;  // set by the screen's count-down
  };
  static Letter& State();
  static void ReceivedData(const Shared<GC_Show_LetterInfo_Msg>& msg);
  static void ReceivedRewards(const Shared<GC_Letter_GetReward_Msg>& msg);
  static int32_t crtDay();  // the days that have come
  static int32_t HasCanGetReward();
};

}  // namespace game

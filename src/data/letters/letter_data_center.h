#pragma once

#include <cstdint>

#include "protocol/letter.h"

namespace game {

// The anniversary letter, with a gift for each day.
class LetterDataCenter {
 public:
  struct Letter {
    Shared<GC_Show_LetterInfo_Msg> data;
  };
  static Letter& State();
  static void ReceivedData(const Shared<GC_Show_LetterInfo_Msg>& msg);
  static void ReceivedRewards(const Shared<GC_Letter_GetReward_Msg>& msg);
  static int32_t DaysReached();     // the days that have come
  static int32_t RewardDotState();  // for the dot; -1 before the first answer
};

}  // namespace game

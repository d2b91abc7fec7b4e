#pragma once

#include <cstdint>

#include "core/deadline.h"
#include "protocol/common.h"
#include "protocol/newguide.h"

namespace game {

struct timeRewardTemplateVO;

struct OnlineRewardState {
  Ptr<const timeRewardTemplateVO> trData;  // null while no reward waits
  Shared<RewardData> rData;                // its first thing, which the button shows
  Deadline reachTime;
  bool clickGap = false;  // a claim has just been sent
};

// The reward that follows each stretch of time online.
class OnlineRewardDataCenter {
 public:
  static const OnlineRewardState& State();
  static void UpdateData(const Shared<GC_Online_TimeReward_Msg>& msg);
  static int64_t timeLeft();  // milliseconds; -1 while no reward waits
  static void OnBtnClick();   // claims it

  static bool IsRewardShown();  // while the wheel of the interval runs, it stands in for one of them
};

}  // namespace game

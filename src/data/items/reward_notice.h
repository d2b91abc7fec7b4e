#pragma once

#include "core/registered.h"
#include "enums/items.h"
#include "protocol/system.h"

namespace game {

// What becomes of the server's notice of rewards from this source, if it is not shown at once in the common
// window:
//
//   const Registered<RewardNotice> kEggRewards{{EmSytemAwardType::EGG, GoldenDataCenter::CacheRewardNotice}};
struct RewardNotice {
  EmSytemAwardType source;
  void (*receive)(const Shared<GC_Sys_Reward_Msg>& notice);
};

}  // namespace game

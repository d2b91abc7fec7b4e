#pragma once

#include <cstdint>

#include "core/registered.h"
#include "protocol/system.h"

namespace game {

enum class EmSytemAwardType : int32_t;

// What becomes of the server's notice of rewards from this source, if it is not shown at once in the common
// window:
//
//   const Registered<RewardNotice> kEggRewards{{EmSytemAwardType::EGG, GoldenDataCenter::CacheRewardNotice}};
struct RewardNotice {
  EmSytemAwardType source;
  void (*receive)(const Shared<GC_Sys_Reward_Msg>& notice);
};

}  // namespace game

#pragma once

#include "data/items/rewards.h"
#include "protocol/activity.h"

namespace game::activities {

constexpr int32_t kWithoutLimit = 9999;  // more exchanges than this are any number

inline int32_t LeftOf(const ExchangeActivityItemBean& offer) {
  return offer.canExchangeTimes - offer.getExchangeTimes;
}
// Lists of an offer hold one thing.
inline Amount FirstOf(const Shared<List<Shared<RewardData>>>& things) {
  const Rewards list(things);
  return list.empty() ? Amount() : list.front();
}

}  // namespace game::activities

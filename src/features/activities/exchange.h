#pragma once

#include <string>

#include "data/items/rewards.h"
#include "protocol/activity.h"

// How the offers of an exchange event are read: things that the player gets for other things.
namespace game::activities {

inline bool HasLimit(const ExchangeActivityItemBean& offer) {
  constexpr int32_t kMostCounted = 9999;  // the server tells more for "any number"
  return offer.canExchangeTimes <= kMostCounted;
}
inline int32_t LeftOf(const ExchangeActivityItemBean& offer) {
  return offer.canExchangeTimes - offer.getExchangeTimes;
}
// How often it can still be had, in words.
std::string LimitText(const ExchangeActivityItemBean& offer);
// Lists of an offer hold one thing.
inline Amount FirstOf(const Shared<List<Shared<RewardData>>>& things) {
  const Rewards list(things);
  return list.empty() ? Amount() : list.front();
}

}  // namespace game::activities

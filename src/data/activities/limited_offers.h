#pragma once

#include <cstdint>

#include "data/activities/activity_store.h"
#include "engine/base/signal.h"

namespace game {

// Offers that end soon.
class LimitedOffers : public ActivityStore {
 public:
  static Activities GetLimitOperationActivityList();
  // Fetches all their details. The callback is called once, when every request has ended in any way.
  static void RequestLimitActivityData(const Callback<>& callback = {});
  static void MarkNewOffers();                // marks what is new since the last time
  static int64_t GetLimitActivityLessTime();  // milliseconds until the next offer ends; below 1 without one
  static bool IsAnyOnSale();
  static bool HasLimitActivity();  // or the one for a first purchase

 private:
  static void RequestDetails();
  static void EndCycleOnceAnswered();
};

}  // namespace game

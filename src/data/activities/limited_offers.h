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
  // Marks the city's button if an offer is new since the last cycle of requests.
  static void MarkNewOffers();
  static void LimitOffersSeen();  // takes the mark away
  // The gift that their panel selects when it next opens, by its product; 0 for none.
  static void SelectNext(int32_t product);
  static int32_t TakeSelected();
  // Whether an offer has begun since the player last saw them, on this device. The very first ones count as
  // seen: the city's button tells of them, and nothing pops up.
  static bool HasUnseenOffer();
  static void NoteOffersSeen();
  static int64_t GetLimitActivityLessTime();  // milliseconds until the next offer ends; below 1 without one
  static bool IsAnyOnSale();
  static bool HasLimitActivity();  // or the one for a first purchase

 private:
  static void RequestDetails();
  static void EndCycleOnceAnswered();
};

}  // namespace game

#pragma once

#include "engine/base/ref.h"
#include "engine/base/value.h"
#include "engine/task.h"

namespace game::city {

// Completes once nothing covers the city and no lesson speaks, which may be at once. What opens by itself
// waits for that.
KXTask<> CityIsBare();

// Opens offers by themselves while the player is in the city. Its subscriptions end with it.
class OfferPopups : public Object {
 public:
  explicit OfferPopups(bool from_login);

 private:
  void CheckIfOpenLimitActivityPanel(const Args&);
  KXTask<> ShowLimitedOffers();
  void ShowStageGift(const Args& paras);

  bool from_login_;
  bool waits_ = false;  // for the bare city, with new limited offers
};

}  // namespace game::city

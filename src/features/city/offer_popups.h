#pragma once

#include "engine/base/ref.h"
#include "engine/base/value.h"

namespace game::city {

// Opens offers by themselves while the player is in the city. Its subscriptions end with it.
class OfferPopups : public Object {
 public:
  explicit OfferPopups(bool from_login);

 private:
  void CheckIfOpenLimitActivityPanel(const Args&);
  void ShowStageGift(const Args& paras);

  bool from_login_;
};

}  // namespace game::city

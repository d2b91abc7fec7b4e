#pragma once

#include "widgets/items/price.h"
#include "widgets/texts/count_down_timer.h"

namespace game::retrieve {

// The wait after a rebirth, which diamonds or an item end. Both prices fall with the time that is left.
class RebirthCooldown : public Component {
 public:
  bool Runs() const;
  void Begin(Callback<> ended);
  static Cost Price(bool by_item);

 private:
  void Write(int64_t left, UILabel& label);

  Field<UICountDownTimer> countdown{"countdown"};
  Field<PriceCtrl> diamondPrice{"diamondPrice"};
  Field<PriceCtrl> itemPrice{"itemPrice"};
};

}  // namespace game::retrieve

#pragma once

namespace game {

// A screen that shows whether the day's VIP gift has been collected.
class VipGiftScreen {
 public:
  virtual ~VipGiftScreen() = default;
  virtual void OnDailyGiftStatusUpdate() = 0;
};

}  // namespace game

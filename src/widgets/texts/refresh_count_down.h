#pragma once

#include <string>

#include "engine/scene/field.h"
#include "widgets/texts/count_down_timer.h"

namespace game {

// Counts down to the server's daily reset, and then asks for the next one. The piece is `ResetClock`.
class UIRefreshTimeCountDownCtrl : public Component {
 public:
  Field<UICountDownTimer> timeCtrl{"timeCtrl"};
  Field<std::string> endsKey{"endsKey"};  // takes the time as {0}

  void OnEnable() override { RefreshCountDown(); }
  void OnDisable() override { CancelCalls(); }

 private:
  virtual bool IsWeekly() const { return false; }
  void RefreshCountDown();
};

class UIRefreshTimeCountDownCtrl_Weekly : public UIRefreshTimeCountDownCtrl {
  bool IsWeekly() const override { return true; }
};

}  // namespace game

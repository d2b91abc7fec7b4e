#pragma once

#include <string>

#include "framework/panels/screen_part.h"
#include "widgets/texts/count_down_timer.h"

namespace game {

// Counts down to the server's daily reset, and then to the next one, which comes with the server's time. The
// piece is `ResetClock`.
class UIRefreshTimeCountDownCtrl : public ScreenPart {
 public:
  Field<UICountDownTimer> timeCtrl{"timeCtrl"};
  Field<std::string> endsKey{"endsKey"};  // takes the time as {0}

  void OnEnable() override;

 private:
  virtual bool IsWeekly() const { return false; }
  void RefreshCountDown();
};

class UIRefreshTimeCountDownCtrl_Weekly : public UIRefreshTimeCountDownCtrl {
  bool IsWeekly() const override { return true; }
};

}  // namespace game

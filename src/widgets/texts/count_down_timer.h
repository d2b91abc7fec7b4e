#pragma once

#include <cstdint>

#include "engine/base/signal.h"
#include "engine/scene/component.h"
#include "engine/ui/label.h"

namespace game {

// Writes on the label beside it how much time is left, second by second. Times are milliseconds.
class UICountDownTimer : public Component {
 public:
  enum class TimerType { SystemTime, EngineTime };  // engine time stands still with the game
  using ShowTimeFunc = Callback<int64_t, UILabel&>;
  static constexpr int64_t DayTime = 86400000;

  // Calls `endfunc` at the end, and `warningFunc` once when no more than `warningTime` is left. Without a
  // new one the earlier warning stays.
  void StartCountDown(int64_t time, Callback<> endfunc = {}, TimerType type = TimerType::SystemTime,
                      int64_t warningTime = 0, Callback<> warningFunc = {});
  // Stopped, the time runs on unseen.
  bool IsTime() const { return isTime_; }
  void SetIsTime(bool isTime);

  void SetShowTimeFunc(ShowTimeFunc func) { showTimeFunc_ = std::move(func); }  // writes the label instead
  void SetWarningFunc(Callback<> func) { warningFunc_ = std::move(func); }
  void SetText(std::string_view text);

  void OnUpdate() override;

 protected:
  virtual std::string FormatTimeLabel(int64_t hours, int64_t minutes, int64_t seconds);

 private:
  int64_t Now() const;
  void Show(int64_t left);

  Ref<UILabel> timeLabel_;
  ShowTimeFunc showTimeFunc_;
  Callback<> endfunc_;
  Callback<> warningFunc_;
  TimerType timerType_ = TimerType::SystemTime;
  int64_t time_ = 0;
  int64_t beginTime_ = 0;
  int64_t warningTime_ = 0;
  int64_t shown_ = -1;  // seconds
  bool isTime_ = false;
  bool isWarning_ = false;
};

}  // namespace game

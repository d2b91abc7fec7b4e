#pragma once

#include "engine/scene/field.h"
#include "widgets/texts/count_down_timer.h"

namespace game {

// The server's time of day.
class ServerTimeCtrl : public Component {
 public:
  Field<UILabel> lblServerTime{"lblServerTime"};  // null: the one beside it

  void SetUITime();
  void OnEnable() override { SetUITime(); }
  void OnUpdate() override { SetUITime(); }

 private:
  int64_t shown_ = -1;  // seconds
};

// Counts whole seconds down on the label beside it, by nominal frames, and then switches itself off.
class ShowCountDownCtrl : public Component {
 public:
  void StartCountDown(int32_t tempNum, Callback<> callBack);
  void OnUpdate() override;

 private:
  Callback<> endCallBack_;
  double plusTimer_ = 0;
  bool isStartPlay_ = false;
};

// A count-down inside a text that takes hours, minutes and seconds as {0}, {1} and {2}.
class UITextAndCountDownCtrl : public UICountDownTimer {
 public:
  Field<std::string> formatStringKey{"formatStringKey"};
  Field<bool> useFormatString{"useFormatString", true};  // off: it is the text itself

 protected:
  std::string FormatTimeLabel(int64_t hours, int64_t minutes, int64_t seconds) override;
};

// A count-down that tells only the days, begun ones too, until the last one.
class UIWorldBossCountDownCtrl : public UICountDownTimer {
 protected:
  std::string FormatTimeLabel(int64_t hours, int64_t minutes, int64_t seconds) override;
};

}  // namespace game

#include "widgets/texts/count_down_timer.h"

#include "engine/format.h"
#include "engine/scene/world.h"
#include "framework/layout/completion.h"
#include "shell/format_time.h"
#include "shell/timer_schedule.h"

namespace game {

static const ComponentClass<UICountDownTimer> kCountDownTimerClass;
static const FieldPiece kPiece(ClassOf<UICountDownTimer>(), ClassOf<UILabel>());

void UICountDownTimer::StartCountDown(int64_t time, Callback<> endfunc, TimerType type, int64_t warningTime,
                                      Callback<> warningFunc) {
  time_ = time;
  endfunc_ = std::move(endfunc);
  timerType_ = type;
  warningTime_ = warningTime;
  if (warningFunc) warningFunc_ = std::move(warningFunc);
  isWarning_ = false;
  beginTime_ = Now();
  timeLabel_ = node().GetComponent<UILabel>();
  SetIsTime(timeLabel_ != nullptr);
}

void UICountDownTimer::SetIsTime(bool isTime) {
  isTime_ = isTime;
  shown_ = -1;
}

void UICountDownTimer::SetText(std::string_view text) {
  if (!timeLabel_) timeLabel_ = node().GetComponent<UILabel>();
  if (timeLabel_) timeLabel_->SetText(text);
}

int64_t UICountDownTimer::Now() const {
  return timerType_ == TimerType::EngineTime ? TruncTo<int64_t>(world().Clock().time * 1000)
                                             : LocalMilliseconds();
}

void UICountDownTimer::OnUpdate() {
  if (!isTime_ || node().UiHidden()) return;
  const int64_t left = time_ - (Now() - beginTime_);
  if (left <= 0) {
    Show(0);
    isTime_ = false;
    const Callback<> ended = endfunc_;  // may start the next one, and so replace itself
    ended();
    return;
  }
  if (left / 1000 != shown_) Show(left);
  if (isWarning_ || left > warningTime_) return;
  isWarning_ = true;
  const Callback<> warned = warningFunc_;
  warned();
}

void UICountDownTimer::Show(int64_t left) {
  shown_ = left / 1000;
  if (!timeLabel_) return;
  if (showTimeFunc_) {
    showTimeFunc_(left, *timeLabel_);
  } else {
    timeLabel_->SetText(FormatTimeLabel(shown_ / 3600, shown_ / 60 % 60, shown_ % 60));
  }
}

std::string UICountDownTimer::FormatTimeLabel(int64_t hours, int64_t minutes, int64_t seconds) {
  return MUtils::ClockText(hours, minutes, seconds);
}

}  // namespace game

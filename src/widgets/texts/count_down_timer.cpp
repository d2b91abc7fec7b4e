/*
 * Drives a label's countdown and the single outcome at its end. The three public starts turn their
 * input into an end and a due time in milliseconds, and Start reconciles them with the state of
 * the previous run, since a redraw may start the same clock again. OnUpdate then writes the label,
 * warns, and once due_ is reached calls ended_ and may refresh the screen.
 */
#include "widgets/texts/count_down_timer.h"

#include "engine/scene/world.h"
#include "framework/layout/completion.h"
#include "framework/panels/panel.h"
#include "net/unasked_requests.h"
#include "shell/texts.h"

namespace game {

static const ComponentClass<UICountDownTimer> kCountDownTimerClass;
static const FieldPiece kPiece(ClassOf<UICountDownTimer>(), ClassOf<UILabel>());

static uint64_t OpeningOfScreen(const Node& node) {
  const auto screen = node.GetComponentInParent<UIPanelCtrlBase>();
  return screen ? screen->OpenOrder() : 0;
}

void UICountDownTimer::StartCountDown(Deadline end, Callback<> ended) {
  Start(Kind::Tells, end.End(), (end.Passed() ? end.ToAsk() : end).End(), std::move(ended));
}

void UICountDownTimer::AskAtEnd(Deadline end, Callback<> ask) {
  Start(Kind::Asks, end.End(), end.ToAsk().End(), std::move(ask));
}

void UICountDownTimer::StartGameTime(int64_t milliseconds, Callback<> ended) {
  kind_ = Kind::GameTime;  // which Now() goes by
  const int64_t end = Now() + milliseconds;
  Start(kind_, end, end, std::move(ended));
}

void UICountDownTimer::Start(Kind kind, int64_t end, int64_t due, Callback<> ended) {
  kind_ = kind;
  const uint64_t opening = OpeningOfScreen(node());
  const bool has_time = end > Now();
  // A new opening forgets that the end was already told, so it may be told once more.
  if (std::exchange(opening_, opening) != opening) {
    has_ended_ = false;
  } else if (end == end_ && !has_ended_) {
    due = due_;  // drawn again, it doesn't begin to wait anew
  }
  if (has_time) has_ended_ = false;
  // Its time may have run out since the last frame.
  const bool runs = has_time || (refreshes_ && due == due_);
  refreshes_ = kind == Kind::Asks || (kind == Kind::Tells && runs);
  end_ = end;
  due_ = due;
  ended_ = std::move(ended);
  // A start without time left skips the warning.
  has_warned_ = !has_time;
  timeLabel_ = node().GetComponent<UILabel>();
  SetCounting(timeLabel_ != nullptr);
}

void UICountDownTimer::SetCounting(bool counting) {
  counting_ = counting;
  // The time left never gives -1 seconds, so the next update writes the label even if the second
  // is unchanged.
  shown_ = -1;
}

void UICountDownTimer::ShowAs(std::string_view key) {
  showTimeFunc_ = [key = std::string(key)](int64_t left, UILabel& label) {
    label.SetText(TextOf(key, TimeLeftText(left)));
  };
}

void UICountDownTimer::SetWarning(int64_t left, Callback<> warned) {
  warning_ = left;
  warned_ = std::move(warned);
}

void UICountDownTimer::SetText(std::string_view text) {
  if (!timeLabel_) timeLabel_ = node().GetComponent<UILabel>();
  if (timeLabel_) timeLabel_->SetText(text);
}

int64_t UICountDownTimer::Now() const {
  return kind_ == Kind::GameTime ? TruncTo<int64_t>(world().Clock().time * 1000) : ServerNow();
}

void UICountDownTimer::OnUpdate() {
  if (!counting_ || node().UiHidden()) return;
  const int64_t now = Now(), left = std::max<int64_t>(end_ - now, 0);
  // Whole seconds are compared, so from 61999 ms down to 61000 ms the label is written once.
  if (left / 1000 != shown_) Show(left);
  if (!has_warned_ && left <= warning_) {
    has_warned_ = true;
    // The flag is set first and the callback copied, since it may set a new warning in place of
    // itself.
    const Callback<> warned = warned_;
    warned();
  }
  const bool is_end = end_ > 0 && !has_ended_;
  // Between end_ and due_ the clock stays at zero and keeps checking.
  if (is_end && now < due_) return;
  // Cleared before `ended` runs, so that a start made in there keeps its own counting.
  counting_ = false;
  // What has passed since the screen was closed says nothing of its new opening.
  if (!is_end || opening_ != OpeningOfScreen(node())) return;
  has_ended_ = true;
  const bool refreshes = refreshes_;  // which `ended` may change
  const UnaskedRequests unasked;
  const Callback<> ended = ended_;  // may start the next one, and so replace itself
  ended();
  const auto screen = refreshes ? node().GetComponentInParent<UIPanelCtrlBase>() : nullptr;
  if (screen) screen->Refresh();
}

void UICountDownTimer::Show(int64_t left) {
  shown_ = left / 1000;
  if (!timeLabel_) return;
  if (showTimeFunc_) {
    showTimeFunc_(left, *timeLabel_);
  } else {
    // 3725 s gives 1, 2 and 5.
    timeLabel_->SetText(FormatTimeLabel(shown_ / 3600, shown_ / 60 % 60, shown_ % 60));
  }
}

std::string UICountDownTimer::FormatTimeLabel(int64_t hours, int64_t minutes, int64_t seconds) {
  return MUtils::ClockText((hours * 60 + minutes) * 60 + seconds);
}

}  // namespace game

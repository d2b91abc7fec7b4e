#pragma once

#include <cstdint>
#include <string>

#include "core/deadline.h"
#include "engine/base/signal.h"
#include "engine/scene/component.h"
#include "engine/ui/label.h"
#include "shell/format_time.h"

namespace game {

// Writes on the label beside it how much time is left, second by second. At the end its screen is refreshed.
//
// Each end has its outcome once, also one that has passed when it begins, such as that of an answer with 0 as
// the time left. That one comes 5 s later, unless another end is told by then: what a store still holds may
// be of the last edition. Started again without time left, as by a redraw, the clock is silent until a time
// has run or its screen opens anew. So is the empty Deadline of a missing date, which is no end.
class UICountDownTimer : public Component {
 public:
  using ShowTimeFunc = Callback<int64_t, UILabel&>;  // milliseconds
  static constexpr int64_t DayTime = 86400000;

  // Calls `ended` at the end.
  void StartCountDown(Deadline end, Callback<> ended = {});
  // The same where `ask` asks the server what follows. That comes 5 s after this call at the earliest, even
  // if the end is nearer, so that an answer without time left isn't asked for again and again.
  void AskAtEnd(Deadline end, Callback<> ask);
  // Counts milliseconds that stand still with the game.
  void StartGameTime(int64_t milliseconds, Callback<> ended = {});
  // Stopped, the time runs on unseen.
  bool IsCounting() const { return counting_; }
  void SetCounting(bool counting);

  // The text of the key takes it as {0}.
  void ShowAs(std::string_view key);
  void SetShowTimeFunc(ShowTimeFunc func) { showTimeFunc_ = std::move(func); }  // writes the label instead
  // Calls `warned` once for each start, when no more than so many milliseconds are left.
  void SetWarning(int64_t left, Callback<> warned);
  void SetText(std::string_view text);

  void OnUpdate() override;

 protected:
  virtual std::string FormatTimeLabel(int64_t hours, int64_t minutes, int64_t seconds);

 private:
  enum class Kind { Tells, Asks, GameTime };

  int64_t Now() const;
  void Start(Kind kind, int64_t end, int64_t due, Callback<> ended);
  void Show(int64_t left);

  Ref<UILabel> timeLabel_;
  ShowTimeFunc showTimeFunc_;
  Callback<> ended_;
  Callback<> warned_;
  int64_t warning_ = 0;
  int64_t end_ = 0, due_ = 0;  // `due_`: when `ended_` is called
  int64_t shown_ = -1;         // seconds
  uint64_t opening_ = 0;       // of its screen
  Kind kind_ = Kind::Tells;
  bool has_ended_ = false;  // `ended_` was called
  bool refreshes_ = false;  // its screen at the end; what began without time left was drawn so
  bool counting_ = false;
  bool has_warned_ = false;
};

}  // namespace game

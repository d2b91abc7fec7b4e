#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/signal.h"

namespace game {

// Keyed entries that fire at a time of the server's clock. They outlive a log-out.
class ServerTimer {
 public:
  // Called every frame with the milliseconds left, and with 0 when the entry fires.
  using timeDelegate = Callback<double, const std::string&>;

  // Replaces the entry of that key. Once fired it is removed, or fires again after `delaySeconds`. It also
  // ends with its callback's owner.
  static void AddExecuteTimeList(std::string_view key, timeDelegate callback, int64_t executeTime,
                                 double delaySeconds, bool isRemove);
  // Takes effect at the next update, on whatever entry has the key by then.
  static void RemoveExecuteTimeKey(std::string_view key);
  static void UpdateServerTimer();
  static void Clear();
};

// An interval that its owner may change while the timer runs.
struct FloatTime : Record {
  explicit FloatTime(float seconds) : value(seconds) {}
  float value;
};

// Fires at intervals of frame time; its owner steps it.
class LocalTimer {
 public:
  explicit LocalTimer(float seconds) : UpdateTime(MakeShared<FloatTime>(seconds)) {}

  Signal<> EventHandle;
  Shared<FloatTime> UpdateTime;
  bool IsPause = false;

  void Update();      // fires at most once
  void StayUpdate();  // fires for every interval that has passed
  // The same by the wall clock, which neither slow motion nor a pause of the game holds up.
  void UnscaleUpdate();
  void UnscaleStayUpdate();
  void Stop();

 private:
  void Advance(float seconds, bool catch_up);
  float passTime_ = 0;
};

}  // namespace game

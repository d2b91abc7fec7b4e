#pragma once

#include <algorithm>
#include <compare>
#include <cstdint>

namespace game {

// The server's time: milliseconds since 1970, universal time. It runs on by the device's steady clock,
// whatever the device's date says, and outlives a log-out.
int64_t ServerNow();
void SetServerNow(int64_t milliseconds);

// A moment on the server's clock at which something ends. Made when the answer arrives, it stays right
// however much later a screen opens. The default one has passed.
class Deadline {
 public:
  Deadline() = default;
  static Deadline At(int64_t server_milliseconds) { return Deadline(server_milliseconds); }
  static Deadline In(int64_t milliseconds);

  int64_t End() const { return end_; }
  int64_t Left() const;  // milliseconds, never negative
  bool Passed() const { return Left() == 0; }
  // When to ask the server what follows: not within the next 5 s, or an answer without time left would be
  // asked for again and again.
  Deadline ToAsk() const { return std::max(*this, In(kAskPause)); }
  auto operator<=>(const Deadline&) const = default;

 private:
  static constexpr int64_t kAskPause = 5000;  // milliseconds

  explicit Deadline(int64_t end) : end_(end) {}
  int64_t end_ = 0;
};

}  // namespace game

#pragma once

namespace game {

// What is sent while one of these lives shows no loading indicator, which would take the player's taps: it is
// a clock that asks, and not he.
class UnaskedRequests {
 public:
  UnaskedRequests() { ++alive_; }
  ~UnaskedRequests() { --alive_; }
  UnaskedRequests(const UnaskedRequests&) = delete;
  UnaskedRequests& operator=(const UnaskedRequests&) = delete;

  static bool AreSent() { return alive_ > 0; }

 private:
  static inline int alive_ = 0;
};

}  // namespace game

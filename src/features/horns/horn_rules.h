#pragma once

#include <string>
#include <vector>

#include "protocol/broadcast.h"

// Horns are the bars at the top of the screen on which broadcasts of the server run: what other players have
// won, and what the operators announce.
namespace game::horns {

enum BroadcastType : int32_t { kPlayerType = 1, kSystemType, kRedPacketType };

// Decides when a broadcast is shown again. Times are seconds of game time.
class HornCarrier {
 public:
  // It lasts for the broadcast's `count` showings, or for its window of time.
  enum class Lasts { Count, Window };
  HornCarrier(Shared<Broadcast> broadCast, Lasts lasts, double now);

  // Whether a showing is due now. None is used up while the player is busy.
  bool ShowBroadCast(double now, bool busy);
  bool Ended() const { return ended_; }
  const Shared<Broadcast>& broadCast() const { return broadCast_; }

 private:
  Shared<Broadcast> broadCast_;
  Lasts lasts_;
  int32_t playLeftTimes_;
  double began_, next_step_;
  bool ended_ = false;
};

// What waits for a bar, highest priority first.
class HornQueue {
 public:
  static constexpr size_t MESSAGE_POOL_MAX_COUNT = 5;

  void Add(Shared<Broadcast> notice);  // of too many, the earliest of the lowest priority goes
  Shared<Broadcast> Take();            // null if none waits
  bool Empty() const { return waitingLst_.empty(); }

 private:
  std::vector<Shared<Broadcast>> waitingLst_;
};

// A broadcast's text, with gaps of spaces for its badges.
struct HornText {
  struct Badge {
    int32_t viplv = 0;
    int32_t imageID = 0;  // of a Blue Diamond, in place of the level
    int character = 0;    // the middle of its gap
  };
  std::string text;
  std::vector<Badge> badges;
};
HornText TextOfBroadcast(const Broadcast& info);

}  // namespace game::horns

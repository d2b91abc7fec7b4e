#pragma once

#include <cstdint>

namespace game {

// Asks the server about paid orders until it has delivered them. An order that is under way when the login
// ends is asked about once its role is back, also after a restart. If its payment takes longer still, the
// report of that begins the questions anew, in whatever login it comes, and each login asks once.
class RechargeManager {
 public:
  static void HandOver(int64_t order);  // one whose payment may be reported from now on
  static void Remember(int64_t order);  // one that the SDK has taken: later logins ask, in case it is paid
  static void AddOrder(int64_t order);  // a paid one: asks at once, or goes on with as many questions again
  // A payment was reported, which may be that of any order. Returns the newest that wasn't asked about yet,
  // or 0.
  static int64_t AskAboutAll();
  // For a paid one whose goods take long: says once that the player needn't pay again. From then on each
  // minute asks about it, and he is told when they come, in whatever login.
  static void TellToWait(int64_t order);
  static bool IsAwaited(int64_t order);  // after that, until they have come
  static bool EndWait(int64_t order);    // for one that was refused after all: returns whether it was awaited
};

}  // namespace game

#pragma once

#include <functional>

#include "data/pvp/fight.h"
#include "data/under_way.h"

namespace game {

// Has the server look for a match, which may take so long that the player begins another fight meanwhile.
// Keep it in the store's state.
class MatchSearch {
 public:
  // `send` passes what it gets to the sender. It is not called while the server still looks for an earlier
  // match, which serves as well. `failed` hears of a request whose end no answer tells.
  void Ask(Fight fight, const std::function<void(RequestEnded)>& send, std::function<void()> failed);
  // From the answer. The fights that come with it are dropped if another one was begun since.
  void End(bool found);

  static bool DropsFights();  // for PvpDataCenter

 private:
  UnderWay asking_;
  EmPVPType kind_{};
};

}  // namespace game

#pragma once

#include <utility>
#include <vector>

#include "protocol/share.h"

namespace game {

// Tasks that reward the player for sharing a link. The server sends them unasked.
class ShareDataCenter {
 public:
  enum Status : int32_t { kNotReached, kReady, kShared, kClaimed };
  using Shares = std::vector<Shared<Share>>;
  struct Tasks {
    Shares shareList;        // those furthest on first, claimed ones last
    Shares promptShareList;  // those that became ready since the list was last taken
  };
  static Tasks& State();

  static void ReceiveShareList(const Shared<GC_Get_ShareList_Msg>& msg);
  static void UpdateShare(const Shared<GC_Update_Share_Msg>& msg);
  static Shares GetSharePromptList() { return std::exchange(State().promptShareList, {}); }
};

}  // namespace game

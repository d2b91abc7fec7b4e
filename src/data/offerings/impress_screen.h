#pragma once

#include "protocol/impress.h"

namespace game {

// The daily worship and the fortune sticks keep no state: their answers go to the panel while it is shown,
// through its ScreenSlot.
class ImpressScreen {
 public:
  virtual ~ImpressScreen() = default;
  virtual void ReceiveImpressInfoFromServer(const Shared<GC_Show_Worship_Msg>& msg) = 0;
  virtual void ReceiveImpressResultFromServer(const Shared<GC_Worship_Msg>& msg) = 0;
  virtual void ReceiveShowBallotFromServer(const Shared<GC_Show_Ballot_Msg>& msg) = 0;
  virtual void ReceiveBallotResultFromServer(const Shared<GC_Ballot_Msg>& msg) = 0;
  virtual void ReceiveShowRanksFromServer(const Shared<GC_Show_Ranks_Msg>& msg) = 0;
};

}  // namespace game

#pragma once

#include "engine/base/singular.h"
#include "protocol/offon.h"

namespace game {

// The server's switches: its operators can take any game function off for everybody.
class FunctionOpenMgr : public Singular<FunctionOpenMgr> {
 public:
  void ReceiveFunctionList(const GC_Offon_Msg& msg);
  // Changes a switch that the list has.
  void UpdateFunctionOffon(const Shared<OffOnBean>& bean);
  void Forget() { offOnDataList_ = nullptr; }
  // What the server does not mention is on.
  bool CheckFunctionOffByGM(int functionID) const;

  // On a server that a store reviews: paid things are hidden for the rest of the run.
  bool hideInReview = false;

 private:
  Shared<OffOnBean>* Find(int functionID) const;

  Shared<List<Shared<OffOnBean>>> offOnDataList_;
};

}  // namespace game

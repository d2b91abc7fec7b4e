#pragma once

#include <cstdint>

#include "engine/base/port.h"

namespace game::results {

// What a result needs of other modes and the edition.
class ResultPort : public Port<ResultPort> {
 public:
  virtual void ClearAdGame() {}
  virtual void ShowShareJumpPanel() {}
  virtual bool EveryBattleIsWon() { return false; }
  // True if the edition has its own way out of a result, and has taken it.
  virtual bool LeaveByEdition(bool /*won*/) { return false; }
};

}  // namespace game::results

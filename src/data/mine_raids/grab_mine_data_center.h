#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "protocol/mine.h"

namespace game {

struct GrabMineState {
  Shared<GC_Tab_Data_Msg> CurrentMineMsg;  // the last page
  int32_t MineAddition = 0;                // what an activity adds to the output, in ten-thousandths
  bool IsGrabPvpSuccess = false;           // until a screen has celebrated it
};

// The pages of mines that players occupy, help on and fight for. The screens send most requests themselves,
// and get the answers that are not named here as payloads.
class GrabMineDataCenter {
 public:
  enum class MineAreaType : int32_t { NormalArea = 1, GoldArea };

  static GrabMineState& State();
  static bool TakeSuccess() { return std::exchange(State().IsGrabPvpSuccess, false); }
  static void NoteRaid(bool won) { State().IsGrabPvpSuccess = won; }
  static std::vector<std::string> MineAreaNameList();  // in the order of the areas

  static void ReceiveMinePage(const Shared<GC_Tab_Data_Msg>& msg);
  static void OccupyMineSuccess(const Shared<GC_Mine_Occupy_Msg>& msg);
  static void ReceiveGrabMineMsg(const Shared<GC_Mine_MyLog_Msg>& msg);
};

}  // namespace game

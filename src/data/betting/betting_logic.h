#pragma once

#include <cstdint>
#include <vector>

#include "core/deadline.h"
#include "protocol/diamondclon.h"
#include "protocol/mammon.h"
#include "protocol/role.h"

namespace game {

struct VipPrivilegeTemplateVO;

// The slot machine, through its ScreenSlot.
class BettingScreen {
 public:
  virtual ~BettingScreen() = default;
  virtual void OnPlayRewardReceived(int32_t /*diamond*/) {}
  virtual void OnDrawFailed() {}
};

struct BettingState {
  Shared<GC_Get_MammonInfo_Msg> bettingData = MakeShared<GC_Get_MammonInfo_Msg>();  // never null
  Deadline end;                                                                     // of its `surplustime`
  int32_t functionID = 0;                                // of the event that it belongs to
  std::vector<Shared<Rolemammon>> playerBettingMsgList;  // other players' wins, newest first
  int32_t win = 0;                                       // that the player has not seen yet
  Shared<RoleResBean> lacksWin;                          // the purse without it; the server's next one has it
};

// Two events with the same slot machine for diamonds. The one that the server reported last counts.
class BettingLogic {
 public:
  static BettingState& State();
  static void OnPanelOpened();  // asks for the other players' wins

  static void OnBettingDataRecieved(const Shared<GC_Get_MammonInfo_Msg>& msg);
  static void OnBettingDataRecieved(const Shared<GC_Get_DiamondClonInfo_Msg>& msg);
  static void OnPlayerBettingMsgListReceived(const std::vector<Shared<Rolemammon>>& mammonList);
  static void OnBettingDataUpdated(int32_t diamond);
  // The screen calls it when the player has seen the win.
  static void BookWin();
  static void TellAndBookWin();  // for one that no screen has shown

  // Takes the cost from the shown diamonds at once; a refused or lost draw gives it back.
  static void Draw(int32_t cost);

  static bool IsBettingOver(int32_t functionid);
  static Ptr<const VipPrivilegeTemplateVO> GetNextMoreMammonVip();  // the next level that allows more draws
};

}  // namespace game

#pragma once

#include "protocol/club_dice.h"

namespace game {

struct ClubShakeDiceState {
  Shared<GC_Club_Enter_Dice_Msg> shakeDiceData;
  int32_t preShakeDiceCount = 0;  // the sixes of the throw before, which messages call images
};

// The club's dice game. Throws patch the state that came on entering, and drive the open screen.
class ClubShakeDiceDataCenter {
 public:
  static ClubShakeDiceState& State();
  static void RemoveAllData();

  static void SetShakeDiceInfo(const Shared<GC_Club_Enter_Dice_Msg>& msg);
  static void SetShakeDiceBestPlayerInfo(const Shared<GC_Club_Dice_Best_Msg>& msg);
  static void UpdateShakeOneTimesInfo(const Shared<GC_Club_Start_Dice_Msg>& msg);
  static void UpdateChangeOneTimesInfo(const Shared<GC_Club_Change_Dice_Msg>& msg);
  static void UpdateCompleteOneTimesInfo(const Shared<GC_Club_Accounts_Dice_Msg>& msg);
};

}  // namespace game

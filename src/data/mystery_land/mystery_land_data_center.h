#pragma once

#include <cstdint>

#include "protocol/activity.h"

namespace game {

// What lasts for one login.
struct MysteryLandState {
  Shared<GC_Show_Treasure_Data_Msg> data = MakeShared<GC_Show_Treasure_Data_Msg>();
  bool received = false;  // until then `data` is blank, and nothing patches it
};

// The board game in which a hero travels by dice and meets incidents.
class MysteryLandDataCenter {
 public:
  static MysteryLandState& State();

  static void OnDataReceived(const Shared<GC_Show_Treasure_Data_Msg>& msg);
  static void OnSelectHeroResultReceived(const Shared<GC_Select_Hero_Msg>& msg);
  static void OnDiceResultReceived(const Shared<GC_Play_Dice_Msg>& msg);
  static void OnSavePointResultReceived(const Shared<GC_Play_Blocking_Msg>& msg);
  static void OnSelectIncidentResultReceived(const Shared<GC_Select_Incident_Msg>& msg);
  static void OnResetResultReceived(const Shared<GC_Reset_Treasure_Msg>& msg);
  static void OnBuyStrengthResultReceived(const Shared<GC_Buy_Treasure_Msg>& msg);

  static bool IsEnd();
  // Drawn at random; 0 for none.
  static int32_t IncidentOfType(int32_t eventType);
  static int32_t IncidentAt(int32_t point);  // in one case of ten
};

}  // namespace game

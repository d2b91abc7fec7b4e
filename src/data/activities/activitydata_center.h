#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "data/items/item_entry.h"
#include "protocol/activity.h"
#include "protocol/role.h"

namespace game {

struct ActivitydataState {
  std::vector<Shared<AdvFigureBean>> CurremtAdvFigureList;
  Shared<GC_GET_STARGIFTBAG_DATA_Msg> currentStarPacketData;
  Deadline exchangeEnd;
  std::vector<Shared<ExchangeInfo>> HaveExchangeList;
  std::array<std::vector<Shared<ItemInfo>>, 4> keyarray;  // the choices for the hero gathering award, by slot
};

// The data of activity screens that have no record in the list of activities.
class ActivitydataCenter {
 public:
  static ActivitydataState& State();

  static void OnMaterialExchangeDataReceived(const GC_Exchange_Data_Msg& msg);
  static std::vector<Shared<AdvFigureBean>> AdvertFigures();  // those that have a texture
  static void SetGatheringChoice(size_t slot, std::vector<Shared<ItemInfo>> choice) {
    State().keyarray.at(slot) = std::move(choice);
  }
  static void ClearGatheringChoices() { State().keyarray = {}; }
};

}  // namespace game

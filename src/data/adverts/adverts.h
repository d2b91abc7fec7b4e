#pragma once

#include <cstdint>
#include <vector>

#include "protocol/activity.h"

namespace game {

// The box that fills with every advert watched.
struct AdvertBaoxiangData {
  int32_t num = 0, count = 0;  // adverts watched, and needed
  int32_t vipLevel = 0;        // from which the box needs none
  int64_t endTime = 0;
  int32_t rewardState = 0;
  Shared<RewardItemData> item, items;  // for one advert; in the box
};

// The wheel that spins once for every advert.
struct AdvertRouletteData {
  int32_t itemId = 0;                  // the slot of the last spin; -1 before one
  int32_t chouNum = 0, chouCount = 0;  // spins used, and allowed
  int32_t vipLevel = 0, freeNum = 0, state = 0;
  int64_t endTime = 0;
  std::vector<Shared<RewardItemData>> items;

  int32_t chouPossibilityCount() const { return chouCount - chouNum; }
};

// The two events that pay for watching adverts. Their screens fill the records from the answers.
class AdvertManager {
 public:
  struct Events {
    AdvertBaoxiangData advertBaoxiangData;
    AdvertRouletteData advertRouletteData;
    bool isClickPlayButton = false;  // the next advert to finish loading is played
  };
  static Events& State();
  static bool GetTreasureActivityStatus();  // whether the box is on offer
};

}  // namespace game

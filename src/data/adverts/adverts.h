#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/port.h"
#include "engine/base/signal.h"
#include "engine/task.h"
#include "protocol/activity.h"

namespace game {

// Films that earn something for whoever watches them. An edition with an SDK that has some plugs it.
class FilmPort : public Port<FilmPort> {
 public:
  // Fetches one ahead of its time. `viewer` is for the server that hears of it: JSON.
  virtual void Load(const std::string& /*placement*/, const std::string& /*viewer*/) {}
  // Calls `ended` in any case, with whether the film was watched to its end.
  virtual void Play(Callback<bool> ended) { ended(false); }
};

// The box that fills with every advert watched.
struct AdvertBaoxiangData {
  int32_t num = 0, count = 0;  // adverts watched, and needed
  int32_t vipLevel = 0;        // from which the box needs none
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

// The two events that pay for watching adverts.
class AdvertManager {
 public:
  struct Events {
    AdvertBaoxiangData advertBaoxiangData;
    AdvertRouletteData advertRouletteData;
  };
  static Events& State();
  static void Keep(const GC_Watch_Video_Progress_Details_Msg& answer);
  static void Keep(const GC_Turntable_Details_Msg& answer);
  static bool GetTreasureActivityStatus();  // whether the box is on offer

  static void LoadFilm();
  // Whether the player has seen it to its end. Meanwhile nothing takes touches, and the music is silent.
  static KXTask<bool> WatchFilm();
};

}  // namespace game

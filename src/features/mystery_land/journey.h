#pragma once

#include <cstdint>

#include "protocol/system.h"

namespace game::mystery_land {

using Found = Shared<List<Shared<RewardData>>>;  // in an event

// The main panel for the panels above it, through its ScreenSlot.
class Journey {
 public:
  virtual ~Journey() = default;
  virtual void Begin(int64_t heroKey) = 0;
  virtual void GoOn() = 0;  // once an event is over
};

// The dialogue of an event, for the game of hands above it.
class EventDialogue {
 public:
  virtual ~EventDialogue() = default;
  virtual void ShowEndWords(int32_t choice, const Found& found) = 0;
  virtual void ChooseAgain() = 0;
};

}  // namespace game::mystery_land

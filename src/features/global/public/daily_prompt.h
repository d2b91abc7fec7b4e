#pragma once

#include "engine/base/value.h"
#include "engine/task.h"

namespace game::global {

// What is asked about. Each can be silenced by itself.
enum class EMPTYPROMPTTYPE {
  PetTip = 1,
  TreasureTip,
  GoldEggRefresh,
  worldbossBuyFightTimes,
  HitPlannnerBuyFightTimes,
  CompanionVisit
};

// Asks before something that the player may regret; true for OK, and at once if the player wanted no reminder
// for the rest of the day. `about` is a text, or the milliseconds (int64) until something is emptied.
KXTask<bool> AskDaily(EMPTYPROMPTTYPE type, const Value& about);

}  // namespace game::global

#pragma once

#include "engine/base/signal.h"
#include "engine/base/value.h"

namespace game::global {

enum class EMPTYPROMPTTYPE {
  PetTip = 1,
  TreasureTip,
  GoldEggRefresh,
  worldbossBuyFightTimes,
  HitPlannnerBuyFightTimes,
  CompanionVisit
};

// Asks before something that the player may regret, unless he wanted no reminder for the rest of the day;
// then it is agreed at once. `about` is a text, or the milliseconds (int64) until something is emptied.
void AskDaily(EMPTYPROMPTTYPE type, const Value& about, Callback<> ok, Callback<> cancel = {});

}  // namespace game::global

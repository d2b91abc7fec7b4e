#pragma once

#include "data/activities/activity_store.h"

// Asking the player to rate the game, in editions whose store wants that.
namespace game {

bool CanAddIOSRateActivity();  // by an entry of the activity centre
bool CanPopIOSRatePanel();     // by a panel that pops up
void AddIOSRateActivity(ActivityStore::Activities& activityList);

}  // namespace game

#pragma once

#include "data/activities/activity_store.h"

namespace game {

// Puts the entry in front at which the player binds an e-mail address to the account.
void AddBingdingEmail(ActivityStore::Activities& activityList);

}  // namespace game

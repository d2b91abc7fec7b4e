#pragma once

#include "widgets/items/award_grid.h"

namespace game {

// Rewards come one after the other, and `rest`, which stands below them, pops up when all are there.
void RevealAwards(AwardGridCtrl& awards, const AwardList& rewards, Node& rest);

}  // namespace game

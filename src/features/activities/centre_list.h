#pragma once

#include <string>

#include "data/activities/activity_store.h"

namespace game::activities {

// What the centre lists in one of its two tabs: what has ended isn't there any more.
ActivityStore::Activities Listed(int32_t tab);
std::string DotsOfTab(int32_t tab);  // what can be collected in any of them
bool IsTabLit(int32_t tab);
void SortForCentre(ActivityStore::Activities& list);

}  // namespace game::activities

#pragma once

#include <string_view>

#include "data/activities/activity_record.h"
#include "data/activities/activity_store.h"

namespace game::activities {

// The view that shows a kind of activity, made when it is first needed.
struct View {
  ActivtyTemplateType model;
  std::string_view layout;
  ActivityType only = ActivityType::NONE;  // one type of that kind
};
Ptr<const View> ViewOf(const OperationActiviyData& activity);  // null if there is none

// What the centre lists in one of its two tabs: what has ended isn't there any more.
ActivityStore::Activities Listed(int32_t tab);
void NoteSeen(ActivityType type);  // its news go out
void SortForCentre(ActivityStore::Activities& list);

}  // namespace game::activities

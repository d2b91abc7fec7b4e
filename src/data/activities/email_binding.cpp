/*
 * Builds a resident entry by hand and puts it at the front of the caller's list; each call adds
 * one, so call it once per freshly built list.
 */
#include "data/activities/email_binding.h"

#include "data/activities/activity_record.h"
#include "enums/activities.h"

namespace game {

void AddBingdingEmail(ActivityStore::Activities& activityList) {
  const auto entry = MakeShared<ActivityList>();
  entry->activityId = OperationActiviyData::kResidentId;
  entry->type = entry->modelType = static_cast<int32_t>(ActivtyTemplateType::BindEmail);
  entry->activityType = -entry->type;
  entry->activityName = "bindEmail_00";
  activityList.insert(activityList.begin(), MakeShared<OperationActiviyData>(entry));
}

}  // namespace game

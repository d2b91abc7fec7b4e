#pragma once

#include <cstdint>
#include <vector>

#include "data/activities/activity_store.h"

namespace game {

enum class ActivityType : int32_t;
struct GC_Show_Activity_Msg;

// The activities that run for the role. Look-ups go by `type` and take the first entry; an activity is open
// as long as it is listed, whatever its end time says.
class ListedActivities : public ActivityStore {
 public:
  static void ShowAcitivity(const Shared<GC_Show_Activity_Msg>& msg);
  static void ReadLimitActivityIDs();
  static const Activities& GetAllOperationActiveityList();
  static std::vector<int32_t> GetAllActivityType();
  static Activity GetActivityByTYpe(ActivityType activityType);  // null if none is listed
  static Activity GetActivityByTYpe(int32_t type);
  static int32_t GetActivityIdByType(ActivityType type);  // 0 if none is listed
  // Whether its next edition has begun since this was last asked, which only what keeps notes of this event
  // does. It may have the id of the last one.
  static bool TakeNewEdition(ActivityType type);
  static bool IsActivityOpen(ActivityType activityType);
  static bool IsActivityOpen(int32_t type) { return IsActivityOpen(ActivityType{type}); }
  static bool HasData(ActivityType type);  // also of one for which a script answers
  // For a screen whose count-down has run out. Whatever has ended goes, but not the next edition of that
  // event, which the server may have told of before.
  static void RemoveEnded();
  // Just this one. Resident entries share one id, so they go by their record.
  static void RemoveActivityFromList(int32_t activityId);
  static void RemoveActivityFromList(const Activity& activity);
};

}  // namespace game

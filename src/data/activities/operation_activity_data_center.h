#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/activities/activity_record.h"
#include "ui/framework/dots/event_dispatcher.h"

namespace game {

struct OperationActivityState {
  std::vector<Shared<OperationActiviyData>> activityList;
  std::vector<int32_t> LimitActivityID;  // the types that are shown as limited offers
  // Under the name of its type: [the entry] when it is added or updated, nothing when it is removed.
  EventDispatcher eventDispatcher;
};

// The activities that run for the role. Look-ups go by `type` and take the first entry; an activity is open
// as long as it is listed, whatever its end time says.
class OperationActivityDataCenter {
 public:
  using Activity = Shared<OperationActiviyData>;
  using Activities = std::vector<Activity>;
  static constexpr int32_t FirstChargeTempId = 999999;

  static OperationActivityState& State();

  // The list.
  static void ShowAcitivity(const Shared<GC_Show_Activity_Msg>& msg);
  static void GetLimitActivityID();
  static const Activities& GetAllOperationActiveityList() { return State().activityList; }
  static std::vector<int32_t> GetAllActivityType();
  static Activity GetActivityByTYpe(ActivityType activityType);  // null if none is listed
  static Activity GetActivityByTYpe(int32_t type) { return GetActivityByTYpe(ActivityType{type}); }
  static int32_t GetActivityIdByType(ActivityType type);  // 0 if none is listed
  static bool IsActivityOpen(ActivityType activityType) { return bool(GetActivityByTYpe(activityType)); }
  static bool IsActivityOpen(int32_t type) { return IsActivityOpen(ActivityType{type}); }
  // For a screen whose count-down has run out. Resident entries share one id, so they go by their record.
  static void RemoveActivityFromList(int32_t activityId);
  static void RemoveActivityFromList(ActivityType type);
  static void RemoveActivityFromList(const Activity& activity);
  // A development aid: lists a made-up battle pass.
  static void Test();
};

}  // namespace game

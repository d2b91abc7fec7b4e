#pragma once

#include <vector>

#include "data/activities/activity_record.h"

namespace game {

struct OperationActivityState;

// What the parts of the store share.
class ActivityStore {
 public:
  using Activity = Shared<OperationActiviyData>;
  using Activities = std::vector<Activity>;
  static constexpr int32_t FirstChargeTempId = 999999;
  enum Kind : int32_t { kCentreKind = 1, kDavevezKind, kBlueDiamondKind };  // an entry's activityKind

  static OperationActivityState& State();
};

}  // namespace game

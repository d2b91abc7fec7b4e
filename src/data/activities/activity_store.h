#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/shared.h"

namespace game {

struct OperationActivityState;
struct OperationActiviyData;

// What the parts of the store share.
class ActivityStore {
 public:
  using Activity = Shared<OperationActiviyData>;
  using Activities = std::vector<Activity>;
  static constexpr int32_t FirstChargeTempId = 999999;
  // An entry's activityKind: whether it belongs to the city's events, to the game hall (Davevez), or to the
  // hall's paid members.
  enum Kind : int32_t { kCentreKind = 1, kDavevezKind, kBlueDiamondKind };

  static OperationActivityState& State();
};

}  // namespace game

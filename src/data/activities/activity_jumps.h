#pragma once

#include <cstdint>
#include <string_view>

#include "data/activities/activity_store.h"

namespace game {

// Leads from an activity to the place that it is about.
class ActivityJumps : public ActivityStore {
 public:
  // Follows an item's `jumpTo`: a scene's name, or a panel id with an optional ",argument".
  enum JumpResult : int32_t { kNoPanel = -1, kOverCentre, kCentreClosed };  // a scene start is no panel
  static JumpResult Jump(std::string_view jumpStr);
  static void CloseActivityPanel();
};

}  // namespace game

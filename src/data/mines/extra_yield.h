#pragma once

#include <optional>

#include "data/activities/activity_record.h"

namespace game {

// How much more the mines yield while this activity runs, in hundredths of a percent. Its first item's
// parameter ends with the time until that begins, and the share.
inline std::optional<int32_t> ExtraMineYield(const OperationActiviyData& activity) {
  if (activity.Items().empty()) return {};
  const ProgressParts parts(activity.Items().front()->param, '|');
  return parts.size() > 2 && parts.Long(2) < 1 ? std::optional(parts.Int(3)) : std::nullopt;
}

}  // namespace game

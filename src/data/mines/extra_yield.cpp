#include "data/mines/extra_yield.h"

#include "data/activities/activity_state.h"
#include "data/lists.h"
#include "enums/activities.h"

namespace game {

Shared<OperationActiviyData> RichMines() {
  return FirstWhere(ActivityStore::State().activityList, [](const auto& activity) {
    return activity->Type() == ActivityType::MINERALDOUBLEAWARD ||
           ActivtyTemplateType{activity->activityListData->modelType} ==
               ActivtyTemplateType::MineralDoubleAward;
  });
}

std::optional<int32_t> ExtraMineYield() {
  const auto event = RichMines();
  if (!event || event->Items().empty()) return {};
  // The first item's parameter ends with the time until the mines are rich, and the share.
  constexpr size_t kWait = 2, kShare = 3;
  const ProgressParts parts(event->Items().front()->param, '|');
  return parts.size() > kWait && parts.Long(kWait) < 1 ? std::optional(parts.Int(kShare)) : std::nullopt;
}

}  // namespace game

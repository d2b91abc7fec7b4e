/*
 * Holds back a normal item while its event is not listed; things without a row there are never
 * held back.
 */
#include "data/activities/event_goods.h"

#include "data/activities/activity_list.h"
#include "enums/items.h"
#include "tables/rows/shop.h"

namespace game {

bool RestsWithItsEvent(EItemType kind, int32_t id) {
  const auto row =
      kind == EItemType::NormalItem ? EventGoodsTemplateVODataCenter::GetTemplateVO(id, false) : nullptr;
  return row && !ListedActivities::IsActivityOpen(row->activityType);
}

}  // namespace game

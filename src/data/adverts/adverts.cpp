#include "data/adverts/adverts.h"

#include "core/lifetime.h"
#include "data/activities/operation_activity_data_center.h"
#include "data/role/role_data_center.h"
#include "shell/server_clock.h"

namespace game {
namespace {

PerLogin<AdvertManager::Events> advert_events;

}  // namespace

AdvertManager::Events& AdvertManager::State() { return *advert_events; }

bool AdvertManager::GetTreasureActivityStatus() {
  return RoleDataCenter::IsFunctionOpened(EmFunctionID::ADVERT_BAOXIANG) &&
         OperationActivityDataCenter::IsActivityOpen(ActivityType::AdvertBaoxiangActivity) &&
         ServerNow() < State().advertBaoxiangData.endTime;
}

}  // namespace game

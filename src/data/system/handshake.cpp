#include "data/system/notification_manager.h"
#include "data/system/system_data_center.h"
#include "net/net_service.h"
#include "protocol/answers.h"
#include "protocol/role.h"

// The answers that carry a login from the first request to the role, and keep the session going.
namespace game {
namespace {

void GC_Key(const Shared<GC_Key_Msg>& answer) {
  TransformParams key{answer->b1, answer->pq, answer->e, answer->d, {}};
  if (answer->optionalData) key.key = *answer->optionalData;
  NetService::Current().InitKey(key);
  NotificationManager::CancelAllNotify();  // the stores schedule them anew
  RoleCGMessage::CG_Loading_Role(true);
}

void GC_System_Time(const Shared<GC_System_Time_Msg>& answer) { SystemDataCenter::ServerTime(*answer); }

void GC_Aync_Request(const Shared<GC_Aync_Request_Msg>& answer) {
  if (answer->requestIdList) NetService::Current().RemoveRequestBeanFromList(*answer->requestIdList);
}

const AnswerHandlers kHandlers{GC_Key, GC_System_Time, GC_Aync_Request};

}  // namespace
}  // namespace game

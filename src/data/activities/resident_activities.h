#pragma once

#include <cstdint>

#include "data/activities/activity_store.h"

namespace game {

struct FunctionTemplateVO;
struct GC_ResetCopy_ActivityInfo_Msg;
struct GC_Resident_Activity_Msg;
struct GC_Resident_Info_Msg;

// Activities that the client builds from the function table.
class ResidentActivities : public ActivityStore {
 public:
  static void RequestOperationActivityStaticData();
  static void OpenActivityPanel();  // with its latest list
  static void OnReceiveStaticData(const Shared<GC_Resident_Info_Msg>& info);
  static void UpdateResidentOperationActivityData(int32_t functionId, int64_t endTime);
  static void ShowStaticDataActivityDetail(const Shared<GC_Resident_Activity_Msg>& msg);
  static void ShowStaticDataActivityDetail(const Shared<GC_ResetCopy_ActivityInfo_Msg>& msg);
  static Ptr<const FunctionTemplateVO> GetFunctionTemplateVOByFuncId(int32_t funcId);  // by its TypeID
};

}  // namespace game

#pragma once

#include <cstdint>

#include "data/activities/activity_store.h"

namespace game {

enum class ActivityType : int32_t;
struct ActivityItemBean;
struct GC_Do_Equip_Exchage_Msg;
struct GC_Show_ActivityDetail_Msg;
struct GC_Show_Daily_Deal_Detail_Msg;
struct GC_Show_DoubleWarDetail_Msg;
struct GC_Show_ExchangeDetail_Msg;
struct GC_Show_GodGamblingDetail_Msg;
struct GC_Show_LimitRecruitDetail_Msg;
struct GC_Show_NoGlobalNormalDetail_Msg;
struct GC_Turntable_Details_Msg;

// What the server tells of single activities.
class ActivityDetails : public ActivityStore {
 public:
  // A detail for an activity that is not listed is dropped.
  static void ShowActivityDetail(const Shared<GC_Show_ActivityDetail_Msg>& msg);
  static void ShowActivityDetail(const Shared<GC_Show_ExchangeDetail_Msg>& msg);
  static void ShowActivityDetail(const Shared<GC_Show_GodGamblingDetail_Msg>& msg);
  static void ShowActivityDetail(const Shared<GC_Show_Daily_Deal_Detail_Msg>& msg);
  static void ShowActivityDetail(const Shared<GC_Show_NoGlobalNormalDetail_Msg>& msg);
  static void ReceiveDoubleWar(const Shared<GC_Show_DoubleWarDetail_Msg>& msg);
  static void RequestActivityDetail(ActivityType type, bool needWait = true);  // if one is listed
  // Without any detail, an activity counts as having a reward on a new day.
  static bool HasReward(ActivityType type);
  static Shared<ActivityItemBean> GetActivityItemBeanById(const GC_Show_ActivityDetail_Msg& activityDetailMsg,
                                                          int32_t id);
  static bool IsShowRechargeRebate();
  static int32_t GetRechargeRebateMoneyCount();
  static bool HasRebateToCollect();

  // Answers that go on to their panels.
  static void ShowLimitRecruitDetail(const Shared<GC_Show_LimitRecruitDetail_Msg>& msg);
  static void ReceiveEquipExchange(const Shared<GC_Do_Equip_Exchage_Msg>& msg);
  static void GC_OnReceivedRoulette(const Shared<GC_Turntable_Details_Msg>& msg);

  // Tell the screens.
  static void PublishDetail(const Activity& activity);
  static void PublishDetailAndDot(const Activity& activity);
};

}  // namespace game

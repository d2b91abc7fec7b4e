/*
 * Stores the server's details about single activities and tells the screens of them. A detail
 * message is matched by activity id to a listed record, kept in one of that record's detail
 * fields, and then published; some kinds also refresh the tab's red dot or offer the rebate panel.
 * The claim checks read those stored details back, so a message has to be kept before its dot is
 * worked out. Answers that belong to no listed activity, such as the roulette or an equipment
 * exchange, go straight to their panels.
 */
#include "data/activities/activity_details.h"

#include <algorithm>

#include "data/activities/activity_dots.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/activities/rebate_steps.h"
#include "data/items/after_rewards.h"
#include "data/items/reward_popup.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/open_panels.h"
#include "data/publish.h"
#include "data/recruit/recruit_data_center.h"
#include "data/role/role_data_center.h"
#include "data/role/role_screens.h"
#include "data/system/system_data_center.h"
#include "data_types/AdvertRouletteOpen.h"
#include "data_types/AdvertRouletteStart.h"
#include "data_types/GIFTLIMITACTIVITY_SHOW.h"
#include "data_types/LimitRecruitShowDetail.h"
#include "data_types/OperationActivityExchangeEquipData.h"
#include "data_types/OperationActivityShowItemDetail.h"
#include "data_types/OperationActivityShowItemDetail_limitActivity.h"
#include "data_types/RechargeRebateOperationActivityShowItemDetail.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "panels/HeroComposeUIPanel.h"
#include "panels/UIRechargeRebateOperationPanel.h"
#include "protocol/activity.h"
#include "protocol/answers.h"
#include "shell/screen_slot.h"
#include "tables/rows/activities.h"
#include "tables/rows/small_events.h"

namespace game {
namespace {

constexpr int32_t kRouletteNotSpun = -1;  // an itemId

Shared<OperationActiviyData> ActivityWithId(int64_t activityId) {
  return FirstWhere(ActivityStore::State().activityList, [=](const auto& activity) {
    return activity->activityListData->activityId == activityId;
  });
}

// The activity that took the detail, or null.
template <class Detail>
Shared<OperationActiviyData> KeepDetail(Shared<Detail> OperationActiviyData::*slot,
                                        const Shared<Detail>& msg) {
  // The member pointer picks the field that takes the message, so one template serves the five
  // kinds of detail. A later message of the same kind replaces the earlier one, while the record's
  // other details stay.
  const auto activity = ActivityWithId(msg->activityId);
  if (activity) (*activity).*slot = msg;
  return activity;
}

bool IsClaimable(int32_t state) { return ActivityRewardState{state} == ActivityRewardState::Finish; }
bool IsItemClaimable(const Shared<ActivityItemBean>& item) { return IsClaimable(item->rewardState); }

bool HasClaimable(const OperationActiviyData& activity) {
  // Just these two details count here: a record that has only a jump or daily deal detail still
  // falls under the new-day rule, and one with an exchange detail but no items is never claimable.
  if (!activity.activityItemDetail) return !activity.activityExchangeDetail && SystemDataCenter::newDay();
  // Asked before the sold check, so a resident activity can still be lit by its overall reward.
  if (IsClaimable(activity.activityItemDetail->globalRewardState)) return true;
  // What is sold has states of its own, such as that it is sold out.
  const bool sold = activity.IsResident() || activity.Type() == ActivityType::NewDailyRecharge;
  return !sold && std::ranges::any_of(activity.Items(), IsItemClaimable);
}

// The kept text holds a start time and the number of claimable steps already seen. With 2 kept for
// the running edition, 3 claimable steps are news and 2 are not. If the start time differs, the
// kept number belongs to another edition and counts as 0, so a single claimable step is enough.
bool HasUnseenRebate() {
  const auto rebate = ListedActivities::GetActivityByTYpe(ActivityType::RECHARGE_REBATE_ACTIVITY);
  const auto detail = rebate ? rebate->activityNoGlobalNormalDetail : nullptr;
  if (!detail) return false;
  const std::string kept = kRebateStepsSeen.Get();
  const ProgressParts seen(kept);
  const bool is_same = seen.Long(0) == rebate->activityListData->startTime;
  return std::ranges::count_if(ItemsOf(detail->activityItemBeanList), IsItemClaimable) >
         (is_same ? seen.Int(1) : 0);
}

// Runs late, as a callback of OfferRebate, so it asks again: the steps may have been claimed or
// seen while it waited.
void OpenRebate() {
  if (HasUnseenRebate()) Open(panels::UIRechargeRebateOperationPanel);
}

// Never opens the panel at once. While the hero composing panel is open the offer waits for it to
// close; otherwise it waits behind the reward popups. If the rebate panel is already open nothing
// is queued.
void OfferRebate() {
  if (!HasUnseenRebate()) return;
  if (IsLocalPanelOpen(panels::HeroComposeUIPanel)) {
    WhenPanelCloses(panels::HeroComposeUIPanel, OpenRebate);
  } else if (!IsLocalPanelOpen(panels::UIRechargeRebateOperationPanel)) {
    AfterRewards(OpenRebate);
  }
}

void ShowOneReward(int32_t kind, int32_t id, int32_t count) {
  // The reward panel's list is shared, so what an earlier caller added must go first or it would
  // be shown again with this reward.
  CommonRewardPanel::Clear();
  CommonRewardPanel::AddItem(kind, id, count);
  CommonRewardPanel::ShowList();
}

void GC_Trigger_Daily_Deal(const Shared<GC_Trigger_Daily_Deal_Msg>& msg) {
  // A charge without a row in the table shows nothing.
  if (const auto deal = DayRechargeTemplateVODataCenter::GetTemplateVO(msg->charge, true))
    ShowOneReward(deal->itemType, deal->itemId, deal->itemNum);
}

// ShowActivityDetail is overloaded, so its bare name would be ambiguous in the handler table
// below. The template argument fixes the message type, and with it the overload.
template <class Detail>
void TakeDetail(const Shared<Detail>& msg) {
  ActivityDetails::ShowActivityDetail(msg);
}

const AnswerHandlers kActivityDetailHandlers{
    TakeDetail<GC_Show_ActivityDetail_Msg>,       TakeDetail<GC_Show_ExchangeDetail_Msg>,
    TakeDetail<GC_Show_GodGamblingDetail_Msg>,    TakeDetail<GC_Show_Daily_Deal_Detail_Msg>,
    TakeDetail<GC_Show_NoGlobalNormalDetail_Msg>, ActivityDetails::ReceiveDoubleWar,
    ActivityDetails::ShowLimitRecruitDetail,      ActivityDetails::ReceiveEquipExchange,
    ActivityDetails::GC_OnReceivedRoulette,       GC_Trigger_Daily_Deal};

}  // namespace

void ActivityDetails::PublishDetail(const Activity& activity) {
  // Despite its name, LimitActivityID is compared with activity types, not ids.
  // ReadLimitActivityIDs fills it whenever a list arrives, and exactly one of the two events goes
  // out.
  const bool limited = Contains(State().LimitActivityID, activity->activityListData->type);
  Publish(limited ? EmDataType::OperationActivityShowItemDetail_limitActivity
                  : EmDataType::OperationActivityShowItemDetail,
          {activity});
}

void ActivityDetails::PublishDetailAndDot(const Activity& activity) {
  PublishDetail(activity);
  // The dot belongs to the type, and HasReward looks at the first listed activity of that type,
  // which need not be the one just published if two share a type.
  SetActivityDot(activity->Type(), ActivityDetails::HasReward(activity->Type()));
}

void ActivityDetails::ShowActivityDetail(const Shared<GC_Show_ActivityDetail_Msg>& msg) {
  const Activity activity = KeepDetail(&OperationActiviyData::activityItemDetail, msg);
  if (!activity) return;
  PublishDetailAndDot(activity);
  // By now the detail is stored, which the pass check relies on: it reads the items of the listed
  // passes. It goes over the three passes whichever of them was answered.
  switch (activity->Type()) {
    case ActivityType::BATTLEPASS_ACTIVITY:
    case ActivityType::NEWBATTLEPASSACTIVITY:
    case ActivityType::NEWCOPYBATTLEPASSACTIVITY: return CheckBpRedPoint();
    case ActivityType::SurveyList:
      return ScreenSlot<MainCityScreen>::Call(&MainCityScreen::RefreshTopBtn, EmFunctionID::Survey);
    default: return;
  }
}

void ActivityDetails::ShowActivityDetail(const Shared<GC_Show_ExchangeDetail_Msg>& msg) {
  if (const Activity activity = KeepDetail(&OperationActiviyData::activityExchangeDetail, msg))
    PublishDetailAndDot(activity);
}

void ActivityDetails::ShowActivityDetail(const Shared<GC_Show_GodGamblingDetail_Msg>& msg) {
  // The jump and daily deal details leave the dot as it is and use the general event even for
  // limited types.
  if (const Activity activity = KeepDetail(&OperationActiviyData::activityJumpDetail, msg))
    Publish(EmDataType::OperationActivityShowItemDetail, {activity});
}

void ActivityDetails::ShowActivityDetail(const Shared<GC_Show_Daily_Deal_Detail_Msg>& msg) {
  if (const Activity activity = KeepDetail(&OperationActiviyData::activityDailyRecharge, msg))
    Publish(EmDataType::OperationActivityShowItemDetail, {activity});
}

void ActivityDetails::ShowActivityDetail(const Shared<GC_Show_NoGlobalNormalDetail_Msg>& msg) {
  const Activity activity = KeepDetail(&OperationActiviyData::activityNoGlobalNormalDetail, msg);
  if (!activity) return;
  // Copied into the list entry because GetRechargeRebateMoneyCount reads the amount from there.
  activity->activityListData->param = msg->param;
  // Compared as records, not by type: a second listed activity of the same type keeps its detail
  // but publishes nothing. OfferRebate comes last, since it counts the claimable steps of the
  // detail just stored.
  if (activity == ListedActivities::GetActivityByTYpe(ActivityType::RECHARGE_REBATE_ACTIVITY)) {
    Publish(EmDataType::RechargeRebateOperationActivityShowItemDetail, {activity});
    OfferRebate();
  } else if (activity == ListedActivities::GetActivityByTYpe(ActivityType::GIFTLIMIT_ACTIVITY)) {
    Publish(EmDataType::GIFTLIMITACTIVITY_SHOW, {activity});
  }
}

void ActivityDetails::ReceiveDoubleWar(const Shared<GC_Show_DoubleWarDetail_Msg>& msg) {
  // Set before the lookup, so the double rewards are known even if their activity is not listed.
  State().doubleEvent = msg->activityId;
  State().doubleWar = msg->doubleWar;
  State().doubleEliteWar = msg->doubleEliteWar;
  State().doubleClimb = msg->doubleClimb;
  State().doubleTrial = msg->doubleTrial;
  const Activity activity = ActivityWithId(msg->activityId);
  if (!activity) return;
  // The message is split into the two details that the general screen event goes with. Both are
  // new objects, so earlier ones are replaced, and just the id, times and jump target are filled
  // in. From here on HasClaimable finds an item detail, so the new-day rule no longer lights this
  // activity.
  auto& items = *(activity->activityItemDetail = MakeShared<GC_Show_ActivityDetail_Msg>());
  auto& jump = *(activity->activityJumpDetail = MakeShared<GC_Show_GodGamblingDetail_Msg>());
  items.activityId = jump.activityId = msg->activityId;
  items.startTime = jump.startTime = msg->startTime;
  items.endTime = jump.endTime = msg->endTime;
  jump.jumpTo = msg->jumpTo;
  Publish(EmDataType::OperationActivityShowItemDetail, {activity});
}

void ActivityDetails::RequestActivityDetail(ActivityType type, bool needWait) {
  const Activity activity = ListedActivities::GetActivityByTYpe(type);
  // An activity past its end can stay listed until RemoveEnded drops it, so the end is checked
  // here too.
  if (activity && !activity->HasEnded())
    ActivityCGMessage::CG_Show_ActivityDetail(activity->activityListData->activityId, needWait);
}

bool ActivityDetails::HasReward(ActivityType type) {
  const Activity activity = ListedActivities::GetActivityByTYpe(type);
  return activity && HasClaimable(*activity);
}

Shared<ActivityItemBean> ActivityDetails::GetActivityItemBeanById(
    const GC_Show_ActivityDetail_Msg& activityDetailMsg, int32_t id) {
  return FirstWhere(ItemsOf(activityDetailMsg.activityItemBeanList),
                    [=](const auto& item) { return item->activityItemId == id; });
}

bool ActivityDetails::IsShowRechargeRebate() {
  return ListedActivities::IsActivityOpen(ActivityType::RECHARGE_REBATE_ACTIVITY) &&
         RoleDataCenter::IsFunctionOpened(EmFunctionID::RechargeRebateActivity);
}

// Unlike HasUnseenRebate this ignores what the player has seen, so it stays true until no step is
// left to claim.
bool ActivityDetails::HasRebateToCollect() {
  const Activity rebate = ListedActivities::GetActivityByTYpe(ActivityType::RECHARGE_REBATE_ACTIVITY);
  const auto steps = rebate ? rebate->activityNoGlobalNormalDetail : nullptr;
  return steps && std::ranges::any_of(ItemsOf(steps->activityItemBeanList), IsItemClaimable);
}

int32_t ActivityDetails::GetRechargeRebateMoneyCount() {
  const Activity rebate = ListedActivities::GetActivityByTYpe(ActivityType::RECHARGE_REBATE_ACTIVITY);
  // The parameter is text; 0 also stands for no listed rebate.
  return rebate ? IntOrZero(rebate->activityListData->param) : 0;
}

void ActivityDetails::ShowLimitRecruitDetail(const Shared<GC_Show_LimitRecruitDetail_Msg>& msg) {
  // The flag is turned round: 0 opens the recruits to all, any other value does not. It is set
  // before publishing so that a panel reading the state gets the new value.
  RecruitDataCenter::State().vipRecruitsOpenToAll = msg->isOpenVip == 0;
  Publish(EmDataType::LimitRecruitShowDetail, {msg});
}

void ActivityDetails::ReceiveEquipExchange(const Shared<GC_Do_Equip_Exchage_Msg>& msg) {
  if (const auto exchange = EquipExchangeTemplateVODataCenter::GetTemplateVO(msg->id, true))
    ShowOneReward(exchange->rewardType, exchange->rewardId, exchange->rewardNum);
  // Published even when the id has no row and no reward was shown, so the panel still learns of
  // the answer.
  Publish(EmDataType::OperationActivityExchangeEquipData, {msg});
}

void ActivityDetails::GC_OnReceivedRoulette(const Shared<GC_Turntable_Details_Msg>& msg) {
  // An itemId of -1 means the wheel is just being shown; any other, 0 included, starts it.
  Publish(msg->itemId == kRouletteNotSpun ? EmDataType::AdvertRouletteOpen : EmDataType::AdvertRouletteStart,
          {msg});
}

}  // namespace game

/*
 * Adds activities from the function table to the store's list and fills them from the server's
 * answers. Both requests for the list send the same message and differ only in the flag that opens
 * the panel. Its answer adds entries, sets end times and asks for the limited offers and the
 * operators' gifts. The two detail answers look up their entry by activityType, so the list has to
 * be filled first: a detail without an entry is dropped. Their gifts become items whose progress
 * is joined with "#" and read by position.
 */
#include "data/activities/resident_activities.h"

#include <algorithm>

#include "core/kx_debug.h"
#include "data/activities/activity_details.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/activities/limited_offers.h"
#include "data/activities/operator_gifts.h"
#include "data/activities/unlocked_gifts.h"
#include "data/charge/charge_data_center.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data_types/OPERATIONACTIVITYSTATICLIST.h"
#include "data_types/OperationActivityShowItemDetail.h"
#include "data_types/OperationActivityShowList.h"
#include "engine/format.h"
#include "enums/activities.h"
#include "panels/OperationActivityPanel.h"
#include "protocol/activity.h"
#include "protocol/answers.h"
#include "tables/by_column.h"
#include "tables/rows/activities.h"
#include "tables/rows/charge.h"

namespace game {
namespace {

using Gifts = List<Shared<ActivityGiftbean>>;

// Both detail answers fill these eight places. The first three mean the same in both: times
// bought, limit and vipExp. The other five differ, so whoever reads them must know which answer
// they came from.
constexpr std::string_view kGiftProgress = "{0}#{1}#{2}#{3}#{4}#{5}#{6}#{7}";
constexpr int32_t kOrderedGiftType = 9;  // a TypeID
constexpr int32_t kResetGiftChosen = 2;  // a status of the reset activity

Shared<OperationActiviyData> ResidentOfType(int32_t typeId) {
  return FirstWhere(ActivityStore::State().activityList, [=](const auto& activity) {
    return activity->IsResident() && activity->activityListData->activityType == typeId;
  });
}

// Gifts of the ordered type are sorted by id among the places that they hold.
Gifts InShownOrder(Gifts gifts) {
  // A gift without a row counts as not ordered and keeps its place.
  const auto is_ordered = [](const Shared<ActivityGiftbean>& gift) {
    const auto row = GiftsTemplateVODataCenter::GetTemplateVO(gift->id, false);
    return row && row->TypeID == kOrderedGiftType;
  };
  auto ordered = Where(gifts, is_ordered);
  std::ranges::stable_sort(ordered, {}, [](const auto& gift) { return gift->id; });
  // Only the places of ordered gifts are refilled, and there are as many of them as sorted gifts,
  // so next never runs past the end. With ids 5, 2, 3, where 5 and 3 are of the ordered type, the
  // result is 3, 2, 5.
  auto next = ordered.begin();
  for (auto& gift : gifts) {
    if (is_ordered(gift)) gift = *next++;
  }
  return gifts;
}

Ptr<const GiftsTemplateVO> RowOfGift(const ActivityGiftbean& gift) {
  const auto row = GiftsTemplateVODataCenter::GetTemplateVO(gift.id, false);
  if (!row) LogError("未找到GiftsTemplateVODataCenter id:", gift.id);
  return row;
}

// The lookup goes by typeId; activityId serves only the log.
Ptr<const FunctionTemplateVO> FunctionOfGift(int32_t typeId, int32_t activityId) {
  const auto row = ResidentActivities::GetFunctionTemplateVOByFuncId(typeId);
  if (!row) LogError("FunctionTemplateVO doesn't excisted ID ", activityId);
  return row;
}

// Both detail answers are turned into this one message type, which is what an activity keeps as
// its activityItemDetail.
Shared<GC_Show_ActivityDetail_Msg> EmptyDetail(int64_t startTime, int64_t endTime) {
  const auto detail = MakeShared<GC_Show_ActivityDetail_Msg>();
  detail->startTime = startTime;
  detail->endTime = endTime;
  return detail;
}

void AddGiftItem(GC_Show_ActivityDetail_Msg& detail, const ActivityGiftbean& gift, const GiftsTemplateVO& row,
                 std::string progress) {
  // The list owns the new item; the reference only serves to fill it in place.
  ActivityItemBean& item = *detail.activityItemBeanList->emplace_back(MakeShared<ActivityItemBean>());
  item.jumpTo = std::to_string(row.statusID);
  item.progress = std::move(progress);
  item.rewardState = gift.status;
  item.itemRewardList = Rewards(row.rewards()).ToRewardData();
}

// There are six places in either case, so positions stay fixed. Status 1 with a total of 60 gives
// "1#60#0#0#0#0"; only with a chosen gift do the last four hold its id, times bought, limit and
// source gift.
std::string ResetActivityParam(const GC_ResetCopy_ActivityInfo_Msg& msg) {
  if (msg.status != kResetGiftChosen) return Format("{0}#{1}#0#0#0#0", msg.status, msg.totalMoney);
  const ResetActivityGiftBean& chosen = *msg.itemRewardList;
  return Format("{0}#{1}#{2}#{3}#{4}#{5}", msg.status, msg.totalMoney, chosen.activityGiftBeanList->id,
                chosen.activityGiftBeanList->getBugTimes, chosen.limitTimes, msg.sourceGiftId);
}

// The message type settles which overload of ShowStaticDataActivityDetail takes the answer.
template <class Detail>
void TakeResidentDetail(const Shared<Detail>& msg) {
  ResidentActivities::ShowStaticDataActivityDetail(msg);
}

const AnswerHandlers kResidentHandlers{ResidentActivities::OnReceiveStaticData,
                                       TakeResidentDetail<GC_Resident_Activity_Msg>,
                                       TakeResidentDetail<GC_ResetCopy_ActivityInfo_Msg>};

}  // namespace

void ResidentActivities::RequestOperationActivityStaticData() {
  // Also cancels an opening that still waits for its answer, since both requests are answered by
  // the same message.
  State()._OpenActivityPanel = false;
  ActivityCGMessage::CG_Resident_Info();
}

void ResidentActivities::OpenActivityPanel() {
  State()._OpenActivityPanel = true;
  ActivityCGMessage::CG_Resident_Info();
}

void ResidentActivities::OnReceiveStaticData(const Shared<GC_Resident_Info_Msg>& info) {
  const List<int32_t>& functions = ItemsOf(info->functionIdList);
  const List<int64_t>& ends = ItemsOf(info->endTime);
  // Functions and end times are paired by position. If one list is shorter, the surplus of the
  // other is ignored.
  for (size_t i = 0; i < std::min(functions.size(), ends.size()); ++i)
    UpdateResidentOperationActivityData(functions[i], ends[i]);
  // The exchange clears the flag, so one call of OpenActivityPanel opens the panel once and later
  // answers only refresh the list. It follows the loop so that the panel finds the new entries.
  if (std::exchange(State()._OpenActivityPanel, false)) Open(panels::OperationActivityPanel);
  KXDebug::LogT("===========================更新常驻活动数据,functionID读表的");
  LimitedOffers::RequestLimitActivityData();
  RequestOperatorGifts(ItemsOf(info->giftKeyList));
  Publish(EmDataType::OPERATIONACTIVITYSTATICLIST, {info});
}

void ResidentActivities::UpdateResidentOperationActivityData(int32_t functionId, int64_t endTime) {
  const auto row = FunctionTemplateVODataCenter::GetTemplateVO(functionId, false);
  // A function without a row gets no entry, and one that is already open gets no second one. The
  // loop below sets the end time on new and old entries alike.
  if (row && !ListedActivities::IsActivityOpen(functionId)) {
    State().activityList.push_back(MakeResidentActivity(*row, row->FunctionID));
  }
  for (const Activity& activity : State().activityList) {
    if (activity->activityListData->type == functionId) activity->activityListData->endTime = endTime;
  }
  Publish(EmDataType::OperationActivityShowList);
}

void ResidentActivities::ShowStaticDataActivityDetail(const Shared<GC_Resident_Activity_Msg>& msg) {
  const Activity activity = ResidentOfType(msg->activityId);
  if (!activity) return;
  const auto detail = EmptyDetail(msg->startTime, msg->endTime);
  for (const auto& gift : InShownOrder(ItemsOf(msg->activityGiftBeanList))) {
    const TimeLimitGiftBagState status{gift->status};
    if (status == TimeLimitGiftBagState::NotReach || status == TimeLimitGiftBagState::OutOfDate) continue;
    // The function is looked up by the activity's own id, so the outcome is the same for each
    // gift: without that row, none is shown.
    const auto row = FunctionOfGift(msg->activityId, msg->activityId) ? RowOfGift(*gift) : nullptr;
    if (!row) continue;
    AddGiftItem(*detail, *gift, *row,
                Format(kGiftProgress, gift->getBugTimes, row->Limit, row->vipExp, gift->surplusTime,
                       msg->startTime, msg->endTime, row->ID, row->openCondition));
    // Called only for gifts that passed the checks above, in the order in which they are shown.
    PopUpIfUnlocked(activity->Type(), *row);
  }
  // Replaces the former detail as a whole, so gifts that this answer lacks or that were skipped
  // disappear.
  activity->activityItemDetail = detail;
  ActivityDetails::PublishDetailAndDot(activity);
}

// Unlike the other overload, this one keeps the order of the answer, does not filter by status,
// finds the function through each gift's own TypeID and also needs a product to quote the price
// from.
void ResidentActivities::ShowStaticDataActivityDetail(const Shared<GC_ResetCopy_ActivityInfo_Msg>& msg) {
  const Activity activity = ResidentOfType(msg->activityId);
  if (!activity) return;
  const auto detail = EmptyDetail(msg->itemRewardList->startTime, msg->itemRewardList->endTime);
  for (const auto& gift : ItemsOf(msg->activityGiftBeanList)) {
    const auto row = RowOfGift(*gift);
    const auto function = row ? FunctionOfGift(row->TypeID, msg->activityId) : nullptr;
    // Each lookup runs only if the one before it succeeded, and the first that fails leaves the
    // gift out.
    const auto product = function ? ChargeDataCenter::GetChargeTemplateVOByStatus(row->statusID) : nullptr;
    if (!product) continue;
    AddGiftItem(*detail, *gift, *row,
                Format(kGiftProgress, gift->getBugTimes, row->Limit, row->vipExp, row->ID, row->TypeID,
                       ChargeDataCenter::GetPriceWithMultilanguage(product->ID), product->getVIPExp,
                       function->pictureID));
  }
  detail->globalRewardList = msg->itemRewardList->addRewardData;
  // Set before publishing, so that listeners find param and detail from the same answer.
  activity->activityListData->param = ResetActivityParam(*msg);
  activity->activityItemDetail = detail;
  Publish(EmDataType::OperationActivityShowItemDetail, {activity});
}

Ptr<const FunctionTemplateVO> ResidentActivities::GetFunctionTemplateVOByFuncId(int32_t funcId) {
  // Callers must expect null, and where several rows share a TypeID, the first one counts.
  return FirstBy<&FunctionTemplateVO::TypeID>(funcId);
}

}  // namespace game

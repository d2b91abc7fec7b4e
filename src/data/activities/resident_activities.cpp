#include "data/activities/resident_activities.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "core/kx_debug.h"
#include "data/activities/activity_details.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/activities/activity_screens.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/activities/limit_activity_data.h"
#include "data/activities/limited_offers.h"
#include "data/charge/charge_data_center.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/open_panels.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data/role/role_follower.h"
#include "engine/format.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/ClimbEntercePanel.h"
#include "panels/DoubleTowerMainPanel.h"
#include "panels/FbWaveDetailPanel.h"
#include "panels/HeroComposeUIPanel.h"
#include "panels/OperationActivityPanel.h"
#include "panels/OperationLimitActivityPanel.h"
#include "panels/RecruitPanel.h"
#include "panels/UILostBattleHymnPanel.h"
#include "protocol/activity.h"
#include "protocol/answers.h"
#include "shell/guide.h"
#include "shell/screen_slot.h"
#include "tables/by_column.h"
#include "tables/rows/functions.h"
#include "tables/rows/items.h"
#include "tables/rows/recharge.h"

namespace game {
namespace {

using Gifts = List<Shared<ActivityGiftbean>>;

constexpr PlayerPreferEntries::Text kOperatorGiftsShown{"GMGIFTPOP"};
constexpr std::string_view kGiftProgress = "{0}#{1}#{2}#{3}#{4}#{5}#{6}#{7}";
constexpr int32_t kOrderedGiftType = 9;  // a TypeID
constexpr int32_t kResetGiftChosen = 2;  // a status of the reset activity
constexpr int32_t kNoPendingOffer = -1;

// Their gifts pop up when they unlock.
constexpr ActivityType kPoppingTypes[] = {ActivityType::VIP_GIFT,        ActivityType::COPY_GIFT,
                                          ActivityType::LEVEL_GIFT,      ActivityType::LOSTHYM_GIFT,
                                          ActivityType::CLIMBTOWER_GIFT, ActivityType::DOUBLETOWER_GIFT,
                                          ActivityType::NEWBIEUP_GIFT};
// A new offer may open over these at once.
constexpr std::string_view kOfferHosts[] = {panels::FbWaveDetailPanel, panels::UILostBattleHymnPanel,
                                            panels::ClimbEntercePanel, panels::DoubleTowerMainPanel};

// Whether an offer was pending and may open now; the panel then selects it. The cards of new functions come
// first, since they lead away.
bool TakePendingOffer() {
  OperationActivityState& state = ActivityStore::State();
  if (state.waitForOpenLimitPanelIndex < 0 || !BeginnersGuideLogic::IsPlayerFree()) return false;
  if (ScreenSlot<FunctionShineScreen>::Get()) return false;
  state._limitActivityNewTarge = std::exchange(state.waitForOpenLimitPanelIndex, kNoPendingOffer);
  return true;
}

// True for a gift whose condition is higher than any shown for its product.
bool NoteUnlocked(const GiftsTemplateVO& gift) {
  auto& shown = ActivityStore::State().limitActivityPopedList;
  const auto [known, is_first] = shown.try_emplace(gift.statusID, gift.openCondition);
  if (!is_first && known->second >= gift.openCondition) return false;
  known->second = gift.openCondition;
  return true;
}

// Every gift replaces what the one before it left pending.
void PopUpIfUnlocked(ActivityType type, const GiftsTemplateVO& gift) {
  int32_t& pending = ActivityStore::State().waitForOpenLimitPanelIndex;
  pending = Contains(kPoppingTypes, type) && NoteUnlocked(gift) ? gift.statusID : kNoPendingOffer;
  if (pending <= 0) return;
  if (RoleDataCenter::State().isVipLvUp || std::ranges::any_of(kOfferHosts, IsLocalPanelOpen)) {
    if (!IsLocalPanelOpen(panels::HeroComposeUIPanel)) return ResidentActivities::OpenDueLimitOffer();
    WhenPanelCloses(panels::HeroComposeUIPanel, ResidentActivities::OpenDueLimitOffer);
  } else if (IsLocalPanelOpen(panels::RecruitPanel)) {
    WhenPanelCloses(panels::RecruitPanel, ResidentActivities::OpenPendingLimitOffer);
  }
}

Shared<OperationActiviyData> ResidentOfType(int32_t typeId) {
  return FirstWhere(ActivityStore::State().activityList, [=](const auto& activity) {
    return activity->IsResident() && activity->activityListData->activityType == typeId;
  });
}

// Gifts of the ordered type are sorted by id among the places that they hold.
Gifts InShownOrder(Gifts gifts) {
  const auto is_ordered = [](const Shared<ActivityGiftbean>& gift) {
    const auto row = GiftsTemplateVODataCenter::GetTemplateVO(gift->id, false);
    return row && row->TypeID == kOrderedGiftType;
  };
  auto ordered = Where(gifts, is_ordered);
  std::ranges::stable_sort(ordered, {}, [](const auto& gift) { return gift->id; });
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

Ptr<const FunctionTemplateVO> FunctionOfGift(int32_t typeId, int32_t activityId) {
  const auto row = ResidentActivities::GetFunctionTemplateVOByFuncId(typeId);
  if (!row) LogError("FunctionTemplateVO doesn't excisted ID ", activityId);
  return row;
}

Shared<GC_Show_ActivityDetail_Msg> EmptyDetail(int64_t startTime, int64_t endTime) {
  const auto detail = MakeShared<GC_Show_ActivityDetail_Msg>();
  detail->startTime = startTime;
  detail->endTime = endTime;
  return detail;
}

void AddGiftItem(GC_Show_ActivityDetail_Msg& detail, const ActivityGiftbean& gift, const GiftsTemplateVO& row,
                 std::string progress) {
  ActivityItemBean& item = *detail.activityItemBeanList->emplace_back(MakeShared<ActivityItemBean>());
  item.jumpTo = std::to_string(row.statusID);
  item.progress = std::move(progress);
  item.rewardState = gift.status;
  item.itemRewardList = Rewards(row.rewards()).ToRewardData();
}

std::string ResetActivityParam(const GC_ResetCopy_ActivityInfo_Msg& msg) {
  if (msg.status != kResetGiftChosen) return Format("{0}#{1}#0#0#0#0", msg.status, msg.totalMoney);
  const ResetActivityGiftBean& chosen = *msg.itemRewardList;
  return Format("{0}#{1}#{2}#{3}#{4}#{5}", msg.status, msg.totalMoney, chosen.activityGiftBeanList->id,
                chosen.activityGiftBeanList->getBugTimes, chosen.limitTimes, msg.sourceGiftId);
}

template <class Detail>
void TakeResidentDetail(const Shared<Detail>& msg) {
  ResidentActivities::ShowStaticDataActivityDetail(msg);
}

const AnswerHandlers kResidentHandlers{
    ResidentActivities::OnReceiveStaticData, TakeResidentDetail<GC_Resident_Activity_Msg>,
    TakeResidentDetail<GC_ResetCopy_ActivityInfo_Msg>, ResidentActivities::GC_Show_Activity_Gift};

const Registered<RoleFollower> kOffersFollowVip{{.updated = [](const RoleInfoBean& before) {
  if (before.vipLv != RoleDataCenter::Info().vipLv) ResidentActivities::OpenPendingLimitOfferAfterVipChange();
}}};

}  // namespace

void ResidentActivities::RequestOperationActivityStaticData() {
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
  for (size_t i = 0; i < std::min(functions.size(), ends.size()); ++i)
    UpdateResidentOperationActivityData(functions[i], ends[i]);
  if (std::exchange(State()._OpenActivityPanel, false)) Open(panels::OperationActivityPanel);
  KXDebug::LogT("===========================更新常驻活动数据,functionID读表的");
  LimitedOffers::RequestLimitActivityData();
  State().giftBagDataByGM.clear();
  for (const int64_t key : ItemsOf(info->giftKeyList)) ActivityCGMessage::CG_Show_Activity_Gift(key, false);
  Publish(EmDataType::OPERATIONACTIVITYSTATICLIST, {info});
}

void ResidentActivities::UpdateResidentOperationActivityData(int32_t functionId, int64_t endTime) {
  const auto row = FunctionTemplateVODataCenter::GetTemplateVO(functionId, false);
  if (row && !ListedActivities::IsActivityOpen(functionId)) {
    const auto entry = MakeShared<ActivityList>();
    entry->activityId = OperationActiviyData::kResidentId;
    entry->activityKind = kCentreKind;
    entry->activityType = row->TypeID;
    entry->modelType = row->statusID;
    entry->type = row->FunctionID;
    entry->activityPic = row->pictureID;
    entry->activityName = row->ActivityName;
    entry->activityNotice = row->langActivityName3;
    State().activityList.push_back(MakeShared<OperationActiviyData>(entry));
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
    const auto row = FunctionOfGift(msg->activityId, msg->activityId) ? RowOfGift(*gift) : nullptr;
    if (!row) continue;
    AddGiftItem(*detail, *gift, *row,
                Format(kGiftProgress, gift->getBugTimes, row->Limit, row->vipExp, gift->surplusTime,
                       msg->startTime, msg->endTime, row->ID, row->openCondition));
    PopUpIfUnlocked(activity->Type(), *row);
  }
  activity->activityItemDetail = detail;
  ActivityDetails::PublishDetailAndDot(activity);
}

void ResidentActivities::ShowStaticDataActivityDetail(const Shared<GC_ResetCopy_ActivityInfo_Msg>& msg) {
  const Activity activity = ResidentOfType(msg->activityId);
  if (!activity) return;
  const auto detail = EmptyDetail(msg->itemRewardList->startTime, msg->itemRewardList->endTime);
  for (const auto& gift : ItemsOf(msg->activityGiftBeanList)) {
    const auto row = RowOfGift(*gift);
    const auto function = row ? FunctionOfGift(row->TypeID, msg->activityId) : nullptr;
    const auto product = function ? ChargeDataCenter::GetChargeTemplateVOByStatus(row->statusID) : nullptr;
    if (!product) continue;
    AddGiftItem(*detail, *gift, *row,
                Format(kGiftProgress, gift->getBugTimes, row->Limit, row->vipExp, row->ID, row->TypeID,
                       ChargeDataCenter::GetPriceWithMultilanguage(product->ID), product->getVIPExp,
                       function->pictureID));
  }
  detail->globalRewardList = msg->itemRewardList->addRewardData;
  activity->activityListData->param = ResetActivityParam(*msg);
  activity->activityItemDetail = detail;
  Publish(EmDataType::OperationActivityShowItemDetail, {activity});
}

void ResidentActivities::GC_Show_Activity_Gift(const Shared<GC_Show_Activity_Gift_Msg>& msg) {
  auto& gifts = State().giftBagDataByGM;
  auto gift = FirstWhere(gifts, [&](const auto& held) { return held->giftId == msg->giftKey; });
  if (!gift) gift = gifts.emplace_back(MakeShared<LimitActivityDataByGm>());
  gift->giftId = msg->giftKey;
  gift->activityName = msg->giftName;
  gift->surplusTime = msg->endTime;
  gift->limitActivityType = EmLimitActivityType::GMGifts;
  gift->buyTimes = msg->buyNum;
  gift->limitTimes = msg->limitNum;
  gift->activityImageId = IntOrZero(msg->giftBgd);
  gift->activityBean = MakeShared<ActivityItemBean>();
  gift->activityBean->rewardState = msg->state;
  gift->activityBean->itemRewardList = msg->rewardList;
  gift->activityBean->jumpTo = std::to_string(msg->statusId);
  if (msg->buyNum >= msg->limitNum) std::erase(gifts, gift);
  Publish(EmDataType::OperationActivityShowItemDetail_limitActivity, {std::string()});
}

bool ResidentActivities::IsPopGmGift() {
  const auto shown = nlohmann::json::parse(kOperatorGiftsShown.Get(), nullptr, false);
  return std::ranges::any_of(State().giftBagDataByGM, [&](const auto& gift) {
    return !shown.is_array() || !Contains(shown, Join(gift->giftId, "-", gift->surplusTime));
  });
}

void ResidentActivities::MarkGmGiftsShown() {
  auto shown = nlohmann::json::array();
  for (const auto& gift : State().giftBagDataByGM)
    shown.push_back(Join(gift->giftId, "-", gift->surplusTime));
  kOperatorGiftsShown.Set(shown.dump());
}

Ptr<const FunctionTemplateVO> ResidentActivities::GetFunctionTemplateVOByFuncId(int32_t funcId) {
  return FirstBy<&FunctionTemplateVO::TypeID>(funcId);
}

void ResidentActivities::OpenPendingLimitOffer() {
  if (TakePendingOffer()) Open(panels::OperationLimitActivityPanel);
}

void ResidentActivities::OpenPendingLimitOfferAfterVipChange() {
  if (!TakePendingOffer()) return;
  const auto open = [] { Open(panels::OperationLimitActivityPanel); };
  if (!IsLocalPanelOpen(panels::HeroComposeUIPanel)) return open();
  WhenPanelCloses(panels::HeroComposeUIPanel, open);
}

void ResidentActivities::OpenDueLimitOffer() {
  Open(panels::OperationLimitActivityPanel);
  DropPendingLimitOffer();
  RoleDataCenter::State().isVipLvUp = false;
}

void ResidentActivities::DropPendingLimitOffer() { State().waitForOpenLimitPanelIndex = kNoPendingOffer; }

void ResidentActivities::LimitOffersSeen() { State()._limitActivityIsShowNew = false; }

}  // namespace game

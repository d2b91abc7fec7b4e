#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "data/activities/activity_record.h"
#include "data/activities/coustom_gift_bag.h"
#include "data/activities/limit_activity_data.h"
#include "data/items/item_entry.h"
#include "engine/base/math.h"
#include "framework/dots/event_dispatcher.h"

namespace game {

class UILabel;
struct FunctionTemplateVO;
struct GC_FeeLv_Info_Msg;
struct GC_Reward_Level_Preferential_Msg;
struct GC_Show_Level_Preferential_Msg;
struct GC_Show_Recommend_Preferential_Msg;
struct LvPreferential;

struct OperationActivityState {
  OperationActivityState();
  ~OperationActivityState();

  std::vector<Shared<OperationActiviyData>> activityList;
  std::vector<int32_t> LimitActivityID;  // the types that are shown as limited offers
  // Under the name of its type: [the entry] when it is added or updated, nothing when it is removed.
  EventDispatcher eventDispatcher;
  int32_t doubleWar = 0, doubleEliteWar = 0, doubleClimb = 0, doubleTrial = 0;

  // Limited offers. A status id names a gift by its recharge product.
  std::vector<Shared<LimitActivityDataByGm>> giftBagDataByGM;
  std::unordered_map<int32_t, int32_t> limitActivityPopedList;  // status id to the highest condition shown
  int32_t waitForOpenLimitPanelIndex = -1;                      // the status id whose pop-up is due
  int32_t _limitActivityNewTarge = 0;                           // the status id that the panel selects
  bool _limitActivityIsShowNew = false;                         // the city's button clears it
  bool isRequestedMsg = false;
  bool _OpenActivityPanel = false, _OpenLimitPanel = false;  // when the resident info comes

  // Offers that the server pushes beside the list.
  int32_t showLvRecommend = 0, showLvPreferential = 0;
  int64_t preferentialServerTime = 0, preferentialTime = 0;
  int32_t preferentialLv = 0;
  std::vector<Shared<LvPreferential>> preferentialList;  // the levels bought
  bool hasGetDailyGift = false, isOpenLvRedPacket = false;
  Shared<GC_FeeLv_Info_Msg> lvRedPacketMsg;
  Shared<GC_Show_SeckillGift_Detail_Msg> seckillGiftMsg;
  Shared<GC_Comeback_Role_Msg> comebackRoleMsg;
  Shared<GC_Gift_Chain_Msg> activityGiftChain;
  Shared<GC_Show_Thunder_GodDetail_Msg> vadiPowerActivity;
  Shared<GC_RoyalTreasure_Show_ILR_Msg> ziriGiftData;
  std::vector<Shared<CoustomGiftBagData>> CoustomGiftBagList;
  std::vector<int32_t> GiftPopList;

  // Dots that light once a login, and the flag of a new day for the centre's tabs.
  bool CoustomGiftBagRedPointEveryDay = true, ZiriGiftRedPointEveryDay = true;
  bool newDayRedpoint = false;

  // Set by the screens.
  bool VadiPowerActivtiyIsOpen = true;
  bool RepositionFlag = false;
  int32_t LimitRecruitHeroId = 0;
  int32_t CacheCoustomGiftItemID = 0;  // the bag that stays in front
};

// The activities that run for the role. Look-ups go by `type` and take the first entry; an activity is open
// as long as it is listed, whatever its end time says.
class OperationActivityDataCenter {
 public:
  using Activity = Shared<OperationActiviyData>;
  using Activities = std::vector<Activity>;
  static constexpr int32_t FirstChargeTempId = 999999;
  enum Kind : int32_t { kCentreKind = 1, kDavevezKind, kBlueDiamondKind };  // an entry's activityKind
  enum : int32_t { LvRecommend_None, LvRecommend_Cannot, LvRecommend_Can, LvRecommend_Already };
  enum : int32_t { LvPreferential_None, LvPreferential_Show };

  static OperationActivityState& State();

  // The list.
  static void ShowAcitivity(const Shared<GC_Show_Activity_Msg>& msg);
  static void GetLimitActivityID();
  static const Activities& GetAllOperationActiveityList() { return State().activityList; }
  static std::vector<int32_t> GetAllActivityType();
  static Activity GetActivityByTYpe(ActivityType activityType);  // null if none is listed
  static Activity GetActivityByTYpe(int32_t type) { return GetActivityByTYpe(ActivityType{type}); }
  static int32_t GetActivityIdByType(ActivityType type);  // 0 if none is listed
  static bool IsActivityOpen(ActivityType activityType) { return bool(GetActivityByTYpe(activityType)); }
  static bool IsActivityOpen(int32_t type) { return IsActivityOpen(ActivityType{type}); }
  // For a screen whose count-down has run out. Resident entries share one id, so they go by their record.
  static void RemoveActivityFromList(int32_t activityId);
  static void RemoveActivityFromList(ActivityType type);
  static void RemoveActivityFromList(const Activity& activity);
  // A development aid: lists a made-up battle pass.
  static void Test();

  // Details. One for an activity that is not listed is dropped.
  static void ShowActivityDetail(const Shared<GC_Show_ActivityDetail_Msg>& msg);
  static void ShowActivityDetail(const Shared<GC_Show_ExchangeDetail_Msg>& msg);
  static void ShowActivityDetail(const Shared<GC_Show_GodGamblingDetail_Msg>& msg);
  static void ShowActivityDetail(const Shared<GC_Show_Daily_Deal_Detail_Msg>& msg);
  static void ShowActivityDetail(const Shared<GC_Show_NoGlobalNormalDetail_Msg>& msg);
  static void ReceiveDoubleWar(const Shared<GC_Show_DoubleWarDetail_Msg>& msg);
  static void ShowActivityDetailByCache(ActivityType type);
  static void RequestActivityDetail(ActivityType type);  // if one is listed
  // Without any detail, an activity counts as having a reward on a new day.
  static bool HasReward(ActivityType type);
  static bool HasReward();  // looks no further than the first entry without an item detail
  static Shared<ActivityItemBean> GetActivityItemBeanById(const GC_Show_ActivityDetail_Msg& activityDetailMsg,
                                                          int32_t id);
  static bool IsShowRechargeRebate();
  static int32_t GetRechargeRebateMoneyCount();
  static int32_t GetRechargeRebateActivityId();
  static void CloseCallBack();  // opens the rebate panel

  // Resident activities, which the client builds from the function table, and the operators' gifts.
  static void RequestOperationActivityStaticData(bool openActivityPanel, bool isOpenLimitPanel);
  static void OnReceiveStaticData(const Args& paras);
  static void UpdateResidentOperationActivityData(int32_t functionId, int64_t endTime);
  static void ShowStaticDataActivityDetail(const Shared<GC_Resident_Activity_Msg>& msg);
  static void ShowStaticDataActivityDetail(const Shared<GC_ResetCopy_ActivityInfo_Msg>& msg);
  static void GC_Show_Activity_Gift(const Shared<GC_Show_Activity_Gift_Msg>& msg);
  static bool IsPopGmGift();
  static void MarkGmGiftsShown();
  static Ptr<const FunctionTemplateVO> GetFunctionTemplateVOByFuncId(int32_t funcId);  // by its TypeID
  // Opens the limited offers at the gift whose pop-up is due, if there is one and the guide allows it.
  static void OpenPendingLimitOffer(std::string_view opener);
  static void OpenPendingLimitOfferAfterVipChange();
  static void CloseCBack();
  static void CloseRecruitPanel();

  // Limited offers.
  static Activities GetLimitOperationActivityList();
  // Fetches all their details. The callback is called once, when every request has ended in any way.
  static void RequestLimitActivityData(const Callback<>& callback = {});
  static void MsgOverRefresh();               // marks what is new since the last time
  static int64_t GetLimitActivityLessTime();  // milliseconds until the next offer ends; below 1 without one
  static bool HasLimitActivity();

  // The activity centre. A negative tab stands for all tabs.
  static Activities GetOperationActivityListShowInPanel(int32_t tabSelectIndex, bool isOperationActivity);
  static bool CheckActivityIsShowInPanel(const Activity& oaData);
  static void AddIOSRateActivity(Activities& activityList);
  static void AddBingdingEmail(Activities& activityList);
  static bool CanAddIOSRateActivity();
  static bool CanPopIOSRatePanel();
  static Activities FiltrateActivityData(int32_t tabIndex, const Activities& allActivityData);
  static int32_t GetTabIndexByActivityId(ActivityType type);
  static bool IsOperationVisiable();
  static Activities GetOperationDavevezActivity();
  static Activities GetOperationBlueDiamondActivity();
  static bool IsRechargeActivity(ActivityType type) { return type == ActivityType::GIFT_ACTIVITY; }
  static bool IsShowActivityBtn(int32_t functionID);
  static bool CheckShowSurvey();
  static void CheckSurveyRed();
  static std::optional<std::array<Color, 2>> GetGradientColor(ActivityType aType);  // bottom, top
  static Color GetEffectColor(ActivityType aType);                                  // white: no outline

  // An item's progress is a text key and its values, with "#" between them. Bars are not clamped.
  static std::string GetProgressText(const ActivityItemBean& item);
  static std::string GetSpecialProgressText(const ActivityItemBean& item);  // the first value is a camp
  static std::string GetNewSpecialProgressText(const ActivityItemBean& item);
  static std::string GetSpecialProgressTextForTaskReach(const ActivityItemBean& item);
  static float GetProgressBarValue(const ActivityItemBean& item, const Ref<UILabel>& text = {});
  static float GetSpecialProgressBarValue(const ActivityItemBean& item, const Ref<UILabel>& text = {});
  static float GetSpecialProgressBarValueForTaskReach(const ActivityItemBean& item,
                                                      const Ref<UILabel>& text = {});
  static int32_t GetLimitNum(const ActivityItemBean& item);  // purchases left

  // Follows an item's `jumpTo`: a scene's name, or a panel id with an optional ",argument".
  enum JumpResult : int32_t { kNoPanel = -1, kOverCentre, kCentreClosed };  // a scene start is no panel
  static JumpResult Jump(std::string_view jumpStr);
  static void CloseActivityPanel();

  // Offers by level, the stage gift and the returning player's.
  static void ShowRecommendPreferential(const Shared<GC_Show_Recommend_Preferential_Msg>& msg);
  static void UpdateLevelRecommend(int32_t lvRecommend);
  static void ShowLevelPreferential(const Shared<GC_Show_Level_Preferential_Msg>& msg);
  static void UpdateLevelPreferential(const Shared<GC_Reward_Level_Preferential_Msg>& msg);
  static int64_t GetLevelPreferentialRemainTime();  // milliseconds; negative once it has run out
  static bool IsLevelPreferentialItemAvaliable(int32_t level);
  static void ShowLevelRedPacket(const Shared<GC_FeeLv_Info_Msg>& msg);
  static void OnDailyGiftReceived(const Shared<GC_Show_Activity_Box_Msg>& msg);
  static void ReceiveSeckillGiftData(const Shared<GC_Show_SeckillGift_Detail_Msg>& msg);  // sorts by id
  static bool IsSeckillGiftFinish();
  static Shared<SeckillGiftInfo> GetGiftInfoById(int32_t tempId);
  static int32_t GetSecKillIndexById(int32_t tempId);  // -1 for another
  static void ReceiveComebackRole(const Shared<GC_Comeback_Role_Msg>& msg);

  // Gift offers.
  static void OnReceiveGiftChainMsg(const Shared<GC_Gift_Chain_Msg>& msg);
  static void OnReceiveVadiPowerMessage(const Shared<GC_Show_Thunder_GodDetail_Msg>& msg);
  static void OnReceiveVadiPowerAwardMessage(const Shared<GC_ThunderGod_Update_Item_Msg>& msg);
  static void OnReceiveCoustomGiftBagMessage(const Shared<GC_CustomizedGiftDetail_Msg>& msg);
  static void GetCoustomGiftBagData(const GC_CustomizedGiftDetail_Msg& msg);
  static void ClearCoustomGiftBagSpectialSort();
  static void ClearCoustomGiftBagCache();  // the picks saved on this device
  static void ReceiveGiftPopList(const Shared<GC_Send_Dialog_Msg>& msg);
  static bool IsContainGift(int32_t giftId);
  static void RemoveGiftID(int32_t giftId);
  static void OnZiriGiftData(const Shared<GC_RoyalTreasure_Show_ILR_Msg>& msg);
  static void OnZiriGiftReward(const Shared<GC_RoyalTreasure_GetReward_ILR_Msg>& msg);

  // Raised chances in recruiting; no value while the activity is not open.
  struct PantheonUp {
    Shared<List<Shared<RewardData>>> showInfo;
    int64_t startTime = 0, endTime = 0;
  };
  static std::optional<std::vector<Shared<ItemInfo>>> IsRecruitUpOpen();
  static std::optional<PantheonUp> IsPantheonRecruitUpOpen();
  // True once for each running activity.
  static bool IsPopHeroRecruitUpFrame();
  static bool IsPopPantheonRecruitUpFrame();

  // Answers that go on to their panels.
  static void ShowLimitRecruitDetail(const Shared<GC_Show_LimitRecruitDetail_Msg>& msg);
  static void ReceiveEquipExchange(const Shared<GC_Do_Equip_Exchage_Msg>& msg);
  static void GC_OnReceivedRoulette(const Shared<GC_Turntable_Details_Msg>& msg);

 private:
  static void RequestActivityData();
  static void CheckMsgOver();
  static void PublishDetail(const Activity& activity);
  static void PublishDetailAndDot(const Activity& activity);
};

}  // namespace game

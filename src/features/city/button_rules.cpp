#include "features/city/button_rules.h"

#include <algorithm>

#include "data/activities/activity_centre.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/activities/activitydata_center.h"
#include "data/activities/level_offers.h"
#include "data/activities/online_reward.h"
#include "data/all_star/all_star_data_center.h"
#include "data/all_star/cross_all_star_data_center.h"
#include "data/betting/betting_logic.h"
#include "data/charge/charge_data_center.h"
#include "data/club/club_war_data_center.h"
#include "data/items/item_helpers.h"
#include "data/role/role_data_center.h"
#include "data/sign_in/sign_in_logic.h"
#include "framework/panels/function_gate.h"
#include "panels/ClubWarMainPanel.h"
#include "protocol/charge.h"
#include "shell/script_entries.h"
#include "tables/rows/activities.h"
#include "tables/rows/constants.h"
#include "tables/rows/functions.h"
#include "tables/rows/recharge.h"
#include "tables/rows/tasks.h"
#include "tables/static_data_center.h"

namespace game::city {
namespace {

using A = ActivityType;
using F = EmFunctionID;
constexpr int32_t kFunctionRow = 0, kActivityRow = 1;  // what `functionId` of a time-limited row is

bool IsFirstRechargeOffered() {
  const auto offer = ChargeDataCenter::State().firstRechargeDayInfo;
  if (!offer) return false;
  if (offer->chargeFirst == 0) return !ChargeDataCenter::IsFirstRechargeOver();
  const auto rules = firstChargeConsTemplateVODataCenter::GetTemplateVO(1, false);
  return offer->status != 1 || (rules && offer->days <= rules->claimTimes);
}

bool HasTimeLimitedEntry() {
  return std::ranges::any_of(timeLimitedTemplateVODataCenter::All(), IsTimedEntryOpen);
}

bool HasLimitedOffer() {
  const auto& chain = ActivityStore::State().activityGiftChain;
  return RoleDataCenter::Info().isLimitActivity == 1 || (chain && !chain->giftChainBeanList->empty());
}

bool IsLevelRedPacketOffered() {
  return ActivityStore::State().isOpenLvRedPacket &&
         RoleDataCenter::GetLevel() < StaticDataCenter::GetConstVO()->chargeFeeClose;
}

bool IsClubAtWar() {
  return ClubWarDataCenter::IsOpened() && IsClubPanelFunctionOpen(panels::ClubWarMainPanel, false);
}

bool IsThiefHuntOpen() {
  return ILRContext::CallStaticFunc<int32_t>("ILROperationActivityDataCenter", "GetWipeOutThierEntry") == 0;
}

template <F kEvent>
bool IsBettingRunning() {
  return !BettingLogic::IsBettingOver(static_cast<int32_t>(kEvent));
}

enum Needs { kAnyone, kOpen };
struct ButtonRule {
  F function;
  Needs needs;
  A activity = A::NONE;  // which must be running
  bool (*test)() = nullptr;
};

constexpr ButtonRule kButtonRules[] = {
    {F::SignIn, kOpen, A::NONE, SignInLogic::IsSignInShow},
    {F::OnlineReward, kOpen, A::NONE, OnlineRewardDataCenter::IsRewardShown},
    {F::FisrtRecharge, kOpen, A::NONE, IsFirstRechargeOffered},
    {F::Betting, kOpen, A::NONE, IsBettingRunning<F::Betting>},
    {F::DiamondClone, kOpen, A::NONE, IsBettingRunning<F::DiamondClone>},
    {F::AllStar, kOpen, A::NONE, AllStarDataCenter::IsAllStarButtonOpen},
    {F::CrossServAllStar, kOpen, A::NONE, CrossServAllStarDataCenter::DisplayEntrance},
    {F::HitPlannner, kAnyone, A::HITPLANNNER_YEARBOSS},
    {F::PreferentialRewards, kAnyone, A::NONE, ChargeDataCenter::IsFitToShowBestSellOpen},
    {F::GoldListRanking, kAnyone, A::CATON_RECHARGES},
    {F::HugeAwardArrive, kAnyone, A::HUGEAWARD_ARRIVE},
    {F::Feedback, kAnyone, A::FEEDBACK},
    {F::LimitActivity, kOpen, A::NONE, HasLimitedOffer},
    {F::Activity, kOpen, A::NONE,
     [] { return ActivityCentre::IsShowActivityBtn(static_cast<int32_t>(F::Activity)); }},
    {F::OperationActivity, kOpen, A::NONE, ActivityCentre::IsOperationVisiable},
    {F::LvRedPacket, kOpen, A::NONE, IsLevelRedPacketOffered},
    {F::ClubWar, kOpen, A::NONE, IsClubAtWar},
    {F::instanceMaterialExhange, kAnyone, A::NONE,
     [] { return !ActivitydataCenter::State().exchangeEnd.Passed(); }},
    {F::LevelRecommend, kOpen, A::NONE,
     [] { return ActivityStore::State().showLvRecommend == LevelOffers::LvRecommend_Cannot; }},
    {F::LevelPreferential, kOpen, A::NONE,
     [] { return ActivityStore::State().showLvPreferential != LevelOffers::LvPreferential_None; }},
    {F::StageGift, kOpen, A::STAGEGIFT, [] { return !LevelOffers::IsSeckillGiftFinish(); }},
    {F::Survey, kOpen, A::SurveyList, ActivityCentre::CheckShowSurvey},
    {F::VadiPowerActivity, kOpen, A::THORPOWERACTIVITY},
    {F::TimeLimitFunc, kOpen, A::NONE, HasTimeLimitedEntry},
    {F::GiftsLimitActivity, kAnyone, A::GIFTLIMIT_ACTIVITY},
    {F::SearchTreasureActivity, kOpen},
    {F::WipeOutThier, kOpen, A::WipeOutThier, IsThiefHuntOpen},
    {F::MysteryLand, kAnyone, A::MYSTERY_LAND},
    {F::LimitRecuritHero, kOpen, A::LIMIT_RECRUIT},
    {F::StarPacket, kOpen, A::STAR_PACKET},
    {F::SendRedPacket, kOpen, A::SEND_PACKET},
    {F::Roulette, kOpen, A::Roulette},
    {F::GoldenEgg, kOpen, A::ACTIVITY_EGG},
    {F::LimitTimeOffer, kOpen, A::LIMITTIMEOFFER},
    {F::HappyGo, kOpen, A::HAPPYGO},
    {F::ChaosBelle, kOpen, A::CHAOSBELLE},
    {F::EquipExchange, kOpen, A::EQUIP_EXCHANGE},
    {F::Anniversary, kOpen, A::ANNIVERSARYENTRY},
    {F::ZiriGiftActivity, kOpen, A::ZiriGiftActivity},
    {F::ADVERT_ROULETTE, kOpen, A::AdvertRouletteActivity, OnlineRewardDataCenter::IsRouletteShown},
    {F::Anniversary2ndSevenDay, kOpen, A::Anniversary2ndSevenDay},
    {F::Anniversary2ndEntrance, kOpen, A::Anniversary2ndEntrance}};

bool IsOffered(const ButtonRule& rule) {
  return (rule.needs == kAnyone || RoleDataCenter::IsFunctionOpened(static_cast<int32_t>(rule.function))) &&
         (rule.activity == A::NONE || ListedActivities::IsActivityOpen(rule.activity)) &&
         (!rule.test || rule.test());
}

constexpr F kNeverShown[] = {F::Recharge,          F::VIP,
                             F::NewLimitRecurit,   F::QQGameGift,
                             F::QQBlueVipGift,     F::QQBlueVipRenew,
                             F::QQZoneNewbieGift,  F::QQBlueDiamondGiftbag,
                             F::QQZoneDailyGift,   F::QQZoneLvUpGift,
                             F::NextNewFunctionBtn};

const ScriptEntry kButtonEnabledEntry("ILRFunctionBtnCtrl", "IsEnabled", [](const Args& args) -> Value {
  return RoleDataCenter::IsFunctionOpened(args.at(0).As<int32_t>());
});
const ScriptEntry kThiefHuntEntry("ILROperationActivityDataCenter", "GetWipeOutThierEntry",
                                  [](const Args&) -> Value { return 0; });

}  // namespace

// An activity may ask for more than to be running, such as a level.
bool IsTimedEntryOpen(const timeLimitedTemplateVO& row) {
  if (row.activityType == kActivityRow) {
    const auto rule = std::ranges::find(kButtonRules, A{row.functionId}, &ButtonRule::activity);
    return rule == std::end(kButtonRules) ? MUtils::HasData(row.functionId, kActivityRow) : IsOffered(*rule);
  }
  return row.activityType == kFunctionRow && RoleDataCenter::IsFunctionOpened(row.functionId) &&
         MUtils::HasData(row.functionId, kFunctionRow);
}

bool IsButtonEnabled(int32_t functionID, const Value& button) {
  const F function{functionID};
  if (MUtils::InTimeLimitAssemble(functionID) || std::ranges::count(kNeverShown, function)) {
    return false;
  }
  const auto rule = std::ranges::find(kButtonRules, function, &ButtonRule::function);
  if (rule == std::end(kButtonRules)) {
    return ILRContext::CallStaticFunc<bool>("ILRFunctionBtnCtrl", "IsEnabled", {functionID, button});
  }
  return IsOffered(*rule);
}

bool IsShowLevelReached(int32_t functionID) {
  const auto row = NewFunctionTemplateVODataCenter::GetTemplateVO(functionID, false);
  return !row || RoleDataCenter::GetLevel() >= row->functionShowLv;
}

Vec2 PlaceOf(const Arrangement& arrangement, int index) {
  const auto& [method, start, size, gap, rows] = arrangement;
  size_t row = 0;
  for (; !rows.empty(); ++row) {
    const int places = std::max(1, rows[std::min(row, rows.size() - 1)]);
    if (index < places) break;
    index -= places;
  }
  const float across = size.x / 2 + static_cast<float>(index) * (size.x + gap.x);
  const float along = size.y / 2 + static_cast<float>(row) * (size.y + gap.y);
  const bool leftwards = method == RightLeftAndTopBottom || method == RightLeftAndBottomTop;
  const bool upwards = method == LeftRightAndBottomTop || method == RightLeftAndBottomTop;
  return start + Vec2{leftwards ? -across : across, upwards ? along : -along};
}

}  // namespace game::city

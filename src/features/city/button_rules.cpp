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
  int32_t activity = 0;  // the type that must be running
  bool (*test)() = nullptr;
};

constexpr ButtonRule kButtonRules[] = {
    {F::SignIn, kOpen, 0, SignInLogic::IsSignInShow},
    {F::OnlineReward, kOpen, 0, OnlineRewardDataCenter::IsRewardShown},
    {F::FisrtRecharge, kOpen, 0, IsFirstRechargeOffered},
    {F::Betting, kOpen, 0, IsBettingRunning<F::Betting>},
    {F::DiamondClone, kOpen, 0, IsBettingRunning<F::DiamondClone>},
    {F::AllStar, kOpen, 0, AllStarDataCenter::IsAllStarButtonOpen},
    {F::CrossServAllStar, kOpen, 0, CrossServAllStarDataCenter::DisplayEntrance},
    {F::HitPlannner, kAnyone, 387},
    {F::PreferentialRewards, kAnyone, 0, ChargeDataCenter::IsFitToShowBestSellOpen},
    {F::GoldListRanking, kAnyone, 379},
    {F::HugeAwardArrive, kAnyone, 382},
    {F::Feedback, kAnyone, 35},
    {F::LimitActivity, kOpen, 0, HasLimitedOffer},
    {F::Activity, kOpen, 0,
     [] { return ActivityCentre::IsShowActivityBtn(static_cast<int32_t>(F::Activity)); }},
    {F::OperationActivity, kOpen, 0, ActivityCentre::IsOperationVisiable},
    {F::LvRedPacket, kOpen, 0, IsLevelRedPacketOffered},
    {F::ClubWar, kOpen, 0, IsClubAtWar},
    {F::instanceMaterialExhange, kAnyone, 0,
     [] { return !ActivitydataCenter::State().exchangeEnd.Passed(); }},
    {F::LevelRecommend, kOpen, 0,
     [] { return ActivityStore::State().showLvRecommend == LevelOffers::LvRecommend_Cannot; }},
    {F::LevelPreferential, kOpen, 0,
     [] { return ActivityStore::State().showLvPreferential != LevelOffers::LvPreferential_None; }},
    {F::StageGift, kOpen, 364, [] { return !LevelOffers::IsSeckillGiftFinish(); }},
    {F::Survey, kOpen, 508, ActivityCentre::CheckShowSurvey},
    {F::VadiPowerActivity, kOpen, 452},
    {F::TimeLimitFunc, kOpen, 0, HasTimeLimitedEntry},
    {F::GiftsLimitActivity, kAnyone, 459},
    {F::SearchTreasureActivity, kOpen},
    {F::WipeOutThier, kOpen, 485, IsThiefHuntOpen},
    {F::MysteryLand, kAnyone, 34},
    {F::LimitRecuritHero, kOpen, 320},
    {F::StarPacket, kOpen, 360},
    {F::SendRedPacket, kOpen, 361},
    {F::Roulette, kOpen, 27},
    {F::GoldenEgg, kOpen, 362},
    {F::LimitTimeOffer, kOpen, 365},
    {F::HappyGo, kOpen, 366},
    {F::ChaosBelle, kOpen, 378},
    {F::EquipExchange, kOpen, 381},
    {F::Anniversary, kOpen, 463},
    {F::ZiriGiftActivity, kOpen, 479},
    {F::ADVERT_ROULETTE, kOpen, 487, OnlineRewardDataCenter::IsRouletteShown},
    {F::Anniversary2ndSevenDay, kOpen, 499},
    {F::Anniversary2ndEntrance, kOpen, 500}};

bool IsOffered(const ButtonRule& rule) {
  return (rule.needs == kAnyone || RoleDataCenter::IsFunctionOpened(static_cast<int32_t>(rule.function))) &&
         (rule.activity == 0 || ListedActivities::IsActivityOpen(rule.activity)) &&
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
    const auto rule = std::ranges::find(kButtonRules, row.functionId, &ButtonRule::activity);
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

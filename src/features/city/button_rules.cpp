/*
 * Decides whether a function's button is offered, and works out where a button stands in its
 * group. kButtonRules holds the conditions; IsButtonEnabled looks a rule up by function,
 * IsTimedEntryOpen by activity, and both hand it to IsOffered. A function without a rule is left
 * to a script call, for which a native answer stands here too. The rule for TimeLimitFunc leads
 * through HasTimeLimitedEntry back to IsTimedEntryOpen, so that button depends on the rules of its
 * entries. PlaceOf is separate arithmetic.
 */
#include "features/city/button_rules.h"

#include <algorithm>

#include "data/activities/activity_centre.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/activities/activitydata_center.h"
#include "data/activities/level_offers.h"
#include "data/activities/limited_offers.h"
#include "data/activities/online_reward.h"
#include "data/all_star/all_star_data_center.h"
#include "data/all_star/cross_all_star_data_center.h"
#include "data/betting/betting_logic.h"
#include "data/charge/charge_data_center.h"
#include "data/club/club_war_data_center.h"
#include "data/items/item_helpers.h"
#include "data/role/functions.h"
#include "data/role/role_data_center.h"
#include "data/sign_in/sign_in_logic.h"
#include "data/surveys/surveys.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "framework/panels/function_gate.h"
#include "panels/ClubWarMainPanel.h"
#include "protocol/charge.h"
#include "shell/script_entries.h"
#include "tables/rows/base.h"
#include "tables/rows/city.h"
#include "tables/rows/functions.h"
#include "tables/static_data_center.h"

namespace game::city {
namespace {

using Activity = ActivityType;
using Function = EmFunctionID;
constexpr int32_t kFunctionRow = 0, kActivityRow = 1;  // what `functionId` of a time-limited row is

bool HasTimeLimitedEntry() {
  return std::ranges::any_of(timeLimitedTemplateVODataCenter::All(), IsTimedEntryOpen);
}

// The offer ends on reaching chargeFeeClose: with 30 there, level 29 still has it and level 30
// does not.
bool IsLevelRedPacketOffered() {
  return ActivityStore::State().isOpenLvRedPacket &&
         RoleDataCenter::GetLevel() < StaticDataCenter::GetConstVO()->chargeFeeClose;
}

bool IsClubAtWar() {
  return ClubWarDataCenter::IsOpened() && IsClubPanelFunctionOpen(panels::ClubWarMainPanel, false);
}

// A script may close it with another number than 0.
bool IsThiefHuntOpen() {
  // Only 0 counts as open, which is what the native entry of the same name below answers.
  return ILRContext::CallStaticFunc<int32_t>("ILROperationActivityDataCenter", "GetWipeOutThierEntry") == 0;
}

// A template, because a rule's test is a plain function pointer without arguments, so the event
// has to be part of the function itself.
template <Function kEvent>
bool IsBettingRunning() {
  return !BettingLogic::IsBettingOver(static_cast<int32_t>(kEvent));
}

// When a function's button is offered.
enum Needs { kAnyone, kOpen };  // whether the player must have the function
// All conditions must hold together. The defaults NONE and nullptr leave out the activity and the
// test, so the short rule for HitPlannner depends on its activity alone.
struct ButtonRule {
  Function function;
  Needs needs;
  Activity activity = Activity::NONE;  // which must be running
  bool (*test)() = nullptr;
};

// Searches take the first match, so IsButtonEnabled would not see a second rule for the same
// function. StageGift has all three conditions: the function open, the activity running, the gifts
// not finished. The lambdas capture nothing, or they would not convert to the pointer in test.
constexpr ButtonRule kButtonRules[] = {
    {Function::SignIn, kOpen, Activity::NONE, SignInLogic::IsSignInShow},
    {Function::OnlineReward, kOpen, Activity::NONE, OnlineRewardDataCenter::IsRewardShown},
    {Function::FisrtRecharge, kOpen, Activity::NONE, ChargeDataCenter::NewFirstRechargeGiftIsOpen},
    {Function::Betting, kOpen, Activity::NONE, IsBettingRunning<Function::Betting>},
    {Function::DiamondClone, kOpen, Activity::NONE, IsBettingRunning<Function::DiamondClone>},
    {Function::AllStar, kOpen, Activity::NONE, AllStarDataCenter::IsAllStarButtonOpen},
    {Function::CrossServAllStar, kOpen, Activity::NONE, CrossServAllStarDataCenter::HasEntrance},
    {Function::HitPlannner, kAnyone, Activity::HITPLANNNER_YEARBOSS},
    {Function::PreferentialRewards, kAnyone, Activity::NONE, ChargeDataCenter::IsFitToShowBestSellOpen},
    {Function::GoldListRanking, kAnyone, Activity::CATON_RECHARGES},
    {Function::HugeAwardArrive, kAnyone, Activity::HUGEAWARD_ARRIVE},
    {Function::Feedback, kAnyone, Activity::FEEDBACK},
    {Function::LimitActivity, kOpen, Activity::NONE, LimitedOffers::IsAnyOnSale},
    {Function::Activity, kOpen, Activity::NONE,
     [] { return ActivityCentre::IsShowActivityBtn(static_cast<int32_t>(Function::Activity)); }},
    {Function::OperationActivity, kOpen, Activity::NONE, ActivityCentre::HasActivityToShow},
    {Function::LvRedPacket, kOpen, Activity::NONE, IsLevelRedPacketOffered},
    {Function::ClubWar, kOpen, Activity::NONE, IsClubAtWar},
    {Function::instanceMaterialExhange, kAnyone, Activity::NONE,
     [] { return !ActivitydataCenter::State().exchangeEnd.Passed(); }},
    {Function::LevelRecommend, kOpen, Activity::NONE,
     [] { return ActivityStore::State().showLvRecommend == LevelOffers::LvRecommend_Cannot; }},
    {Function::LevelPreferential, kOpen, Activity::NONE, LevelOffers::IsPreferentialOpen},
    {Function::StageGift, kOpen, Activity::STAGEGIFT, [] { return !LevelOffers::IsStageGiftFinished(); }},
    {Function::Survey, kOpen, Activity::SurveyList, MayHaveOpenSurvey},
    {Function::VadiPowerActivity, kOpen, Activity::THORPOWERACTIVITY},
    {Function::TimeLimitFunc, kOpen, Activity::NONE, HasTimeLimitedEntry},
    {Function::GiftsLimitActivity, kAnyone, Activity::GIFTLIMIT_ACTIVITY},
    {Function::SearchTreasureActivity, kOpen, Activity::SearchTreasure},
    {Function::WipeOutThier, kOpen, Activity::WipeOutThier, IsThiefHuntOpen},
    {Function::MysteryLand, kAnyone, Activity::MYSTERY_LAND},
    {Function::LimitRecuritHero, kOpen, Activity::LIMIT_RECRUIT},
    {Function::StarPacket, kOpen, Activity::STAR_PACKET},
    {Function::SendRedPacket, kOpen, Activity::SEND_PACKET},
    {Function::Roulette, kOpen, Activity::Roulette},
    {Function::GoldenEgg, kOpen, Activity::ACTIVITY_EGG},
    {Function::LimitTimeOffer, kOpen, Activity::LIMITTIMEOFFER},
    {Function::HappyGo, kOpen, Activity::HAPPYGO},
    {Function::ChaosBelle, kOpen, Activity::CHAOSBELLE},
    {Function::EquipExchange, kOpen, Activity::EQUIP_EXCHANGE},
    {Function::Anniversary, kOpen, Activity::ANNIVERSARYENTRY},
    {Function::ZiriGiftActivity, kOpen, Activity::ZiriGiftActivity},
    {Function::ADVERT_ROULETTE, kOpen, Activity::AdvertRouletteActivity},
    {Function::Anniversary2ndSevenDay, kOpen, Activity::Anniversary2ndSevenDay},
    {Function::Anniversary2ndEntrance, kOpen, Activity::Anniversary2ndEntrance}};

// The test comes last and is not called while the function or the activity is closed.
bool IsOffered(const ButtonRule& rule) {
  return (rule.needs == kAnyone || RoleDataCenter::IsFunctionOpened(static_cast<int32_t>(rule.function))) &&
         (rule.activity == Activity::NONE || ListedActivities::IsActivityOpen(rule.activity)) &&
         (!rule.test || rule.test());
}

// Checked ahead of the rules and the scripts, so neither can bring these buttons back.
constexpr Function kNeverShown[] = {Function::Recharge,          Function::VIP,
                                    Function::NewLimitRecurit,   Function::QQGameGift,
                                    Function::QQBlueVipGift,     Function::QQBlueVipRenew,
                                    Function::QQZoneNewbieGift,  Function::QQBlueDiamondGiftbag,
                                    Function::QQZoneDailyGift,   Function::QQZoneLvUpGift,
                                    Function::NextNewFunctionBtn};

// Answers the call that IsButtonEnabled makes for ids without a rule; it uses the id and ignores
// the button. The two races are asked about as activities, the other ids as functions.
const ScriptEntry kButtonEnabledEntry("ILRFunctionBtnCtrl", "IsEnabled", [](const Args& args) -> Value {
  const int32_t id = args.at(0).As<int32_t>();
  switch (id) {
    case kRecruitRace: return ListedActivities::IsActivityOpen(Activity::CrossRecruitRank);
    case kNewRecruitRace: return ListedActivities::IsActivityOpen(Activity::CrossRecruitRankNew);
    default: return RoleDataCenter::IsFunctionOpened(id);
  }
});
const ScriptEntry kThiefHuntEntry("ILROperationActivityDataCenter", "GetWipeOutThierEntry",
                                  [](const Args&) -> Value { return 0; });

}  // namespace

// An activity may ask for more than to be running, such as a level.
bool IsTimedEntryOpen(const timeLimitedTemplateVO& row) {
  if (row.activityType == kActivityRow) {
    // In such a row functionId is an activity, and the rest of its rule applies too: a row for
    // SearchTreasure also needs the function SearchTreasureActivity. An activity without a rule
    // needs only its data.
    const auto rule = std::ranges::find(kButtonRules, Activity{row.functionId}, &ButtonRule::activity);
    return rule == std::end(kButtonRules) ? ListedActivities::HasData(Activity{row.functionId})
                                          : IsOffered(*rule);
  }
  // Here functionId is a function, which must be open and have data. A row of any other type is
  // closed.
  return row.activityType == kFunctionRow && RoleDataCenter::IsFunctionOpened(row.functionId) &&
         MUtils::HasData(Function{row.functionId});
}

bool IsButtonEnabled(int32_t functionID, const Value& button) {
  const Function function{functionID};
  // A function that InTimeLimitAssemble claims gets no button of its own, even if its rule would
  // pass.
  if (MUtils::InTimeLimitAssemble(functionID) || std::ranges::count(kNeverShown, function)) {
    return false;
  }
  const auto rule = std::ranges::find(kButtonRules, function, &ButtonRule::function);
  if (rule == std::end(kButtonRules)) {
    return ILRContext::CallStaticFunc<bool>("ILRFunctionBtnCtrl", "IsEnabled", {functionID, button});
  }
  return IsOffered(*rule);
}

// A function without a row has no level to wait for and passes. The level functionShowLv itself is
// enough.
bool IsShowLevelReached(int32_t functionID) {
  const auto row = NewFunctionTemplateVODataCenter::GetTemplateVO(functionID, false);
  return !row || RoleDataCenter::GetLevel() >= row->functionShowLv;
}

// Takes each row's places off the index until the rest fits. With rows {3, 2} and index 6: 6 - 3 =
// 3, 3 - 2 = 1, then the 2 repeats and 1 fits, so it is row 2, place 1, both counted from 0. With
// size 100 by 80 and gap 10 by 20 that is 50 + 110 = 160 across and 40 + 200 = 240 along.
Vec2 PlaceOf(const Arrangement& arrangement, int index) {
  const auto& [method, start, size, gap, rows] = arrangement;
  size_t row = 0;
  for (; !rows.empty(); ++row) {
    // At least 1, since a last count of 0 would take nothing off the index and the loop would not
    // end.
    const int places = std::max(1, rows[std::min(row, rows.size() - 1)]);
    if (index < places) break;
    index -= places;
  }
  const float across = size.x / 2 + static_cast<float>(index) * (size.x + gap.x);
  const float along = size.y / 2 + static_cast<float>(row) * (size.y + gap.y);
  // Filling from the top subtracts along, as y grows upwards. A method that matches none of these
  // names acts as LeftRightAndTopBottom.
  const bool leftwards = method == RightLeftAndTopBottom || method == RightLeftAndBottomTop;
  const bool upwards = method == LeftRightAndBottomTop || method == RightLeftAndBottomTop;
  return start + Vec2{leftwards ? -across : across, upwards ? along : -along};
}

}  // namespace game::city

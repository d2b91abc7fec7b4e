/*
 * Decides which of the stored activities the activity centre shows, and under which tab. The list
 * comes from the shared state of the store and is filtered anew at each call: by kind, by the
 * fixed list of types with a screen of their own, by a script's verdict and by the state of the
 * recruit egg. The rating and email entries are added after that, and the tab filter runs last
 * over everything. Other functions pick activities by kind alone or tell whether an entry button
 * should appear.
 */
#include "data/activities/activity_centre.h"

#include <algorithm>

#include "data/activities/activity_record.h"
#include "data/activities/activity_row.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/activities/email_binding.h"
#include "data/activities/rating.h"
#include "data/lists.h"
#include "data/recruit/recruit_egg.h"
#include "data/role/role_data_center.h"
#include "enums/activities.h"
#include "framework/dots/function_switches.h"
#include "shell/script_entries.h"
#include "tables/by_column.h"
#include "tables/rows/activities.h"
#include "tables/rows/small_events.h"

namespace game {
namespace {

// Types named here are kept out of the centre. A type that is missing from the list counts as
// belonging there, unless the script objects.
bool HasOwnScreen(ActivityType type) {
  using enum ActivityType;
  // The fold compares the type with each argument and stops at the first match.
  const auto is_any_of = [=](auto... types) { return ((type == types) || ...); };
  return is_any_of(ROULETTE_ACTIVITY, MYSTERY_LAND, FEEDBACK, GOD_GAMBLING, LIMIT_RECRUIT, STAR_PACKET,
                   SEND_PACKET, ACTIVITY_EGG, STAGEGIFT, LIMITTIMEOFFER, HAPPYGO, CHAOSBELLE, CATON_RECHARGES,
                   EQUIP_EXCHANGE, HUGEAWARD_ARRIVE, PLAYER_BACK, HITPLANNNER_YEARBOSS, ALLSTAR, RANK_LEVEL,
                   RANK_POWER, SURVEY, BATTLEPASS_ACTIVITY, MINERALDOUBLEAWARD, THORPOWERACTIVITY,
                   NEWBATTLEPASSACTIVITY, RECHARGE_REBATE_ACTIVITY, NEW_HERORECRUITACTIVITY,
                   GIFTLIMIT_ACTIVITY, NEW_TASKREACH_ACTIVITY, ZILLIONAIREACTIVITY, ANNIVERSARYENTRY, LETTER,
                   WishingWell, ACIEVETASK, SearchTreasure, NEWCOPYBATTLEPASSACTIVITY, CrossArenaSeason,
                   ChristmasWishActivity, CrossRecruitRank, HeroContractActivity, ExtractingHeroGiftActivity,
                   ProphetTreeGiftActivity, WishGiftActivity, SpringFestivalActivity, ZiriGiftActivity,
                   CrossRecruitRankNew, CrossAllianceActivity, WipeOutThier, AdvertRouletteActivity,
                   AdvertBaoxiangActivity, HeroGatheringActivitiy, PlaneWarActivity, Anniversary2ndSevenDay,
                   Anniversary2ndEntrance, SurveyList);
}

// Plain comparisons come first, so the script is asked only about activities that passed them. The
// recruit egg has one more condition: it is listed only while its status is DAILY.
bool BelongsInCentre(const Shared<OperationActiviyData>& activity) {
  if (activity->activityListData->activityKind != ActivityStore::kCentreKind) return false;
  if (activity->Type() == ActivityType::RECRUIT_DOUBLE) return false;
  return ActivityCentre::CheckActivityIsShowInPanel(activity) &&
         (activity->Type() != ActivityType::RecruitEggActivity ||
          RecruitEggDataCenter::GetActivityStatus() == RecruitEggActivityStatus::DAILY);
}

ActivityStore::Activities ActivitiesOfKind(int32_t kind) {
  return Where(ActivityStore::State().activityList,
               [=](const auto& activity) { return activity->activityListData->activityKind == kind; });
}

// Without it no entry of the time-limited list would open.
const ScriptEntry kMayGoEntry("ILRTimeLimitEntryItemCtrl", "CheckOnGoto",
                              [](const Args&) -> Value { return true; });
// Without a script package, the fixed list above decides alone.
const ScriptEntry kShownInCentreEntry("ILROperationActivityDataCenter", "CheckActivityIsShowInPanel",
                                      [](const Args&) -> Value { return true; });

}  // namespace

// Both sides must agree: a function that is switched off stays closed even if the role has opened
// it.
bool ActivityTemplateVOExpand::IsFunctionOpen(const ActivityTemplateVO& row) {
  return !FunctionOpenMgr::Current().CheckFunctionOffByGM(row.functionId) &&
         RoleDataCenter::IsFunctionOpened(row.functionId);
}

// `withoutLimitedOffers` leaves out the types listed in LimitActivityID; a negative
// `tabSelectIndex` gives all tabs.
ActivityStore::Activities ActivityCentre::GetOperationActivityListShowInPanel(int32_t tabSelectIndex,
                                                                              bool withoutLimitedOffers) {
  Activities shown = Where(State().activityList, [=](const Activity& activity) {
    return !(withoutLimitedOffers && Contains(State().LimitActivityID, activity->activityListData->type)) &&
           BelongsInCentre(activity);
  });
  // These two entries join after the filter above, so its conditions do not apply to them. They
  // must still come before the tab filter, or they would turn up under every tab.
  AddIOSRateActivity(shown);
  AddBingdingEmail(shown);
  return FiltrateActivityData(tabSelectIndex, shown);
}

// The fixed list has the first word: for a type on it, the script is not called and cannot bring
// it back.
bool ActivityCentre::CheckActivityIsShowInPanel(const Activity& oaData) {
  return !HasOwnScreen(oaData->Type()) &&
         ILRContext::CallStaticFunc<bool>("ILROperationActivityDataCenter", "CheckActivityIsShowInPanel",
                                          {oaData});
}

ActivityStore::Activities ActivityCentre::FiltrateActivityData(int32_t tabIndex,
                                                               const Activities& allActivityData) {
  return Where(allActivityData, [=](const Activity& activity) {
    // A negative index stands for no choice of tab and lets everything through.
    return tabIndex < 0 || TabOfType(activity->Type()) == tabIndex;
  });
}

// The table counts tabs from 1, the callers from 0: a row with tab 3 gives 2. A type without a row
// falls under the first tab.
int32_t ActivityCentre::TabOfType(ActivityType type) {
  const auto row = FirstBy<&activitiesTabTemplateVO::functionId>(static_cast<int32_t>(type));
  return row ? row->tab - 1 : 0;
}

// Stops at the first hit. It looks at activities of every kind and leaves the rating and email
// entries out, so it is not the same question as whether the list for the panel is empty.
bool ActivityCentre::HasActivityToShow() {
  return std::ranges::any_of(State().activityList, CheckActivityIsShowInPanel);
}

// Selected by kind alone; neither the fixed list nor the script is asked.
ActivityStore::Activities ActivityCentre::GetOperationDavevezActivity() {
  return ActivitiesOfKind(kDavevezKind);
}

ActivityStore::Activities ActivityCentre::GetOperationBlueDiamondActivity() {
  return ActivitiesOfKind(kBlueDiamondKind);
}

bool ActivityCentre::IsRechargeActivity(ActivityType type) { return type == ActivityType::GIFT_ACTIVITY; }

// Besides the button's own function, at least one row of the activity table must be open,
// whichever it is. With an empty table the button stays hidden.
bool ActivityCentre::IsShowActivityBtn(int32_t functionID) {
  return RoleDataCenter::IsFunctionOpened(functionID) &&
         std::ranges::any_of(ActivityTemplateVODataCenter::All(), ActivityTemplateVOExpand::IsFunctionOpen);
}

}  // namespace game

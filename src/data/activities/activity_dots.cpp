/*
 * Lights and puts out the red dots of activities and timed events. Most checks compare the running
 * activity with an id kept in the player's preferences, so a dot lights once per instance; others
 * use up a flag that counts only on a new day. DispatchNewDayEvent has to run before the new-day
 * tabs can light, and the checks that look up activities need the list to be filled first. Dots
 * are addressed by a red point type, for some with an activity type's number added.
 */
#include "data/activities/activity_dots.h"

#include <algorithm>

#include "core/deadline.h"
#include "core/lifetime.h"
#include "data/activities/activity_centre.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/activities/gift_offers.h"
#include "data/charge/charge_data_center.h"
#include "data/dots/dots.h"
#include "data/dots/server_dots.h"
#include "data/recruit/recruit_events.h"
#include "data/system/system_data_center.h"
#include "enums/activities.h"
#include "enums/red_points.h"
#include "framework/ui_context.h"
#include "protocol/activity.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

// The answer of newDay() at the last DispatchNewDayEvent call, so that a repeated call can be told
// from the first.
PerLogin<bool> new_day_told;

constexpr int32_t kPassRewardStates[] = {1, 4};  // those with something to claim

// Returns the id to remember: that of the running activity, or 0.
int32_t LightIfNew(ActivityType type, const std::string& dot, int32_t seen_id) {
  const int32_t id = ListedActivities::GetActivityIdByType(type);
  // TakeNewEdition stands first because it also records the start time; behind the id comparison
  // it would be skipped whenever the ids differ. It catches an activity that starts again under
  // the same id.
  const bool is_another = ListedActivities::TakeNewEdition(type) || id != seen_id;
  // With 12 remembered, a running 12 leaves the dot as it is, so one already put out is not lit
  // again. A running 15 lights it, and 0 puts it out.
  if (id == 0 || is_another) SetDot(dot, id != 0);
  return id;
}

// Preferences are written to the device at once, so only a change is.
void CheckFirstSeen(ActivityType type, EmRedPointType dot, const PlayerPreferEntries::Int& seen) {
  // The id is stored as soon as the dot is lit, not when the player looks. When the activity ends
  // 0 is stored, so the same id coming back later counts as new.
  if (const int32_t id = LightIfNew(type, DotKey(dot), seen.Get()); id != seen.Get()) seen.Set(id);
}

// The order matters: on other days the flag is not touched and remains for the next new day. The
// first call on a new day gets true and later ones false.
bool TakeDailyFlag(bool& flag) { return SystemDataCenter::newDay() && std::exchange(flag, false); }

void CheckRecruitRankDot(ActivityType type, int64_t closing_time, EmRedPointType dot,
                         RecruitRankState& rank) {
  const auto activity = ListedActivities::GetActivityByTYpe(type);
  // The dot goes out closing_time before the activity's end. With an end at 10000 and a
  // closing_time of 3000 it is out from 7000 on. Before that, a call that finds the flag used up
  // changes nothing, so a lit dot stays lit.
  if (!activity || activity->activityListData->endTime - closing_time <= ServerNow()) return SetDot(dot, 0);
  if (TakeDailyFlag(rank.CrossRecruitRankRedPointPerDay)) SetDot(dot, 1);
}

void CheckPassDot(ActivityType type, EmRedPointType dot) {
  const auto pass = ListedActivities::GetActivityByTYpe(type);
  // Set both ways at each call, so claiming the last reward or the end of the pass puts the dot
  // out.
  SetDot(dot, pass && std::ranges::any_of(pass->Items(), [](const auto& item) {
                return std::ranges::count(kPassRewardStates, item->rewardState) > 0;
              }));
}

const Registered<ServerDot> kOfferDots{
    {EmRedPointType::RESIDENT_FREE, 1, EmRedPointType::WEEK_GIFT_FREE},
    {EmRedPointType::RESIDENT_FREE, 2, EmRedPointType::MONTH_GIFT_FREE},
    {EmRedPointType::RESIDENT_FREE, 7, EmRedPointType::DAILY_GIFT_FREE},
    {EmRedPointType::NewDailyRecharge, 1, EmRedPointType::NewDailyRechargeBuy},
    {EmRedPointType::NewDailyRecharge, 2, EmRedPointType::NewDailyRechargeGetBigPrize}};
const Registered<NumberedDots> kActivityDots{{EmRedPointType::OperationActivity, 1, 9999},  // by type
                                             {EmRedPointType::NewReachActivity, 437, 437},  // the power race
                                             {EmRedPointType::NewReachActivity, 492, 497}};

// The server lights it at every login, but it counts only on a new day.
void CheckResetGift(const RedPointList& entries) {
  for (const auto& entry : entries) {
    if (EmRedPointType{entry->type} == EmRedPointType::ACTIVITY_RESET)
      UiContext::Current().redPoints.OperationActivityResetGiftBag(entry->isLight,
                                                                   SystemDataCenter::newDay());
  }
}
const Registered<AfterServerDots> kResetGift{{CheckResetGift}};

}  // namespace

void DispatchNewDayEvent() {
  // The exchange stores the new answer and yields the old one. On a new day the first call raises
  // both flags; the second returns early, or it would raise again what has been used up. On any
  // other day the flags are cleared.
  const bool is_new = SystemDataCenter::newDay(), is_told = std::exchange(*new_day_told, is_new);
  if (is_new && is_told) return;  // the city asks at every return, but what was seen stays out
  ActivityStore::State().newDayRedpoint = is_new;
  ChargeDataCenter::State().newDayPrivileRedpoint = is_new;
}

void SetActivityDot(ActivityType type, bool lit) {
  SetDot(DotKey(EmRedPointType::OperationActivity, static_cast<int32_t>(type)), lit);
}

void LightExchangeDots() {
  std::vector<int> ids;
  // -1 asks for all tabs, and true leaves the limited offers out.
  for (const auto& activity : ActivityCentre::GetOperationActivityListShowInPanel(-1, true)) {
    const ActivityList& entry = *activity->activityListData;
    if (ActivtyTemplateType{entry.modelType} == ActivtyTemplateType::Exchange)
      ids.push_back(entry.activityId);
  }
  UiContext::Current().redPoints.OperationActiviyModeExchange(ids);
}

void DispatchOperationActivityTab() {
  // The flag is used up even if nothing is listed yet, so call this after the list has arrived.
  if (!std::exchange(ActivityStore::State().newDayRedpoint, false)) return;
  for (const int32_t type : ListedActivities::GetAllActivityType()) SetActivityDot(ActivityType{type}, true);
}

void CheckBpRedPoint() {
  CheckPassDot(ActivityType::BATTLEPASS_ACTIVITY, EmRedPointType::BattlePassI);
  CheckPassDot(ActivityType::NEWBATTLEPASSACTIVITY, EmRedPointType::BattlePassII);
  CheckPassDot(ActivityType::NEWCOPYBATTLEPASSACTIVITY, EmRedPointType::BattlePassIII);
}

void LightLevelRedPacket() {
  constexpr int32_t kRedPacketTabs[] = {2603, 2605, 2607};
  // The red packet's own dot, the activity centre's and the three tabs are lit together, without
  // asking whether those types are listed.
  SetDot(EmRedPointType::LevelRedPacket, 1);
  SetDot(EmRedPointType::OperationActivity, 1);
  for (const int32_t tab : kRedPacketTabs) SetActivityDot(ActivityType{tab}, true);
}

void DispatchAchieveTaskRedPoint(int32_t light) { SetDot(EmRedPointType::GROWUPTASK, light); }
void DispatchLetterRedPoint(int32_t light) { SetDot(EmRedPointType::LETTER, light); }

void CheckGiftsLimitRedPoint() {
  constexpr PlayerPreferEntries::Text kSeen{"GIFTSLIMIT_ACTIVITY", "0"};
  // This id is kept as text, so CheckFirstSeen, which takes a number entry, does not fit. The
  // default "0" reads as no activity seen.
  const int32_t seen_id = IntOrZero(kSeen.Get());
  const int32_t id =
      LightIfNew(ActivityType::GIFTLIMIT_ACTIVITY, DotKey(EmRedPointType::GIFTSLIMIT_ACTIVITY), seen_id);
  if (id != seen_id) kSeen.Set(std::to_string(id));
}

void DispatchNewTaskReachRedPoint() {
  CheckFirstSeen(ActivityType::NEW_TASKREACH_ACTIVITY, EmRedPointType::NewTaskReachRedPoint,
                 PlayerPreferEntries::NewTaskReachRedPoint);
}

void DispatchMineralDoubleRedPoint() {
  CheckFirstSeen(ActivityType::MINERALDOUBLEAWARD, EmRedPointType::MineralDoubleRedPoint,
                 PlayerPreferEntries::MineralDoubleRedPoint);
}

void DispatchNewHeroRecruitRedPoint() {
  CheckFirstSeen(ActivityType::HERO_ACTIVITY, EmRedPointType::NewHeroRecruitRedPoint,
                 PlayerPreferEntries::NewHeroRecruitRedPoint);
}

void DispatchCoustomGiftBagRedPoint() {
  constexpr ActivityType kType = ActivityType::COUSTOMGIFTBAGACTIVITY;
  const auto& seen = PlayerPreferEntries::CoustomGiftBagRedPoint;
  // The daily dot does not depend on the activity being listed.
  if (TakeDailyFlag(ActivityStore::State().CoustomGiftBagRedPointEveryDay))
    SetDot(EmRedPointType::CoustomGiftBagRedPointEveryDay, 1);
  const auto activity = ListedActivities::GetActivityByTYpe(kType);
  // Has to come before CheckFirstSeen, which stores the new id; afterwards the two would be equal
  // and the choices cached for the previous gift bag would stay.
  if (activity && activity->activityListData->activityId != seen.Get())
    GiftOffers::ClearCoustomGiftBagCache();
  CheckFirstSeen(kType, EmRedPointType::CoustomGiftBagRedPoint, seen);
}

void DispatchZillionaireRedPoint() {
  CheckFirstSeen(ActivityType::ZILLIONAIREACTIVITY, EmRedPointType::ZillionaireRedPoint,
                 PlayerPreferEntries::ZillionaireRedPoint);
}

// The kinds after the first one that is not running are left as they are.
void DispatchNewReachRedPoint() {
  using enum ActivityType;
  const auto& seen = PlayerPreferEntries::NewReachRedPoint;
  for (const ActivityType type :
       {NewRecruitReach, NewDiamondReach, NewSeerReach, NewDialReach, NewRuriReach, NewFeteReach}) {
    // Each kind has its own dot and its own remembered id, both under its type number.
    const auto number = static_cast<int32_t>(type);
    const int32_t id =
        LightIfNew(type, DotKey(EmRedPointType::NewReachActivityOnce, number), seen.Get(number));
    if (id != seen.Get(number)) seen.Set(number, id);
    // Asked after the dot is set, so the first kind that is not running still has its dot put out.
    if (!ListedActivities::IsActivityOpen(type)) return;
  }
}

void DispatchZiriGiftRedPoint() {
  // Unlike the recruit rank dots, this one is set at each call: once the flag is used up, the next
  // call puts it out.
  SetDot(EmRedPointType::ZiriGiftRedPointEveryDay,
         TakeDailyFlag(ActivityStore::State().ZiriGiftRedPointEveryDay));
}

void DispatchCrossRecruitRankRedPoint() {
  // Despite its name, recruitEndTime is used as a span before the activity's end, not as a moment.
  CheckRecruitRankDot(ActivityType::CrossRecruitRank, StaticDataCenter::GetConstVO()->recruitEndTime,
                      EmRedPointType::CrossRecruitRankPerDay, CrossRecruitRankControl::State());
}

void DispatchCrossRecruitRankRedPointNew() {
  CheckRecruitRankDot(ActivityType::CrossRecruitRankNew, StaticDataCenter::GetConstVO()->recruitEndTimeNew,
                      EmRedPointType::CrossRecruitRankPerDayNew, CrossRecruitRankControlNew::State());
}

}  // namespace game

/*
 * Holds the activities that the server lists for this login and answers lookups by type or id. A
 * list message is applied entry by entry to the shared state, which is then sorted before the city
 * buttons, the screens and the dots are brought up to date. Details hang on the records, so an
 * update of the same edition keeps them, while a new edition gets an empty record. Lookups by type
 * return the first match, so the sort order decides between records of one type.
 */
#include "data/activities/activity_list.h"

#include <algorithm>
#include <unordered_map>

#include "core/lifetime.h"
#include "core/numbers.h"
#include "data/activities/activity_dots.h"
#include "data/activities/activity_record.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/activities/coustom_gift_bag.h"
#include "data/activities/limit_activity_data.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/city_buttons.h"
#include "data_types/OperationActivityShowList.h"
#include "enums/activities.h"
#include "framework/prefs/player_prefer_entries.h"
#include "protocol/activity.h"
#include "protocol/answers.h"
#include "protocol/chargefee.h"
#include "protocol/role.h"
#include "shell/script_entries.h"
#include "tables/rows/base.h"
#include "tables/rows/battle_passes.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

// The order gives the numbers that operType carries: 0 removes, 1 adds or replaces, 2 only
// replaces.
enum class ListOperation { Remove, AddOrReplace, ReplaceOnly };

PerLogin<OperationActivityState> operation_activities;

template <class Row>
void TakePicture(ActivityList& entry) {
  // Without a row the entry keeps the picture it came with.
  if (const auto row = DataCenter<Row>::GetTemplateVO(entry.type, true)) entry.activityPic = row->pictureID;
}

void SetListData(OperationActiviyData& activity, const Shared<ActivityList>& entry) {
  // Only the list entry is exchanged; details already stored in the record stay.
  activity.activityListData = entry;
  switch (activity.Type()) {
    case ActivityType::BATTLEPASS_ACTIVITY: return TakePicture<BattlePassEvenTemplateVO>(*entry);
    case ActivityType::NEWBATTLEPASSACTIVITY: return TakePicture<artBattlePassEvenTemplateVO>(*entry);
    case ActivityType::NEWCOPYBATTLEPASSACTIVITY: return TakePicture<LampGodBattlePassEvenTemplateVO>(*entry);
    default: return;
  }
}

void RaiseTypeEvent(const OperationActiviyData& activity, Payload payload) {
  // Listeners register under the type's name, or under its number as text where it has none, so an
  // unnamed type 2603 raises "2603".
  const std::string_view name = NameOf(activity.Type());
  operation_activities->eventDispatcher.DispatchEvent(
      name.empty() ? std::to_string(activity.activityListData->type) : std::string(name), std::move(payload));
}

// Its next edition has nothing of what is known of the last one.
void ForgetLastEdition(const ActivityList& entry, ActivityStore::Activities& same_id) {
  std::erase_if(same_id, [&](const auto& activity) {
    // The start time tells editions apart. If id 7 is listed with start 1000 and the entry says
    // 2000, the old record leaves both lists, and the caller then finds none and adds a fresh one.
    // With an equal start the record stays.
    const bool is_last = activity->activityListData->startTime != entry.startTime;
    if (is_last) std::erase(operation_activities->activityList, ActivityStore::Activity(activity));
    return is_last;
  });
}

// `same_id` holds the listed activities with the entry's id, in list order.
void ApplyListEntry(const Shared<ActivityList>& entry, ActivityStore::Activities& same_id) {
  auto& listed = operation_activities->activityList;
  switch (ListOperation{entry->operType}) {
    case ListOperation::AddOrReplace: {
      ForgetLastEdition(*entry, same_id);
      // Taken after the old edition is dropped, so a new edition counts as new and raises the
      // event. A plain replacement under this operation raises none.
      const bool is_new = same_id.empty();
      // Added to same_id as well, so a later entry with this id in the same message finds it.
      if (is_new) listed.push_back(same_id.emplace_back(MakeShared<OperationActiviyData>(entry)));
      for (const auto& activity : same_id) SetListData(*activity, entry);
      if (is_new) RaiseTypeEvent(*same_id.back(), MakePayload(same_id.back()));
      return;
    }
    // An id that is not listed is passed over, never added.
    case ListOperation::ReplaceOnly:
      for (const auto& activity : same_id) {
        SetListData(*activity, entry);
        RaiseTypeEvent(*activity, MakePayload(activity));
      }
      return;
    case ListOperation::Remove:
      if (same_id.empty()) return;
      // The empty payload tells listeners that the activity is gone. Just the last record with the
      // id is removed, and same_id is shortened too, to stay in step with the list for later
      // entries.
      RaiseTypeEvent(*same_id.back(), MakePayload());
      std::erase(listed, same_id.back());
      same_id.pop_back();
      return;
  }
}

void GC_Show_Activity(const Shared<GC_Show_Activity_Msg>& msg) {
  ListedActivities::ShowAcitivity(msg);
  // These two run only for a list from the server, not when ShowAcitivity is called directly, and
  // they need the updated list.
  LightExchangeDots();
  CheckGiftsLimitRedPoint();
}

const AnswerHandlers kActivityListHandlers{GC_Show_Activity};

}  // namespace

OperationActivityState::OperationActivityState() = default;
OperationActivityState::~OperationActivityState() = default;

OperationActivityState& ActivityStore::State() { return *operation_activities; }

void ListedActivities::ShowAcitivity(const Shared<GC_Show_Activity_Msg>& msg) {
  ReadLimitActivityIDs();
  std::unordered_map<int32_t, Activities> by_id;
  // Indexed once, so that the entries need no search through the list. The index shares the
  // records with the list, so a change made through it shows in both; an unknown id starts with an
  // empty group.
  for (const Activity& activity : State().activityList)
    by_id[activity->activityListData->activityId].push_back(activity);
  for (const auto& entry : ItemsOf(msg->activityList)) {
    // Set before the entry is applied, so listeners already see the changed template.
    if (ActivityType{entry->activityType} == ActivityType::DAILY_RECHARGE)
      entry->modelType = static_cast<int32_t>(ActivtyTemplateType::DailyRecharge);
    ApplyListEntry(entry, by_id[entry->activityId]);
  }
  // Stable, so activities of equal activityType keep the order in which they were added.
  std::ranges::stable_sort(State().activityList, {},
                           [](const Activity& activity) { return activity->activityListData->activityType; });
  ResetCityButtons();
  Publish(EmDataType::OperationActivityShowList);
  // The dots come after the whole list is applied and sorted, since each looks its activity up by
  // type and would otherwise judge by a half-updated list.
  DispatchNewTaskReachRedPoint();
  DispatchMineralDoubleRedPoint();
  DispatchNewHeroRecruitRedPoint();
  DispatchCoustomGiftBagRedPoint();
  DispatchZillionaireRedPoint();
  DispatchCrossRecruitRankRedPoint();
  DispatchZiriGiftRedPoint();
  DispatchCrossRecruitRankRedPointNew();
  DispatchNewReachRedPoint();
}

void ListedActivities::ReadLimitActivityIDs() {
  State().LimitActivityID =
      MUtils::GetIntArrayInString(StaticDataCenter::GetConstVO()->activityRecharge_hotUpdateID, ',');
}

std::vector<int32_t> ListedActivities::GetAllActivityType() {
  std::vector<int32_t> types;
  // A type that is listed twice appears twice.
  for (const Activity& activity : State().activityList) types.push_back(activity->activityListData->type);
  return types;
}

bool ListedActivities::IsActivityOpen(ActivityType activityType) {
  return bool(GetActivityByTYpe(activityType));
}

bool ListedActivities::HasData(ActivityType type) {
  constexpr int32_t kIsActivity = 1;  // and no function
  // The scripts are asked only when the list has no such activity.
  return IsActivityOpen(type) ||
         ILRContext::CallStaticFunc<bool>("ILRMUtils", "HasData", {static_cast<int32_t>(type), kIsActivity});
}

Shared<OperationActiviyData> ListedActivities::GetActivityByTYpe(ActivityType activityType) {
  return FirstWhere(State().activityList,
                    [=](const Activity& activity) { return activity->Type() == activityType; });
}

Shared<OperationActiviyData> ListedActivities::GetActivityByTYpe(int32_t type) {
  return GetActivityByTYpe(ActivityType{type});
}

int32_t ListedActivities::GetActivityIdByType(ActivityType type) {
  const Activity activity = GetActivityByTYpe(type);
  // LightIfNew reads 0 as not running.
  return activity ? activity->activityListData->activityId : 0;
}

bool ListedActivities::TakeNewEdition(ActivityType type) {
  constexpr PlayerPreferEntries::ByPart<int32_t> kBegun{"ActivityBegun"};  // in seconds since 1970
  const Activity activity = GetActivityByTYpe(type);
  if (!activity) return false;
  // A known start of 0 means none was recorded: the start is stored, but the result is false. With
  // 1700000000 known and a start at 1700600000000 ms, 1700600000 is stored and the answer is true,
  // once; the next call finds them equal. Nothing is written while the activity is not listed.
  const auto number = static_cast<int32_t>(type), known = kBegun.Get(number),
             begun = static_cast<int32_t>(activity->activityListData->startTime / 1000);
  if (begun != known) kBegun.Set(number, begun);
  return known != 0 && begun != known;
}

void ListedActivities::RemoveActivityFromList(int32_t activityId) {
  // Resident activities are passed over even if their id matches. Without a match nothing is
  // removed, but the list is still published.
  RemoveActivityFromList(FirstWhere(State().activityList, [=](const Activity& activity) {
    return !activity->IsResident() && activity->activityListData->activityId == activityId;
  }));
}

void ListedActivities::RemoveEnded() {
  // Screens and buttons are told only if something was removed. Dots are not touched here.
  if (std::erase_if(State().activityList, [](const Activity& activity) { return activity->HasEnded(); }) == 0)
    return;
  ResetCityButtons();
  Publish(EmDataType::OperationActivityShowList);
}

void ListedActivities::RemoveActivityFromList(const Activity& activity) {
  // A copy, since the caller may hand in the list's own element.
  std::erase(State().activityList, Activity(activity));
  Publish(EmDataType::OperationActivityShowList);
}

const ActivityStore::Activities& ListedActivities::GetAllOperationActiveityList() {
  // A reference to the live list: it changes with the next message or removal, so copy it before
  // doing anything in a loop that may alter the list.
  return State().activityList;
}

}  // namespace game

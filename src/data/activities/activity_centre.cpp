#include "data/activities/activity_centre.h"

#include <algorithm>

#include "core/split.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/activities/activity_row.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/dots/dots.h"
#include "data/lists.h"
#include "data/recruit/recruit_egg.h"
#include "data/role/role_data_center.h"
#include "data/role/role_screens.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "enums/red_points.h"
#include "framework/dots/function_switches.h"
#include "framework/prefs/player_prefer_entries.h"
#include "shell/script_entries.h"
#include "tables/by_column.h"
#include "tables/rows/activities.h"
#include "tables/rows/players.h"

namespace game {
namespace {

// These have screens of their own. Sorted.
constexpr int32_t kTypesOutsideCentre[] = {
    27,  34,  35,  50,  320, 360, 361, 362, 364, 365, 366, 378, 379, 381, 382, 386, 387, 401, 436,
    437, 438, 448, 450, 452, 454, 457, 458, 459, 460, 462, 463, 464, 465, 466, 467, 469, 471, 472,
    473, 474, 475, 476, 477, 478, 479, 483, 484, 485, 487, 488, 489, 491, 499, 500, 508};
static_assert(std::ranges::is_sorted(kTypesOutsideCentre));

constexpr int32_t kRatingRow = 3, kLastRatingLevel = 44;
constexpr uint32_t kNoOutline = 0xFFFFFF;

struct TitleColours {
  ActivityType type;
  uint32_t bottom, top, outline = kNoOutline;
};
constexpr TitleColours kTitleColours[] = {{ActivityType::LEVEL_GOAL, 0xFFD25A, 0xFFFBD4, 0x641828},
                                          {ActivityType::LOGIN_GOAL, 0xFFD25A, 0xFFFBD4, 0x5C2512},
                                          {ActivityType::SUBSTITUTION, 0xFFD25A, 0xFFFBD4, 0x08525D},
                                          {ActivityType::CHANGE_ACTIVITY, 0xFFD25A, 0xFFFBD4, 0x00371E},
                                          {ActivityType::RECRUIT_GOAL, 0xD27BFF, 0xF6E4FF, 0x4E0E6F},
                                          {ActivityType::HERO_ACTIVITY, 0xD27BFF, 0xF6E4FF, 0x432B58},
                                          {ActivityType::WEEK_GIFT, 0xCF9BFF, 0xF8DFFF, 0x53046D},
                                          {ActivityType::NEW_TASKREACH_ACTIVITY, 0xCF9BFF, 0xF8DFFF},
                                          {ActivityType::MONTH_GIFT, 0xFFB137, 0xFFE1BB, 0x671817},
                                          {ActivityType::CONSUME_GOAL, 0xF6E4FF, 0xD98FFF},
                                          {ActivityType::RotaryStandardActivity, 0xF6E4FF, 0xD98FFF},
                                          {ActivityType::GIFT_ACTIVITY, 0x89E7FF, 0xD5FCFF, 0x432B6F},
                                          {ActivityType::COUSTOMGIFTBAGACTIVITY, 0x89E7FF, 0xD5FCFF},
                                          {ActivityType::RECRUIT_HEROAWARD, 0x8CF0FF, 0xD7FFFF, 0x2B0C78},
                                          {ActivityType::RockyCoinStandardActivity, 0xFFD8E3, 0x9DF8F9}};

Ptr<const TitleColours> TitleColoursOf(ActivityType type) {
  const auto found = std::ranges::find(kTitleColours, type, &TitleColours::type);
  return found == std::end(kTitleColours) ? nullptr : found;
}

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

// Puts an entry of the client's own in front, for the caller to fill.
ActivityList& PrependOwnEntry(ActivityStore::Activities& list) {
  const auto entry = MakeShared<ActivityList>();
  entry->activityId = OperationActiviyData::kResidentId;
  list.insert(list.begin(), MakeShared<OperationActiviyData>(entry));
  return *entry;
}

bool IsRatingWanted() {
  return RolePort::Get().AsksForRating() && RoleDataCenter::IsFunctionOpened(EmFunctionID::IOSRate) &&
         RoleDataCenter::Info().isIOSStatus == 1;
}

// Without it no entry of the time-limited list would open.
const ScriptEntry kMayGoEntry("ILRTimeLimitEntryItemCtrl", "CheckOnGoto",
                              [](const Args&) -> Value { return true; });
// Without a script package, the fixed list above decides alone.
const ScriptEntry kShownInCentreEntry("ILROperationActivityDataCenter", "CheckActivityIsShowInPanel",
                                      [](const Args&) -> Value { return true; });

}  // namespace

bool ActivityTemplateVOExpand::IsFunctionOpen(const ActivityTemplateVO& row) {
  return !FunctionOpenMgr::Current().CheckFunctionOffByGM(row.functionId) &&
         RoleDataCenter::IsFunctionOpened(row.functionId);
}

ActivityStore::Activities ActivityCentre::GetOperationActivityListShowInPanel(int32_t tabSelectIndex,
                                                                              bool withoutLimitedOffers) {
  Activities shown = Where(State().activityList, [=](const Activity& activity) {
    return !(withoutLimitedOffers && Contains(State().LimitActivityID, activity->activityListData->type)) &&
           BelongsInCentre(activity);
  });
  AddIOSRateActivity(shown);
  AddBingdingEmail(shown);
  return FiltrateActivityData(tabSelectIndex, shown);
}

bool ActivityCentre::CheckActivityIsShowInPanel(const Activity& oaData) {
  return !std::ranges::binary_search(kTypesOutsideCentre, oaData->activityListData->type) &&
         ILRContext::CallStaticFunc<bool>("ILROperationActivityDataCenter", "CheckActivityIsShowInPanel",
                                          {oaData});
}

void ActivityCentre::AddIOSRateActivity(Activities& activityList) {
  if (!CanAddIOSRateActivity()) return;
  const auto row = IosGradeTemplateVODataCenter::GetTemplateVO(kRatingRow, true);
  if (!row) return LogError("iosGradeTemplate is null!");
  ActivityList& entry = PrependOwnEntry(activityList);
  entry.activityKind = kCentreKind;
  entry.activityType = row->TypeID;
  entry.modelType = row->statusID;
  entry.type = row->ID;
  entry.activityPic = row->pictureID;
  entry.activityName = row->ActivityName;
  entry.activityNotice = row->langActivityName3;
}

void ActivityCentre::AddBingdingEmail(Activities& activityList) {
  ActivityList& entry = PrependOwnEntry(activityList);
  entry.type = entry.modelType = static_cast<int32_t>(ActivtyTemplateType::BindEmail);
  entry.activityType = -entry.type;
  entry.activityName = "bindEmail_00";
}

bool ActivityCentre::CanAddIOSRateActivity() {
  const RoleInfoBean& role = RoleDataCenter::Info();
  return IsRatingWanted() && role.isIOSReward != 1 && (role.isIOSReward != 0 || role.lv <= kLastRatingLevel);
}

bool ActivityCentre::CanPopIOSRatePanel() {
  return IsRatingWanted() && PlayerPreferEntries::PopIOSRate.Get() != 1 &&
         RoleDataCenter::Info().isIosJump != 1;
}

ActivityStore::Activities ActivityCentre::FiltrateActivityData(int32_t tabIndex,
                                                               const Activities& allActivityData) {
  return Where(allActivityData, [=](const Activity& activity) {
    return tabIndex < 0 || TabOfType(activity->Type()) == tabIndex;
  });
}

int32_t ActivityCentre::TabOfType(ActivityType type) {
  const auto row = FirstBy<&activitiesTabTemplateVO::functionId>(static_cast<int32_t>(type));
  return row ? row->tab - 1 : 0;
}

bool ActivityCentre::HasActivityToShow() {
  return std::ranges::any_of(State().activityList, CheckActivityIsShowInPanel);
}

ActivityStore::Activities ActivityCentre::GetOperationDavevezActivity() {
  return ActivitiesOfKind(kDavevezKind);
}

ActivityStore::Activities ActivityCentre::GetOperationBlueDiamondActivity() {
  return ActivitiesOfKind(kBlueDiamondKind);
}

bool ActivityCentre::IsRechargeActivity(ActivityType type) { return type == ActivityType::GIFT_ACTIVITY; }

bool ActivityCentre::IsShowActivityBtn(int32_t functionID) {
  return RoleDataCenter::IsFunctionOpened(functionID) &&
         std::ranges::any_of(ActivityTemplateVODataCenter::All(), ActivityTemplateVOExpand::IsFunctionOpen);
}

bool ActivityCentre::MayHaveOpenSurvey() {
  const Activity surveys = ListedActivities::GetActivityByTYpe(ActivityType::SurveyList);
  return !surveys || !surveys->activityItemDetail ||
         std::ranges::any_of(surveys->Items(), [](const auto& item) {
           return ActivityRewardState{item->rewardState} == ActivityRewardState::unFinish;
         });
}

void ActivityCentre::UpdateSurveyDot() {
  const std::string ids = PlayerPreferEntries::SurveyClickFirst.Get();
  const auto is_unopened = [](std::string_view id) { return !PlayerPreferEntries::SurveyClick.Get(id); };
  SetDot(EmRedPointType::SurveyNew,
         ids.empty() || std::ranges::any_of(Split(ids, ',', EmptyPieces::Dropped), is_unopened));
}

std::optional<std::array<Color, 2>> ActivityCentre::GetGradientColor(ActivityType aType) {
  const auto colours = TitleColoursOf(aType);
  if (!colours) return std::nullopt;
  return std::array{Color::Hex(colours->bottom), Color::Hex(colours->top)};
}

Color ActivityCentre::GetEffectColor(ActivityType aType) {
  const auto colours = TitleColoursOf(aType);
  return Color::Hex(colours ? colours->outline : kNoOutline);
}

}  // namespace game

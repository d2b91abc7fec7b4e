/*
 * Decides from the edition, the opened function and the role's flags whether to ask for a rating,
 * either through an entry at the head of the activity list or through a panel, each with
 * conditions of its own.
 */
#include "data/activities/rating.h"

#include "data/activities/activity_record.h"
#include "data/role/role_data_center.h"
#include "data/role/role_screens.h"
#include "enums/functions.h"
#include "framework/prefs/player_prefer_entries.h"
#include "tables/rows/activities.h"

namespace game {
namespace {

constexpr int32_t kRatingRow = 3, kLastRatingLevel = 44;

bool IsRatingWanted() {
  return RolePort::Get().AsksForRating() && RoleDataCenter::IsFunctionOpened(EmFunctionID::IOSRate) &&
         RoleDataCenter::Info().isIOSStatus == 1;
}

}  // namespace

bool CanAddIOSRateActivity() {
  const RoleInfoBean& role = RoleDataCenter::Info();
  // With isIOSReward 0 the entry is there at level 44 and gone at 45; 1 removes it at any level,
  // and other values keep it at any level.
  return IsRatingWanted() && role.isIOSReward != 1 && (role.isIOSReward != 0 || role.lv <= kLastRatingLevel);
}

bool CanPopIOSRatePanel() {
  return IsRatingWanted() && PlayerPreferEntries::PopIOSRate.Get() != 1 &&
         RoleDataCenter::Info().isIosJump != 1;
}

void AddIOSRateActivity(ActivityStore::Activities& activityList) {
  if (!CanAddIOSRateActivity()) return;
  const auto row = IosGradeTemplateVODataCenter::GetTemplateVO(kRatingRow, true);
  if (!row) return LogError("iosGradeTemplate is null!");
  activityList.insert(activityList.begin(), MakeResidentActivity(*row, row->ID));
}

}  // namespace game

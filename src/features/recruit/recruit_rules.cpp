/*
 * Answers questions about recruiting: which row describes a pool, what a draw from it costs,
 * whether it is free, and how heroes and beginners' goals are ranked. Prices start from a pool
 * row, usually fetched with PoolRow, and are worked out anew on each call, because the player's
 * stock and the free-draw timer change between calls. The last function sends a request for the
 * limited-time activity and leaves its answer to whoever watches for it.
 */
#include "features/recruit/recruit_rules.h"

#include <algorithm>
#include <limits>

#include "core/deadline.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/recruit/recruit_data_center.h"
#include "enums/activities.h"
#include "enums/items.h"
#include "protocol/activity.h"
#include "tables/rows/heroes.h"
#include "tables/rows/recruit.h"
#include "tables/rules/heroes.h"
#include "widgets/heroes/hero_stars.h"

// What draws of heroes cost, and who comes first in lists.
namespace game::recruit {

Ptr<const PubFreeTemplateVO> PoolRow(int32_t recruitId) {
  const auto row = PubFreeTemplateVODataCenter::GetTemplateVO(recruitId, false);
  if (!row) LogError("recruitID: ", recruitId, " is not in pubFreeTemplate!");
  return row;
}

Cost ItemPriceOf(const PubFreeTemplateVO& row) { return {row.itmeType, row.itmeID, row.itmeNum}; }
Cost DiamondPriceOf(const PubFreeTemplateVO& row) { return {EItemType::Diamond, 0, row.useDiamond}; }

// The result does not prove that the player can pay: the diamonds are not counted here, and a row
// without a diamond price gives the item price even when items are short.
Cost PriceOf(const PubFreeTemplateVO& row) {
  return !ItemPriceOf(row).Enough() && row.useDiamond > 0 ? DiamondPriceOf(row) : ItemPriceOf(row);
}

// A row with no cooldown is never free, and neither is a pool for which the player has no recruit
// info.
bool IsFreeNow(const PubFreeTemplateVO& row) {
  const auto info = RecruitDataCenter::GetRecruitInfo(row.ID);
  return row.freeCD > 0 && info && info->freeCdTime.Passed();
}

// Rounds down, so 25 owned at a price of 10 gives 2. The upper limit lets a caller narrow the
// result to int32_t.
int64_t TimesAffordable(int64_t owned, int64_t price) {
  return price > 0 ? std::clamp<int64_t>(owned / price, 0, std::numeric_limits<int32_t>::max()) : 0;
}

// Same faction, camp 2 and five stars give 15 + 4 + 1 = 20; any faction with four stars gives 15.
// Camp is checked only when it counts.
int32_t SubstitutionRowId(int32_t star, int32_t camp, bool same_faction) {
  constexpr int32_t kFirstRow = 15;  // two rows for any faction, then two for each
  if (star != 4 * kOneStar && star != 5 * kOneStar) return 0;
  if (same_faction && (camp < 1 || camp > kFactions)) return 0;
  return kFirstRow + 2 * (same_faction ? camp : 0) + (star == 5 * kOneStar);
}

// Class 2 has the highest value, 4, so it leads, followed by 1, 3, 4 and 0. The strict comparison
// makes this usable as a sort predicate.
bool ComesFirstInPreview(const HeroTemplateVO& a, const HeroTemplateVO& b) {
  const auto rank = [](const HeroTemplateVO& row) {
    constexpr int32_t heroTypeSortValue[] = {0, 3, 4, 2, 1};
    const auto kind = static_cast<size_t>(HeroClassOf(row.heroType));
    return std::pair(kind < std::size(heroTypeSortValue) ? heroTypeSortValue[kind] : -1, row.heroID);
  };
  return rank(a) > rank(b);
}

// The last draw before 40, and that before 1600, names no goal.
NewbieTier NewbieTierOf(int32_t recruits) {
  if (recruits >= 0 && recruits <= 9) return {"nbOnTrack_52", "nbOnTrack_54", 10, false};
  if (recruits >= 10 && recruits <= 38) return {"nbOnTrack_53", "nbOnTrack_55", 40, true};
  if (recruits >= 40 && recruits <= 1598) return {"nbOnTrack", "nbOnTrack_56", 1600, false};
  // Counts from 1600 up and negative ones end here too; goal 0 means there is nothing to count
  // towards.
  return {"nbOnTrack", "nbOnTrack_58", 0, false};
}

bool RequestRecruitUpActivityData() {
  const auto activity = ListedActivities::GetActivityByTYpe(ActivityType::NEWLIMIT_RECRUIT);
  // The end time itself no longer counts as running. True means only that the request went out,
  // not that the heroes have arrived.
  if (!activity || ServerNow() >= activity->activityListData->endTime) return false;
  ActivityCGMessage::CG_Show_ActivityDetail(activity->activityListData->activityId, false);
  return true;
}

}  // namespace game::recruit

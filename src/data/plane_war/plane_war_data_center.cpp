/*
 * Holds the airship mode's state and answers whether the mode is open, whether a fight may start
 * and which parts the player has. The activity's record decides on the entrance, and
 * GetActivityShowEnter copies its times into the state as it goes, so IsSettling depends on an
 * earlier call. BeginMatch, CancelMatch and EndMatch set the flags by which the answer handlers
 * decide what to do with a battle. BuildPartList joins the arms table with the owned and fitted
 * parts, and the part queries read its result.
 */
#include "data/plane_war/plane_war_data_center.h"

#include <algorithm>
#include <unordered_map>
#include <utility>

#include "core/lifetime.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/dots/server_dots.h"
#include "data/items/holding.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/missing_rows.h"
#include "data/role/functions.h"
#include "data/role/role_data_center.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "protocol/activity.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/bands.h"
#include "tables/rows/plane_war.h"
#include "tables/rows/shop.h"

namespace game {
namespace {

PerLogin<PlaneWarState> plane_war;

// The parts of the activity's `param`.
enum PlaneParam : size_t { kEntranceKind, kEndOffset, kFirstMidnight, kPlaneParams };
// As an EnterType this number would be END, which is why GetActivityShowEnter does not pass it on.
constexpr int32_t kLastEntranceKind = 2;  // which has no entrance of its own, but is open to who gets there

Shared<ActivityList> PlaneActivity() {
  const auto activity = ListedActivities::GetActivityByTYpe(ActivityType::PlaneWarActivity);
  return activity ? activity->activityListData : nullptr;
}

bool HasKnownEntrance() {
  const auto activity = PlaneActivity();
  // -1 stands for an activity that is not listed and fails the range check below.
  const int32_t kind = activity ? ProgressParts(activity->param, '|').Int(kEntranceKind) : -1;
  return kind >= 0 && kind <= kLastEntranceKind;
}

bool IsSettling(int64_t now) {
  if (!plane_war->mainNetData) return false;
  const int64_t midnight = plane_war->mainNetData->curZeroTime;
  // With midnight at M, settling lasts from M to M + 300,000, both included. The strict comparison
  // leaves out the midnight that began the first day, when no day has yet been fought.
  return plane_war->startActivityTimeZero < midnight && midnight <= now &&
         now <= midnight + PlaneWarDataCenter::kSettlementTime;
}

// Passes the result through, so that checks can be chained with && and the first that fails gives
// its tip.
bool OrTip(bool passes, std::string_view key) {
  if (!passes) PlaneWarDataCenter::CommonShowTip(key);
  return passes;
}

int64_t PlaneCoins(int32_t) { return plane_war->shopCoinNum; }
int64_t PlaneStarMaterial(int32_t) {
  const auto& ship = plane_war->equipmentNetData;
  // No ship answer yet counts as no material.
  return ship ? ship->planeStarNum : 0;
}
const Registered<Holding> kPlaneHoldings{
    {EItemType::PlaneWarCoin, kAsCost | kAsCell, PlaneCoins},
    {EItemType::PlaneWarUpstarMat, kAsCost | kAsCell, PlaneStarMaterial}};

// The anniversary entrance and the kind without one do not count here, though the season may be
// on.
bool HasOwnPlaneEntrance() { return PlaneWarDataCenter::GetActivityShowEnter() == EnterType::TIME_SPACE; }
const Registered<TopicFunction> kPlaneWarFunction{
    {.id = EmFunctionID::PlaneWar, .has_data = HasOwnPlaneEntrance}};

const Registered<ServerDot> kPlaneDots{
    {EmRedPointType::CROSS_PLANE, 1, EmRedPointType::CrossPlane_DailyChallenges},
    {EmRedPointType::CROSS_PLANE, 2, EmRedPointType::CrossPlane_ChallengesReward},
    {EmRedPointType::CROSS_PLANE, 3, EmRedPointType::CrossPlane_Equipment},
    {EmRedPointType::CROSS_PLANE, 4, EmRedPointType::CrossPlane_Talent}};

}  // namespace

PlaneWarState& PlaneWarDataCenter::State() { return *plane_war; }

EnterType PlaneWarDataCenter::GetActivityShowEnter() {
  if (!RoleDataCenter::IsFunctionOpened(EmFunctionID::PlaneWar)) return EnterType::NO_OPEN;
  const auto activity = PlaneActivity();
  if (!activity) return EnterType::NONE;
  const ProgressParts param(activity->param, '|');
  // A record with too few parts is refused before any time is written, so the earlier times stay.
  if (param.size() < kPlaneParams) return EnterType::NONE;
  plane_war->startActivityTime = activity->startTime;
  // The mode closes before its activity does: an end at 1,000,000 with an offset of 200,000 gives
  // 800,000. The times are stored even if the result below is END.
  plane_war->endActivityTime = activity->endTime - param.Long(kEndOffset);
  plane_war->startActivityTimeZero = param.Long(kFirstMidnight);
  if (plane_war->endActivityTime < ServerNow()) return EnterType::END;
  const EnterType kind{param.Int(kEntranceKind)};
  // A kind that is neither of these two gives NONE, including the one that is open without an
  // entrance.
  return kind == EnterType::TIME_SPACE || kind == EnterType::ANNIVERSARY ? kind : EnterType::NONE;
}

bool PlaneWarDataCenter::IsSeasonOn() {
  const EnterType entrance = GetActivityShowEnter();
  // NONE alone is ambiguous, hence the second check: kind 2 gives NONE and is on, while a missing
  // activity gives NONE and is off.
  return entrance != EnterType::END && entrance != EnterType::NO_OPEN && HasKnownEntrance();
}

bool PlaneWarDataCenter::CheckActivityOpen() { return OrTip(IsSeasonOn(), "airShip62"); }

bool PlaneWarDataCenter::IsCanFight() {
  const int64_t now = ServerNow();
  const int64_t cooled = plane_war->lastFightTime + ConstantsOrZero<airShipConsTemplateVO>().coolingTime;
  // After a fight at 600,000 with a cooling time of 30,000, the next may start at 630,000 exactly.
  // During settlement the second check is skipped, so one tip appears, not two.
  return OrTip(!IsSettling(now), "cross_plane_settlement") && OrTip(now >= cooled, "airShip126");
}

// Clears what an earlier match left behind; an old cancel mark or battle would otherwise be taken
// for this one's.
void PlaneWarDataCenter::BeginMatch() {
  plane_war->IsClickMatch = true;
  plane_war->isMatchCancelled = false;
  plane_war->AirfightPVPMsg = nullptr;
}

// Unlike CancelMatch it leaves no mark, so a battle that arrives later is not treated as
// cancelled.
void PlaneWarDataCenter::EndMatch() { plane_war->IsClickMatch = false; }

bool PlaneWarDataCenter::CancelMatch() {
  // The exchange makes a second cancel return false. The mark set below tells TakeAirfight to drop
  // the replay if the battle still comes.
  if (!std::exchange(plane_war->IsClickMatch, false)) return false;
  plane_war->isMatchCancelled = true;
  return true;
}

void PlaneWarDataCenter::CommonShowTip(std::string_view key) { Toast(key); }

Ptr<const airShipCodeTemplateVO> PlaneWarDataCenter::GetShipCodeTemplate(int32_t score) {
  return FindBand<&airShipCodeTemplateVO::codeLower, &airShipCodeTemplateVO::codeTop>(score);
}

ShopDataCenter::Offers PlaneWarDataCenter::GetShopDataByType(int32_t type) {
  return Where(plane_war->shopDatas, [type](const auto& goods) { return goods->tmpl->shopType == type; });
}

void PlaneWarDataCenter::BuildPartList() {
  std::unordered_map<int32_t, int32_t> statuses;
  // Fitted parts go in first, and try_emplace keeps the first entry: a part in slot 2 that is also
  // in the owned list stays at 2 and does not become spare.
  for (const auto& fitted : plane_war->planeData.equipmentDatas)
    statuses.try_emplace(fitted->equipmentId, fitted->equipmentStatus);
  if (const auto& ship = plane_war->equipmentNetData) {
    for (const auto& owned : ItemsOf(ship->rewardDataList))
      statuses.try_emplace(owned->rewardId, PlaneEquipmentData::kSpare);
  }
  plane_war->allEquipment.clear();
  for (const auto& row : airShipArmsTemplateVODataCenter::All()) {
    const auto part = plane_war->allEquipment.emplace_back(MakeShared<PlaneEquipmentData>());
    part->equipmentId = row.id;
    part->equipmentType = row.armsType;
    part->equipmentGroup = row.armsSubtype;
    part->equipmentTempDatas = &row;
    // Gives the status noted above, or enters kNotOwned for a part found in neither list.
    part->equipmentStatus = statuses.try_emplace(row.id, PlaneEquipmentData::kNotOwned).first->second;
  }
}

bool PlaneWarDataCenter::HasSparePart(int32_t eType, int32_t group) {
  return std::ranges::any_of(plane_war->allEquipment, [=](const auto& part) {
    return part->equipmentType == eType && part->equipmentGroup == group &&
           part->equipmentStatus == PlaneEquipmentData::kSpare;
  });
}

PlaneParts PlaneWarDataCenter::GetEquipmentByType(int32_t eType, int32_t groupIndex) {
  const int32_t group = plane_war->planeData.GetEquipmentGroupId(eType, groupIndex);
  // Within the group, statuses 2, 0 and -1 sort as -2, 0 and 1; parts of equal status follow by
  // id.
  PlaneParts parts = Where(plane_war->allEquipment, [=](const auto& part) {
    return part->equipmentType == eType && part->equipmentGroup == group;
  });
  // The highest status first, which is that of a fitted part.
  std::ranges::stable_sort(
      parts, {}, [](const auto& part) { return std::pair(-part->equipmentStatus, part->equipmentId); });
  return parts;
}

int32_t PlaneWarDataCenter::GetEquipmentGroupIndex(int32_t eType, int32_t groupId) {
  // A group at index 2 gives slot 3. An unknown group gives -1, which is raised to 0 and so
  // returns slot 1.
  return std::max(IndexWhere(PlaneSlotGroups(eType), [=](int32_t group) { return group == groupId; }), 0) + 1;
}

}  // namespace game

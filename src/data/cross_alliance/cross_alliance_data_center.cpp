/*
 * Works out the phase of the alliance war from the activity's start and the table's durations, and
 * holds the player's forts, strength and chosen target for the screens. GetActivityStatus is the
 * centre: besides returning the phase it stores the war's start and end, which the hints, the time
 * left and the check before an action read afterwards. Forts and strength come from the main
 * answer and count as none or 0 until it arrives. An attack goes in steps: the target is stored,
 * the team is saved, and the saving sends the request. The registered objects tie the war into
 * items, rewards, functions and red dots.
 */
#include "data/cross_alliance/cross_alliance_data_center.h"

#include <algorithm>

#include "core/deadline.h"
#include "core/lifetime.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/club/club_data_center.h"
#include "data/dots/dots.h"
#include "data/dots/server_dots.h"
#include "data/formation/common_formation.h"
#include "data/formation/lineup_guards.h"
#include "data/formation/saved_team.h"
#include "data/items/holding.h"
#include "data/items/reward_notice.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/missing_rows.h"
#include "data/pvp/fight.h"
#include "data/role/functions.h"
#include "data/role/role_data_center.h"
#include "data/role/self_uid.h"
#include "data/system/system_data_center.h"
#include "engine/text.h"
#include "enums/activities.h"
#include "enums/battle.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "enums/modes.h"
#include "enums/red_points.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/UICrossAllianceMainPanel.h"
#include "protocol/activity.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/cross_alliance.h"

namespace game {
namespace {

using AlliancePhase = CrossAllianceActivityStatus;

PerLogin<CrossAllianceState> alliance;

constexpr int32_t kListedFortsOnly = 1;

Shared<ActivityList> AllianceActivity() {
  const auto activity = ListedActivities::GetActivityByTYpe(ActivityType::CrossAllianceActivity);
  return activity ? activity->activityListData : nullptr;
}

// The reference points into the main answer and must not outlive it; without an answer the list is
// empty.
const CrossAllianceDataCenter::Forts& OwnForts() {
  const auto& main = alliance->crossAllianceBaseData;
  return ItemsOf(main ? main->crossMineFortList : nullptr);
}

// Takes a pointer to a member, so that the getters of single numbers share one check for a missing
// main answer, which reads as 0.
template <class T>
T FromMainAnswer(T GC_Show_CrossMine_Info_Msg::*field) {
  return alliance->crossAllianceBaseData ? (*alliance->crossAllianceBaseData).*field : 0;
}

int64_t AllianceStrength(int32_t) { return CrossAllianceDataCenter::CurrentPhysical(); }
const Registered<Holding> kAllianceStrength{
    {EItemType::CrossAllianceStrength, kAsCost | kAsCell, AllianceStrength}};

// Kept until TakeCollected hands it to a screen.
const Registered<RewardNotice> kAllianceRewards{
    {EmSytemAwardType::CROSSALLIANCEREWARD, [](const auto& notice) { alliance->getRewardData = notice; }}};

bool IsAllianceWarFought() {
  return CrossAllianceDataCenter::GetActivityStatus() == CrossAllianceActivityStatus::FIGHTING;
}
const Registered<TopicFunction> kAllianceFunction{
    {.id = EmFunctionID::CrossAlliance, .has_data = IsAllianceWarFought}};

const Registered<ServerDot> kAllianceDots{
    {EmRedPointType::CROSS_MINE, 1, EmRedPointType::CrossAlliance_LoseFort},
    {EmRedPointType::CROSS_MINE, 2, EmRedPointType::CrossAlliance_DailyReward}};
const Registered<AfterServerDots> kNewAllianceWarDot{
    {[](const RedPointList&) { CrossAllianceDataCenter::CheckFirstLoginDot(); }}};

// Saving the team sends the attack, so ChooseAttack must have stored the target before the
// formation is opened.
const Registered<SavedTeam> kAttackWithSavedTeam{
    {CommonFormation::CrossAllianceFightFormationTag_1, [] { CrossAllianceDataCenter::SendAttack(); }}};

}  // namespace

CrossAllianceState& CrossAllianceDataCenter::State() { return *alliance; }

// If the table has no row, the durations are 0 and the phases shrink to nothing instead of the
// call failing.
const crossAllianceConstantTemplateVO& CrossAllianceDataCenter::Constants() {
  return ConstantsOrZero<crossAllianceConstantTemplateVO>();
}

int64_t CrossAllianceDataCenter::PREPARE_TIME() { return Constants().preparationTime; }
int64_t CrossAllianceDataCenter::FIGHTING_TIME() { return Constants().openingTime; }
int64_t CrossAllianceDataCenter::SETTLEMENT_TIME() { return Constants().delayDisplay; }
int64_t CrossAllianceDataCenter::ADVANCE_TIME() { return Constants().advanceTime; }

// Call this before relying on `activityStartTime` or `activityEndTime`, as it is what stores them.
// If the function is closed or the activity is not listed, the two keep their earlier values.
AlliancePhase CrossAllianceDataCenter::GetActivityStatus() {
  if (!RoleDataCenter::IsFunctionOpened(EmFunctionID::CrossAlliance)) return AlliancePhase::FUN_NOT_ENABLED;
  const auto activity = AllianceActivity();
  alliance->nextStartTime = activity ? activity->endTime : 0;
  if (!activity) return AlliancePhase::NOT_ACTIVITYDATA;
  const int64_t start = alliance->activityStartTime = activity->startTime;
  // The end of the fighting is computed and differs from the activity's own `endTime`, which is
  // kept as `nextStartTime`.
  const int64_t end = alliance->activityEndTime = start + PREPARE_TIME() + FIGHTING_TIME();
  const int64_t now = ServerNow();
  // With start 1000, preparation 100, fighting 500 and settlement 50, the end is 1600. Then 1000
  // to 1100 is PREPARE, 1101 to 1599 FIGHTING, 1600 to 1650 SETTLEMENT, and anything earlier or
  // later END.
  if (now < start || now > end + SETTLEMENT_TIME()) return AlliancePhase::END;
  if (now <= start + PREPARE_TIME()) return AlliancePhase::PREPARE;
  return now < end ? AlliancePhase::FIGHTING : AlliancePhase::SETTLEMENT;
}

bool CrossAllianceDataCenter::CheckMayAct() {
  // Must come first, since the next line uses the end that this call stores.
  const bool fighting = GetActivityStatus() == AlliancePhase::FIGHTING;
  // Actions stop some time before the war does: with an end of 1600 and an advance of 60, the last
  // moment is 1539. After it the player gets the first text, and in other phases the second.
  if (fighting && ServerNow() < alliance->activityEndTime - ADVANCE_TIME()) return true;
  Toast(fighting ? "crossAlliance104" : "crossAlliance99");
  return false;
}

bool CrossAllianceDataCenter::IsCentreOpen() {
  const auto activity = AllianceActivity();
  // The opening moment itself still counts as closed.
  return activity && activity->startTime + Constants().remainingTime < ServerNow();
}

int64_t CrossAllianceDataCenter::CentreTimeLeft() {
  const auto activity = AllianceActivity();
  if (!activity) return 0;
  const int64_t opening = activity->startTime + Constants().remainingTime;
  // Counts down to the opening, then to the end of the fighting. With start 1000, a delay of 200
  // and an end of 1600, it gives 50 at 1150 and 300 at 1300. The end is the one GetActivityStatus
  // stored last, and the result turns negative once it has passed.
  return (IsCentreOpen() ? alliance->activityEndTime : opening) - ServerNow();
}

bool CrossAllianceDataCenter::IsHintDue(std::string_view key) {
  const int64_t shown_in = ParseNumber<int64_t>(PlayerPreferEntries::GetString(key, "-1")).value_or(-1);
  // A hint is due once per war and key, the war being known by its start. An entry that is
  // missing, unreadable or below 1 counts as never shown.
  return shown_in < 1 || shown_in != alliance->activityStartTime;
}

void CrossAllianceDataCenter::NoteHintShown(std::string_view key) {
  PlayerPreferEntries::SetString(key, std::to_string(alliance->activityStartTime));
}

int32_t CrossAllianceDataCenter::CurrentPhysical() {
  return FromMainAnswer(&GC_Show_CrossMine_Info_Msg::physical);
}
int32_t CrossAllianceDataCenter::CurrentBuyTime() {
  return FromMainAnswer(&GC_Show_CrossMine_Info_Msg::buyTime);
}
int64_t CrossAllianceDataCenter::StrengthRefreshTime() {
  return FromMainAnswer(&GC_Show_CrossMine_Info_Msg::lastPhysicalTime);
}

bool CrossAllianceDataCenter::IsSelf(int64_t uid) { return uid == MUtils::GetSelfUID(); }

bool CrossAllianceDataCenter::HoldsFortIn(int32_t territorId) {
  return std::ranges::any_of(OwnForts(), [=](const auto& fort) { return fort->manorId == territorId; });
}

bool CrossAllianceDataCenter::HoldsFort(int32_t manorId, int32_t fortId) {
  return std::ranges::any_of(
      OwnForts(), [=](const auto& fort) { return fort->manorId == manorId && fort->fortId == fortId; });
}

int32_t CrossAllianceDataCenter::FindFortIdFromTerr(int32_t terrId) {
  // Goes through the forts listed for the map and takes the first in this territory that is also
  // the player's own; -1 if there is none.
  const auto own = FirstWhere(alliance->strongholdListData, [terrId](const auto& fort) {
    return fort->manorId == terrId && HoldsFort(terrId, fort->fortId);
  });
  return own ? own->fortId : -1;
}

bool CrossAllianceDataCenter::IsCanRobFort() {
  // A missing main answer would look like no forts, and so like free room; the first test keeps
  // robbing closed until the real number is known.
  return alliance->crossAllianceBaseData && std::ssize(OwnForts()) < strongholdMaxCount;
}

bool CrossAllianceDataCenter::IsCanbeCharged(int64_t lastTime) {
  // The exact end of the interval counts: fetched at 1000 with an interval of 300, a fort is ready
  // from 1300 on.
  return ServerNow() >= lastTime + Constants().timeInterval;
}

List<Shared<CrossMineFetchNData>> CrossAllianceDataCenter::CanbeChargedFortList() {
  List<Shared<CrossMineFetchNData>> ready;
  for (const auto& fort : OwnForts()) {
    // Empty forts are left out even when their interval is over, as there is nothing to fetch.
    if (fort->pebbleNum <= 0 || !IsCanbeCharged(fort->lastFetchTime)) continue;
    // The copy shares its object with the list, so the ids set below reach the listed entry.
    const auto entry = ready.emplace_back(MakeShared<CrossMineFetchNData>());
    entry->manorId = fort->manorId;
    entry->fortId = fort->fortId;
  }
  return ready;
}

bool CrossAllianceDataCenter::IsLostStronghold(const std::map<int32_t, std::vector<int64_t>>& data,
                                               bool removeMainMat) {
  return !LineUpsSurvive(GuardedMode::CrossAlliance, ChosenHeroKeys(data, removeMainMat));
}

bool CrossAllianceDataCenter::IsLostStronghold(std::span<const Shared<ItemInfo>> data) {
  return !LineUpsSurvive(GuardedMode::CrossAlliance, ChosenHeroKeys(data));
}

void CrossAllianceDataCenter::ChooseFort(int32_t territory, int32_t fort) {
  alliance->curTerritorId = territory;
  alliance->curCrossMineFortId = fort;
}

void CrossAllianceDataCenter::ChooseAttack(const OccupationData& attack) {
  alliance->occupationData = attack;
}

void CrossAllianceDataCenter::NoteMapOpened() {
  // CheckFirstLoginDot looks at this flag only while newDay holds. Storing newDay itself therefore
  // silences the dot for today, and a visit made when it is false does not use up the next new
  // day.
  alliance->isMapOpenedToday = SystemDataCenter::newDay();
  SetDot(EmRedPointType::CrossAlliance_FirstLogin, 0);
}

Shared<GC_Sys_Reward_Msg> CrossAllianceDataCenter::TakeCollected() {
  // Empties the slot, so a second call gets null and a reward is not shown twice.
  return std::exchange(alliance->getRewardData, nullptr);
}

void CrossAllianceDataCenter::RequestMainPanelData() {
  if (GetActivityStatus() == AlliancePhase::FIGHTING && ClubDataCenter::State().isHaveClub) {
    CrossmineCGMessage::CG_Show_CrossMine_Info(false);
  } else {
    // Outside the fighting, or without a club, nothing is requested and the notice of a lost fort
    // is withdrawn.
    ForgetLostFort();
  }
}

void CrossAllianceDataCenter::RequestCurrentFort() {
  // Ids below 1 mean that no fort has been chosen.
  if (alliance->curTerritorId < 1 || alliance->curCrossMineFortId < 1) return;
  CrossmineCGMessage::CG_Show_CrossMine_Manor(alliance->curTerritorId, kListedFortsOnly,
                                              {alliance->curCrossMineFortId});
}

void CrossAllianceDataCenter::SendAttack() {
  const OccupationData& attack = alliance->occupationData;
  constexpr int32_t kOpensTerritory = 2;
  CrossmineCGMessage::CG_CrossMine_Occupy_Fort(
      attack.playerId, attack.manorId, attack.fortId, attack.count, true,
      BeginFight({.type = BattleType::CROSSALLIANCE,
                  .pvpType = EmPVPType::CrossAlliance,
                  .back = {panels::UICrossAllianceMainPanel, {kOpensTerritory}}}));
}

void CrossAllianceDataCenter::UpdateLostFortRedPoint() {
  // Anything but 1, a missing main answer included, leaves the notice alone; ForgetLostFort is
  // what clears it.
  if (FromMainAnswer(&GC_Show_CrossMine_Info_Msg::isDialog) != 1) return;
  PlayerPreferEntries::SetInt(MainCityCrossAllianceLostTip, 1);
  SetDot(EmRedPointType::CrossAlliance_LoseFortQipao, 1);
}

void CrossAllianceDataCenter::ForgetLostFort() {
  PlayerPreferEntries::SetInt(MainCityCrossAllianceLostTip, 0);
  SetDot(EmRedPointType::CrossAlliance_LoseFortQipao, 0);
}

void CrossAllianceDataCenter::CheckFirstLoginDot() {
  // Outside the fighting the dot is left as it stands, not cleared.
  if (GetActivityStatus() != AlliancePhase::FIGHTING) return;
  SetDot(EmRedPointType::CrossAlliance_FirstLogin,
         SystemDataCenter::newDay() && ClubDataCenter::State().isHaveClub && !alliance->isMapOpenedToday);
}

}  // namespace game

/*
 * Keeps the cross-server arena's state for one login and turns the server's answers into the
 * records that panels show. Answers come in through kCrossArenaHandlers, are regrouped where a
 * panel needs pages or matches, and are then published. GetActivityStatus() works out the season's
 * phase from the listed activity and two table rows, and writes the times of the current cycle
 * into the shared state as it goes. CheckFirstLoginDot() depends on those times, so it asks for
 * the status before it reads them. The remaining functions look up dans and adjust what is already
 * stored.
 */
#include "data/cross_arena/cross_arena_data_center.h"

#include <algorithm>
#include <unordered_map>

#include "core/deadline.h"
#include "core/lifetime.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/dots/dots.h"
#include "data/dots/server_dots.h"
#include "data/items/reward_notice.h"
#include "data/lists.h"
#include "data/login_timers.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/functions.h"
#include "data/role/role_data_center.h"
#include "data_types/CrossArenaUpdateFightReportPanel.h"
#include "data_types/CrossArenaUpdateHonorRoomPanel.h"
#include "data_types/CrossArenaUpdateMainPanel.h"
#include "data_types/CrossArenaUpdateRewardPanel.h"
#include "engine/scene/node.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/CrossArenaNewSeasonPanel.h"
#include "protocol/answers.h"
#include "protocol/pvp.h"
#include "protocol/system.h"
#include "tables/bands.h"
#include "tables/rows/cross_arena.h"

namespace game {
namespace {

// Both rows hold a length in milliseconds, and the two together make up one cycle of the season.
constexpr int32_t kFightingLengthRow = 2, kPreparationLengthRow = 3;

PerLogin<CrossArenaState> cross_arena;

int64_t MillisecondsOf(std::string_view text) { return ProgressParts(text).Long(0); }

// Asking this also refreshes the cycle's times in the state, since it goes through
// GetActivityStatus().
bool IsCrossArenaFought() { return CrossArenaDataCenter::GetActivityStatus() == ActivityStatus::FIGHTING; }

// Teams can be set between two seasons, too, when there is nothing to show.
void GC_CrossArena_Battle(const Shared<GC_CrossArena_Battle_Msg>&) {
  if (IsCrossArenaFought()) CrossArenaCGMessage::CG_Show_CrossArena(0, 0, true);
}

const AnswerHandlers kCrossArenaHandlers{
    CrossArenaDataCenter::UpdateCrossArenaMainData, CrossArenaDataCenter::UpdateCrossArenaFightReport,
    CrossArenaDataCenter::UpdateRewardListData,     CrossArenaDataCenter::UpdateHonorRoomData,
    CrossArenaDataCenter::OpenNewSeasonPanel,       GC_CrossArena_Battle};

// One notice is kept at a time: a second one that comes before TakeLastReward() replaces the
// first.
const Registered<RewardNotice> kCrossArenaRewards{
    {EmSytemAwardType::CROSSARENAREWARD, [](const auto& notice) { cross_arena->lastRewardData = notice; }}};

const Registered<TopicFunction> kCrossArenaFunction{
    {.id = EmFunctionID::CrossArena, .has_data = IsCrossArenaFought}};

const Registered<ServerDot> kCrossArenaDots{
    {EmRedPointType::CROSS_ARENA, 1, EmRedPointType::CrossArenaFormationNotMeet},
    {EmRedPointType::CROSS_ARENA, 2, EmRedPointType::CrossArenaDailyCanAward},
    {EmRedPointType::CROSS_ARENA, 3, EmRedPointType::CrossArenaDanCanAward}};
// This dot is worked out here from the clock and a saved preference, so the list that the server
// sent is ignored.
const Registered<AfterServerDots> kNewSeasonDot{
    {[](const RedPointList&) { CrossArenaDataCenter::CheckFirstLoginDot(); }}};

}  // namespace

CrossArenaState& CrossArenaDataCenter::State() { return *cross_arena; }

void CrossArenaDataCenter::RemoveAllData() { cross_arena.Reset(); }

void CrossArenaDataCenter::UpdateCrossArenaMainData(const Shared<GC_Show_CrossArena_Msg>& msg) {
  State().crossArenaMainPanelData = msg;
  Publish(EmDataType::CrossArenaUpdateMainPanel, {msg});
}

void CrossArenaDataCenter::UpdateCrossArenaFightReport(const Shared<GC_Get_Report_Msg>& msg) {
  const auto reports = MakeShared<FightReportData>();
  reports->reportType = msg->reportType;
  // Finds the match of a group again while reportList keeps the order of first appearance. Fights
  // of groups 7, 9, 7 give two matches, the first with two fights.
  std::unordered_map<int32_t, Shared<FightReportBaseData>> matches;
  for (const auto& fight : ItemsOf(msg->rankPeportBeanList)) {
    auto& match = matches[fight->groupId];
    if (!match) match = reports->reportList.emplace_back(MakeShared<FightReportBaseData>());
    // A match gets its first fight in the same step that creates it, so front() in the sort below
    // has something to read.
    match->reportBaseList.push_back(fight);
  }
  // `lastBattleTime` is how long ago the fight was.
  std::ranges::stable_sort(reports->reportList, {},
                           [](const auto& match) { return match->reportBaseList.front()->lastBattleTime; });
  State().fightReportData = reports;
  Publish(EmDataType::CrossArenaUpdateFightReportPanel, {reports});
}

// Unlike the reports and the honor room, this list isn't kept in the state: it reaches only those
// who listen when it is published.
void CrossArenaDataCenter::UpdateRewardListData(const Shared<GC_Reward_Info_Msg>& msg) {
  const auto rewards = MakeShared<DayOrDanRankRewardData>();
  rewards->type = msg->rewardType;
  rewards->time = msg->reseTime;
  for (const auto& bean : ItemsOf(msg->rewardStatusBeanList)) {
    RewardDataBean& line = *rewards->beans.emplace_back(MakeShared<RewardDataBean>());
    line.type = msg->rewardType;
    line.bean = bean;
  }
  Publish(EmDataType::CrossArenaUpdateRewardPanel, {rewards});
}

void CrossArenaDataCenter::UpdateHonorRoomData(const Shared<GC_Honor_Info_Msg>& msg) {
  const auto room = MakeShared<HonorRoomData>();
  for (const auto& player : ItemsOf(msg->roleHonorBeanList)) {
    // A page is recognised by the `sort` of its first player, which works because a new page is
    // filled at once. Sorts 2, 1, 2 give two pages, with the first and third player on the first
    // page.
    const auto page = std::ranges::find(room->pages, player->sort,
                                        [](const auto& players) { return players.front()->sort; });
    (page == room->pages.end() ? room->pages.emplace_back() : *page).push_back(player);
  }
  State().honorRoomData = room;
  State().isHavaDataForHonor = !room->pages.empty();
  Publish(EmDataType::CrossArenaUpdateHonorRoomPanel, {room});
}

void CrossArenaDataCenter::OpenNewSeasonPanel(const Shared<GC_New_Season_Info_Msg>& msg) {
  Open(panels::CrossArenaNewSeasonPanel, msg->beforePoint, msg->afterPoing);
}

// The early returns leave the cycle's times in the state as they were, so those are up to date
// only after the status got past the table rows.
ActivityStatus CrossArenaDataCenter::GetActivityStatus() {
  if (!RoleDataCenter::IsFunctionOpened(EmFunctionID::CrossArena)) return ActivityStatus::FUN_UNOPEN;
  const auto season = ListedActivities::GetActivityByTYpe(ActivityType::CrossArenaSeason);
  if (!season) return ActivityStatus::END;
  const auto preparation = CrossArenaConsTemplateVODataCenter::GetTemplateVO(kPreparationLengthRow, true);
  const auto fighting = CrossArenaConsTemplateVODataCenter::GetTemplateVO(kFightingLengthRow, true);
  if (!preparation || !fighting) return ActivityStatus::END;

  CrossArenaState& state = State();
  const int64_t now = ServerNow();
  const int64_t cycle = MillisecondsOf(preparation->value) + MillisecondsOf(fighting->value);
  state.startTime = MillisecondsOf(season->activityListData->param);
  // Moves the start on by the whole cycles that have passed. With a start of 1000, a cycle of 300
  // and now at 1750, the division gives 2, so the cycle runs from 1600 to 1900. The test for a
  // positive cycle prevents a division by zero.
  if (now >= state.startTime && cycle > 0) state.startTime += (now - state.startTime) / cycle * cycle;
  state.prepareTime = state.startTime + MillisecondsOf(preparation->value);
  state.endTime = state.startTime + cycle;

  // A cycle that would outlast the activity isn't held at all: if the activity ends at 2000, the
  // cycle from 1900 to 2200 already counts as END. Before the first start the status is END, too.
  const bool cycle_fits = state.endTime <= season->activityListData->endTime;
  if (!cycle_fits || now < state.startTime || now > state.endTime) return ActivityStatus::END;
  // The moment prepareTime itself still belongs to the preparation.
  return now <= state.prepareTime ? ActivityStatus::PREPARE : ActivityStatus::FIGHTING;
}

// The main screen notes the start of the cycle in which it was last opened.
void CrossArenaDataCenter::CheckFirstLoginDot() {
  // Must come first, because it sets the prepareTime, endTime and startTime that are read below.
  const ActivityStatus status = GetActivityStatus();
  // The server's own dots may stay as they are when the fights of a season begin or end.
  if (status == ActivityStatus::PREPARE || status == ActivityStatus::FIGHTING) {
    const bool prepares = status == ActivityStatus::PREPARE;
    // Runs this function again at the next change of phase, so the dot follows the season while
    // the player stays logged in.
    StartLoginTimer("CrossArenaSeason", Deadline::At(prepares ? State().prepareTime : State().endTime),
                    CheckFirstLoginDot);
  }
  if (status != ActivityStatus::FIGHTING) return SetDot(EmRedPointType::CrossArenaFirstLogin, 0);
  // The saved text is compared with the start of this cycle, so a new cycle brings the dot back.
  // When they are equal, the dot is left as it is.
  if (PlayerPreferEntries::GetString("CrossArenaFirstLogin", "0") != std::to_string(State().startTime))
    SetDot(EmRedPointType::CrossArenaFirstLogin, 1);
}

Ptr<const CrossArenaCodeTemplateVO> CrossArenaDataCenter::GetDanInfoByScore(int32_t score) {
  using Dan = CrossArenaCodeTemplateVO;
  if (const auto dan = FindBand<&Dan::codeLower, &Dan::codeTop>(score)) return dan;
  // A score below the lowest band gets the last row as well; null is left for an empty table.
  const auto dans = CrossArenaCodeTemplateVODataCenter::All();
  return dans.empty() ? nullptr : &dans.back();
}

Ptr<const CrossArenaCodeTemplateVO> CrossArenaDataCenter::GetDanInfoById(int32_t id) {
  return CrossArenaCodeTemplateVODataCenter::GetTemplateVO(id, true);
}

std::vector<const CrossArenaExhibitioTemplateVO*> CrossArenaDataCenter::ShownDans() {
  std::vector<const CrossArenaExhibitioTemplateVO*> rows;
  // The pointers lead to the table's own rows, so the caller must not free them.
  for (const auto& row : CrossArenaExhibitioTemplateVODataCenter::All()) rows.push_back(&row);
  return rows;
}

void CrossArenaDataCenter::FindOwnPlace() {
  const auto season = State().crossArenaMainPanelData;
  if (!season) return;
  CrossArenaRoleRankBean& own = *season->myArenaRank;
  const auto entry = FirstWhere(ItemsOf(season->arenaRankList),
                                [&](const auto& line) { return line->roleKey == own.roleKey; });
  // The place is written into the stored answer itself, so whoever holds that message sees it,
  // too.
  own.rank = entry ? entry->rank : -1;
}

Shared<GC_Sys_Reward_Msg> CrossArenaDataCenter::TakeLastReward() {
  // Empties the state in the same step, so a second call gives null until another notice has come.
  return std::exchange(State().lastRewardData, nullptr);
}

void CrossArenaDataCenter::SetSmallDanIcon(Node& parent, int32_t index) {
  // Index 3 gives "_03". Children whose names lack the mark are hidden in the same pass, which
  // undoes an earlier choice.
  const std::string mark = "_0" + std::to_string(index);
  for (Node* child : parent.Children()) child->SetActive(child->Name().find(mark) != std::string::npos);
}

}  // namespace game

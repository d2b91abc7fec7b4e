/*
 * Holds the login's team fight data: server answers fill one shared state, and the screens read it
 * and send requests from it. A fight starts from the last shown team message: TakeLevel turns it
 * into a table row and a battle id, RequestFight sends that id, and the answer takes the level
 * again before the scene starts. The end of the battle comes back through a route of its own and
 * opens the result panel. The remaining methods answer questions about levels, weekdays and
 * members from the tables and the stored messages.
 */
#include "data/team_fights/team_fighting_data_center.h"

#include <algorithm>

#include "core/lifetime.h"
#include "core/split.h"
#include "data/campaign/war_end.h"
#include "data/dots/server_dots.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "data/system/server_day.h"
#include "data_types/TeamFightingShowTeamData.h"
#include "engine/text.h"
#include "enums/battle.h"
#include "enums/functions.h"
#include "enums/game_flow.h"
#include "enums/red_points.h"
#include "panels/ChooseHeroPanel.h"
#include "panels/FbJieSuanUIpanel.h"
#include "panels/TeamFightingMainPanel.h"
#include "panels/TeamFightingTeamPanel.h"
#include "protocol/answers.h"
#include "protocol/redpoint.h"
#include "protocol/war.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/by_column.h"
#include "tables/rows/team_fights.h"
#include "tables/rows/waves.h"

namespace game {
namespace {

using TeamFighting = TeamFightingDataCenter;

PerLogin<TeamFightingState> team_fighting;

// Until this answer ends the request, RequestBanOnMatch sends no other.
void GC_Set_Ban_On_Match(const Shared<GC_Set_Ban_On_Match_Msg>&) { team_fighting->banRequest.End(); }

// It reaches the whole team, of which one has asked.
void GC_Check_Fight(const Shared<GC_Check_Fight_Msg>&) {
  // A teammate who did not ask has not been through RequestFight, so CurBattleId could still be 0
  // or that of an earlier fight. The level is therefore taken here for everyone, and without one
  // no fight starts.
  if (!TeamFighting::TakeLevel()) return;
  PrepareFight({.type = BattleType::TEAMFIGHTING_BATTLE, .back = {panels::TeamFightingMainPanel}});
  GameStateManager::Instance().StartFight(SceneStart::TeamFightingPve, BattleType::TEAMFIGHTING_BATTLE,
                                          team_fighting->CurBattleId);
}

const AnswerHandlers kTeamFightingHandlers{TeamFighting::ReceiveShowTeamData,
                                           TeamFighting::ReceivePrepareTeam,
                                           TeamFighting::ReceiveOpenLevelData,
                                           TeamFighting::ReceiveFightResult,
                                           TeamFighting::ReceiveInviteTeam,
                                           TeamFighting::ReceiveQuickJoinTeam,
                                           GC_Set_Ban_On_Match,
                                           GC_Check_Fight};

const WarEndRoute kTeamFightingEnd({GameState::GS_TEAMFIGHTING_PVE}, TeamFighting::ReceiveWarEnd);

// The number of draws left comes as a parameter of a red point. While the function is not open to
// the role, the entries are passed over and the old count stays.
const Registered<AfterServerDots> kDrawsLeft{{[](const RedPointList& entries) {
  if (RoleDataCenter::IsFunctionOpened(EmFunctionID::TeamFighting))
    TeamFighting::ReceiveTeamRedPointInfo(entries);
}}};

}  // namespace

TeamFightingState& TeamFightingDataCenter::State() { return *team_fighting; }
void TeamFightingDataCenter::RemoveAllData() { State() = {}; }

void TeamFightingDataCenter::ReceiveShowTeamData(const Shared<GC_Show_Team_Data_Msg>& msg) {
  // TakeLevel, RequestFight and IsInShownTeam work from this message. It leaves the state's teamId
  // alone, which comes from the prepare and open level answers and is what RequestBanOnMatch
  // sends.
  State().showTeamDataMsg = msg;
  HeroBeans& pool = State().battleHeroDataList;
  // The pool is rebuilt from nothing, so heroes of a member who has left do not linger. Members
  // with 2 and 3 heroes give one flat list of 5.
  pool.clear();
  for (const auto& member : ItemsOf(msg->memberList)) {
    for (const auto& hero : ItemsOf(member->heroList)) pool.push_back(hero);
  }
  Publish(EmDataType::TeamFightingShowTeamData, {msg});
}

void TeamFightingDataCenter::ReceiveOpenLevelData(const Shared<GC_Show_Open_Level_Msg>& msg) {
  State().openLevelMsg = msg;
  State().teamId = msg->teamId;
}

void TeamFightingDataCenter::ReceiveInviteTeam(const Shared<GC_Invite_Team_Msg>&) {
  Toast("TeamFightingTeamPanel_ReceiveInviteTips");
}

void TeamFightingDataCenter::ReceiveQuickJoinTeam(const Shared<GC_Quick_Join_Team_Msg>&) {
  // The id is set by ExpectQuickJoin before the request. Below 1 no join is awaited, and the
  // answer opens nothing.
  if (State().quickJoinTeamVOId < 1) return;
  Open(panels::TeamFightingTeamPanel, State().quickJoinTeamVOId);
  // Cleared so that a further answer does not open the panel again.
  State().quickJoinTeamVOId = 0;
}

void TeamFightingDataCenter::ReceiveWarEnd(const Shared<GC_War_End_Msg>& msg) {
  // The message is kept in any game state, but the panel opens only while the team fight is still
  // the current one.
  State().warEndMsg = msg;
  if (GameStateManager::Instance().IsIn(GameState::GS_TEAMFIGHTING_PVE)) Open(panels::FbJieSuanUIpanel, msg);
}

void TeamFightingDataCenter::ReceiveTeamRedPointInfo(const std::vector<Shared<RedPointInfo>>& list) {
  for (const auto& entry : list) {
    // If several entries have this type, the last one counts; if none has, the count is left as it
    // was.
    if (EmRedPointType{entry->type} == EmRedPointType::TeamFightingReward)
      State().CurDrawCount = static_cast<int32_t>(entry->param1);
  }
}

void TeamFightingDataCenter::RequestBanOnMatch() {
  // Held by reference, so that Begin marks the request in the state itself and a second call finds
  // it under way.
  UnderWay& banning = State().banRequest;
  if (!banning) TeamServerCGMessage::CG_Set_Ban_On_Match(State().teamId, true, banning.Begin());
}

void TeamFightingDataCenter::ChooseHeroFor(int32_t place) {
  // ChooseHero reads this slot when the pick comes back, so it is set before the panel opens.
  State().curChooseIndex = place;
  Open(panels::ChooseHeroPanel);
}

void TeamFightingDataCenter::ChooseHero(const Shared<HeroAttributeBean>& hero) {
  HeroBeans& chosen = State().chooseHeroDataList;
  const auto place = static_cast<size_t>(State().curChooseIndex);
  // A filled slot is replaced, any other place means adding at the end. With 2 heroes chosen,
  // place 1 replaces the second, while place 2 adds a third if its key is not in the list yet. A
  // negative place becomes a huge number in the cast and so also adds.
  if (place < chosen.size()) {
    chosen[place] = hero;
  } else if (!LentHeroWithKey(chosen, hero->key) && std::ssize(chosen) <= State().startMemberCount) {
    chosen.push_back(hero);
  }
  Publish(EmDataType::TeamFightingShowTeamData);
}

bool TeamFightingDataCenter::TakeLevel() {
  // Both lookups come before the first assignment, so on failure curTeamVO and CurBattleId keep
  // their former values and still belong together.
  const auto team = State().showTeamDataMsg;
  const auto row = team ? TeamFightingTemplateVODataCenter::GetTemplateVO(team->modelId, true) : nullptr;
  if (!row) return false;
  if (!BattleNormalSetVODataCenter::GetTemplateVO(row->battleId, false)) {
    LogError("TeamFighting BattleId is not in BattleNormalSetVO");
    return false;
  }
  State().curTeamVO = row;
  State().CurBattleId = row->battleId;
  return true;
}

void TeamFightingDataCenter::RequestFight(RequestEnded ended) {
  // Success also proves that showTeamDataMsg is not null, which the next line relies on. On
  // failure nothing is sent.
  if (TakeLevel())
    TeamServerCGMessage::CG_Check_Fight(State().CurBattleId, State().showTeamDataMsg->teamId, true,
                                        std::move(ended));
}

bool TeamFightingDataCenter::HasDraw() { return State().fightResultMsg && State().fightResultMsg->draw > 0; }

TeamFighting::Rows TeamFightingDataCenter::GetTeamMainList() {
  Rows rows;
  int32_t type = 0;
  for (const auto& row : TeamFightingTemplateVODataCenter::All()) {
    // The exchange stores this row's type and gives back that of the row before, so a row is kept
    // where the type changes: types 1, 1, 2, 2, 3 keep the first, third and fifth rows. Rows of
    // one type must stand together in the table, or the type is listed twice. The pointers lead
    // into the table and own nothing.
    if (std::exchange(type, row.teamType) != row.teamType) rows.push_back(&row);
  }
  return rows;
}

int32_t TeamFightingDataCenter::GetTeamMainListOpenIndex() {
  const auto is_open = [](const auto* row) { return IsOpenToday(*row); };
  // When no type is open today the index falls back to 0, the first type. FirstLevelToday uses it
  // with at(), so it needs at least one row in the table.
  return std::max(IndexWhere(GetTeamMainList(), is_open), 0);
}

TeamFighting::Rows TeamFightingDataCenter::GetTeamCurLevelList(int32_t type) {
  const auto rows = AllBy<&TeamFightingTemplateVO::teamType>(type);
  return {rows.begin(), rows.end()};
}

// Of the weekdays, 0, 7 and whatever is no number mean Sunday.
bool TeamFightingDataCenter::IsOpenToday(const TeamFightingTemplateVO& level) {
  const int32_t today = ServerWeekday();
  // Empty pieces are kept on purpose, as they count as Sunday: "1,,3" is open on days 1 and 3 and
  // on Sunday too.
  return std::ranges::any_of(Split(level.openWeek, ',', EmptyPieces::Kept), [&](std::string_view text) {
    const int32_t day = ParseNumber<int32_t>(text).value_or(0);
    return (day == 0 ? kSunday : day) == today;
  });
}

int32_t TeamFightingDataCenter::GetOpenNewLevelByType(int32_t type) {
  int32_t level = 0;
  if (!State().openLevelMsg) return level;
  for (const auto& open : ItemsOf(State().openLevelMsg->list)) {
    // The search runs on to the end, so the last entry of a type decides. A type without an entry
    // gives 0, as does a missing message.
    if (open->type == type) level = open->level;
  }
  return level;
}

bool TeamFightingDataCenter::IsInShownTeam() {
  const auto team = State().showTeamDataMsg;
  // The ids compared with the members are those in the message itself, not the login's role data.
  // Both must match, and before the first message the result is false.
  return team && std::ranges::any_of(ItemsOf(team->memberList), [&](const auto& member) {
           return member->serverId == team->serverId && member->userId == team->userId;
         });
}

}  // namespace game

/*
 * Ties the entrance tables to the game's modes through one table, `kWays`, keyed by function id.
 * Listing keeps a row only if its function has a way and isn't switched off, and `Enter` looks the
 * way up again when an entry is chosen. A way leads to its panel by name unless it has a function
 * of its own for that. The states of the labyrinth and the cross arena are worked out at each
 * call, so nothing is cached here.
 */
#include "features/entrances/ways.h"

#include <algorithm>

#include "data/go_to.h"
#include "data/labyrinth/elite_transcript_data_center.h"
#include "data/role/debts.h"
#include "data/role/role_data_center.h"
#include "framework/dots/function_switches.h"
#include "framework/panels/open.h"
#include "panels/CrossArenaHonorPalacePanel.h"
#include "protocol/elegy.h"
#include "shell/game_state.h"
#include "shell/toast.h"
#include "tables/rows/entrances.h"

namespace game::entrances {
namespace {

// Its way has a `go`, so `Enter` won't open the panel named there: this has to do it, and then
// asks for the data as well.
void EnterLostHymn() {
  constexpr int32_t kShow = 5;
  GoTo("City/LostBattleHymnEntranceUIpanel");
  ElegyCGMessage::CG_Request_Elegy(kShow, 0, {}, true);
}

// It is rebuilt between two weeks.
Live LiveOfLabyrinth() {
  // An empty `Live` keeps the usual button label and leaves the entry open.
  if (EliteTranscriptDataCenter::EliteTranscriptIsOpen()) return {};
  return {.text = "lab_closed", .closed = true};
}

Live LiveOfCrossArena() {
  // Keep this ahead of the return below, which reads the times out of the season.
  const ActivityStatus status = CrossArenaDataCenter::GetActivityStatus();  // finds the times
  const CrossArenaState& season = CrossArenaDataCenter::State();
  return CrossArenaLive(status, season.prepareTime, season.endTime, season.isHavaDataForHonor);
}

void EnterCrossArena() {
  const ActivityStatus status = CrossArenaDataCenter::GetActivityStatus();
  const CrossArenaState& season = CrossArenaDataCenter::State();
  // During the fights the arena opens. In another phase, say PREPARE, the hall of honours stands
  // in for it if there is data to show, except under FUN_UNOPEN. What remains gets only the toast.
  if (status == ActivityStatus::FIGHTING) {
    GoTo("City/CrossArenaPanel");
  } else if (status != ActivityStatus::FUN_UNOPEN && season.isHavaDataForHonor) {
    Open(panels::CrossArenaHonorPalacePanel, season.honorRoomData);
  } else {
    Toast("crossArena2");
  }
}

// By function, which is an id of `NewFunctionTemplateVO`.
constexpr Way kWays[] = {
    {12, "City/ArenaPanel", nullptr, nullptr, "PvpHaveStrongHero"},
    {13, "City/OrnamentPickPanel", nullptr, nullptr, "OrnementCanComposite"},
    {22, "City/DailyInstancePanel", nullptr, nullptr, "DailyInstance"},
    {93, "Competition/CompetitionPanel", nullptr, nullptr, "TournamentReward"},
    {106, "City/GrabMinePanle"},
    {111, {}, [] { GameStateManager::Instance().Start(SceneStart::WarHighestBattle); }},
    {120, "City/TeamFightingMainPanel", nullptr, nullptr, "TeamFightingReward"},
    {131, "City/UILadderMatchPanel", nullptr, nullptr, "LadderMatchReward"},
    {143, "City/WorldBossUIPanel", nullptr, nullptr, "WorldBossCanFight"},
    {172, "City/EliteCopyPanel", nullptr, nullptr,
     "EliteInstanceHasTili,EliteInstanceHasPhysical,RANKING_ELITECOPY"},
    {181, "City/MineralPanel", nullptr, nullptr, "MineralBuilding"},
    {188, "City/ArenaPanel_new", nullptr, nullptr, "ArenaFreeTimes,ArenaReward"},
    {192, "City/ClimbEntercePanel", nullptr, nullptr, "ClimbTower,ClimbTowerRank"},
    {201, "City/LostBattleHymnEntranceUIpanel", EnterLostHymn, nullptr, "LostBattleHymn,VuvazavOnHook"},
    {209, "RuriChessPanelPrefab/RuriChessMainPanel", nullptr, nullptr, "PaperChess"},
    {222, "City/UIEliteTranscriptPanel", nullptr, LiveOfLabyrinth, "Labyrinth"},
    {232, "City/CrossArenaPanel", EnterCrossArena, LiveOfCrossArena,
     "CrossArenaFormationNotMeet,CrossArenaDailyCanAward,CrossArenaDanCanAward"},
    {247, "City/StatueMainPanel", nullptr, nullptr, "PantheonRedPoint,FreeStatueDraw"},
    {264, "City/DoubleTowerMainPanel", nullptr, nullptr,
     "DoubleTowerChapterAward,DoubleTowerRank,DoubleTowerOnHook,DoubleTower1"}};

// A function that the player hasn't opened yet still passes, since only `Enter` asks about that.
bool LeadsSomewhere(const Entry& entry) {
  const Way* way = WayOf(entry.function);
  return way && !FunctionOpenMgr::Current().CheckFunctionOffByGM(entry.function);
}

// The picture's column is a parameter because the two tables name it differently: `pictureId` and
// `pictureId1`.
template <class Row>
std::vector<Entry> Listed(int32_t type, int32_t Row::*picture) {
  const auto entry = [picture](const Row& row) {
    return Entry{row.ID, row.functionId, row.*picture, row.nameId, row.functionDesID};
  };
  std::vector<Entry> entries;
  for (const Row& row : DataCenter<Row>::All()) {
    // The preview is left out here because it is added below whatever its type, and must not come
    // twice.
    if (row.type == type && row.ID != Entry::kPreview && LeadsSomewhere(entry(row))) {
      entries.push_back(entry(row));
    }
  }
  // It comes last and needs no way. A table without row 999 gives a list without it.
  if (const auto preview = DataCenter<Row>::GetTemplateVO(Entry::kPreview, false)) {
    entries.push_back(entry(*preview));
  }
  return entries;
}

}  // namespace

// Null for an id that has no row, such as 107. The pointer leads into a constant table, so it may
// be kept.
const Way* WayOf(int32_t function) {
  const auto way = std::ranges::find(kWays, function, &Way::function);
  return way == std::end(kWays) ? nullptr : &*way;
}

std::vector<Entry> Challenges(int32_t type) { return Listed(type, &CompetiveEntranceTemplateVO::pictureId); }
std::vector<Entry> Duels(int32_t type) { return Listed(type, &pvpEntranceTemplateVO::pictureId1); }

void Enter(const Entry& entry) {
  if (entry.IsPreview()) return Toast(entry.about);
  const Way* way = WayOf(entry.function);
  // The tests stop at the first that fails: a function without a way is dropped before the
  // player's progress is asked, and debts count only once it is opened.
  if (!way || !RoleDataCenter::IsFunctionOpenedAndShowTips(entry.function) || !CheckNoDebt(entry.function))
    return;
  // `go` wins even where a panel is named, as for 201 and 232. Function 111 has no panel at all
  // and depends on this order.
  if (way->go) return way->go();
  GoTo(way->panel);
}

// Depends on its arguments alone. During PREPARE the entry is closed only to those without honours
// to look at, and the countdown runs to the start; during FIGHTING it runs to the end.
Live CrossArenaLive(ActivityStatus status, int64_t prepared, int64_t end, bool has_honours) {
  switch (status) {
    case ActivityStatus::PREPARE:
      return {.text = "crossArena3",
              .until = prepared,
              .button = has_honours ? "crossArena19" : "crossArena7",
              .closed = !has_honours};
    case ActivityStatus::FIGHTING:
      return {.text = "crossArena4", .until = end, .button = "crossArena5", .running = true};
    default:
      // Without honours "crossArena6" is the button's label. With them the button is needed for
      // "crossArena19", so the same key moves to the text.
      if (!has_honours) return {.button = "crossArena6"};
      return {.text = "crossArena6", .button = "crossArena19"};
  }
}

}  // namespace game::entrances

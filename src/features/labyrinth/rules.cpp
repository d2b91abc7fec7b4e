/*
 * Answers what the map and its panels ask about a cell: where it lies, how it looks, what a tap on
 * it does and what it is worth. ReachOf compares the cell with the marker's, LookOf turns that
 * reach into cover and name, and WhatTapDoes uses both with the table of events. The lower half
 * reads the points of fights and layers and finds the reward tiers for a total. Nothing is kept
 * here; the answers come from the run's current data and the tables, so they change as soon as
 * those do.
 */
#include "features/labyrinth/rules.h"

#include <algorithm>

#include "data/mirror.h"
#include "data/missing_rows.h"
#include "panels/UIEliteTranscriptNPCTalk.h"
#include "panels/UIEliteTranscriptPVE.h"
#include "panels/UIEliteTranscriptPopup.h"
#include "panels/UIEliteTranscriptReward.h"
#include "tables/rows/labyrinth.h"

namespace game::labyrinth {
namespace {

struct EventRow {
  Event event;
  std::string_view panel = {};
  std::string_view done = {};   // what a tap on it says afterwards
  std::string_view holds = {};  // what it says when the marker wants to leave it open
  bool from_afar = false;       // may be looked at before it is reached
};
// Start and End have no row, so they take no taps and hold nobody. An empty `holds` lets the
// marker pass an open cell, as at a shop or a wall.
constexpr EventRow kEvents[] = {
    {Event::Fight, panels::UIEliteTranscriptPVE, "lampTips93", "lampTips73"},
    {Event::Charm, panels::UIEliteTranscriptReward, "", "lampTips69"},
    {Event::Stranger, panels::UIEliteTranscriptNPCTalk, "lampTips66", "lampTips72"},
    {Event::Shop, panels::UIEliteTranscriptReward, "", "", true},
    {Event::Camp, panels::UIEliteTranscriptReward, "", "lampTips70", true},
    {Event::Chest, panels::UIEliteTranscriptPopup, "lampTips65", "lampTips71"},
    {Event::Heap, panels::UIEliteTranscriptPopup, "lampTips66", "lampTips71"},
    {Event::Find, panels::UIEliteTranscriptPopup, "lampTips66", "lampTips71", true},
    {Event::Wall, panels::UIEliteTranscriptPopup}};

const EventRow* RowOf(const GridData& cell) {
  const auto row = std::ranges::find(kEvents, EventOf(cell), &EventRow::event);
  return row == std::end(kEvents) ? nullptr : &*row;
}

}  // namespace

LampPosBean PosOf(const GridData& cell) {
  LampPosBean pos;
  pos.layer = cell.layer;
  // The row is the cell's y and the column its x.
  pos.row = cell.pos.y;
  pos.col = cell.pos.x;
  return pos;
}

void AskForRun() { EliteTranscriptCGMessage::CG_Show_Lamp_Info(0); }

Shared<GridData> FirstCell(Event event) {
  const auto run = Run::EliteTranscriptDatas();
  // Without a run the loop walks an empty map made on the spot. Both branches give a value, which
  // lives until the loop ends.
  for (const auto& [layer, columns] : run ? run->gridMapDatas : decltype(run->gridMapDatas)()) {
    for (const auto& [number, column] : columns) {
      for (const auto& cell : column.cells) {
        if (EventOf(*cell) == event) return cell;
      }
    }
  }
  return nullptr;
}

Reach ReachOf(const GridData& cell) {
  // The current cell has to be sorted out first, because the test for the next ones accepts it
  // too.
  if (Run::IsCurGrid(cell)) return Reach::Here;
  const auto current = Run::GetCurGridData();
  if (Run::IsHereOrNext(cell)) return current && !WhatHolds(*current).empty() ? Reach::Barred : Reach::Next;
  // What is neither here nor next is judged by its column alone. With the marker at x 3, a cell at
  // x 5 is ahead, while others at x 2 or 3 are behind. Without a current cell it counts as behind.
  return current && cell.pos.x > current->pos.x ? Reach::Ahead : Reach::Behind;
}

CellLook LookOf(const GridData& cell, Reach reach) {
  switch (reach) {
    // A finished cell loses its name under the marker unless `disappear` is 1.
    case Reach::Here: return {false, !IsDone(cell) || cell.disappear == 1};
    case Reach::Next: return {false, true};
    case Reach::Barred: return {true, true};
    case Reach::Ahead: return {true, cell.visual == 1};
    case Reach::Behind: break;
  }
  return {!IsDone(cell), IsDone(cell) && cell.disappear == 1};
}

CellTap WhatTapDoes(const GridData& cell, Reach reach) {
  const EventRow* row = RowOf(cell);
  // Cells behind take no taps even where LookOf still names them.
  if (!row || reach == Reach::Behind || !LookOf(cell, reach).named) return {};
  // The reason comes from the cell under the marker, not from the one tapped. It exists here,
  // since ReachOf gives Barred only with a current cell.
  if (reach == Reach::Barred && !row->from_afar) return {.toast = WhatHolds(*Run::GetCurGridData())};
  if (reach == Reach::Ahead && !row->from_afar) return {.toast = cell.tipKey};
  // A finished chest answers with its text; a finished charm has none, so its panel opens again.
  if (IsDone(cell) && !row->done.empty()) return {.toast = row->done};
  return {.panel = row->panel};
}

bool IsWon(const GridData& cell) {
  return EventOf(cell) == Event::Fight && cell.battleBean && cell.battleBean->win == 1;
}

std::string_view WhatHolds(const GridData& cell) {
  const EventRow* row = RowOf(cell);
  // A won fight lets the marker go even before its cell is done.
  return row && !IsDone(cell) && !IsWon(cell) ? row->holds : "";
}

bool HasPointsLeft(const GridData& cell) {
  // IsWon also makes sure that there is a battleBean, which is read below.
  if (IsDone(cell) || !IsWon(cell)) return false;
  const auto rules = lampConsTemplateVODataCenter::GetTemplateVO(1, true);
  const int32_t for_winning = rules ? rules->basicIntegral : 0;  // a best result has these, too
  // If winning gives 100 and the handicaps could add 50, a best result of 120 leaves points to win
  // and one of 150 does not.
  return cell.battleBean->maxScore < for_winning + Run::GetMaxDebuffScore(ItemsOf(cell.battleBean->debuffId));
}

bool OpensExit(const GridData& cell) {
  return Run::IsLastGridForLayer(cell) && (IsDone(cell) || IsWon(cell));
}

LayerScore ScoreOf(int32_t layer) {
  const auto run = Run::EliteTranscriptDatas();
  if (!run || !run->allScores) return {};
  for (const auto& entry : ItemsOf(run->allScores->lampScore)) {
    if (entry->layer != layer) continue;
    const auto row = RowLoggedOnce<lamplayerRewardTemplateVO>(entry->scoreTemplatId);
    // An empty score needs 0 points, and Waits then says no.
    if (!row) return {};
    return {entry->score, row->score, entry->scoreStatus == 1, {row->type, row->itemId, row->Num}};
  }
  return {};
}

std::vector<Tier> ReachedTiers(int32_t total) {
  const auto rows = lampRewardTemplateVODataCenter::All();
  std::vector<Tier> tiers;
  if (rows.empty()) return tiers;
  const auto holds = [total](const auto& row) { return row.scoreLow <= total && total <= row.scoreHigh; };
  const auto reached = std::ranges::find_if(rows, holds);
  // A total that fits no row gets the group of the last one. With 0 to 99 in group 1 and 100 to
  // 199 in group 2, both 150 and 250 give group 2.
  const int32_t group = reached == rows.end() ? rows.back().groupId : reached->groupId;
  for (const auto& row : rows) {
    if (row.groupId == group) tiers.push_back(&row);
  }
  return tiers;
}

Tier NextTier(int32_t total) {
  for (const auto& row : lampRewardTemplateVODataCenter::All()) {
    // Takes the first match, so it relies on rows sorted by rising scoreLow. With lows of 0, 100
    // and 200, a total of 150 leads to the row of 200, and 200 itself to none.
    if (row.scoreLow > total) return &row;
  }
  return nullptr;
}

}  // namespace game::labyrinth

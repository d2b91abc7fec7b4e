#pragma once

#include <string_view>
#include <vector>

#include "data/labyrinth/elite_transcript_data_center.h"
#include "shell/amount.h"

namespace game {
struct lampRewardTemplateVO;
}

// The labyrinth: the player's marker crosses three layers of cells, one step at a time, until the week ends.
// Cells hold fights, charms that strengthen the team, heroes for hire, shops and chests. Messages and texts
// call it the lamp, panels the elite transcript.
namespace game::labyrinth {

using Run = EliteTranscriptDataCenter;

// What waits on a cell, as its gridType counts.
enum class Event { Fight = 1, Charm, Stranger, Shop, Camp, Chest, Heap, Find, Wall, Start, End };
inline Event EventOf(const GridData& cell) { return Event{cell.gridType}; }
inline bool IsDone(const GridData& cell) { return cell.status == GridData::kDone; }
LampPosBean PosOf(const GridData& cell);
enum Gathered : int32_t { kCharms = 1, kHeroes };         // what the run has gathered, for requests
enum FinalAward : int32_t { kPreview, kChoice, kTaken };  // how the panel of the final award opens

// For the samples of the panels above the map.
void AskForRun();
Shared<GridData> FirstCell(Event event);

// Where a cell lies, as the marker sees it. A barred one would be next, if nothing held the marker.
enum class Reach { Behind, Here, Next, Barred, Ahead };
Reach ReachOf(const GridData& cell);

struct CellLook {
  bool covered = false, named = false;  // a cell without its name takes no taps
};
CellLook LookOf(const GridData& cell, Reach reach);

struct CellTap {
  std::string_view panel = {}, toast = {};  // one of them at most
};
CellTap WhatTapDoes(const GridData& cell, Reach reach);

bool IsWon(const GridData& cell);
std::string_view WhatHolds(const GridData& cell);  // why the marker may not leave it; empty: it may
bool HasPointsLeft(const GridData& cell);          // a won fight that handicaps would make worth more
bool OpensExit(const GridData& cell);

// The points won on a layer, and the reward that waits for those who have enough.
struct LayerScore {
  int32_t score = 0, needed = 0;
  bool collected = false;
  Amount reward;

  bool Waits() const { return !collected && needed > 0 && score >= needed; }
};
LayerScore ScoreOf(int32_t layer);

using Tier = const lampRewardTemplateVO*;
// The tier that a total reaches, with its alternatives; beyond all of them the last.
std::vector<Tier> ReachedTiers(int32_t total);
Tier NextTier(int32_t total);  // null above the last

}  // namespace game::labyrinth

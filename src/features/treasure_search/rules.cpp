/*
 * Works out what the treasure map and its task list show: how far a cell is from the hero, where
 * it lies, and how a task stands. Nothing is kept between calls; reach and progress are read
 * afresh from the search data, so an answer holds only until that data changes.
 */
#include "features/treasure_search/rules.h"

#include <algorithm>
#include <array>

#include "data/lists.h"
#include "data/missing_rows.h"
#include "shell/texts.h"
#include "tables/rows/treasure_search.h"
#include "tables/rows/waves.h"

// The treasure search: which of the map's cells can be reached, and how far its tasks are.
namespace game::treasure_search {
namespace {

constexpr int32_t kReachStage = 21;  // a missionType, whose target is a wave

// A stage is named by its place in the campaign.
int32_t TargetOf(const treasureSecretTaskTemplateVO& task) {
  if (task.missionType != kReachStage) return task.times;
  int32_t place = 0, number = 0;
  // The place counts from 1 in table order: with waves 101, 102 and 103, a task for wave 102 gets
  // the target 2. A wave that is not in the table gives 0.
  for (const BattleNormalSetVO& wave : BattleNormalSetVODataCenter::All()) {
    ++number;
    if (wave.waveID == task.times) place = number;
  }
  return place;
}

constexpr int32_t kUnderWay = 0, kReady = 1;  // a task's fetchState; otherwise it has been collected

// Some tasks need no more than time: nothing leads there.
RewardState StateOf(int32_t fetched, bool has_way) {
  // Whether there is a way matters only for a task still under way.
  return fetched == kUnderWay ? (has_way ? RewardState::Go : RewardState::NotYet)
         : fetched == kReady  ? RewardState::Collect
                              : RewardState::Collected;
}

}  // namespace

Reach ReachOf(const GridData& cell) {
  // A finished cell is done wherever the hero stands, so this comes before the search for
  // neighbours.
  if (cell.status == GridData::kDone) return Reach::Done;
  const auto here = Search::PosToGridIndexVector2(Search::Data().mapAllDatas.curPos);
  return Contains(Search::CalculateNextMeetGrid(here.x, here.y), cell.pos) ? Reach::Next : Reach::Ahead;
}

Vec2 PlaceOf(const GridData& cell, size_t row_length, size_t rows) {
  constexpr float kMargin = 150, kBetween = 126;
  // Taking at least two rows keeps the divisor from being zero. With 11 rows the step is (2200 -
  // 300) / 10 = 190, so x runs from -950 in row 0 to 950 in row 10.
  const float step = (kMapWidth - 2 * kMargin) / static_cast<float>(std::max<size_t>(rows, 2) - 1);
  // Rows are centred on zero: three cells lie at 126, 0 and -126, two at 63 and -63, which puts
  // them between the three. The row must hold at least one cell, since the subtraction is
  // unsigned.
  const float middle = static_cast<float>(row_length - 1) / 2;
  return {kMargin - kMapWidth / 2 + static_cast<float>(cell.pos.x) * step,
          (middle - static_cast<float>(cell.pos.y)) * kBetween};
}

std::string_view ActionOf(Event event) {
  switch (event) {
    case Event::FIGHT: return "treasureSecret42";
    case Event::RUBBLE: return "treasureSecret43";
    case Event::STATUE:
    case Event::VESSEL: return "treasureSecret44";
    default: return "treasureSecret41";
  }
}

bool LeadsToTreasure(int32_t pieces_needed) {
  const TreasureSearchProgress& search = Search::Data();
  // Tasks under way or ready to collect count as one piece each. With 8 pieces needed and 5 found,
  // 3 such tasks are enough and 2 are not.
  const auto left = std::ranges::count_if(search.taskItemDatas, [](const auto& task) {
    return Contains(std::array{kUnderWay, kReady}, task->fetchState);
  });
  return search.serchTreasureStatus == 1 || search.serchTreasureProgress + left >= pieces_needed;
}

std::vector<RewardLine> TaskLines(const std::vector<Shared<TreasureTaskData>>& tasks) {
  std::vector<std::pair<int32_t, RewardLine>> ordered;
  for (const auto& task : tasks) {
    // A task without a row in the table is left out of the list.
    const auto row = RowLoggedOnce<treasureSecretTaskTemplateVO>(task->taskId);
    if (!row) continue;
    const int32_t target = TargetOf(*row);
    // Progress is capped at the target, so 7 of 5 reads as 5 of 5.
    ordered.emplace_back(row->showSerial, RewardLine{.id = task->taskId,
                                                     .title = TextOf(row->descId, target),
                                                     .rewards = row->rewards(),
                                                     .state = StateOf(task->fetchState, !row->travel.empty()),
                                                     .have = std::min(task->taskProgress, target),
                                                     .need = target});
  }
  // A stable sort keeps tasks with the same serial in the order in which they came.
  std::ranges::stable_sort(ordered, {}, [](const auto& line) { return line.first; });
  std::vector<RewardLine> lines;
  for (auto& [serial, line] : ordered) lines.push_back(std::move(line));
  return lines;
}

}  // namespace game::treasure_search

#include "features/rankings/rank_tasks.h"

#include <algorithm>

// The targets of a ranking, and who reached them first.
namespace game::rankings {

RewardState RankTask::State() const {
  constexpr int32_t kCollect = 1, kCollected = 2;
  // The player's own status, which stands in each finisher's record.
  const int32_t status = finishers.empty() ? 0 : finishers.front()->status;
  return RewardLine::StateOf(status == kCollect, status == kCollected);
}

std::vector<Shared<RankTask>> TasksOf(int32_t rankType, const Shared<List<Shared<RankTaskInfo>>>& finishers) {
  constexpr size_t kShown = 5;
  std::vector<Shared<RankTask>> tasks;
  for (const RankTaskRewardsTemplateVO& row : RankTaskRewardsTemplateVODataCenter::All()) {
    if (row.type != rankType) continue;
    RankTask& task = *tasks.emplace_back(MakeShared<RankTask>());
    task.row = &row;
    for (const auto& one : finishers ? *finishers : List<Shared<RankTaskInfo>>()) {
      if (one->taskId == row.ID && task.finishers.size() < kShown) task.finishers.push_back(one);
    }
    std::ranges::stable_sort(task.finishers, {}, [](const auto& one) { return one->finishTime; });
  }
  return tasks;
}

}  // namespace game::rankings

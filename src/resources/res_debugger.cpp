/*
 * Keeps for each resource name the steps of its load with their times, in the order they were
 * reported, and can write them to the log. A list grows until ClearResLoadMap removes it, so a
 * second load without that shows the old steps too.
 */
#include "resources/res_debugger.h"

#include <unordered_map>
#include <vector>

#include "engine/base/log.h"

namespace game {
namespace {

// Indexed by the value of KXResLoadStep, so both must keep the same order.
constexpr const char* kStepNames[] = {"GetAsset",  "AddWebLoader", "WebRequesetStart", "WebRequestCompleted",
                                      "LoadBegin", "LoadOver"};

auto& Steps() {
  static std::unordered_map<std::string, std::vector<std::pair<KXResLoadStep, std::string>>> steps;
  return steps;
}

}  // namespace

void KXResDebugger::CollectResLoadStep(const std::string& name,
                                       std::pair<KXResLoadStep, std::string> step_and_time, bool log) {
  auto& steps = Steps()[name];
  steps.push_back(std::move(step_and_time));
  if (!log) return;
  LogInfo("The load of ", name);
  for (const auto& [step, time] : steps)
    LogInfo(name, " reached ", kStepNames[static_cast<int>(step)], " at ", time);
}

void KXResDebugger::ClearResLoadMap(const std::string& name) { Steps().erase(name); }

}  // namespace game

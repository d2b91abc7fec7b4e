#pragma once

#include <cstdint>
#include <string>
#include <utility>

namespace game {

// The steps on the way from a request to the loaded resource.
enum class KXResLoadStep : int32_t {
  GetAsset,
  AddWebLoader,
  WebRequesetStart,
  WebRequestCompleted,
  LoadBegin,
  LoadOver,
};

// Notes when a resource reached each step of its load, for whoever looks for the slow one.
struct KXResDebugger {
  // With `log` all steps of the resource so far are written to the log.
  static void CollectResLoadStep(const std::string& name, std::pair<KXResLoadStep, std::string> step_and_time,
                                 bool log);
  static void ClearResLoadMap(const std::string& name);
};

}  // namespace game

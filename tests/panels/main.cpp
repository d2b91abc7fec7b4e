/*
 * Starts the game once, turns the words of the command line into a choice of panels and checks
 * them in parallel. Without a chosen panel all are tried, in short unless TEST_LONG is set. Exits
 * with 0 if neither the start nor a panel had faults, with 1 if one had, and with 2 for a word it
 * doesn't know.
 */
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <set>
#include <thread>

#include "framework/panels/panel_class.h"
#include "panels/panel_check.h"
#include "support/running_game.h"

namespace {

constexpr const char* kUsage =
    "check_panels [-v] [-jN] [-tTRIAL] [PANEL | FOLDER]...\n"
    "Tries all panels, or those with this id or name, or of this folder in src/features. All of them\n"
    "get only some of the trials unless TEST_LONG is set. -v prints the log, -t\"left open\" tries only\n"
    "that.\n";
constexpr std::string_view kSharedLayouts[] = {"effects", "pieces", "playhouse",
                                               "widgets"};          // folders without panels
constexpr std::string_view kScriptedLayouts[] = {"mail", "tasks"};  // folders whose panels are scripts

}  // namespace

int main(int argc, char** argv) {
  using namespace game;
  RunningGame game;  // its scripts add panels
  // hardware_concurrency may return 0 when it can't tell.
  PanelChecks how{.jobs = std::max(1u, std::thread::hardware_concurrency())};
  std::set<std::string> chosen;
  for (const std::string& word : std::vector<std::string>(argv + 1, argv + argc)) {
    if (word == "-v") {
      how.verbose = true;
    } else if (word.starts_with("-t")) {
      how.only = [trial = word.substr(2)](const std::string&) { return trial; };
    } else if (word.starts_with("-j")) {
      // A bare -j or -j0 gives 1 job, as atoi returns 0 for no number.
      how.jobs = static_cast<size_t>(std::max(1, std::atoi(word.c_str() + 2)));
    } else if (const auto ids = PanelClasses::Matching(
                   std::ranges::count(kScriptedLayouts, word) ? "scripts" : std::string_view(word));
               !ids.empty()) {
      chosen.insert(ids.begin(), ids.end());
    } else if (!std::ranges::count(kSharedLayouts, word)) {
      std::fprintf(stderr, "%s: no such panel or folder\n%s", word.c_str(), kUsage);
      return 2;
    }
  }
  const std::vector<std::string> ids =
      chosen.empty() ? PanelClasses::Ids() : std::vector(chosen.begin(), chosen.end());

  // Taken before the checks, since CheckPanel reports what TakeErrors returns in its copy as
  // faults of the panel.
  const size_t start_errors = game.TakeErrors().size();
  how.in_short = chosen.empty() && !std::getenv("TEST_LONG");
  const auto faults = CheckPanels(game, ids, how);
  for (const auto& [id, lines] : faults) {
    for (const std::string& line : lines) std::printf("%s: %s\n", id.c_str(), line.c_str());
  }
  if (start_errors) std::printf("%zu errors while the game started, logged above\n", start_errors);
  // A panel has an entry in faults only if it has lines, so the difference is the number without
  // any.
  std::printf("%zu of %zu panels are sound\n", ids.size() - faults.size(), ids.size());
  return faults.empty() && !start_errors ? 0 : 1;
}

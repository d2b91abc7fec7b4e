/*
 * Checks panels in two layers of copied processes. CheckPanels keeps a pool of workers, each with
 * a server of its own, and gives each panel a copy in which CheckPanel loads the layout once. From
 * there RunTrial makes a further copy for each trial and page, so a crash ends just that run. Both
 * layers send lines upwards: a trial marks steps, buttons, trades and page counts by a first
 * character, which CheckPanel sorts out, and whatever is left over becomes a fault.
 */
#include "panels/panel_check.h"

#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <deque>
#include <functional>
#include <optional>
#include <set>

#include "app/server_process.h"
#include "engine/scene/template.h"
#include "framework/panels/panel_id.h"
#include "panels/isolated.h"
#include "panels/panel_trial.h"
#include "shell/game_content.h"

namespace game {
namespace {

// Order matters: the first trial tells which buttons the panel shows and is the first chance to
// see it trade, and the last two are the paying ones, which the pick for a short run leaves out.
constexpr PanelTrial kTrials[] = {
    {"with data", Serving::Usual},
    {"with empty lists", Serving::EmptyLists},
    {"refused", Serving::Refusing},
    {"unanswered", Serving::Silent},
    {"on a phone", Serving::Usual, {1600, 720}, PanelTrial::Looks},
    {"on a tablet", Serving::Usual, {1024, 768}, PanelTrial::Looks},
    {"in Chinese", Serving::Usual, {}, PanelTrial::Looks, "ChineseSimplified"},
    {"in Arabic", Serving::Usual, {}, PanelTrial::Looks, "Arabic"},
    {"answered late", Serving::Silent, {}, PanelTrial::Waits},
    {"left open", Serving::Usual, {}, PanelTrial::LeavesOpen},
    {"resized", Serving::Usual, {}, PanelTrial::Resizes},
    {"with brackets in names", Serving::Tagged, {}, PanelTrial::ReadsNames},
    {"paying", Serving::Usual, {}, PanelTrial::Pays},
    {"in haste", Serving::Usual, {}, PanelTrial::Hurries},
};

// What a trial's lines begin with; any other line is a fault as well.
constexpr char kStepMark = '\1', kButtonMark = '\2', kTradeMark = '\3', kPagesMark = '\4';

std::vector<std::string> RunTrial(RunningGame& game, ServerProcess& server, const std::string& id,
                                  const PanelTrial& trial) {
  Isolated copy([&](const Isolated::Report& report) {
    TryPanel(game, server, id, trial,
             {[&](const std::string& step) { report(kStepMark + step); }, report,
              [&](const std::string& button) { report(kButtonMark + button); }, [&] { report({kTradeMark}); },
              [&](size_t pages) { report(kPagesMark + std::to_string(pages)); }});
  });
  // Adds a line if the copy crashed or hung, which has no mark and so counts as a fault.
  return copy.Lines();
}

// A fault is reported where it shows first.
void CheckPanel(RunningGame& game, ServerProcess& server, const std::string& id, const PanelChecks& how,
                const Isolated::Report& report) {
  // Loaded once for all trials.
  const auto layout =
      AssetProvider::Get().Load(std::string(PanelAssetName(id)), ClassOf<Template>(), LoadPriority::Default);
  game.Content().FinishLoads();
  if (!layout.IsCompleted() || !layout.GetResult()) report("it has no layout");
  for (const std::string& error : game.TakeErrors()) report("loading: " + error);

  const std::string only = how.only ? how.only(id) : "";
  // In a short run the hash of the id picks the trial beside the first. With 14 trials, a hash of
  // 100 gives 1 + 100 % 11 = 2, "refused"; places 0, 12 and 13 are never picked.
  const size_t number = std::hash<std::string>()(id), other = 1 + number % (std::size(kTrials) - 3);
  // For that hash, 100 / 14 % 3 is 1, so a short run may not pay; about a third of the panels may.
  const bool may_pay = !how.in_short || number / std::size(kTrials) % 3 == 0;
  bool trades = false;
  std::set<std::string> faults, buttons_as_drawn;
  for (const PanelTrial& trial : kTrials) {
    const bool hurries = trial.kind == PanelTrial::Hurries, pays = trial.kind == PanelTrial::Pays || hurries;
    const bool will_pay = trades && may_pay;
    if ((pays && only.empty() && !will_pay) || (hurries && how.in_short)) continue;
    // A short run has room for the first trial and one more: the paying one if the panel trades
    // and may pay, else the picked one.
    if (how.in_short && !pays && &trial != kTrials && (&trial != &kTrials[other] || will_pay)) continue;
    if (!only.empty() && only != trial.name) continue;
    std::string step;
    std::set<std::string> buttons;
    const auto found = [&](const std::string& fault) {
      if (faults.insert(fault).second) report(Join(trial.name, ", ", step, ": ", fault));
    };
    PanelTrial paged = trial;
    // The count comes from the trial itself while the loop runs: once page 0 reports 2 pages
    // beside it, pages 1 and 2 follow.
    for (size_t pages = 0; paged.page <= pages; ++paged.page) {
      for (const std::string& line : RunTrial(game, server, id, paged)) {
        if (line.starts_with(kStepMark)) {
          step = line.substr(1);
        } else if (line.starts_with(kTradeMark)) {
          trades = true;
        } else if (line.starts_with(kButtonMark)) {
          buttons.insert(line.substr(1));
        } else if (line.starts_with(kPagesMark)) {
          pages = std::stoul(line.substr(1));
        } else {
          found(line);
        }
      }
    }
    // Stays empty if the first trial was left out, and then no button is missed below.
    if (&trial == kTrials) buttons_as_drawn = buttons;
    step = "opening";
    for (const std::string& button : buttons_as_drawn) {
      if (trial.kind == PanelTrial::Looks && !buttons.contains(button)) found("no finger reaches " + button);
    }
  }
}

struct Worker {
  ServerProcess server;
  std::string id;
  std::optional<Isolated> check;
};

}  // namespace

std::map<std::string, std::vector<std::string>> CheckPanels(RunningGame& game,
                                                            const std::vector<std::string>& ids,
                                                            const PanelChecks& how) {
  std::map<std::string, std::vector<std::string>> faults;
  // There must be at least 1 job if there are ids, since done grows only as workers finish.
  std::deque<Worker> workers(std::min(how.jobs, ids.size()));
  auto next = ids.begin();
  // Looks at the workers about every 2 milliseconds; Ended doesn't wait, so a slow panel doesn't
  // hold up the others.
  for (size_t done = 0; done < ids.size(); usleep(2000)) {
    for (Worker& worker : workers) {
      if (worker.check && worker.check->Ended()) {
        if (auto lines = worker.check->Lines(); !lines.empty()) faults[worker.id] = std::move(lines);
        worker.check.reset();
        ++done;
      }
      if (worker.check || next == ids.end()) continue;
      worker.id = *next++;
      worker.check.emplace([&](const Isolated::Report& report) {
        // This runs in the copy, so the parent keeps its own output and PATH.
        if (!how.verbose) HideLog();
        setenv("PATH", "/nonexistent", 1);  // a link that is pressed finds no browser
        CheckPanel(game, worker.server, worker.id, how, report);
      });
    }
  }
  return faults;
}

}  // namespace game

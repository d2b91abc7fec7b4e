#include "panels/stay_check.h"

#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <deque>
#include <map>
#include <optional>
#include <set>

#include "app/server_process.h"
#include "data/go_to.h"
#include "data/lists.h"
#include "engine/preferences.h"
#include "engine/ui/scroll_view.h"
#include "framework/panels/open.h"
#include "framework/ui_context.h"
#include "panels/ActivityPanel.h"
#include "panels/CompetitiveEntrancePVPUIpanel.h"
#include "panels/CompetitiveEntranceUIpanel.h"
#include "panels/EquipmentTalentInletPanel.h"
#include "panels/MainCityPanel.h"
#include "panels/OperationActivityPanel.h"
#include "panels/OperationLimitActivityPanel.h"
#include "panels/PrivilegePanel.h"
#include "panels/SceneUIPanelCity.h"
#include "panels/UIFbLevelPanel.h"
#include "panels/UITaskNewPanel.h"
#include "panels/WorldBossEntencePanel.h"
#include "panels/isolated.h"
#include "panels/sight.h"
#include "panels/supplies.h"
#include "protocol/system.h"
#include "shell/game_state.h"
#include "support/lit_dots.h"
#include "support/running_game.h"
#include "widgets/buttons/pager.h"

namespace game {
namespace {

// Lists that lead to what comes and goes; the last ones have pages.
constexpr std::string_view kLists[] = {
    panels::WorldBossEntencePanel,         panels::OperationActivityPanel,
    panels::OperationLimitActivityPanel,   panels::ActivityPanel,
    panels::CompetitiveEntranceUIpanel,    panels::UITaskNewPanel,
    panels::CompetitiveEntrancePVPUIpanel, panels::EquipmentTalentInletPanel,
};
constexpr std::string_view kPaged[] = {panels::PrivilegePanel, panels::UIFbLevelPanel};

constexpr std::string_view kSignedOut = "the login has timed out";

// Put out before each look: dots that no screen shows, and those that tell of each edition of an event once,
// so that the next login finds it told.
constexpr std::string_view kUncompared[] = {
    "MainCityPrivilegeNoBuy", "GIFTSLIMIT_ACTIVITY",    "NewTaskReachRedPoint", "MineralDoubleRedPoint",
    "NewHeroRecruitRedPoint", "CoustomGiftBagRedPoint", "ZillionaireRedPoint",  "NewReachActivityOnce492"};

std::string NameOf(const Stay& stay) {
  return Join(stay.player, " from hour ", stay.from, " to ", stay.to,
              stay.how == Stay::PutAside ? ", put aside" : "", stay.screen.empty() ? "" : " in ",
              stay.screen);
}

double HoursSince(std::chrono::steady_clock::time_point began) {
  return std::chrono::duration<double, std::ratio<3600>>(std::chrono::steady_clock::now() - began).count();
}

class StayTrial {
 public:
  // `late` is by how many hours the server's clock has gone on since it was noon.
  StayTrial(RunningGame& game, ServerProcess& server, const Stay& stay, double late)
      : game_(game), server_(server), stay_(stay), late_(late) {}

  // What differs is tried once more from a clean beginning, in which nobody has looked before the new login:
  // looking puts out dots, and some lines change by chance.
  std::vector<std::string> Run() {
    Begin();
    const std::string screen = stay_.screen.substr(0, stay_.screen.find(','));
    if (!screen.empty() && !Reach(screen)) return {};  // it isn't there for him at that time
    StayOn();
    const Sight stayed = See();
    SignInAnew();
    const Sight anew = See();
    Sight stale = Without(stayed, anew), missing = Without(anew, stayed);
    if (stale.empty() && missing.empty()) return {};
    Begin();
    StayOn();
    SignInAnew();
    const Sight clean = See();
    SignInAnew();
    const Sight again = See();
    const Sight moving = Joined(Without(clean, again), Without(again, clean));
    stale = Lasting(stale, Without(stayed, clean), moving);
    missing = Lasting(missing, Without(clean, stayed), moving);
    std::vector<std::string> lines;
    for (const SeenLine& line : stale) lines.push_back("only who stayed sees " + Told(line));
    for (const SeenLine& line : missing) lines.push_back("only a new login shows " + Told(line));
    return lines;
  }

 private:
  static Sight Joined(Sight these, const Sight& those) {
    these.insert(these.end(), those.begin(), those.end());
    return these;
  }

  static Sight Lasting(const Sight& first, const Sight& second, const Sight& moving) {
    Sight both;
    for (const SeenLine& line : first) {
      const bool moves = std::ranges::any_of(moving, [&](const SeenLine& other) {
        return other.place == line.place && other.text == line.text;
      });
      const auto same = [&](const SeenLine& other) { return SameLine(line, other); };
      if (!moves && std::ranges::any_of(second, same)) both.push_back(line);
    }
    return both;
  }

  void MoveServer(double hours) { server_.Get(Join("/misbehave?ahead=", hours - late_)); }

  void Begin() {
    Preferences::Current().DeleteAll();  // with what he has looked at
    game_.SignIn(stay_.player, server_);
    server_.Get("/test/renew");  // or a next edition that gets lost can't be seen
    MoveServer(stay_.from);
    SignInAnew();
    SignInAnew();  // what only the day's first login lights is out then
    if (stay_.is_busy) UseUpWhatIsFree(game_, [this] { ClearSight(); });
  }

  void SignInAnew() {
    game_.SignInAgain();
    if (stay_.after_login) stay_.after_login();
    GameStateManager::Instance().Start(SceneStart::City);
    game_.Settle();
    game_.Pass(2);
    ClearSight();
  }

  bool Reach(const std::string& screen) {
    GoTo(stay_.screen);
    game_.Settle();
    return game_.IsOpen(screen);
  }

  void StayOn() {
    if (!stay_.screen.empty()) {
      GoTo(stay_.screen);
      game_.Settle();
      game_.Pass(2);
    }
    if (stay_.how == Stay::PutAside) {
      MoveServer(stay_.to);
      SystemCGMessage::CG_Sys_GetTime();
      game_.Settle();
    } else {
      const double hours = stay_.to - stay_.from;
      const int steps = std::max(1, static_cast<int>(std::ceil(hours / kStep)));
      for (int step = 1; step <= steps; ++step) {
        MoveServer(stay_.from + hours * step / steps);
        game_.Frames(kFramesOfStep, hours * 3600 / steps / kFramesOfStep);
        game_.Settle();
      }
    }
    for (int round = 0; round < 3;
         ++round) {  // who asks at an end waits 5 s, and one answer may lead to the next
      game_.Pass(6);
      game_.Settle();
    }
    ClearSight();
  }

  static std::set<std::string> OpenPanels() {
    std::set<std::string> ids;
    for (const UIPanelManager* manager : {&UiContext::Current().scene, &UiContext::Current().global}) {
      for (const PanelStack::Entry& entry : manager->Stack().Entries()) ids.insert(entry.id);
    }
    return ids;
  }

  static bool IsCity(std::string_view id) {
    return id == panels::MainCityPanel || id == panels::SceneUIPanelCity;
  }

  // One window often follows another. What doesn't close belongs to the city.
  void ClearSight() {
    for (int round = 0, quiet = 0; round < kMostWindows && quiet < 2; ++round, ++quiet) {
      game_.Pass(0.7);
      for (const std::string& id : OpenPanels()) {
        if (IsCity(id) || fixed_.contains(id)) continue;
        game_.Close(id);
        if (OpenPanels().contains(id) && ++kept_[id] > 3) fixed_.insert(id);
        quiet = -1;
      }
    }
  }

  static Ref<UIPanelCtrlBase> Panel(const std::string& id) {
    return ManagerOf(id).IsPanelOpen(id) ? ManagerOf(id).TryGetPanel(id) : nullptr;
  }

  // All cells of its lists, each once.
  void SeeList(Sight& sight, const std::string& id) {
    game_.Open(id);
    game_.Pass(1.5);
    Sight lines;
    constexpr int kParts = 20;
    for (int part = 0; part <= kParts && Panel(id); ++part) {
      const float at = static_cast<float>(part) / kParts;
      for (UIScrollView* list : Panel(id)->node().GetComponentsInChildren<UIScrollView>()) {
        if (list->node().IsActiveInScene()) list->SetDragAmount(at, at);
      }
      game_.Settle();
      if (!Panel(id)) break;
      for (const SeenLine& line : LookAt(id, Panel(id)->node())) {
        const auto same = [&](const SeenLine& other) { return SameLine(line, other); };
        if (std::ranges::none_of(lines, same)) lines.push_back(line);
      }
    }
    sight = Joined(std::move(sight), lines);
    game_.Close(id);
    ClearSight();
  }

  void SeePages(Sight& sight, const std::string& id) {
    game_.Open(id);
    game_.Pass(1.5);
    for (int place = -1; Panel(id);) {
      const auto pagers = Panel(id)->node().GetComponentsInChildren<Pager>();
      if (!pagers.empty() && pagers.front()->Place() == place) break;
      sight = Joined(std::move(sight), LookAt(id, Panel(id)->node()));
      if (pagers.empty()) break;
      place = pagers.front()->Place();
      pagers.front()->OnNext();
      game_.Settle();
      game_.Pass(1);
    }
    game_.Close(id);
    ClearSight();
  }

  // The city first: another screen lays its buttons out anew, and hides what is wrong with them.
  Sight See() {
    if (!game_.IsOpen(panels::MainCityPanel)) throw GameError(std::string(kSignedOut));
    for (const std::string_view dot : kUncompared) SetDot(std::string(dot), 0);
    game_.Settle();
    Sight sight;
    for (const std::string& id : OpenPanels()) {
      if (IsCity(id) && Panel(id)) sight = Joined(std::move(sight), LookAt(id, Panel(id)->node()));
    }
    for (const std::string& dot : LitDots()) sight.push_back({"lit dot", dot, {}});
    for (const std::string_view id : kLists) SeeList(sight, std::string(id));
    for (const std::string_view id : kPaged) SeePages(sight, std::string(id));
    return sight;
  }

  static constexpr double kStep = 0.5;  // hours
  static constexpr int kFramesOfStep = 4;
  static constexpr int kMostWindows = 12;

  RunningGame& game_;
  ServerProcess& server_;
  const Stay& stay_;
  const double late_;
  std::set<std::string> fixed_;
  std::map<std::string, int> kept_;  // how often a panel didn't close
};

struct StayWorker {
  ServerProcess server;
  const Stay* stay = nullptr;
  std::optional<Isolated> trial;
  std::optional<std::vector<std::string>> before;  // what its first try has found
};

}  // namespace

std::vector<std::string> CheckStays(RunningGame& game, const std::vector<Stay>& stays, size_t jobs,
                                    bool verbose) {
  std::vector<std::string> found;
  std::deque<StayWorker> workers(std::min(jobs, stays.size()));
  const auto began = std::chrono::steady_clock::now();
  const auto begin = [&](StayWorker& worker) {
    worker.trial.emplace([&](const Isolated::Report& report) {
      if (!verbose) HideLog();
      StayTrial trial(game, worker.server, *worker.stay, HoursSince(began));
      for (const std::string& line : trial.Run()) report(line);
    });
  };
  auto next = stays.begin();
  for (size_t done = 0; done < stays.size(); usleep(5000)) {
    for (StayWorker& worker : workers) {
      if (worker.trial && worker.trial->Ended()) {
        std::vector<std::string> lines = worker.trial->Lines();
        worker.trial.reset();
        // On a busy machine a login may take too long, and a tournament may end between two looks.
        if (!lines.empty() && !worker.before) {
          worker.before = std::move(lines);
          begin(worker);
          continue;
        }
        for (const std::string& line : lines) {
          const auto same = [&](const std::string& before) {
            return SameLine(LineOf("", before), LineOf("", line));
          };
          if (std::ranges::any_of(*worker.before, same))
            found.push_back(Join(NameOf(*worker.stay), ": ", line));
        }
        worker.before.reset();
        ++done;
      }
      if (worker.trial || next == stays.end()) continue;
      worker.stay = &*next++;
      begin(worker);
    }
  }
  return found;
}

}  // namespace game

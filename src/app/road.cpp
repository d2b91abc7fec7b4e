/*
 * Plays the first screens without a player and measures what they cost. RoadRun::Update runs in
 * the layout phase: it closes the update lap, prints a line when the state changes, lets Road tap
 * the next button and then decides whether the run is over. A second handler in the draw phase
 * closes the drawing lap. The run ends when a notice is open, when the state stands still for too
 * long, or when the goal is reached and the picture has come to rest.
 */
#include "app/road.h"

#include <unistd.h>

#include <cstdio>
#include <ctime>

#include "battle/view/input/background_drag.h"
#include "engine/app.h"
#include "engine/draw/renderer.h"
#include "engine/draw/texture_loads.h"
#include "engine/format.h"
#include "engine/heap.h"
#include "engine/pointer.h"
#include "engine/ui/dump.h"
#include "enums/game_flow.h"
#include "enums/login.h"
#include "framework/panels/top_window.h"
#include "framework/ui_context.h"
#include "panels/MaintenanceNotice.h"
#include "panels/ReconnectPanel.h"
#include "panels/UILogPanel.h"
#include "platform/login/level_manager_login.h"
#include "shell/download_manager.h"
#include "shell/game_state.h"
#include "shell/input_blocker.h"
#include "shell/resource_facade.h"

namespace game {
namespace {

// The first that a finger reaches is tapped.
constexpr std::string_view kRoadTaps[] = {"UserAgreenmentPanel/btnOK",
                                          "Announcement/ok",
                                          "GuestRegistNotice/guest",
                                          "ProtectNoticePanel/continue",
                                          "ChooseLoginTypePanel/btnQuickLogin",
                                          "UILoginServerPanel/enter"};
// The dialogs that stop it, and their labels.
constexpr std::pair<std::string_view, std::string_view> kRoadNotices[] = {
    {panels::UILogPanel, "logText"},
    {panels::ReconnectPanel, "lblDes"},
    {panels::MaintenanceNotice, "contenLabel"}};
constexpr int kFramesToReact = 3, kFramesBetweenTaps = 2;
constexpr int kFramesToSettle = 30;          // until textures have their size
constexpr double kMostSecondsToSettle = 20;  // where frames are not drawn, pictures never rest
constexpr double kLongestStandstill = 60;    // seconds
constexpr double kSecondsToUnfold = 0.6;     // before the image is taken

// The second number in statm is the resident size in pages, so the first is skipped and the result
// multiplied by the page size. If the file cannot be read, the result is 0.
int64_t ResidentBytes() {
  long pages = 0;
  if (std::FILE* file = std::fopen("/proc/self/statm", "r")) {
    if (std::fscanf(file, "%*d %ld", &pages) != 1) pages = 0;
    std::fclose(file);
  }
  return pages * sysconf(_SC_PAGESIZE);
}

// Unlike the clock, it does not depend on what else the machine does.
double MainThreadSeconds() {
  timespec time = {};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// Update compares this text with the last one, so a change of the start-up state, the game state
// or the suffix alone starts the standstill time again.
std::string StateOfTheRoad() {
  const GameStateManager& game = GameStateManager::Instance();
  const bool waits = game.IsIn(GameState::GS_LOGIN) && ForceInputCtrl::IsActive();
  return Join(static_cast<int>(DownloadManager::Instance().state), " ", NameOf(game.GetCurState()),
              game.IsLoading() ? " loading"
              : waits          ? " waiting"
                               : "");
}

}  // namespace

void Road::Step() {
  const int64_t frame = World::Current().Clock().frame;
  if (GameStateManager::Instance().GetCurState() == goal_ || frame < next_tap_ ||
      PointerEvents::Current().ignoreAll.Held())
    return;
  if (GameStateManager::Instance().IsIn(GameState::GS_SPLASH) || ForceInputCtrl::IsActive()) return;
  for (const std::string_view name : kRoadTaps) {
    const std::optional<Vec2> point = PointToTap(name);
    if (!point) continue;
    // A button seen for the first time is only noted. Seen in frame 100, it is tapped in 103 if it
    // is still the first within reach, and the next look comes in 105; if another has taken its
    // place, the wait begins again.
    if (std::exchange(seen_, name) != name) {
      next_tap_ = frame + kFramesToReact;
      return;
    }
    // Forgotten with the tap, so a button that stays on the screen has to be seen anew before it
    // is tapped again.
    seen_ = {};
    Input::Current().Down(0, *point);
    Input::Current().Up(0, *point);
    next_tap_ = frame + kFramesBetweenTaps;
    return;
  }
}

bool Road::Arrived() const {
  const GameStateManager& game = GameStateManager::Instance();
  // The switch from the login does not wait for the city's screens.
  const bool screens_load = game.IsIn(GameState::GS_CITY) && ResourceManagerNew::Instance().HasLoading();
  return game.GetCurState() == goal_ && !game.IsLoading() && !screens_load;
}

// The panel may belong to either manager, so both are asked. An open panel whose label is not
// among the visible widgets is passed over and does not stop the run.
std::optional<Road::Notice> Road::NoticeInTheWay() {
  for (const auto& [panel, label] : kRoadNotices) {
    const bool open = UIPanelManagerGlobal::Instance().IsPanelOpen(panel) ||
                      UIPanelManagerLocal::Instance().IsPanelOpen(panel);
    if (!open) continue;
    for (const VisibleWidget& widget : VisibleWidgets()) {
      if (widget.node->Name() == label) return Notice{panel, widget.text};
    }
  }
  return std::nullopt;
}

// The memory taken here is the base that Print subtracts later. The time of the state begins with
// `started`, so a start that hangs from the beginning also counts as a standstill.
RoadRun::RoadRun(GameState goal, double started)
    : road_(goal),
      started_(started),
      empty_memory_(ResidentBytes()),
      state_since_(started),
      lap_began_(MainThreadSeconds()) {
  App::Current().RunUntilQuit();
  std::puts("                main thread  longest, CPU ms     memory in MB");
  std::puts("seconds  frame  CPU seconds  update  drawing  textures  other");
  Print(Join("empty graphics context of ", empty_memory_ >> 20, " MB"));
  // Both handlers share lap_began_, so one lap begins where the other has ended.
  World::Current().At(Phase::Layout).Add(this, &RoadRun::Update);
  World::Current().At(Phase::Draw).Add({this, [this] { EndLap(longest_drawing_); }});
}

void RoadRun::EndLap(double& longest) {
  const double now = MainThreadSeconds();
  // A lap that began at 1.200 and ends at 1.216 CPU seconds counts 16 ms; the caller's reference
  // chooses which maximum it can raise.
  longest = std::max(longest, now - std::exchange(lap_began_, now));
}

void RoadRun::Update() {
  // Keeps the summary and the call to Quit from being repeated if frames still follow.
  if (ended_) return;
  // Done first, so the work of Update itself falls into the drawing lap.
  EndLap(longest_update_);
  // The flower turns while touches are blocked.
  if (LevelManagerLogin::GetInstance().curLoginState() == LoginState::LS_LOGIN_SUCCESS &&
      TopPanelWindow::isFlower())
    waited_ += World::Current().Clock().real_delta;
  if (std::string state = StateOfTheRoad(); state != state_) {
    state_ = std::move(state);
    state_since_ = DeviceSeconds();
    Print(state_);
  }
  road_.Step();
  const double now = World::Current().Clock().real_time;
  if (!arrived_ && road_.Arrived()) {
    // Set once and not taken back, even if the state changes again before everything rests.
    arrived_ = now;
    // Arrival in frame 500 means that nothing counts as settled before frame 530.
    settled_ = World::Current().Clock().frame + kFramesToSettle;
    Print("arrived");
  }
  const auto notice = Road::NoticeInTheWay();
  // After the arrival there is no standstill any more; from then on the wait for the pictures has
  // its own limit.
  const bool stands = !arrived_ && DeviceSeconds() - state_since_ > kLongestStandstill;
  if (notice) LogError("the road ends in the notice: ", notice->text);
  if (stands) LogError("the road stands still in state ", state_);
  const auto drag = World::Current().FindComponent<UIScreenBackgroundDrag>();
  const bool zooms = drag && drag->isPlayFocusAnima;
  // By the clock, since other threads prepare the pictures, however fast the frames go by.
  const bool waited_enough = DeviceSeconds() - state_since_ > kMostSecondsToSettle;
  // The time limit stands in only for pictures that do not rest; the frames have to pass in either
  // case.
  const bool settled = World::Current().Clock().frame >= settled_ && (PicturesRest() || waited_enough);
  const bool rests = arrived_ && now - *arrived_ >= kSecondsToUnfold && !zooms && settled;
  ended_ = notice || stands || rests;
  if (!ended_) return;
  // Only what is in use counts.
  Renderer::Current().Trim();
  // Done after the renderer has let go of its unused things and before Print reads the memory, so
  // the last line shows what remains.
  TrimHeap();
  Print("at rest");
  PrintSummary();
  // A notice that opens after the arrival but before the rest still makes the run fail.
  App::Current().Quit(notice || stands ? 1 : 0);
}

// A software driver keeps the textures in the process, so they are taken off its memory.
void RoadRun::Print(std::string_view what) {
  const int64_t textures = TextureBytes();
  // The longest laps are set back to 0 here, so each line shows the longest since the line before
  // it. Seconds times 1000 give milliseconds, and a shift by 20 bits turns bytes into MB.
  std::puts(Format("{0,7:0.00} {1,6} {2,12:0.00} {3,7:0} {4,8:0} {5,9} {6,6}  {7}",
                   DeviceSeconds() - started_, World::Current().Clock().frame, MainThreadSeconds(),
                   std::exchange(longest_update_, 0) * 1000, std::exchange(longest_drawing_, 0) * 1000,
                   textures >> 20, (ResidentBytes() - empty_memory_ - textures) >> 20, what)
                .c_str());
}

void RoadRun::PrintSummary() const {
  if (waited_ > 0) std::puts(Format("the title's pause before its news took {0:0.00} s", waited_).c_str());
  std::string list;
  for (const auto& [bytes, name] : LargestTextures(6)) list += Join(" ", name, " ", bytes >> 20);
  std::puts(Join("largest textures, in MB:", list).c_str());
}

}  // namespace game

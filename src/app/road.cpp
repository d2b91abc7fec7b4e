#include "app/road.h"

#include <unistd.h>

#include <cstdio>

#include "battle/view/input/background_drag.h"
#include "engine/app.h"
#include "engine/draw/texture_loads.h"
#include "engine/format.h"
#include "engine/pointer.h"
#include "engine/ui/dump.h"
#include "panels/MaintenanceNotice.h"
#include "panels/ReconnectPanel.h"
#include "panels/UILogPanel.h"
#include "shell/download_manager.h"
#include "shell/game_state.h"
#include "shell/input_blocker.h"
#include "shell/resource_facade.h"
#include "ui/framework/ui_context.h"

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
    {UIPanelDefine::UILogPanel, "logText"},
    {UIPanelDefine::ReconnectPanel, "lblDes"},
    {UIPanelDefine::MaintenanceNotice, "contenLabel"}};
constexpr int kFramesBetweenTaps = 4;
constexpr double kLongestStandstill = 60;  // seconds
constexpr double kSecondsToUnfold = 0.6;   // before the image is taken

int64_t ResidentBytes() {
  long pages = 0;
  if (std::FILE* file = std::fopen("/proc/self/statm", "r")) {
    if (std::fscanf(file, "%*d %ld", &pages) != 1) pages = 0;
    std::fclose(file);
  }
  return pages * sysconf(_SC_PAGESIZE);
}

std::string StateOfTheRoad() {
  const GameStateManager& game = GameStateManager::Instance();
  const bool waits = game.IsInLogin() && ForceInputCtrl::IsActive();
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
  if (GameStateManager::Instance().IsInSplash() || ForceInputCtrl::IsActive()) return;
  for (const std::string_view name : kRoadTaps) {
    const std::optional<Vec2> point = PointToTap(name);
    if (!point) continue;
    Input::Current().Down(0, *point);
    Input::Current().Up(0, *point);
    next_tap_ = frame + kFramesBetweenTaps;
    return;
  }
}

bool Road::Arrived() const {
  const GameStateManager& game = GameStateManager::Instance();
  // The switch from the login does not wait for the city's screens.
  const bool screens_load = game.IsInCity() && ResourceManagerNew::Instance().HasLoading();
  return game.GetCurState() == goal_ && !game.IsLoading() && !screens_load;
}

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

RoadRun::RoadRun(GameState goal, double started)
    : road_(goal), started_(started), empty_memory_(ResidentBytes()), state_since_(started) {
  App::Current().RunUntilQuit();
  Print("empty graphics context");
  World::Current().At(Phase::Layout).Add(this, &RoadRun::Update);
}

void RoadRun::Update() {
  if (ended_) return;
  if (std::string state = StateOfTheRoad(); state != state_) {
    state_ = std::move(state);
    state_since_ = DeviceSeconds();
    Print(state_);
  }
  road_.Step();
  const double now = World::Current().Clock().real_time;
  if (!arrived_ && road_.Arrived()) {
    arrived_ = now;
    Print("arrived");
  }
  const auto notice = Road::NoticeInTheWay();
  const bool stands = !arrived_ && DeviceSeconds() - state_since_ > kLongestStandstill;
  if (notice) LogError("the road ends in the notice: ", notice->text);
  if (stands) LogError("the road stands still in state ", state_);
  const auto drag = World::Current().FindComponent<UIScreenBackgroundDrag>();
  const bool zooms = drag && drag->isPlayFocusAnima;
  ended_ = notice || stands || (arrived_ && now - *arrived_ >= kSecondsToUnfold && !zooms);
  if (ended_) Print("at rest");
  if (ended_) App::Current().Quit(notice || stands ? 1 : 0);
}

void RoadRun::Print(std::string_view what) const {
  const int64_t memory = ResidentBytes();
  std::puts(Format("{0,6:0.00} s {1,4} MB, {2,4} above the empty context, textures {3,3} MB  {4}",
                   DeviceSeconds() - started_, memory >> 20, (memory - empty_memory_) >> 20,
                   TextureBytes() >> 20, what)
                .c_str());
}

}  // namespace game

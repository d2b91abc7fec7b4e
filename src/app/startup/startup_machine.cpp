/*
 * Takes the start-up through its states: device, settings, centre server, app version, game
 * server, content, game data and login. SetState opens a state and Enter adjusts the loading panel
 * to it; Update then repeats Step until neither the state nor its step changes. Requests answer
 * through the callback from NextStep, which has no effect once another SetState has happened.
 * Failures end in Stop, with a notice and a state that has no steps.
 */
#include "app/startup/startup_machine.h"

#include "app/scenes/scenes.h"
#include "app/startup/startup_notices.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/scene/world.h"
#include "enums/game_flow.h"
#include "features/global/public/loading_panel.h"
#include "framework/operation_log.h"
#include "platform/analytics.h"
#include "platform/login/level_manager_login.h"
#include "platform/platform_manager.h"
#include "scripting/script_host.h"
#include "shell/game_settings.h"
#include "shell/game_state.h"
#include "shell/no_room.h"
#include "shell/resource_facade.h"
#include "shell/texts.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

constexpr double kTableSecondsAFrame = 0.02;

// The range of the loading bar and its text for each state; a state without a row leaves both as
// they are.
constexpr struct {
  DownloadManager::State state;
  float from, to;
  std::string_view text;
} kStartupBar[] = {{DownloadManager::STATE_LOAD_SETTING, 0, 5, "LoadServerInfo"},
                   {DownloadManager::STATE_REQUEST_CENTER_SERVER, 10, 25, "LoadServerInfo"},
                   {DownloadManager::STATE_UPDATEVERSION, 30, 30, "LoadServerInfo"},
                   {DownloadManager::STATE_REQUEST_GAME_SERVER, 40, 45, "ConnectToServer"},
                   {DownloadManager::STATE_CHECKDOWNLOAD, 50, 50, "CheckResourceUpdate"},
                   {DownloadManager::STATE_LOAD_RES, 60, 80, "LoadData"},
                   {DownloadManager::STATE_INITIALIZE, 90, 100, "LoadData"}};

}  // namespace

// The agreement, which comes before the first state, has its links from the settings.
void StartupMachine::Init(std::string center_override) {
  // A missing file is read as empty text, and LoadSetting later stops if there is still no
  // address. The override comes second so that it wins over the file.
  LoadSettingDone(ReadText(PackagedFolder() / "Setting.txt").value_or(""));
  if (!center_override.empty()) setting.centerServerAddress = std::move(center_override);
}

void StartupMachine::SetState(State newState) {
  // Entering the same state again logs nothing and keeps its start time, but it still begins at
  // step 0, as a retry needs.
  if (newState != state) {
    const double now = World::Current().Clock().time;
    OperationLog::WriteLog(
        Format("{0} 状态加载时间： {1:0.###}s", static_cast<int32_t>(state), now - state_began_));
    state_began_ = now;
  }
  state = newState;
  step_ = 0;
  // Counted before anyone is told, so answers to requests of the previous entry are already out of
  // date when listeners run.
  ++entries_;
  entered(state);
  Enter();
}

void StartupMachine::Enter() {
  using global::UILoadingPanel;
  if (state == STATE_LOAD_RES) UILoadingPanel::ResetLoadingPercent();  // a download has filled it
  for (const auto& bar : kStartupBar) {
    if (bar.state != state) continue;
    // On the title, which players leave for another region or server, nothing else tells them to wait.
    if (GameStateManager::Instance().IsIn(GameState::GS_LOGIN) && !UILoadingPanel::IsShown())
      UILoadingPanel::Show(true);
    UILoadingPanel::UpdateLoadingPercent(bar.from, bar.to);
    UILoadingPanel::SetText(TextOf(bar.text));
  }
  if (state == STATE_INITIALIZE) Analytics::Get().SendAnalyticsEvt(PublisherEvent::DataLoaded);
  if (state == STATE_DEVICE_NOTICE || state == STATE_ERROR) UILoadingPanel::Hide();
  if (state == STATE_DEVICE_NOTICE) ShowQuitNotice(TextOf("Notice_Refuse_login"));
}

void StartupMachine::Update() {
  downloads_.Update();
  // A time scale of 0 holds the states, while the download queues above go on.
  if (World::Current().Clock().scale == 0) return;
  // The pair starts as (0, 0), which equals the counters before the first SetState, so nothing
  // runs until then. Later a request takes step 0 to 1, the next pass finds step 1 idle, and the
  // loop ends for this frame. A step that fails leads to STATE_ERROR, where Step does nothing, so
  // the loop ends there too.
  for (std::pair<int, int> before; before != std::pair(entries_, step_);) {
    before = {entries_, step_};
    if (!Guarded("start-up", [this] { Step(); })) Stop(TextOf("StartUp_Damaged"));
  }
}

// The returned call remembers the entry it belongs to. Asked for at step 0, it leaves the machine
// at 1 and later raises it to 2; if SetState has run meanwhile, the numbers differ and the step of
// the new state is not touched.
Callback<> StartupMachine::NextStep() {
  ++step_;  // before the request, which may end inside the call
  return {this, [this, entry = entries_] {
            if (entry == entries_) ++step_;
          }};
}

// Where a state asks a server, step 0 sends the request, step 1 waits, and step 2 has the answer.
void StartupMachine::Step() {
  switch (state) {
    case STATE_LOAD_GAMEUPDATE_LANG: return CheckDevice();
    case STATE_LOAD_SETTING: return LoadSetting();
    case STATE_REQUEST_CENTER_SERVER:
      if (step_ == 0) {
        RequestCenterServer([this, entry = entries_, next = NextStep()](const std::string& answer) {
          // The entry is compared first, so a late answer does not reach SetServerInfos. A refused
          // answer leaves the state waiting at step 1.
          if (entry == entries_ && SetServerInfos(answer)) next();
        });
      }
      if (step_ == 2) SetState(STATE_UPDATEVERSION);
      return;
    case STATE_UPDATEVERSION:
      // While an update is due the state simply stays, and the question is put again on each
      // Update.
      if (!version_.CheckIfAppShouldUpdate()) SetState(STATE_REQUEST_GAME_SERVER);
      return;
    case STATE_REQUEST_GAME_SERVER:
      if (step_ == 0) RequestGameServer(NextStep());
      if (step_ == 2) SetState(STATE_CHECKDOWNLOAD);
      return;
    case STATE_CHECKDOWNLOAD:
      // Only the first pass gets through, so the repository is started once per entry. No step
      // follows: RemoteSyncHandler moves on to STATE_LOAD_RES when the forced part is complete.
      if (std::exchange(step_, 1) > 0) return;
      return ResourceManagerNew::Instance().InitRemoteRepository(sync_, {this, [this] { OfferRetry(); }});
    case STATE_LOAD_RES: return LoadGameData();
    case STATE_INITIALIZE: MarkGameAwake(); return SetState(STATE_PREENTERGAME);
    case STATE_PREENTERGAME: return BeginLogin();
    default: return;
  }
}

void StartupMachine::CheckDevice() {
  GameSettingData::PrintSystemInfo();
  Device& device = Device::Current();
  const bool supported =
      device.Processors() >= Config::limitProcessorCount && device.MemoryMegabytes() >= Config::limitMemory;
  if (!supported) return SetState(STATE_DEVICE_NOTICE);
  // A guest who cannot be remembered would lose all progress.
  if (std::string no_room = NoRoomText(kRoomToPlay); !no_room.empty()) return Stop(std::move(no_room));
  if (device.Id().empty()) return Stop(TextOf("StartUp_NoId", device.IdFile().string()));
  SetState(STATE_LOAD_SETTING);
}

void StartupMachine::LoadSetting() {
  // The platform's own branch number, if there is one, has to be in place before the centre server
  // is asked.
  if (std::string own = PlatformManager::GetBranchNum_byPlatform(); !own.empty()) setting.branchNumber = own;
  if (!setting.centerServerAddress.empty()) return SetState(STATE_REQUEST_CENTER_SERVER);
  LogError("Setting.txt names no centerServerAddress");
  Stop(TextOf("StartUp_Damaged"));
}

void StartupMachine::LoadGameData() {
  using scripting::ScriptHost;
  // The odd numbers between these are the waits: texts go from 0 over 1 to 2, scripts from 2 over
  // 3 to 4. The package needs none, because its task is polled at kTables.
  enum { kTexts = 0, kScripts = 2, kPackage = 4, kTables = 5 };
  ResourceManagerNew::Instance().Hurry();
  if (step_ == kTexts) {
    Localization::LoadLanguageAsset([this, next = NextStep()](bool loaded) {
      if (!loaded) return Stop(TextOf("StartUp_Damaged"));
      Localization::Init();
      next();
    });
  } else if (step_ == kScripts) {
    const Callback<> next = NextStep();
    const KXTask<ScriptHost::Loaded> scripts = ScriptHost::Current().Load();
    scripts.OnCompleted([this, next, scripts] {
      if (!next) return;
      // Preset to Failed, so a result that cannot be had counts as a failure.
      auto loaded = ScriptHost::Loaded::Failed;
      Guarded("scripts", [&] { loaded = scripts.GetResult(); });
      if (loaded == ScriptHost::Loaded::Running) return next();
      Stop(TextOf(loaded == ScriptHost::Loaded::NeedsRestart ? "StartUp_Restart" : "StartUp_Damaged"));
    });
  } else if (step_ == kPackage) {
    step_ = kTables;
    tables_ = ReadTablePackage(content_);
  } else if (step_ == kTables && tables_.IsCompleted() && StepTables(kTableSecondsAFrame)) {
    tables_.GetResult();
    TablesAreUsable() ? SetState(STATE_INITIALIZE) : Stop(TextOf("StartUp_Damaged"));
  }
}

void StartupMachine::BeginLogin() {
  const bool at_title = GameStateManager::Instance().IsIn(GameState::GS_LOGIN);
  // If the scene cannot start yet, step_ stays 0 and the next Update tries again.
  if (step_ > 0 || !scenes_.StartLoginScene()) return;
  step_ = 1;
  // The scene goes on, but the player's id and server are the old region's.
  if (std::exchange(new_region_, false) && at_title) LevelManagerLogin::GetInstance().StartLevel();
}

void StartupMachine::Stop(std::string text) {
  // SetState afterwards hides the loading panel and makes NextStep calls still under way
  // ineffective.
  ShowQuitNotice(std::move(text));
  SetState(STATE_ERROR);
}

}  // namespace game

/*
 * Leads the player from the splash through the login into the game and back, with one
 * LoadingManager doing the loads. The game state says where the player is, and most steps check it
 * first. A wish to enter or leave during a load is kept in a member, and Update carries it out
 * once the loader is idle. Update therefore has to run every frame: it also moves the loader on
 * and ends scenes whose panels are all gone. The loader reports back through its two signals.
 */
#include "app/scenes/scenes.h"

#include <utility>

#include "app/scenes/scene_starts.h"
#include "core/kx_debug.h"
#include "data/pvp/journey.h"
#include "engine/app_events.h"
#include "enums/game_flow.h"
#include "features/global/public/blockers.h"
#include "features/global/public/loading_panel.h"
#include "features/guide/public/guide_engine.h"
#include "framework/ui_context.h"
#include "panels/UISplashPanel.h"
#include "panels/UserAgreenmentPanel.h"
#include "platform/analytics.h"
#include "platform/login/level_manager_login.h"
#include "protocol/system.h"
#include "shell/audio_manager.h"
#include "shell/download_manager.h"
#include "shell/guide.h"
#include "shell/input_blocker.h"
#include "shell/main_root.h"
#include "shell/no_room.h"
#include "shell/notices.h"
#include "shell/resource_facade.h"
#include "shell/server_timer.h"
#include "shell/texts.h"
#include "tables/rules/waves.h"

namespace game {
namespace {

// The terms bring up the splash before StartSplash asks for it again, so an open one is left
// alone.
void ShowSplash() {
  auto& manager = UIPanelManagerGlobal::Instance();
  if (!manager.IsPanelOpen(panels::UISplashPanel)) manager.OpenPanel(panels::UISplashPanel);
}

}  // namespace

Scenes::Scenes(Node& root) : loader_(root) {
  // The state manager is shared and outlives this object, so it is reset here and again in the
  // destructor.
  GameStateManager::Instance() = {};
  loader_.finished.Add(this, &Scenes::OnLoadFinished);
  loader_.failed.Add(this, &Scenes::OnLoadFailed);
  // Whatever must work without AppEvents has to be connected above this line.
  if (!AppEvents::Exists()) return;
  AppEvents::Current().paused.Add(
      {this, [this](bool paused) { MarkLoading(paused ? kPutAside : kReturned); }});
  AppEvents::Current().quitting.Add({this, [this] { MarkLoading(kQuit); }});
}

void Scenes::MarkLoading(int32_t outcome) {
  if (IsLoading()) guide::MarkLoadingReached(loader_.loadingStep(), outcome);
}

Scenes::~Scenes() { GameStateManager::Instance() = {}; }

void Scenes::UserAgreement() {
  if (!LoginAccount::IsShowUserAgreenment()) return StartSplash();
  global::UILoadingPanel::Hide();
  ShowSplash();  // the stage, behind the terms
  Open(panels::UserAgreenmentPanel);
}

void Scenes::StartSplash() {
  GameStateManager& game = GameStateManager::Instance();
  // Only the first call gets through, since the state leaves GS_NONE right after.
  if (game.GetCurState() != GameState::GS_NONE) return;
  game.ChangeGameState(GameState::GS_SPLASH);
  KXDebug::LoadShownTexts("MutiLanguageLog.txt");
  global::UILoadingPanel::Show(false);
  DownloadManager::Instance().SetState(DownloadManager::STATE_LOAD_GAMEUPDATE_LANG);
  ShowSplash();
  Analytics::Get().SendAnalyticsEvt(PublisherEvent::Splash);
}

// True means that the login is there or on its way, not that its level has loaded. From any state
// but the splash and the login itself, it takes the way of a lost connection.
bool Scenes::StartLoginScene() {
  GameStateManager& game = GameStateManager::Instance();
  if (IsLoading()) return false;
  if (game.IsIn(GameState::GS_LOGIN)) {
    global::UILoadingPanel::Hide();
    return true;
  }
  if (!game.IsIn(GameState::GS_SPLASH)) {
    ReturnTOLogin(Leaving::CutOff);
    return true;
  }
  // OnLoadFinished closes the splash only in GS_LOGIN, so the state is set before the load starts.
  game.ChangeGameState(GameState::GS_LOGIN);
  Analytics::Get().SendAnalyticsEvt(PublisherEvent::LoginSceneLoads);
  Analytics::Get().Track("ThinkingLoadResOver", {{"Key_LoadOver", "资源加载完毕"}});
  loader_.StartLoad("City");  // the bar goes on from where the start-up left it
  return true;
}

void Scenes::EnterGame() {
  ForceInputCtrl::Hide();
  // A session that skipped the start-up only shows panels.
  if (GameStateManager::Instance().GetCurState() == GameState::GS_NONE) return;
  // While a scene loads, the flag stays set and Update calls again each frame. The first idle call
  // clears it here and goes on.
  enter_when_idle_ = IsLoading();
  if (enter_when_idle_) return;
  // The login's closed dialogs would keep the title's images in memory.
  if (!UIPanelManagerGlobal::Instance().GetTopPanel()) UIPanelManagerGlobal::Release();
  DownloadManager::Instance().SetState(DownloadManager::STATE_INGAME);
  if (BeginnersGuideLogic::IsNewbeWaveFinished()) {
    Start({SceneStart::City});
  } else {
    guide::EnterTutorial();
  }
}

// The player's data goes before the switch, which may start the next login at once.
void Scenes::ReturnTOLogin(Leaving why) {
  GameStateManager& game = GameStateManager::Instance();
  if (IsLoading()) {
    // A later call replaces the kept wish, so the last reason counts.
    leave_when_idle_ = [=, this] { ReturnTOLogin(why); };
    return;
  }
  // Drops a wish that is still waiting, or Update would log out a second time.
  leave_when_idle_ = nullptr;
  if (why != Leaving::CutOff) SystemCGMessage::CG_Sys_Exit(false);
  UIPanelManagerGlobal::Release();
  UIPanelManagerLocal::Release();
  GuidePort::Get().OnLogout();
  if (why == Leaving::ForAnotherAccount) LevelManagerLogin::GetInstance().ForgetLogin();
  // From here on GetPrevState names the state just left, which the choice between a swap and a
  // full load below depends on.
  game.ChangeGameState(GameState::GS_LOGIN);
  game.ClearLastUserData();
  Main::ResetPace();
  ServerTimer::RemoveExecuteTimeKey("checkTimeOnLoginOut");  // the log-out that a new day brings
  // The title stands before the city, whose scene may still be there.
  if (game.GetPrevState() == GameState::GS_CITY && loader_.IsSameLevel("City")) return loader_.FastSwitch();
  loader_.StartLoad("City");
  global::UILoadingPanel::Show(true);
}

void Scenes::Start(const SceneRequest& request) { StartScene(request, loader_); }

// The loader goes first, so a load that ends in this frame releases the wishes at once. If both
// wait, entering comes first, and leaving then waits for any load which that starts.
void Scenes::Update() {
  if (IsLoading()) ResourceManagerNew::Instance().Hurry();
  loader_.Update();
  if (enter_when_idle_) EnterGame();
  // Taken out before the call, because ReturnTOLogin clears this member and would otherwise
  // destroy the function while it runs.
  if (leave_when_idle_ && !IsLoading()) std::exchange(leave_when_idle_, nullptr)();
  LeaveEmptyScene();
}

// A scene that is made of panels ends with the last of them, also if none has come.
void Scenes::LeaveEmptyScene() {
  // The name is empty for states with a level, which may well stand without panels. A panel that
  // is still loading also keeps the scene, or it would end before its first panel appears.
  const std::string_view own_panel = PanelOfScene(GameStateManager::Instance().GetCurState());
  if (IsLoading() || own_panel.empty()) return;
  if (UIPanelManagerLocal::Instance().Stack().Entries().empty() && !global::IsPanelLoading())
    GoBack(own_panel);
}

void Scenes::LeftCity() {
  if (const auto city = loader_.GetLevelManager(GameState::GS_CITY)) city->LeftCity();
}

Ref<LevelManagerBase> Scenes::LevelManager(std::optional<GameState> state) {
  return state ? loader_.GetLevelManager(*state) : loader_.GetLevelManager();
}

void Scenes::OnLoadFinished() {
  if (!GameStateManager::Instance().IsIn(GameState::GS_LOGIN)) return;
  UIPanelManagerGlobal::Instance().ClosePanel(panels::UISplashPanel, true);  // the title is whole behind it
  AudioMgr::PlayBackGround(AudioMgr::MUSIC_CITY, true);
}

void Scenes::OnLoadFailed() {
  const bool in_login = GameStateManager::Instance().IsIn(GameState::GS_LOGIN);
  // The loader is idle after a failure, so a wish left here would make Update enter the game
  // behind the notice.
  enter_when_idle_ = false;
  Callback<> leave(this, [this] { ReturnTOLogin(Leaving::OnPurpose); });
  // In the login there is no earlier scene to fall back to, so the notice ends the program;
  // elsewhere it logs out. Both ways of closing it do the same.
  if (in_login) leave = Main::QuitGame;
  MUtils::ShowNotice({.text = UnlessFewFiles(TextOf(in_login ? "StartUp_Damaged" : "StartUp_SceneFailed")),
                      .ok = leave,
                      .cancel = leave,
                      .buttons = ENoticPanelType::SingleBtn,
                      .fatal = true});
}

}  // namespace game

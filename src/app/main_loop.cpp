/*
 * Keeps the program's lasting services on one root node and gives them their turn in the frame.
 * The constructor hooks Update into the pointer phase; Begin then creates the platform, starts the
 * start-up machine and loads the first scene. Update steps the start-up and the scenes before it
 * looks at input, and past the splash it handles the back key and taps. A press of the back key is
 * kept as a time in back_pressed_ until GoBackInTurn uses or drops it.
 */
#include "app/main_loop.h"

#include "app/back_key.h"
#include "app/startup/init_scene.h"
#include "core/kx_debug.h"
#include "core/system_queries.h"
#include "engine/device.h"
#include "engine/draw/camera.h"
#include "engine/input.h"
#include "engine/package.h"
#include "enums/game_flow.h"
#include "features/global/public/dialogs.h"
#include "features/global/public/loading_panel.h"
#include "framework/lasting_layout.h"
#include "framework/operation_log.h"
#include "framework/panels/top_window.h"
#include "framework/ui_context.h"
#include "platform/analytics.h"
#include "platform/login/main_static_data.h"
#include "platform/platform_manager.h"
#include "platform/set_up_info.h"
#include "platform/video_player.h"
#include "shell/game_content.h"
#include "shell/main_root.h"
#include "shell/pop_tips.h"
#include "shell/server_timer.h"

namespace game {
namespace {

void ReportProgramStart() {
  Analytics& analytics = Analytics::Get();
  analytics.Track("ThinkingGameStartUp", {{"Key_StartUp", "游戏启动"},
                                          {"Key_SupportASTC", MUtils::IsSupportASTC() ? "true" : "false"}});
  analytics.SendAnalyticsEvt(PublisherEvent::Started);
}

}  // namespace

// The member of this type is declared before the resources, the audio and the scenes, so its node
// exists when they are built and goes after them.
MainLoop::Root::Root() : node(&World::Current().NewNode("Main")) { World::Current().KeepAlive(*node); }

MainLoop::Root::~Root() {
  if (node) node->DestroyNow();
  ServerTimer::Clear();
}

MainLoop::MainLoop(GameContent& content)
    : content_(content),
      resources_(content),
      audio_(*root_.node, content.Keep<TextAsset>({"sounds.json"})[0]->Bytes()),
      startup_(content, scenes_) {
  Main::ResetPace();
  root_.node->AddComponent<VideoPlayer>();
  root_.node->AddComponent<SetUpInfoManager>();
  root_.node->AddComponent<OperationLog>();
  KXDebug::Instance().fileSaved.Add({this, [](const std::string& text) { UIPopTipsManager::PopText(text); }});
  World::Current().At(Phase::Pointer).Add(this, &MainLoop::Update);
}

void MainLoop::Begin(std::string center_server) {
  PlatformManager::CreatePlatform();
  Device::Current().AllowSleep(false);
  MainStaticData::LockScreenOrientation(false);
  Main::ChangeFPS(true);
  startup_.Init(std::move(center_server));
  PlatformManager::InitPlatform();
  // Reports leave once the player has agreed; the last run's exception also needs the statistics server.
  startup_.entered.Add({this, [this](DownloadManager::State state) {
                          if (state == DownloadManager::STATE_LOAD_GAMEUPDATE_LANG) ReportProgramStart();
                          if (state == DownloadManager::STATE_UPDATEVERSION) reports_.SendLastException();
                        }});
  if (startup_.Setting("gmConsole") == "true") AddToGlobalRoot(*content_.Keep<Template>({"GMControl"})[0]);
  LoadStartScene(startup_.Setting("startScene", "Game"));
}

// "Game" is the usual start; any other name is that of a layout.
void MainLoop::LoadStartScene(const std::string& name) {
  // A layout can ask for the next scene through the callback set below, so the one that is still
  // there has to go first.
  if (start_scene_) start_scene_->Destroy();
  if (name == "Game") return scenes_.UserAgreement();
  global::UILoadingPanel::Hide();
  start_scene_ = &AddToGlobalRoot(*content_.Keep<Template>({name})[0]);
  if (const auto scripts = start_scene_->GetComponent<InitScripts>())
    scripts->loadScene = {this, &MainLoop::LoadStartScene};
}

void MainLoop::Update() {
  startup_.Update();
  scenes_.Update();
  const bool paused = World::Current().Clock().scale == 0;
  // Only the frame in which the time scale becomes 0 clears the effect; was_paused_ keeps the rest
  // of the pause from doing it again.
  if (paused && !was_paused_) TopPanelWindow::ClearClickEffect();
  was_paused_ = paused;

  const GameStateManager& game = GameStateManager::Instance();
  if (game.IsIn(GameState::GS_SPLASH)) return;
  const Input& input = Input::Current();
  const bool has_scene = game.GetCurState() != GameState::GS_NONE;
  // A second press before the first is done replaces its time, so the limit in GoBackInTurn counts
  // from the latest press.
  if (has_scene && input.Pressed(Key::Escape)) back_pressed_ = World::Current().Clock().real_time;
  GoBackInTurn();
  ServerTimer::UpdateServerTimer();
  if (const auto touch = input.Primary(); touch && touch->began) ShowTap(touch->position);
}

// Like a tap, the back key waits for what was asked for before it, which would otherwise open over the screen
// that the player has gone back to.
void MainLoop::GoBackInTurn() {
  constexpr double kLatest = 3;  // seconds after which nobody expects it any more
  // While the flower turns, the press is kept for a later frame, but an open reconnect panel lets
  // it through.
  if (!back_pressed_ || (TopPanelWindow::isFlower() && !global::ReconnectPanelIsOpen())) return;
  // Emptied before the key acts, so one press goes back at most once. Pressed at 10.0 and let
  // through at 12.5 it counts; at 13.5 it is 3.5 seconds old and is dropped.
  const double pressed = *std::exchange(back_pressed_, std::nullopt);
  if (World::Current().Clock().real_time - pressed <= kLatest) ReturnUtil::AndroidEscapeForReturn();
}

void MainLoop::ShowTap(Vec2 point) {
  if (const Ref<Camera> camera = UIPanelManagerGlobal::Instance().GetUICamera()) {
    const Vec3 place = camera->ScreenToWorld({point.x, point.y, 0});
    TopPanelWindow::Click({place.x, place.y, 0});
  }
}

}  // namespace game

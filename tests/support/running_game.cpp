/*
 * Runs the game inside a test, on a clock that moves only with stepped frames and against a server
 * process. Parts builds and takes down the world, the services, the content and the interface.
 * SignIn prepares a player on the server and starts a session; from then on most actions change
 * something and then Settle, which steps frames until session, deliveries and loading are idle.
 * Nodes are looked up among those shown at that moment, and a missing or unreachable one throws
 * GameError. Whatever talks to the server needs a sign-in first.
 */
#include "support/running_game.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <optional>
#include <sstream>

#include "app/interface.h"
#include "app/sample_session.h"
#include "app/server_process.h"
#include "core/calendar.h"
#include "core/lifetime.h"
#include "engine/app.h"
#include "engine/app_events.h"
#include "engine/audio/audio.h"
#include "engine/credentials.h"
#include "engine/device.h"
#include "engine/draw/screen.h"
#include "engine/draw/texture_loads.h"
#include "engine/platform_bridge.h"
#include "engine/preferences.h"
#include "engine/tapped_spot.h"
#include "engine/ui/dump.h"
#include "engine/ui/input_field.h"
#include "engine/ui/system.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "net/net_service.h"
#include "protocol/newguide.h"
#include "protocol/system.h"
#include "shell/game_content.h"
#include "shell/game_state.h"
#include "support/temp_folder.h"

namespace game {
namespace {

constexpr int kMaxSettlingFrames = 120;
constexpr int kMinSettlingFrames = 6;
constexpr double kLongFrame = 0.25;
constexpr int kMaxLongFrames = 60;
constexpr int kMaxFramesBeforeTap = 20;

// The game goes on after these lines, but a player would see a hole.
constexpr std::string_view kHoles[] = {": laid out by itself:", "Can not find atlasSprite",
                                       "to Texture failed"};

bool IsFault(LogKind kind, std::string_view text) {
  return kind >= LogKind::Error ||
         std::ranges::any_of(kHoles, [text](std::string_view hole) { return text.find(hole) != text.npos; });
}

// The added second keeps the time above 0 even while the world's clock still stands at 0.
double SteppedSeconds() { return World::Current().Clock().real_time + 1; }

}  // namespace

// In the program's order.
struct RunningGame::Parts {
  explicit Parts(Begin begin) {
    // Set before content and interface are built, so that their faults count too. The members with
    // initializers are already made by then.
    SetLogListener([this](LogKind kind, std::string_view text) {
      if (IsFault(kind, text)) errors.emplace_back(text);
    });
    SetFolders(folder.Path(), ProgramFolder() / "content");
    DecodePicturesWhenDrawn();
    MainScreen() = {};
    device.AssumeNetwork();
    SetSteadyClock([] { return static_cast<int64_t>(SteppedSeconds() * 1000); });
    TappedSpot::minds_haste = false;
    // This state outlives a single game, so it is reset here and again in the destructor to keep
    // one test out of the next.
    ResetPerLogin();
    // Made here and not by an initializer, because PackagedFolder() must have been set first.
    content.emplace(*world, PackagedFolder().string());
    content->StopWorker();
    world->At(Phase::Poll).Add(&*content, &GameContent::FinishLoads);
    interface.emplace(*content, SteppedSeconds);
    if (begin == Begin::Loaded) interface->LoadAtOnce();
  }
  ~Parts() {
    // Users go before what they use: interface and session before content, and all of them before
    // the world. The steady clock goes before the world as well, since it reads World::Current().
    // The listener stays until the world is gone, but must go before `errors` does.
    interface.reset();
    session.reset();
    content.reset();
    ResetPerLogin();
    SetSteadyClock(nullptr);
    world.reset();
    SetLogListener(nullptr);
    MainScreen() = {};
  }

  std::vector<std::string> errors;
  TempFolder folder;
  AppEvents events;
  Preferences preferences{folder.Path(), events};
  Credentials credentials;
  Device device{folder.Path()};
  std::unique_ptr<World> world = std::make_unique<World>();
  Input input{*world};
  PointerEvents pointer{*world, input};
  UISystem ui{*world};
  Audio audio{*world, events, preferences, Audio::Output::None};
  PlatformBridge bridge{*world};
  std::optional<GameContent> content;
  std::optional<GameInterface> interface;
  std::optional<SampleSession> session;
  ServerProcess* server = nullptr;
  int hours_passed = 0;  // on its clock, while nobody played
};

RunningGame::RunningGame(Begin begin) : parts_(std::make_unique<Parts>(begin)) {}
RunningGame::~RunningGame() = default;

void RunningGame::SignIn(std::string_view player) {
  // Made at the first sign-in and shared by all later ones of the program that name no server.
  static ServerProcess shared;
  SignIn(player, shared);
}

void RunningGame::SignIn(std::string_view player, ServerProcess& server) {
  server.Get(Join("/test/begin?player=", UrlEncode(player)));
  parts_->server = &server;
  parts_->hours_passed = 0;
  SignInAgain();
}

void RunningGame::SkipGuide() {
  constexpr int32_t kSkipped = 999;
  NewguideCGMessage::CG_Sync_Newguide(kSkipped, kSkipped);
  Settle();
}

void RunningGame::SignInAgain() {
  if (parts_->session) {
    // The old player's panels go first and get a frame to do so; only then is the data cleared
    // that they may show.
    UIPanelManagerLocal::Release();
    UIPanelManagerGlobal::Release();
    Frames(1);
    NetService::Current().ClearAllData();
    GameStateManager::Instance().ClearLastUserData();
  }
  parts_->session.emplace(*parts_->world, Server());
  parts_->session->SignIn();
  Settle();
  // Drops the requests of signing in, so that the next Sent() begins with what the test does.
  Sent();
}

void RunningGame::ComeBackAfter(int hours) {
  // The server is told the sum, not the step: coming back after 5 hours and then after 3 sends
  // ahead=5 and ahead=8.
  parts_->hours_passed += hours;
  Server().Get(Join("/misbehave?ahead=", parts_->hours_passed));
  SignInAgain();
}

void RunningGame::LetHoursPass(int hours) {
  for (; hours > 0; --hours) {
    Server().Get(Join("/misbehave?ahead=", ++parts_->hours_passed));
    // Asking for the time after each single hour lets the game notice every one of them instead of
    // one jump.
    SystemCGMessage::CG_Sys_GetTime();
    Settle();
  }
}

void RunningGame::SleepHours(int hours) {
  parts_->hours_passed += hours;
  Server().Get(Join("/misbehave?ahead=", parts_->hours_passed));
  // Here the game's own clock jumps too, in a single frame: 2 hours are one frame of 7200 seconds.
  Frames(1, hours * 3600.0);
  Settle();
}

ServerProcess& RunningGame::Server() {
  if (!parts_->server) throw GameError("nobody is signed in");
  return *parts_->server;
}

void RunningGame::Open(std::string_view id) {
  const PanelSample::Opening sample = PanelSample::Of(id);
  if (sample.before) {
    sample.before();
    Settle();
  }
  Open(id, sample.args ? sample.args() : Args());
}

void RunningGame::Open(std::string_view id, Args args) {
  ManagerOf(id).OpenPanel(id, std::move(args));
  Settle();
}

void RunningGame::Close(std::string_view id) {
  UIPanelManagerLocal::Instance().ClosePanel(id);
  UIPanelManagerGlobal::Instance().ClosePanel(id);
  Settle();
}

void RunningGame::Type(std::string_view input, std::string_view text) {
  const auto field = Find(input).GetComponent<UIInput>();
  // The value changes between gaining and losing the selection, as when a player types. No frame
  // runs here, so a test settles by itself if it needs to.
  field->OnSelect(true);
  field->SetValue(text);
  field->OnSelect(false);
}

void RunningGame::Tap(std::string_view name) { Hold(name, 0); }

void RunningGame::TapQuickly(std::string_view name, int times) {
  // The point is looked up once and nothing settles between the taps, so later ones can land while
  // the answer to an earlier one is still open.
  const Vec2 point = WhereToTap(name);
  for (int tap = 0; tap < times; ++tap) {
    parts_->input.Down(0, point);
    Frames(1);
    parts_->input.Up(0, point);
    Frames(1);
  }
  // One settle more than there were taps: 3 taps get 4.
  for (int answer = 0; answer <= times; ++answer) Settle();
}

void RunningGame::Hold(std::string_view name, double seconds) {
  const Vec2 point = WhereToTap(name);
  parts_->input.Down(0, point);
  const FrameClock& clock = World::Current().Clock();
  // Checked between settles, so a hold may last somewhat longer than asked. With 0, as Tap passes,
  // the loop doesn't run and the finger goes down and up without a frame between.
  for (const double end = clock.real_time + seconds; clock.real_time < end;) Settle();
  parts_->input.Up(0, point);
  Settle();
}

Vec2 RunningGame::WhereToTap(std::string_view name) {
  const auto can_tap = [&] { return !parts_->pointer.ignoreAll.Held() && PointToTap(name); };
  // Gives animations and blocks up to 20 frames of 0.25 seconds, 5 seconds in all, to get out of
  // the way.
  for (int i = 0; i < kMaxFramesBeforeTap && !can_tap(); ++i) Frames(1, kLongFrame);
  if (!can_tap()) {
    const std::string why = parts_->pointer.ignoreAll.Held() ? "touches are blocked" : WhyOutOfReach(name);
    throw GameError(Join("no finger reaches \"", name, "\": ", why, "\namong\n", DumpWidgets()));
  }
  return *PointToTap(name);
}

std::vector<std::string> RunningGame::Texts(std::string_view name) const {
  // An empty name means the whole screen.
  const Node* above = name.empty() ? nullptr : &Find(name);
  std::vector<std::string> texts;
  for (const VisibleWidget& widget : VisibleWidgets()) {
    const bool meant = !above || widget.node->IsUnder(above);
    if (meant && widget.type == "UILabel" && !widget.text.empty()) texts.push_back(widget.text);
  }
  return texts;
}

bool RunningGame::IsOpen(std::string_view id) const {
  return UIPanelManagerLocal::Instance().IsPanelOpen(id) || UIPanelManagerGlobal::Instance().IsPanelOpen(id);
}

bool RunningGame::IsShown(std::string_view name) const { return !ShownNodes(name).empty(); }

Node& RunningGame::Find(std::string_view name) const {
  const std::vector<Node*> nodes = ShownNodes(name);
  if (nodes.empty()) throw GameError(Join("nothing shown is called \"", name, "\""));
  return *nodes.front();
}

std::vector<std::string> RunningGame::Sent() {
  std::istringstream lines(Server().Get("/test/requests"));
  std::vector<std::string> requests;
  for (std::string line; std::getline(lines, line);) requests.push_back(line);
  return requests;
}

std::vector<Amount> RunningGame::Dealings() {
  std::istringstream lines(Server().Get("/test/dealings"));
  std::vector<Amount> dealings;
  int32_t kind, id;
  // Each dealing is three numbers: "3 7 -50" becomes kind 3, id 7, change -50. Reading ends at the
  // first that doesn't parse.
  for (int64_t change; lines >> kind >> id >> change;) dealings.emplace_back(kind, id, change);
  return dealings;
}

void RunningGame::Answer(std::string_view name, std::string_view json) {
  Server().Get(Join("/test/push?name=", UrlEncode(name)), json);
  SystemCGMessage::CG_Update_Refresh();  // pushes come with the next reply
  Settle();
}

void RunningGame::WillAnswer(std::string_view name, std::string_view json) {
  Server().Get(Join("/test/set?name=", UrlEncode(name)), json);
}

void RunningGame::WillHold(std::string_view topic, std::string_view json) {
  Server().Get(Join("/test/state?topic=", UrlEncode(topic)), json);
}

void RunningGame::Serve(Serving serving) {
  // Indexed by the value of Serving, so the order must match that enum.
  constexpr std::string_view kManners[] = {"usual", "empty", "refuse", "silent", "tagged"};
  Server().Get(Join("/test/manner?is=", kManners[static_cast<int>(serving)]));
}

void RunningGame::Frames(int count, double seconds) {
  while (count-- > 0) parts_->world->Frame(seconds);
}

void RunningGame::Pass(double seconds) {
  // Frames last at most 0.25 seconds up to 15 seconds: 1 second makes 4 frames. Beyond that the
  // count stays at 60 and the frames grow, so 60 seconds make 60 frames of 1 second.
  const int frames = std::clamp(static_cast<int>(std::ceil(seconds / kLongFrame)), 1, kMaxLongFrames);
  Frames(frames, seconds / frames);
}

void RunningGame::Settle() {
  // These run before the first look at busy(), as work that was just begun may not show yet. With
  // the loop below, a settle takes 6 to 126 frames and then returns even if something is still
  // busy.
  Frames(kMinSettlingFrames);
  const auto busy = [this] {
    return (parts_->session && !parts_->session->Idle()) || DynamicDataCenter::Current().HasDeliveries() ||
           GameStateManager::Instance().IsLoading();
  };
  for (int i = 0; i < kMaxSettlingFrames && busy(); ++i) Frames(1);
}

std::vector<std::string> RunningGame::TakeErrors() {
  if (!parts_->errors.empty()) std::fprintf(stderr, "(the test looks at the errors above)\n");
  // Leaves the list empty, so errors that a test has taken don't fail it again at its end.
  return std::exchange(parts_->errors, {});
}

void RunningGame::StartUp(std::string center_server) { parts_->interface->StartUp(std::move(center_server)); }

GameContent& RunningGame::Content() { return *parts_->content; }

}  // namespace game

#include "engine/app.h"

#include <SDL.h>
#include <pwd.h>
#include <sys/resource.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>

#include "engine/app_events.h"
#include "engine/audio/audio.h"
#include "engine/clock.h"
#include "engine/credentials.h"
#include "engine/device.h"
#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"
#include "engine/draw/texture_loads.h"
#include "engine/http.h"
#include "engine/platform_bridge.h"
#include "engine/pointer.h"
#include "engine/preferences.h"
#include "engine/scene/world.h"
#include "engine/ui/dump.h"
#include "engine/ui/system.h"
#include "engine/window.h"

namespace game {
namespace {

constexpr double kTimeToLeave = 0.5;  // seconds that a last request gets
constexpr int kUsualFrameRate = 30;   // loads have a higher one
constexpr int64_t kTapFrames = 2;     // so that a scripted press can be seen

// Wherever the game is started from, or its player would be a new one each time.
Path DefaultDataFolder() {
  const char* home = std::getenv("HOME");
  const passwd* user = getpwuid(getuid());
  // Some ways to start a program leave it out.
  if ((!home || !*home) && user && user->pw_dir) setenv("HOME", user->pw_dir, 1);
  const std::unique_ptr<char, void (*)(void*)> folder(SDL_GetPrefPath("", "paper-lanterns"), SDL_free);
  return folder ? folder.get() : ProgramFolder() / "data";
}

void UseSystemWell() {
  std::signal(SIGXFSZ, SIG_IGN);  // a file above the system's limit is an error like a full disk
  // Each package that is in use is open, and some systems begin with 256. Libraries make room for all that
  // are allowed, so that is no more than can ever be needed.
  constexpr rlim_t kMostFiles = 4096;
  rlimit files = {};
  getrlimit(RLIMIT_NOFILE, &files);
  files.rlim_cur = std::max(files.rlim_cur, std::min(files.rlim_max, kMostFiles));
  setrlimit(RLIMIT_NOFILE, &files);
}

}  // namespace

Path ProgramFolder() {
  const std::unique_ptr<char, void (*)(void*)> folder(SDL_GetBasePath(), SDL_free);
  return folder ? folder.get() : ".";
}

// In the order in which they need each other. The world ends first: what its objects say last still finds
// everybody.
struct App::Services {
  explicit Services(const std::string& title, const AppOptions& options)
      : preferences(PersistentFolder(), events),
        credentials(PersistentFolder()),
        device(PersistentFolder()),
        world(std::make_unique<World>()),
        input(*world),
        pointer(*world, input),
        interface(*world),
        http(*world),
        audio(*world, events, preferences, options.headless ? Audio::Output::None : Audio::Output::Device),
        bridge(*world),
        window(title, options.width, options.height, options.headless, events, input),
        renderer(window.Handle()) {
    if (options.headless) device.AssumeNetwork();
    device.AssumeCutOut({options.cut_out, options.cut_out, 0, 0});
    SDL_GL_SetSwapInterval(options.fast ? 0 : 1);
    // Chance is new in every run, save in those that count frames and not time, which can be repeated.
    if (!options.fast) world->Chance().Seed(static_cast<uint64_t>(UtcNow().time_since_epoch().count()));
    world->At(Phase::Draw).Add([this] {
      if (!draws) return;
      renderer.Draw();
      renderer.Present();
      unseen = renderer.KeepsPicture() ? pointer.ignoreAll.Hold() : nullptr;
    });
  }
  ~Services() { world.reset(); }

  bool draws = true;
  Blocker::Token unseen;  // nobody touches what lies behind a kept picture
  AppEvents events;
  Preferences preferences;
  Credentials credentials;
  Device device;
  std::unique_ptr<World> world;
  Input input;
  PointerEvents pointer;
  UISystem interface;
  CurlHttp http;
  Audio audio;
  PlatformBridge bridge;
  Window window;
  Renderer renderer;
};

App::App(const std::string& title, const AppOptions& options) : options_(options) {
  SetFolders(options.data.empty() ? DefaultDataFolder() : options.data,
             options.content.empty() ? ProgramFolder() / "content" : options.content);
  DecodePicturesInBackground();
  AwaitPictures(!options.fast);
  services_ = std::make_unique<Services>(title, options);
}

App::~App() = default;

void App::Frame(double seconds) {
  Services& services = *services_;
  services.window.Poll();
  if (services.window.CloseAsked() && !exit_code_) Quit();
  ++frame_;
  for (const AppOptions::Tap& tap : options_.taps) PlayTap(tap);
  // Nobody sees the frames on the way to a screenshot; the first one measures the window.
  const bool only_the_last = options_.headless && options_.fast && !options_.screenshot.empty();
  services.draws = !only_the_last || frame_ == 1 || Counted() + 1 >= options_.frames || exit_code_;
  services.world->Frame(seconds);
}

void App::PlayTap(const AppOptions::Tap& tap) {
  if (Counted() == tap.frame) {
    const auto point = tap.node.empty() ? MainScreen().FromPixel(tap.pixel) : PointToTap(tap.node);
    if (!point) {
      LogError("no finger reaches \"", tap.node, "\" in frame ", Counted(), ": ", WhyOutOfReach(tap.node));
      return Quit(1);
    }
    tapped_ = *point;
    services_->input.Down(0, tapped_);
  }
  if (Counted() == tap.frame + kTapFrames) services_->input.Up(0, tapped_);
}

int App::Run() {
  double last = DeviceSeconds() - 1.0 / frame_rate_, due = DeviceSeconds();
  while (!exit_code_ && (options_.frames == 0 || Counted() < options_.frames)) {
    const double length = 1.0 / frame_rate_;
    if (options_.fast) {
      Frame(length);
      continue;
    }
    const double now = DeviceSeconds();
    Frame(now - std::exchange(last, now));
    // Frames keep to a grid, so that one that was late does not shift the next; after a real delay it starts
    // anew.
    due = std::max(due + length, DeviceSeconds() - length);
    do {
      services_->http.Work(due - DeviceSeconds());
    } while (frame_rate_ <= kUsualFrameRate && DeviceSeconds() < due);
    due = std::min(due, DeviceSeconds());  // a load goes on as soon as something has arrived
  }
  const bool failed = exit_code_.value_or(0) != 0;
  if (!options_.screenshot.empty() && !failed) services_->renderer.Screenshot(options_.screenshot);
  if (exit_code_) Frame(1.0 / frame_rate_);
  services_->events.quitting();
  services_->http.Flush(kTimeToLeave);
  return exit_code_.value_or(0);
}

int RunApp(int argc, char** argv, AppSetup setup) {
  UseSystemWell();
  AppOptions options;
  int exit_code = 0;
  if (!options.Read(argc, argv, std::move(setup.options), exit_code)) return exit_code;
  try {
    App app(setup.title, options);
    setup.start();
    exit_code = app.Run();
  } catch (const std::exception& error) {
    LogCurrentException("start");
    exit_code = 1;
    for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, SIG_DFL);  // no frame looks for them now
    // Whoever plays has no console.
    if (!options.headless)
      SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, setup.title.c_str(), error.what(), nullptr);
  }
  return exit_code;
}

}  // namespace game

#include "app/interface.h"

#include <cstdio>
#include <optional>
#include <set>

#include "app/installation.h"
#include "app/local_game_server.h"
#include "app/main_loop.h"
#include "app/replays.h"
#include "app/road.h"
#include "app/sample_session.h"
#include "app/server_process.h"
#include "app/table_loading.h"
#include "app/visits.h"
#include "app/wiring.h"
#include "data/go_to.h"
#include "data/role/store_review.h"
#include "engine/app.h"
#include "engine/app_events.h"
#include "engine/device.h"
#include "engine/draw/streamed_texture.h"
#include "engine/draw/surround.h"
#include "engine/files.h"
#include "engine/scene/template.h"
#include "engine/ui/label.h"
#include "engine/ui/port.h"
#include "engine/ui/sprite.h"
#include "features/global/public/blockers.h"
#include "framework/layout/paper.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "scripting/script_host.h"
#include "shell/game_content.h"
#include "shell/game_state.h"
#include "shell/no_room.h"
#include "shell/texts.h"
#include "tables/rows/images.h"
#include "tables/rows/sounds.h"
#include "tables/static_data_center.h"
#include "widgets/safe_area.h"

namespace game {
namespace {

// Sprites that nearly every screen shows; layouts name them without their atlas. Each group is loaded when
// it is first needed.
const std::vector<std::string> kStartupAtlases = {"ui"};
const std::vector<std::string> kLoginAtlases = {"marks", "menu"};
const std::vector<std::string> kGameAtlases = {"items", "portraits", "skills"};
// By paper::Type.
const std::vector<std::string> kFonts = {"display", "strong", "text"};
// Nearly every screen has sparks or confetti.
const std::vector<std::string> kEffects = {"effects"};
// Above all screens: messages, and the grain of the paper that everything is made of.
const std::vector<std::string> kAboveAll = {"LoadingScreen", "TopWindow", "PopTips", "PaperGrain"};
// What full screens stand before.
const std::vector<std::string> kWalls = {"scenes/wall_plum"};

class InterfacePort : public UIPort {
  std::string Localized(std::string_view key) override { return TextOf(key); }
  float LetterSpacing() override {
    if (!StaticDataCenter::IsLoadComplete()) return 0;
    for (const auto& row : multiLanguageSpacingTemplateVODataCenter::All()) {
      if (row.pageName == Localization::curLanguage()) return static_cast<float>(row.num);
    }
    return 0;
  }
  bool IsReviewServer() override { return IsIOSAuditServer(); }
  void PlaySound(int id) override {
    if (id <= 0 || !StaticDataCenter::IsLoadComplete()) return;
    if (!SoundTemplateVODataCenter::CheckHasID(id)) LogError("there is no sound ", id);
    AudioMgr::PlaySound(id);
  }
  void OpenPanel(std::string_view id) override { GoTo(id); }
};

StreamedTexture* PictureOf(const Atlas& atlas) {
  return dynamic_cast<StreamedTexture*>(atlas.GetTexture().Get());
}

}  // namespace

struct GameInterface::Parts {
  Parts(GameContent& content, std::function<double()> clock)
      : content(content), wiring(std::move(clock)), loop(content) {
    // Fonts are read here while others decode the pictures, those of the title during the first frames.
    content.LoadAhead<Font>(kFonts);
    content.LoadAhead<Atlas>(kStartupAtlases);
    content.LoadAhead<Atlas>(kWalls);
    Node* root = context.global.UiRoot()->Parent();
    root->AddComponent<SafeAreaCtrl>();
    Localization::Clear();
    Localization::ReloadGameUpdateLanguage();
    StaticDataCenter::LoadUISkinInfoDone(ReadText(PackagedFolder() / "uiskin.json").value_or(""));
    ShareAtlases(kStartupAtlases);
    // The first bar needs few of its pixels, the next screen all.
    for (const Ref<Atlas>& atlas : content.Keep<Atlas>(kStartupAtlases)) {
      if (auto* picture = PictureOf(*atlas)) picture->Require(1);
    }
    MainSurround().wall = content.Keep<Atlas>(kWalls).front()->GetTexture();
    const auto fonts = content.Keep<Font>(kFonts);
    for (size_t i = 0; i < fonts.size(); ++i) paper::SetFont(static_cast<paper::Type>(i), fonts[i]);
    UILabel::SetDefaultFont(fonts.back());
    for (const Ref<Template>& form : content.Keep<Template>(kAboveAll)) {
      form->Instantiate(root).SetLayerOfTree(root->Layer());
    }
    content.LoadAhead<Atlas>(kLoginAtlases);
    loop.Startup().entered.Add([this](DownloadManager::State state) {
      if (state == DownloadManager::STATE_INITIALIZE) ShareAtlases(kLoginAtlases);
      if (state == DownloadManager::STATE_INGAME) EnterGame();
    });
  }

  void ShareAtlases(const std::vector<std::string>& names) {
    if (!shared_groups.insert(&names).second) return;
    content.KeepEach<Atlas>(names, [](Atlas& atlas) {
      UISprite::AddSharedAtlas(&atlas);
      if (auto* picture = PictureOf(atlas)) picture->KeepAtHand();
    });
  }

  // What only a player who is logged in sees.
  void EnterGame() {
    if (shared_groups.contains(&kGameAtlases)) return;
    ShareAtlases(kGameAtlases);
    // The city shows few of them, and those small.
    for (const std::vector<std::string>* names : {&kGameAtlases, &kEffects}) {
      content.KeepEach<Atlas>(*names, [](Atlas& atlas) {
        const auto picture = PictureOf(atlas);
        if (!picture) return;
        picture->ExpectScale(0);
        picture->KeepAtHand();
      });
    }
    const Ref<Node> root = context.global.UiRoot()->Parent();
    content.KeepEach<Template>({"MoneyBar"}, [root](Template& form) {
      if (root) form.Instantiate(root.Get()).SetLayerOfTree(root->Layer());
    });
  }

  GameContent& content;
  std::set<const std::vector<std::string>*> shared_groups;
  InterfacePort port;
  UiContext context{World::Current()};
  Wiring wiring;
  MainLoop loop;
};

GameInterface::GameInterface(GameContent& content, std::function<double()> clock)
    : parts_(std::make_unique<Parts>(content, std::move(clock))) {}
GameInterface::~GameInterface() = default;

void GameInterface::StartUp(std::string center_server) { parts_->loop.Begin(std::move(center_server)); }

void GameInterface::LoadAtOnce() {
  GameContent& content = parts_->content;
  Localization::LoadLanguageAsset([](bool) { Localization::Init(); });
  scripting::ScriptHost::Current().Load();
  content.FinishLoads();
  LoadTables(content);
  parts_->ShareAtlases(kLoginAtlases);
  parts_->EnterGame();
}

void GameInterface::ReportException(std::string_view text) {
  parts_->loop.GetReports().ReportException(text);
}

namespace {

struct Game {
  ~Game() { SetLogListener(nullptr); }

  std::optional<LocalGameServer> local_server;
  std::optional<NoLocalGameServer> no_local_server;
  std::optional<RoadRun> road;
  std::optional<GameContent> content;
  std::optional<ServerProcess> server;
  std::optional<SampleSession> session;
  std::optional<GameInterface> interface;
};
Game* running = nullptr;  // from the start until the program quits

KXTask<> OpenOrQuit(std::string id, Args args) {
  const KXTask<Ref<UIPanelCtrlBase>> opening = ManagerOf(id).OpenPanelAwait(id, std::move(args));
  const Ref<UIPanelCtrlBase> panel = co_await opening;
  if (!panel) App::Current().Quit(1);
}

// Runs in the first frame in which the session has nothing left to do. A failure ends the program.
void WhenIdle(std::function<void()> step) {
  World::Current().Post([step = std::move(step)] {
    if (!running) return;
    App::Current().HoldCount();
    const bool loads = GameStateManager::Instance().IsLoading() || global::IsPanelLoading();
    if (loads || !running->session->Idle()) return WhenIdle(step);
    if (!Guarded("sample", step)) App::Current().Quit(1);
  });
}

// Runs a step in each of so many idle frames, and then the next one.
void ForFrames(int frames, std::function<void()> each, std::function<void()> next) {
  WhenIdle([=] {
    each();
    frames > 1 ? ForFrames(frames - 1, each, next) : next();
  });
}

// Closes what the city offers by itself, until it has nothing more to offer and lies still.
void InCalmCity(std::function<void()> step) {
  constexpr int kFramesOfOffers = 60;
  ForFrames(
      kFramesOfOffers, [] { UIPanelManagerLocal::Instance().ClearPanelWithoutMainCity(); }, std::move(step));
}

void SignInAs(const std::string& name) {
  // Only a run with a folder of its own keeps its player; all others show the sample as it is.
  const Path& data = App::Current().Options().data;
  running->server.emplace(name, data.empty() ? "" : (data / "server" / name).string());
  Http& network = Http::Current();
  running->session.emplace(World::Current(), *running->server, &network).SignIn();
}

// A panel's id, or a place as links name it: "City/CombineShopPanel,4".
void OpenAsSample(const std::string& place, const std::string& player) {
  const std::string id = place.substr(0, place.find(','));
  const PanelSample::Opening sample = PanelSample::Of(id);
  SignInAs(player.empty() ? std::string(sample.player) : player);
  WhenIdle([place, id, sample] {
    GameStateManager::Instance().Start(SceneStart::City);  // what most dialogs lie over
    InCalmCity([place, id, sample] {
      if (sample.before) sample.before();
      constexpr int kFramesToUnfold = 20;
      ForFrames(
          kFramesToUnfold, [] {},
          [place, id, sample] {
            ForFrames(
                kFramesToUnfold, [] {}, [] {});  // taps wait for what opens now
            if (place == id) {
              OpenOrQuit(id, sample.args ? sample.args() : Args());
              return;
            }
            if (GoTo(place)) return;
            LogError(place, " is closed for this player");
            App::Current().Quit(1);
          });
    });
  });
}

// The panels that are scripts are known only once those are loaded. A page stays behind its panel's id.
void ListPanels(const std::vector<std::string>& words) {
  int status = 0;
  for (const std::string& word : words) {
    const std::string name = word.substr(0, word.find(','));
    const auto ids = name == "all" ? PanelClasses::Ids() : PanelClasses::Matching(name);
    for (const std::string& id : ids) std::printf("panel: %s%s\n", id.c_str(), word.c_str() + name.size());
    if (!ids.empty()) continue;
    LogError("there is no panel or feature ", name);
    status = 1;
  }
  App::Current().Quit(status);
}

void MakeInterface() {
  GameContent& content = running->content.emplace(World::Current(), PackagedFolder().string());
  try {
    running->interface.emplace(content, DeviceSeconds);
  } catch (const GameError& error) {  // what every start needs, such as the fonts
    throw GameError(UnlessFewFiles(DamagedText(error.what())));
  }
  // Frames that do not wait would outrun the loads.
  if (App::Current().Options().fast)
    World::Current().At(Phase::Poll).Add(&content, &GameContent::FinishLoads);
}

// Returns the centre server's address; empty for that of the settings file.
std::string ChooseCentreServer(const StartOptions& options) {
  std::string server = options.server;
  if (server.empty() && LocalGameServer::IsInstalled()) {
    // A newcomer's way leads into the tutorial, not into the city.
    const std::string player = !options.player.empty() ? options.player
                               : options.until         ? "keeper"
                                                       : "newcomer";
    const Path data = PersistentFolder() / "server" / player;
    server = running->local_server.emplace(player, data.string(), PackagedFolder().string()).Url();
    Device::Current().AssumeNetwork();
  } else if (server.empty()) {
    running->no_local_server.emplace();
  }
  return server.empty() ? "" : server + "/center?clientBatch={0}&gameCode={1}&safeMd5={2}";
}

void ReportExceptions() {
  SetLogListener([](LogKind kind, std::string_view text) {
    if (kind != LogKind::Exception) return;
    World::Current().Post([text = std::string(text)] {
      if (running) running->interface->ReportException(text);
    });
  });
}

}  // namespace

void StartInterface(const StartOptions& options) {
  CheckInstallation(PackagedFolder());
  running = new Game;
  AppEvents::Current().quitting.Add([] { delete std::exchange(running, nullptr); });
  if (!options.panel.empty() || !options.listed.empty() || !options.replay.empty() ||
      !options.scene.empty()) {
    MakeInterface();
    running->interface->LoadAtOnce();
    if (!options.scene.empty()) {
      SignInAs(options.player.empty() ? PlayerFor(options.scene) : options.player);
      return WhenIdle([name = options.scene] { VisitScene(name); });
    }
    if (!options.replay.empty()) {
      SignInAs(options.player.empty() ? "veteran" : options.player);
      return WhenIdle([kind = options.replay, seed = options.seed] { StartReplay(kind, seed); });
    }
    return options.listed.empty() ? OpenAsSample(options.panel, options.player) : ListPanels(options.listed);
  }
  if (options.until) running->road.emplace(*options.until, options.started);
  std::string centre = ChooseCentreServer(options);
  MakeInterface();
  ReportExceptions();
  running->interface->StartUp(std::move(centre));
}

}  // namespace game

#include "app/interface.h"

#include <cstdio>
#include <optional>

#include "app/content_update.h"
#include "app/main_loop.h"
#include "app/sample_session.h"
#include "app/server_process.h"
#include "app/table_loading.h"
#include "app/wiring.h"
#include "engine/app.h"
#include "engine/app_events.h"
#include "engine/files.h"
#include "engine/scene/template.h"
#include "engine/ui/label.h"
#include "engine/ui/port.h"
#include "engine/ui/sprite.h"
#include "features/hero/public/sample_player.h"
#include "panels.h"
#include "scripting/script_host.h"
#include "shell/game_content.h"
#include "shell/texts.h"
#include "tables/compiler/compile.h"
#include "tables/rows/constants.h"
#include "tables/rows/waves.h"
#include "ui/framework/layout/paper.h"
#include "ui/framework/panels/links.h"
#include "ui/framework/panels/panel_class.h"
#include "ui/framework/panels/panel_sample.h"
#include "ui/framework/ui_context.h"
#include "ui/widgets/safe_area.h"

namespace game {
namespace {

// Pictures that nearly every screen shows; layouts name them without their atlas.
const std::vector<std::string> kSharedAtlases = {"ui", "marks", "items", "menu", "portraits"};
// By paper::Type.
const std::vector<std::string> kFonts = {"display", "strong", "text"};
// Above all screens: messages, and the grain of the paper that everything is made of.
const std::vector<std::string> kAboveAll = {"LoadingScreen", "TopWindow", "PopTips", "PaperGrain"};
// What full screens stand before.
const std::vector<std::string> kWalls = {"scenes/wall_plum"};

void LoadTexts(GameContent& content) {
  ZururUzurezivoriz::ReloadGameUpdateLanguage();
  ZururUzurezivoriz::LoadLanguageAsset([](bool) { ZururUzurezivoriz::Init(); });
  content.FinishLoads();
  ZururUzurezivoriz::KeepToOffered(StaticDataCenter::GetConstVO()->mutiLanguages);
  content.FinishLoads();
}

class InterfacePort : public UIPort {
  std::string Localized(std::string_view key) override { return TextOf(key); }
  void PlaySound(int id) override {
    if (id <= 0 || !StaticDataCenter::IsLoadComplete()) return;
    if (!SoundTemplateVODataCenter::CheckHasID(id)) LogError("there is no sound ", id);
    AudioMgr::PlaySound(id);
  }
  void OpenPanel(std::string_view id) override { OpenGotoLink(id); }
};

}  // namespace

struct GameInterface::Parts {
  Parts(GameContent& content, std::function<double()> clock) : wiring(std::move(clock)), loop(content) {
    context.global.UiRoot()->Parent()->AddComponent<SafeAreaCtrl>();
    scripting::ScriptHost::Current().Load();
    content.FinishLoads();
    LoadTables(content);
    LoadTexts(content);
    for (const Ref<Atlas>& atlas : content.Keep<Atlas>(kSharedAtlases)) UISprite::AddSharedAtlas(atlas);
    content.Keep<Atlas>(kWalls);
    const auto fonts = content.Keep<Font>(kFonts);
    for (size_t i = 0; i < fonts.size(); ++i) paper::SetFont(static_cast<paper::Type>(i), fonts[i]);
    UILabel::SetDefaultFont(fonts.back());
    for (const Ref<Template>& form : content.Keep<Template>(kAboveAll)) {
      Node* root = context.global.UiRoot()->Parent();
      form->Instantiate(root).SetLayerOfTree(root->Layer());
    }
  }

  InterfacePort port;
  UiContext context{World::Current()};
  Wiring wiring;
  MainLoop loop;
  SamplePlayer player;
};

GameInterface::GameInterface(GameContent& content, std::function<double()> clock)
    : parts_(std::make_unique<Parts>(content, std::move(clock))) {}
GameInterface::~GameInterface() = default;

namespace {

struct Game {
  ContentUpdate update;
  GameContent content{World::Current(), PackagedFolder().string()};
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
    if (!running->session->Idle()) return WhenIdle(step);
    if (!Guarded("sample", step)) App::Current().Quit(1);
  });
}

void OpenAsSample(const std::string& id, const std::string& player) {
  const PanelSample::Opening sample = PanelSample::Of(id);
  const std::string name = player.empty() ? std::string(sample.player) : player;
  // Only a run with a folder of its own keeps its player; all others show the sample as it is.
  const Path& data = App::Current().Options().data;
  running->server.emplace(name, data.empty() ? "" : (data / "server" / name).string());
  Http& network = Http::Current();
  running->session.emplace(World::Current(), *running->server, &network).SignIn();
  WhenIdle([id, sample] {
    if (sample.before) sample.before();
    WhenIdle([id, sample] { OpenOrQuit(id, sample.args ? sample.args() : Args()); });
  });
}

// The panels that are scripts are known only once those are loaded.
void ListPanels(const std::string& word) {
  const auto ids = word == "all" ? PanelClasses::Ids() : PanelClasses::Matching(word);
  if (ids.empty()) LogError("there is no panel or feature ", word);
  for (const std::string& id : ids) std::printf("panel: %s\n", id.c_str());
  App::Current().Quit(ids.empty() ? 1 : 0);
}

void OpenInterface(const StartOptions& options) {
  if (!running) return;
  running->interface.emplace(running->content, DeviceSeconds);
  if (!options.listed.empty()) return ListPanels(options.listed);
  // Frames that do not wait would outrun the loads.
  if (App::Current().Options().fast) {
    World::Current().At(Phase::Poll).Add(&running->content, &GameContent::FinishLoads);
  }
  const std::string id =
      options.panel.empty() ? std::string(UIPanelDefine::ChooseLoginTypePanel) : options.panel;
  if (!options.panel.empty() || !options.player.empty()) return OpenAsSample(id, options.player);
  OpenOrQuit(id, {});
  running->content.FinishLoads();
}

}  // namespace

void StartInterface(const StartOptions& options) {
  running = new Game;
  AppEvents::Current().quitting.Add([] { delete std::exchange(running, nullptr); });
  if (options.server.empty()) return OpenInterface(options);
  running->update.Start(running->content.Manager(), options.server, [options] { OpenInterface(options); });
}

}  // namespace game

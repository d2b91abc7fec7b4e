#include "app/fight.h"
#include "app/interface.h"
#include "engine/app.h"
#include "panels/ChooseLoginTypePanel.h"

int main(int argc, char** argv) {
  std::string panel(game::UIPanelDefine::ChooseLoginTypePanel), server;
  game::AppSetup setup = {"Paper Lanterns", {}, nullptr};
  setup.options = {{"--panel", "ID", "open this panel instead of the title, such as City/HeroPanel",
                    [&](const std::string& id) { panel = id; }},
                   {"--server", "URL", "first fetch newer content from there, such as http://127.0.0.1:8100",
                    [&](const std::string& url) { server = url; }}};
  setup.start = [&] { game::StartInterface(panel, server); };
  game::FightOptions fight;
  fight.AddTo(setup.options);
  setup.start = [&, open_interface = setup.start] {
    if (fight.wave == 0) return open_interface();
    game::App::Current().Quit(game::PlayHeadlessFight(fight));
  };
  return game::RunApp(argc, argv, std::move(setup));
}

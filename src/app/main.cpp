#include "app/interface.h"
#include "engine/app.h"
#include "panels.h"

int main(int argc, char** argv) {
  std::string panel(game::UIPanelDefine::ChooseLoginTypePanel);
  game::AppSetup setup = {"Paper Lanterns", {}, nullptr};
  setup.options = {{"--panel", "ID", "open this panel instead of the title, such as City/HeroPanel",
                    [&](const std::string& id) { panel = id; }}};
  setup.start = [&] { game::StartInterface(panel); };
  return game::RunApp(argc, argv, std::move(setup));
}

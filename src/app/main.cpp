#include "app/fight.h"
#include "app/interface.h"
#include "engine/app.h"

int main(int argc, char** argv) {
  game::StartOptions start;
  game::AppSetup setup = {"Paper Lanterns", {}, nullptr};
  setup.options = {
      {"--panel", "ID", "open this panel with its sample data instead of the title, such as City/HeroPanel",
       [&](const std::string& id) { start.panel = id; }},
      {"--player", "NAME", "sign in as the sample player newcomer, keeper or veteran",
       [&](const std::string& name) { start.player = name; }},
      {"--panels", "FEATURE", "print the ids of a feature's panels, or of all",
       [&](const std::string& word) { start.listed = word; }},
      {"--server", "URL", "first fetch newer content from there, such as http://127.0.0.1:8100",
       [&](const std::string& url) { start.server = url; }}};
  game::FightOptions fight;
  fight.AddTo(setup.options);
  setup.start = [&] {
    if (fight.wave == 0) return game::StartInterface(start);
    game::StartFight(fight);
  };
  return game::RunApp(argc, argv, std::move(setup));
}

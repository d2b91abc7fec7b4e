/*
 * Declares the command line options and hands them to RunApp with a callback that starts either a
 * fight or the interface. The option callbacks only store what was asked for in two local structs,
 * `start` and `fight`; nothing is opened until the start callback reads them. Both are captured by
 * reference and live until RunApp returns.
 */
#include "app/fight.h"
#include "app/interface.h"
#include "app/replays.h"
#include "app/visits.h"
#include "engine/app.h"
#include "engine/clock.h"
#include "engine/heap.h"
#include "enums/game_flow.h"

namespace game {
namespace {

// Any other word throws, so a mistyped goal is not taken for the login.
GameState GoalOf(const std::string& scene) {
  if (scene != "login" && scene != "city") throw GameError("login or city");
  return scene == "city" ? GameState::GS_CITY : GameState::GS_LOGIN;
}

}  // namespace
}  // namespace game

int main(int argc, char** argv) {
  game::SetUpHeap();
  game::StartOptions start;
  // Taken before the options are handled, so that times measured from it include that work.
  start.started = game::DeviceSeconds();
  game::AppSetup setup = {"Paper Lanterns", {}, nullptr};
  setup.options = {
      {"--panel", "ID", "open this panel with its sample data instead of the title, such as City/HeroPanel",
       [&](const std::string& id) { start.panel = id; }},
      {"--player", "NAME",
       "play as newcomer, keeper, veteran, patron, host, trainer, member, leader, collector, reveller, "
       "regular, star1 to star10",
       [&](const std::string& name) { start.player = name; }},
      {"--until", "SCENE", "tap the way to the login or the city, print times and memory, and end",
       [&](const std::string& scene) { start.until = game::GoalOf(scene); }},
      {"--panels", "FEATURE", "print the ids of a feature's panels, or of all",
       [&](const std::string& word) { start.listed.push_back(word); }},
      {"--replay", "KIND",
       "show the replay of a fight that --seed decides, with --headless to its result: " +
           game::ReplayKinds(),
       [&](const std::string& kind) { start.replay = kind; }},
      {"--scene", "NAME", "enter " + game::SceneNames() + " as a sample player",
       [&](const std::string& name) { start.scene = name; }},
      {"--server", "URL", "play on this server and start no local one, such as http://127.0.0.1:8100",
       [&](const std::string& url) { start.server = url; }}};
  game::FightOptions fight;
  fight.AddTo(setup.options);
  // The seed option belongs to the fight but also decides a replay, so it is copied here, after
  // the option callbacks have run. With "--seed 7" and a replay, wave stays 0 and StartInterface
  // gets seed 7; with "--fight 10110" StartFight runs and `start` goes unused.
  setup.start = [&] {
    start.seed = fight.seed;
    if (fight.wave == 0) return game::StartInterface(start);
    game::StartFight(fight);
  };
  return game::RunApp(argc, argv, std::move(setup));
}

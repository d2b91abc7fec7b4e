/*
 * Times the battle simulation by itself, with no panel or picture: one tick amid a crowd of
 * monsters, and a whole fight. Both start from SnowPass, which loads the tables on its first call
 * and reads the level anew on each. Crowd holds the number of monsters steady, and
 * TickWithMonsters replaces it after a fixed span of ticks.
 */
#include <fstream>
#include <optional>
#include <sstream>

#include "battle/sim/actors/monster.h"
#include "battle/sim/auto_player.h"
#include "battle/sim/sample_team.h"
#include "battle/sim/world.h"
#include "ratio.h"
#include "support/folders.h"
#include "tables/compiler/compile.h"

namespace game::battle {
namespace {

constexpr int32_t kFirstWave = 10301, kLastWave = 10310;  // of the snow pass

BattleSetup SnowPass(int32_t wave) {
  if (!StaticDataCenter::IsLoadComplete()) {
    // Loading goes in steps, so it is driven here until it no longer runs; the setup below needs
    // the tables.
    StaticDataCenter::InitDataMap(
        std::make_unique<TableList>(CompileTables(SourceFolder() + "/content/tables")));
    while (StaticDataCenter::State() == StaticDataCenter::LoadState::Running) StaticDataCenter::LoadStep();
  }
  std::stringstream level;
  level << std::ifstream(SourceFolder() + "/content/battlefields/snow_pass.level").rdbuf();
  return SampleSetup(wave, ReadLevel(level.str()), 1);
}

// Twelve heroes who never fall, against a crowd that is spread over the road and kept at its size.
class Crowd {
 public:
  explicit Crowd(size_t monsters) : monsters_(monsters), battle_(TwelveHeroes()) {
    BattleWorld& world = battle_.World();
    // The limits are raised before PlayOut runs the opening, since GoesOn expects twelve heroes on
    // the field.
    world.values.deployHeroMax = 12;
    world.values.heroRes = 100'000;
    PlayOut(battle_, 100);
  }

  void Step() {
    BattleWorld& world = battle_.World();
    const PathMark& road = world.paths->pathMarks()[0];
    world.values.heart = 1'000'000;
    // Health is set back before each tick, so damage does not add up from one tick to the next.
    for (ActorAIBase* hero : world.heroList) hero->actorInfo.curHp = hero->actorInfo.maxHp = 1'000'000;
    // The first call creates the whole crowd, later ones just replace the fallen. Nobody starts on
    // the last tenth of the road.
    while (world.monsterList.size() < monsters_) {
      const float distance = random_.Float(1, road.pathLength * 0.9f);
      world.CreateMonster(random_.Int(2001, 2021), road.id, distance, road.InterpPathByDistance(distance), 0);
    }
    // Nothing here reads the events, so they are dropped before they pile up.
    battle_.ClearEvents();
    battle_.Step();
  }
  bool GoesOn() const { return battle_.World().IsFighting() && battle_.World().heroList.size() == 12; }

 private:
  static BattleSetup TwelveHeroes() {
    BattleSetup setup = SnowPass(kFirstWave);
    // Reads from the front while adding at the end, so copies may be copied in turn: with five
    // heroes, i = 5 reads the first copy. The list must not start empty. The growing size gives
    // each added hero its own last argument.
    for (size_t i = 0; setup.heroes.size() < 12; ++i) {
      setup.heroes.push_back(
          SampleHero(setup.heroes[i].heroBean->heroId, 20, 100 + std::ssize(setup.heroes)));
    }
    for (size_t i = 0; setup.level.posts.size() < 12; ++i)
      setup.level.posts.emplace_back(setup.level.posts[i]).id += 100;
    return setup;
  }

  const size_t monsters_;
  Battle battle_;
  Random random_;
};

// The same 30 s again and again: later most of a small crowd would stand before the heroes, while a large one
// still walks.
template <size_t kMonsters>
void TickWithMonsters(benchmark::State& state) {
  constexpr int kTicks = 30 * kTicksPerSecond;
  std::optional<Crowd> crowd;
  int left = 0;
  for (auto _ : state) {
    if (left-- == 0) {
      state.PauseTiming();
      // Checks the old crowd before it is replaced, because a fight that had ended or lost a hero
      // would make its ticks cheaper.
      if (crowd && !crowd->GoesOn()) state.SkipWithError("the fight did not go on");
      crowd.emplace(kMonsters);
      // This step creates the monsters, so it is kept out of the time.
      crowd->Step();
      // The iteration that builds a crowd also times its first tick, which leaves kTicks - 1 for
      // the following ones.
      left = kTicks - 1;
      state.ResumeTiming();
    }
    crowd->Step();
  }
}

void WholeFight(benchmark::State& state) {
  const BattleSetup setup = SnowPass(kLastWave);
  for (auto _ : state) {
    Battle battle(setup);
    PlayOut(battle);
    state.counters["game seconds"] = battle.Ticks() / kTicksPerSecond;
  }
}

// Ten times the monsters make a tick ten times as long if the work grows with their number, and a
// hundred times if it grows with their pairs.
const Ratio kCrowd("a tick of 2,000 monsters against one of 200", TickWithMonsters<2000>,
                   TickWithMonsters<200>, 15);
BENCHMARK(WholeFight)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game::battle

/*
 * Plays a wave many times with teams drawn by chance and holds the mean result against bounds.
 * Mean sorts the heroes of one star grade into close and ranged fighters, builds a team for each
 * seed, lets the test adjust the setup and averages a value read from the world after the fight.
 * The tests supply that value, such as the win, the health left or the share of thieves caught,
 * and widen their bounds by `chance` for the luck of the draw.
 */
#include <cmath>
#include <functional>

#include "battle/sim/arena.h"
#include "battle/sim/auto_player.h"
#include "battle/sim/report.h"
#include "battle/sim/sample_team.h"
#include "battle/sim/wave_spawn.h"
#include "engine/base/random.h"
#include "enums/battle.h"
#include "support/scale.h"
#include "tables/rows/campaign.h"
#include "tables/rows/heroes.h"
#include "tables/rules/heroes.h"

namespace game::battle {
namespace {

// How hard a fight is for all kinds of teams, by the automatic player.
class RandomTeamsTest : public testing::Test {
 public:
  struct Teams {
    int32_t size, ranged, level, stars = 4;
  };

 protected:
  RandomTeamsTest() { LoadSampleTables(); }

  // Plays a wave with many teams. Returns the mean of what `value` makes of the fights.
  double Mean(int32_t wave, const Teams& teams, const std::function<void(BattleSetup&)>& prepare,
              const std::function<double(const BattleWorld&)>& value) {
    std::vector<int32_t> heroes[2];  // who fight at close quarters, and from afar
    for (const HeroTemplateVO& row : HeroTemplateVODataCenter::All()) {
      // The kind of fighter is heroType without its last digit, so 23 would count as 2.
      const bool is_ranged = row.heroType / 10 >= static_cast<int32_t>(ActorType::RangePhy);
      if (row.star == teams.stars * kStar) heroes[is_ranged].push_back(row.heroID);
    }
    double sum = 0;
    for (int seed = 1; seed <= fights; ++seed) {
      BattleSetup setup = SampleFight(wave, seed);
      setup.heroes.clear();
      // Each fight starts from fresh copies of the pools, and erasing the chosen hero keeps him
      // from joining the same team twice.
      std::vector<int32_t> left[] = {heroes[0], heroes[1]};
      for (int32_t i = 0; i < teams.size; ++i) {
        // The first `ranged` places go to ranged heroes: with {7, 3} places 0 to 2 take them and 3
        // to 6 take close fighters.
        std::vector<int32_t>& from = left[i < teams.ranged];
        const auto chosen = from.begin() + random_.Int(0, static_cast<int32_t>(from.size()) - 1);
        setup.heroes.push_back(SampleHero(*chosen, teams.level, i + 1));
        from.erase(chosen);
      }
      prepare(setup);
      Battle battle(std::move(setup));
      // A fight that PlayOut does not report as finished adds nothing but still counts in the
      // divisor, so it pulls the mean down.
      if (PlayOut(battle)) sum += value(battle.World());
    }
    return sum / fights;
  }
  static double IsWon(const BattleWorld& world) { return world.outcome.isWin; }

  const int fights = Runs(400);
  // With 400 fights this is 0.05, about two standard deviations of a share near one half. It reads
  // `fights`, which must stay declared before it.
  const double chance = std::sqrt(1.0 / fights);  // by which a share of so many fights may be off

 private:
  Random random_{1};
};

TEST_F(RandomTeamsTest, ThreeRangedHeroesOfSevenAreEnoughForTheSnowPass) {
  const std::pair<int32_t, int32_t> levels[] = {{10304, 40}, {10306, 40}, {10307, 42},
                                                {10308, 44}, {10309, 47}, {10310, 50}};
  const auto dress = [](BattleSetup& setup) {  // in what newcomers wear by then
    for (HeroEntry& hero : setup.heroes) {
      hero.attack += hero.attack / 5;
      hero.heroBean->hp += hero.heroBean->hp / 5;
    }
  };
  for (const auto& [wave, level] : levels)
    EXPECT_GT(Mean(wave, {7, 3, level}, dress, IsWon), 0.65 - chance) << wave;
}

TEST_F(RandomTeamsTest, NoTrialIsMuchHarderThanTheOthersForATeamThatSuitsIt) {
  constexpr int32_t kLevels[] = {75, 95, 112}, kWingsAtDusk = 10104;
  for (const hardConfigureTemplateVO& step : hardConfigureTemplateVODataCenter::All()) {
    const auto prepare = [&](BattleSetup& setup) {
      setup.battleType = BattleType::NEWNIGHTMARE_BATTLE;
      setup.nightmareHpRatio = step.difficultyRatio;
      for (const int32_t curse : {step.debuffId1, step.debuffId2, step.debuffId3}) {
        if (curse > 0) setup.debuffBoxes.push_back(curse);
      }
    };
    const Teams teams = {7, step.waveID == kWingsAtDusk ? 5 : 2, kLevels[step.sort - 1]};
    const double won = Mean(step.waveID, teams, prepare, IsWon);
    EXPECT_GT(won, 0.5 - chance) << step.id;
    EXPECT_LT(won, 0.93 + chance) << step.id;
  }
}

// Who comes to each difficulty of a daily trial when it opens.
constexpr RandomTeamsTest::Teams kVisitors[] = {
    {6, 3, 15, 3}, {6, 3, 25, 3}, {6, 3, 40}, {6, 3, 55}, {6, 3, 70}};

TEST_F(RandomTeamsTest, TheLostShowmanComesHomeWithMostOfHisHealth) {
  // Starts one below the first wave because each round raises it before use: 1000301 to 1000305.
  int32_t wave = 1000300;
  for (const Teams& teams : kVisitors) {
    const double health = Mean(
        ++wave, teams, [](BattleSetup&) {},
        [](const BattleWorld& world) { return world.npcAI->actorInfo.hpPer1(); });
    EXPECT_NEAR(health, 0.7, 0.1 + chance / 2) << wave;
  }
}

TEST_F(RandomTeamsTest, MostThievesOfTheFallenStarsAreCaughtInTime) {
  int32_t wave = 1000500;
  for (const Teams& teams : kVisitors) {
    const double caught = Mean(
        ++wave, teams, [](BattleSetup&) {},
        [](const BattleWorld& world) {
          // The factor 1.0 forces a floating-point division; with whole numbers any catch short of
          // all would give 0.
          return 1.0 * world.record->GetScoreMonsterDead() / world.waveSpawn->GetTotalScoreMonster();
        });
    EXPECT_NEAR(caught, 0.8, 0.1 + chance / 2) << wave;
  }
}

}  // namespace
}  // namespace game::battle

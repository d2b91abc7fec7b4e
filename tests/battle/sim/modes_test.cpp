/*
 * Plays fights with the automatic player to see how hard the tables make each mode, and checks
 * some handicaps by what they change. Setup puts a chosen team into a sample fight, a test adds
 * the ratios and debuffs of its mode, and Wins builds a Battle from the result and plays it out.
 * Difficulty is judged by counts of wins over teams or levels, or by how long fights last. The
 * handicap tests set a fight with the handicap beside the same fight without it, and the last test
 * reads tables and plays nothing.
 */
#include <algorithm>
#include <functional>
#include <map>
#include <set>

#include "battle/sim/actors/hero.h"
#include "battle/sim/actors/monster.h"
#include "battle/sim/arena.h"
#include "battle/sim/auto_player.h"
#include "battle/sim/posts.h"
#include "battle/sim/sample_team.h"
#include "battle/sim/skills/modifiers.h"
#include "battle/sim/skills/skill_holder.h"
#include "battle/sim/world.h"
#include "enums/battle.h"
#include "tables/rows/battle.h"
#include "tables/rows/campaign.h"
#include "tables/rows/expedition.h"
#include "tables/rows/labyrinth.h"
#include "tables/rows/war_highest.h"
#include "tables/rules/waves.h"

namespace game::battle {
namespace {

// How hard the modes beside the campaign are, by the automatic player.
class ModesTest : public testing::Test {
 protected:
  using Fill = std::function<void(BattleSetup&)>;
  static constexpr int32_t kHeroes[] = {10183, 10094, 10154, 10034, 10053, 10303, 10023};

  // The tests read rows from the tables, and gtest makes a new fixture for each test, so loading
  // here comes before any of them.
  ModesTest() { LoadSampleTables(); }

  // The sample's own heroes are replaced. The last argument of SampleHero is the size of the team
  // so far plus one, so it counts 1, 2, 3 in the order of `heroes`. The seed is 1 unless the
  // caller changes it.
  static BattleSetup Setup(int32_t wave, std::span<const int32_t> heroes, int32_t level) {
    BattleSetup setup = SampleFight(wave, 1);
    setup.heroes.clear();
    for (const int32_t id : heroes)
      setup.heroes.push_back(SampleHero(id, level, std::ssize(setup.heroes) + 1));
    return setup;
  }
  // A fight for which PlayOut returns false counts as not won, whatever its outcome says.
  static bool Wins(BattleSetup setup) {
    Battle battle(std::move(setup));
    return PlayOut(battle) && battle.World().outcome.isWin;
  }
  // On how many of these levels a team wins.
  static int Wins(int32_t wave, std::initializer_list<int32_t> levels, const Fill& fill) {
    // Each level gets its own setup, and `fill` runs after Setup so that a mode can override what
    // it chose. The result lies between 0 and the number of levels.
    return static_cast<int>(std::ranges::count_if(levels, [&](int32_t level) {
      BattleSetup setup = Setup(wave, kHeroes, level);
      fill(setup);
      return Wins(std::move(setup));
    }));
  }
};

TEST_F(ModesTest, TheSummitWarsActsAreWonByGoodTeamsAndTheLastNotByAll) {
  // Waves are numbered act by act within a day: day 2, act 3 is 2020101 + 3 * 1 + 3 - 1 = 2020106.
  constexpr int32_t kFirstWave = 2020101, kActs = 3, kTeams = 8;
  for (const WarhighestHeroIDTemplateVO& day : WarhighestHeroIDTemplateVODataCenter::All()) {
    std::vector<int32_t> lent = {day.heroID1, day.heroID2, day.heroID3, day.heroID4,
                                 day.heroID5, day.heroID6, day.heroID7, day.heroID8};
    for (int32_t act = 1; act <= kActs; ++act) {
      int won = 0;
      for (int team = 0; team < kTeams; ++team) {
        // Turning the list by one puts another hero first. Eight turns bring back the row's order,
        // so each act meets the same eight line-ups.
        std::ranges::rotate(lent, lent.begin() + 1);
        BattleSetup setup = Setup(kFirstWave + kActs * (day.ID - 1) + act - 1, lent, 40);
        setup.battleType = BattleType::WARHIGHEST_BATTLE;
        setup.fightRatio = WarhighestFightRatioTemplateVODataCenter::GetTemplateVO(act, true)->fightRatio;
        won += Wins(std::move(setup));
      }
      EXPECT_GT(won, 0) << "day " << day.ID << ", act " << act;
      // This bound bites for the last act alone, where at most 7 of 8 teams may win. For the
      // others it is 9, which 8 teams cannot reach.
      EXPECT_LT(won, act == kActs ? kTeams : kTeams + 1) << "day " << day.ID;
    }
  }
}

// Each step is tried at two levels where no fight may be won and at two higher ones where at least
// one win is needed.
TEST_F(ModesTest, TheTrialsBeginWhereTheCampaignEndsAndAskForMoreThanItEverDid) {
  const struct {
    std::initializer_list<int32_t> too_low, high_enough;
  } steps[] = {{{25, 30}, {70, 80}}, {{35, 45}, {90, 100}}, {{50, 60}, {105, 118}}};
  for (const hardConfigureTemplateVO& step : hardConfigureTemplateVODataCenter::All()) {
    const Fill fill = [&](BattleSetup& setup) {
      setup.battleType = BattleType::NEWNIGHTMARE_BATTLE;
      setup.nightmareHpRatio = step.difficultyRatio;
      for (const int32_t curse : {step.debuffId1, step.debuffId2, step.debuffId3}) {
        // Columns without a positive id are passed over, so a step may have fewer than three
        // debuffs.
        if (curse > 0) setup.debuffBoxes.push_back(curse);
      }
    };
    // `steps` is indexed by the row's sort, which therefore has to run from 1 to 3; a further step
    // in the table needs an entry here.
    const auto& [too_low, high_enough] = steps[step.sort - 1];
    EXPECT_EQ(Wins(step.waveID, too_low, fill), 0) << step.id;
    EXPECT_GT(Wins(step.waveID, high_enough, fill), 0) << step.id;
  }
}

// The lord is wave 2000105 and the guards are 2000101 to 2000104. On each layer he may be beaten
// at no more of the eight levels than any guard; a tie passes.
TEST_F(ModesTest, TheExpeditionsLordIsNoWeakerThanHisGuards) {
  constexpr int32_t kLord = 2000105;
  const std::initializer_list<int32_t> levels = {5, 10, 14, 18, 22, 26, 30, 36};
  for (const int32_t layer : {1, 4, 8}) {
    const auto row = ChallengeBattleTemplateVODataCenter::GetTemplateVO(layer, true);
    const auto wins = [&](int32_t wave) {
      return Wins(wave, levels, [&](BattleSetup& setup) {
        setup.battleType = BattleType::NEWNIGHTMARE_BATTLE;
        // The lord has ratio columns of his own, those ending in B, while the guards of a layer
        // share the plain ones.
        setup.nightmareHpRatio = wave == kLord ? row->hpRatioB : row->hpRatio;
        setup.attackRatio = wave == kLord ? row->atkRatioB : row->atkRatio;
      });
    };
    for (int32_t guard = 2000101; guard < kLord; ++guard) EXPECT_LE(wins(kLord), wins(guard)) << layer;
  }
}

// Monsters that heal each other out of reach once held a fight up for thirteen minutes.
TEST_F(ModesTest, NoWaveTakesMuchLongerThanOthersOfItsKind) {
  constexpr int32_t kYoungTeam[] = {10182, 10093, 10153, 10052, 10303, 10023, 10143};
  // A kind is made of waves that share all but their last two digits: 2010104 goes under 20101.
  // The time comes first in the pair, so sorting orders by time and carries the wave along for the
  // message.
  std::map<int32_t, std::vector<std::pair<float, int32_t>>> seconds;
  const auto play = [&](BattleSetup setup) {
    // The id has to be read before the setup is moved into the battle.
    const int32_t wave = setup.waveId;
    Battle battle(std::move(setup));
    // The result is not asked for: a fight counts with the time it reached, won or lost.
    PlayOut(battle);
    seconds[wave / 100].emplace_back(battle.World().BattleTime(), wave);
  };
  for (const BattleNormalSetVO& wave : BattleNormalSetVODataCenter::All()) {
    if (wave.time == 0 && wave.waveID != kTutorialWave) play(SampleFight(wave.waveID, 1));
  }
  for (const BattleEliteCopyTemplateVO& cell : BattleEliteCopyTemplateVODataCenter::All()) {
    for (int seed = 1; seed <= 4; ++seed) {
      BattleSetup setup = Setup(cell.waveID, kYoungTeam, 20);
      setup.seed = seed;
      setup.battleType = BattleType::ELITE_BATTLE;
      // This is the highest attack in the team, so it has to be taken after the heroes are in
      // place.
      setup.elitePower = std::ranges::max(setup.heroes, {}, &HeroEntry::attack).attack;
      for (const int32_t handicap : cell.debuffBox) {
        if (handicap < 7210) setup.debuffBoxes.push_back(handicap);  // the light ones, which everybody takes
      }
      play(std::move(setup));
    }
  }
  for (auto& [kind, waves] : seconds) {
    std::ranges::sort(waves);
    // The middle of the sorted times, or the upper of the two middle ones: index 2 of four. If it
    // is 60 seconds, the slowest must stay under 150. A kind with a single fight is compared with
    // itself.
    const float usual = waves[waves.size() / 2].first;
    EXPECT_LT(waves.back().first, 2.5f * usual) << waves.back().second;
  }
}

TEST_F(ModesTest, EmptyPocketsTakeACoinFromEveryMonsterOfTheLabyrinth) {
  constexpr int32_t kFight = 2010104, kEmptyPockets = 7214;
  BattleSetup setup = Setup(kFight, kHeroes, 80);
  setup.battleType = BattleType::ELITE_BATTLE;
  // This battle copies the setup before the handicap goes in, so the two differ in that alone.
  Battle usual(setup);
  setup.debuffBoxes = {kEmptyPockets};
  Battle poor(setup);
  for (const int32_t id : {2001, 2002, 2006, 2008}) {  // the plainest give a coin or two
    // The monster is created directly in each world and not awaited from the wave, so neither
    // fight has to be played.
    const auto coins = [id](Battle& battle) {
      return battle.World().CreateMonster(id, 1, 0, {}, 0)->killRes;
    };
    EXPECT_EQ(coins(poor), coins(usual) - 1) << id;
  }
}

// Those whose rows name somebody or count in a way of their own, by what they change once the team stands.
TEST_F(ModesTest, HandicapsOfTheLabyrinthTouchWhomTheyName) {
  constexpr int32_t kLastFight = 2010107, kMinion = 2001, kDragon = 2104, kHunter = 10183, kSylvie = 10034,
                    kGuard = 10094;
  // The search has to find the hero, for its result is used at once; `begun` therefore plays on
  // until the team stands.
  const auto hero = [](Battle& battle, int32_t id) -> const HeroAI& {
    const auto found = std::ranges::find(battle.World().heroList, id,
                                         [](const ActorAIBase* each) { return each->actorInfo.myId; });
    return *(*found)->As<HeroAI>();
  };
  // Creates a new monster at each call, so the reading shows what the handicap does to monsters as
  // they are made.
  const auto monster = [](Battle& battle, int32_t id) -> const MonsterAI& {
    return *battle.World().CreateMonster(id, 1, 0, {}, 0);
  };
  using Read = std::function<double(Battle&)>;
  // `id` is captured by value because the returned function outlives this call.
  const auto attack = [&](int32_t id) -> Read {
    return [&hero, id](Battle& battle) { return hero(battle, id).actorInfo.attack; };
  };
  const auto health = [&](int32_t id) -> Read {
    return [&monster, id](Battle& battle) { return monster(battle, id).actorInfo.maxHp; };
  };
  const struct {
    int32_t handicap;
    Read read;
    // The value expected under the handicap is the usual one times `factor` plus `more`. A case
    // with 1 and 0 checks that the handicap leaves somebody else alone.
    double factor, more;
  } cases[] = {
      {7205, [&](Battle& battle) { return hero(battle, kSylvie).actorInfo.crit; }, 1, -10000},
      {7206, [&](Battle& battle) { return hero(battle, kSylvie).skillAI->skill1->consumeMana(); }, 1.25, 0},
      {7207, attack(kHunter), 0.7, 0},
      {7207, attack(kGuard), 1, 0},
      {7208, attack(kSylvie), 0.5, 0},
      {7208, attack(kHunter), 1, 0},
      {7215, [](Battle& battle) { return battle.World().posts->DeployCost(0); }, 1.2, 0},
      {7216, [&](Battle& battle) { return monster(battle, kMinion).actorInfo.dodge; }, 1, 4500},
      {7225, health(kDragon), 2, 0},
      {7225, health(kMinion), 1, 0},
      {7226, [&](Battle& battle) { return monster(battle, kMinion).skillAI->passiveSkills.size(); }, 1, 1},
  };
  const auto begun = [](std::vector<int32_t> handicaps) {
    BattleSetup setup = Setup(kLastFight, kHeroes, 100);
    setup.battleType = BattleType::ELITE_BATTLE;
    setup.debuffBoxes = std::move(handicaps);
    setup.heroes.push_back(SampleHero(kSylvie, 100, std::ssize(setup.heroes) + 1));
    setup.heroes.back().scripted = true;  // the fight's helper, for whom the player's own stands in
    auto battle = std::make_unique<Battle>(std::move(setup));
    // A limit of 1200 ticks, which is 40 seconds at 30 a second. The fight need not be over by
    // then.
    constexpr int32_t kUntilAllStand = 40 * 30;
    PlayOut(*battle, kUntilAllStand);
    return battle;
  };
  const auto usual = begun({});
  for (const auto& each : cases) {
    const auto hard = begun({each.handicap});
    // A tolerance of 1 takes up rounding: a usual 1001 times 0.7 is 700.7, and both 700 and 701
    // pass.
    EXPECT_NEAR(each.read(*hard), each.read(*usual) * each.factor + each.more, 1) << each.handicap;
  }
}

// Of some kinds of modifiers only the first in force counts: a run can hold several charms, but a fight must
// not offer two of such a kind.
TEST_F(ModesTest, NoHandicapOfTheLabyrinthHidesAnother) {
  using enum PVEEffectType;
  // The ranges rest on the order of PVEEffectType, so a value inserted between their ends counts
  // as well.
  const auto counts_once = [](PVEEffectType type) {
    return (type >= PVEET_PassiveSkillCastRate && type <= PVEET_ActiveSkillCostEnergy) ||
           (type >= PVEET_AppendPassiveSkill && type <= PVEET_ReplacePassiveSkill) ||
           type == PVEET_DeployCostCoin || type == PVEET_LevelUpCost;
  };
  // Looks at effectType1 alone and keeps repeats, so a type that stands twice in one handicap is
  // caught below too.
  const auto kinds = [&](std::span<const int32_t> effects) {
    std::vector<int32_t> found;
    for (const int32_t id : effects) {
      const int32_t type = BuffTemplateVODataCenter::GetTemplateVO(id, true)->effectType1;
      if (counts_once(PVEEffectType{type})) found.push_back(type);
    }
    return found;
  };
  for (const BuffBoxTemplateVO& charm : BuffBoxTemplateVODataCenter::All())
    EXPECT_THAT(kinds(charm.BuffGroup), testing::IsEmpty()) << charm.Id;
  for (const BattleEliteCopyTemplateVO& cell : BattleEliteCopyTemplateVODataCenter::All()) {
    // Starts empty for each cell, since only handicaps offered together can clash; insert reports
    // false for a type already there.
    std::set<int32_t> offered;
    for (const int32_t handicap : cell.debuffBox) {
      for (const int32_t type :
           kinds(DebuffBoxTemplateVODataCenter::GetTemplateVO(handicap, true)->BuffGroup))
        EXPECT_TRUE(offered.insert(type).second) << cell.ID << " offers another of kind " << type;
    }
  }
}

}  // namespace
}  // namespace game::battle

/*
 * Plays whole battles without a screen and checks how they end, what they log, what they allocate
 * and whether they can be repeated. Most tests take a setup from SampleFight, change one thing in
 * it and let PlayOut run the battle. Tests that must act or look between ticks step it themselves,
 * clearing the events and giving commands before each step. Seeds come from fixed ranges, so a
 * failure can be repeated.
 */
#include "battle/sim/actors/monster.h"
#include "battle/sim/arena.h"
#include "battle/sim/auto_player.h"
#include "battle/sim/buffs/buff_manager.h"
#include "battle/sim/geometry.h"
#include "battle/sim/paths/pathfinding_center.h"
#include "battle/sim/report.h"
#include "battle/sim/sample_team.h"
#include "battle/sim/skills/skill_holder.h"
#include "protocol/war.h"
#include "support/allocations.h"
#include "support/log.h"
#include "support/scale.h"
#include "tables/rows/heroes.h"
#include "tables/rows/skills.h"
#include "tables/rows/skins.h"
#include "tables/rules/waves.h"

namespace game::battle {
namespace {

class SampleFightsTest : public testing::Test {
 protected:
  SampleFightsTest() { LoadSampleTables(); }
  // Indices 0 to 29 run through three levels of ten waves. Integer division picks the level and
  // the remainder the wave: 23 gives 10101 + 200 + 3 = 10304.
  static int32_t CampaignWave(int index) { return 10101 + index / 10 * 100 + index % 10; }
  // A fight that PlayOut can't bring to an end fails the test here, whatever its outcome says. The
  // setup is taken by value, so callers can still name its wave after the battle has moved it
  // away.
  static bool Wins(BattleSetup setup) {
    Battle battle(std::move(setup));
    EXPECT_TRUE(PlayOut(battle));
    return battle.World().outcome.isWin;
  }
};

TEST_F(SampleFightsTest, TheSampleTeamsWinAndALoneHealerLoses) {
  constexpr int32_t kBoxWave = 10273, kEscortWave = 10373;
  std::vector<int32_t> waves = {kTutorialWave, kBoxWave, kEscortWave};
  for (int i = 0; i < 30; ++i) {
    // emplace_back returns the wave it has just added, so this loop also fills the list for the
    // one below, 33 waves in all.
    BattleSetup setup = SampleFight(waves.emplace_back(CampaignWave(i)), 1);
    setup.heroes = {SampleHero(10052, 1, 1)};
    EXPECT_FALSE(Wins(setup)) << setup.waveId;
  }
  for (const int32_t wave : waves) {
    int won = 0;
    for (int seed = 1; seed <= 12; ++seed) won += Wins(SampleFight(wave, seed));
    EXPECT_GE(won, 9) << wave;
  }
}

TEST_F(SampleFightsTest, TheTeamOfALevelsFirstWaveLosesItsLast) {
  for (const int32_t first : {10101, 10201, 10301}) {
    int won = 0;
    for (int seed = 1; seed <= 9; ++seed) {
      // first + 9 is the tenth wave of the level, 10110 for 10101. Only the team is then swapped
      // for that of the first wave.
      BattleSetup setup = SampleFight(first + 9, seed);
      setup.heroes = SampleFight(first, 1).heroes;
      if (first == 10101) setup.heroes.resize(2);  // a newcomer recruits the others later
      won += Wins(setup);
    }
    EXPECT_LT(won, 5) << first;
  }
}

TEST_F(SampleFightsTest, FightsOfRandomTeamsEndWithoutALogLine) {
  std::vector<Ptr<const HeroTemplateVO>> rows;
  for (const HeroTemplateVO& row : HeroTemplateVODataCenter::All()) {
    if (!row.heroDesc.empty()) rows.emplace_back(&row);  // the others only fight as bosses
  }
  LoggedLines log;
  for (int seed = 0; seed < Runs(1000); ++seed) {
    Random random(seed);
    BattleSetup setup = SampleFight(CampaignWave(seed % 30), seed);
    setup.heroes.clear();
    for (int key = 1; key <= 7; ++key) {
      const auto row = rows[random.Int(0, static_cast<int32_t>(rows.size()))];
      // The highest level drawn grows with the same seed % 30 that picks the wave: 4 for the first
      // wave, 33 for the last.
      setup.heroes.push_back(SampleHero(row->heroID, random.Int(1, 5 + seed % 30), key));
    }
    Battle battle(std::move(setup));
    ASSERT_TRUE(PlayOut(battle)) << Summary(battle);
    ASSERT_EQ(log.Take(), std::vector<std::string>()) << Summary(battle);
  }
}

TEST_F(SampleFightsTest, WhateverBefallsThemNobodyStaysInTheAirAndTheFightEnds) {
  const auto buffs = SkillBuffTemplateVODataCenter::All();
  for (int seed = 0; seed < Runs(400); ++seed) {
    Random random(seed);
    Battle battle(SampleFight(CampaignWave(seed % 30), seed));
    AutoPlayer player(battle);
    const BattleWorld& world = battle.World();
    const auto befall = [&](ActorAIBase& actor, Vec3 away) {
      // A buff is added by way of a hero's skill stage, so without a hero in the list that mishap
      // does nothing. The draw below gives 0 to 4, and 4 takes the default case.
      const auto caster = std::ranges::find(world.heroList, ActorKind::Hero, &ActorAIBase::kind);
      const int32_t buff = buffs[random.Int(0, static_cast<int32_t>(buffs.size()))].buffId;
      switch (random.Int(0, 5)) {
        case 0: return actor.BeAttraction(Flat(actor.position) + away * 200, 1);
        case 1: return actor.BeRepel(away, 150);
        case 2: return actor.BeKnockOff(Flat(actor.position) + Vec3(0, 200, 0), 1);
        case 3: return actor.BeDizziness(1);
        default:
          if (caster == world.heroList.end()) return;
          actor.buffManager.AddBuff(*(*caster)->skillAI->skill1->stages[0], buff);
      }
    };
    while (!battle.IsOver() && battle.Ticks() < 30000) {
      battle.ClearEvents();
      player.Play();
      battle.Step();
      for (const ActorList* side : {&world.heroList, &world.monsterList}) {
        for (const ActorAIBase* actor : *side) {
          using enum ActorStatus;
          const bool flies = actor->curState == KnockOff || actor->curState == Hang;
          const auto* monster = actor->As<MonsterAI>();  // which its summoner may carry
          ASSERT_TRUE(actor->position.y == 0 || flies || (monster && monster->summoner))
              << seed << " at tick " << world.tick;
        }
        // At most one mishap per side and tick, with a chance of one in twenty. An empty side has
        // nobody to pick and must be skipped first. The mishap follows the height check, so its
        // effect is first checked after the next step.
        if (!world.IsFighting() || side->empty() || random.Int(0, 20) != 0) continue;
        befall(*(*side)[random.Int(0, static_cast<int32_t>(side->size()))],
               DirectionOfYaw(random.Float(0, 360)));
      }
    }
    ASSERT_TRUE(battle.IsOver()) << Summary(battle);
  }
}

TEST_F(SampleFightsTest, AHealedGuardIsNotShotAtForEverFromBeyondHisReach) {
  struct Case {
    int32_t wave;
    uint64_t seed;
    std::array<int32_t, 4> posts;  // the second is the guard's
  };
  for (const Case& c : {Case{10106, 425, {7, 5, 1, 2}}, Case{10107, 1206, {2, 5, 1, 8}}}) {
    Battle battle(SampleFight(c.wave, c.seed));
    const BattleWorld& world = battle.World();
    // Half an hour of game time is the limit, so a stalemate fails the check below and doesn't
    // hang the test.
    while (!battle.IsOver() && world.tick < 30 * 60 * kTicksPerSecond) {
      battle.ClearEvents();
      for (int32_t hero = 0; world.tick % 10 == 0 && hero < std::ssize(c.posts); ++hero)
        battle.Do({.kind = CommandKind::SendHero, .post = c.posts[hero], .hero = hero});
      battle.Do({.kind = CommandKind::StartFight});
      battle.Step();
      for (ActorAIBase* hero : world.heroList) hero->Cure(hero->IsAlive() ? 10000 : 0);
    }
    EXPECT_TRUE(battle.IsOver()) << c.wave;
  }
}

TEST_F(SampleFightsTest, GuardsWalkRoundTheWater) {
  Random random(1);
  std::vector<Vec3> way;
  for (const int32_t wave : {10101, 10105, 10304, 10301}) {
    const Level level = SampleFight(wave, 1).level;
    PathfindingCenter paths(level);
    for (int i = 0; i < 2000; ++i) {
      const LevelPost& post = level.posts[i % level.posts.size()];
      const Vec3 target = post.position + DirectionOfYaw(random.Float(0, 360)) * random.Float(0, 250);
      if (!paths.IsPointInRoadArea(target)) continue;
      ASSERT_EQ(paths.CalculatePath(i % 2 ? post.position : post.point, target, way),
                EmPathfindingError::success);
      for (size_t k = 1; k < way.size(); ++k) {
        const Vec3 step = (way[k] - way[k - 1]) * 0.1f;
        int wet = 0;
        // Samples the middle of ten equal pieces of the stretch: from x = 0 to 100 that is 5, 15
        // and so on to 95. Two wet samples are let pass, three aren't.
        for (float part = 0.5f; part < 10; ++part)
          wet += paths.IsPointInInaccessibleArea(way[k - 1] + step * part);
        EXPECT_LT(wet, 3) << wave << " from post " << post.id << " to " << target.x << ", " << target.z;
      }
    }
  }
}

TEST_F(SampleFightsTest, TheSeedAndTheCommandsDecideTheFight) {
  Battle played(SampleFight(10210, 7));
  PlayOut(played);
  const auto replay = [&](uint64_t seed) {
    Battle battle(SampleFight(10210, seed));
    // Each command is given at the tick of the first run, and commands of one tick follow each
    // other without a step between. The remaining ticks come last, so both hashes are taken at the
    // same tick.
    for (const TimedCommand& timed : played.Commands()) {
      while (battle.Ticks() < timed.tick) battle.Step();
      battle.Do(timed.command);
    }
    while (battle.Ticks() < played.Ticks()) battle.Step();
    return battle.Hash();
  };
  EXPECT_EQ(replay(7), played.Hash());
  // Without this, a hash that ignored the seed would pass the check above.
  EXPECT_NE(replay(8), played.Hash());
}

TEST_F(SampleFightsTest, ACostumeHasItsOwnEffectsAndChangesNoFight) {
  LoggedLines log;
  for (const skinTemplateVO& costume : skinTemplateVODataCenter::All()) {
    BattleSetup setup = SampleFight(10210, 7);
    setup.heroes.front() = SampleHero(costume.heroID, 30, setup.heroes.front().xyKey);
    Battle plain(setup);
    PlayOut(plain);
    setup.heroes.front().heroBean->skinId = costume.skinID;
    Battle dressed(setup);
    PlayOut(dressed);
    EXPECT_EQ(dressed.Hash(), plain.Hash()) << costume.skinID;
  }
  EXPECT_EQ(log.Take(), std::vector<std::string>());
}

TEST_F(SampleFightsTest, ARestartKeepsThePlacementAndNothingElse) {
  for (const int32_t ticks : {100, 777, 1500, 100000}) {
    BattleSetup setup = SampleFight(10310, 3);
    Battle restarted(setup);
    PlayOut(restarted, 20);
    // Taken after a short first run, when heroes already stand on posts. The fresh battle gets it
    // through its setup, and a check below makes sure that it isn't empty.
    setup.placement = restarted.World().posts->CurrentPlacement();
    PlayOut(restarted, ticks);
    restarted.Do({.kind = CommandKind::Restart});
    EXPECT_EQ(restarted.World().record->warReportInfo->warReoprtCode, 2);  // the second battle of the run
    Battle fresh(setup);
    EXPECT_GT(fresh.World().posts->HeroNumOnTower(), 0);
    PlayOut(restarted);
    PlayOut(fresh);
    EXPECT_EQ(restarted.Hash(), fresh.Hash()) << ticks;
  }
}

TEST_F(SampleFightsTest, ASteadyFightAllocatesNothing) {
  BattleSetup setup = SampleFight(10310, 1);
  BattleNormalSetVO endless = *BattleNormalSetVODataCenter::GetTemplateVO(setup.waveId, true);
  endless.waveID = setup.waveId = 77001;
  endless.monster = "0,103101,1~0~0,103101,1";
  BattleNormalSetVODataCenter::AddTemplateVO(endless.waveID, endless);
  Battle battle(std::move(setup));
  AutoPlayer player(battle);
  BattleWorld& world = battle.World();
  const auto run = [&](int32_t seconds) {
    for (int32_t left = seconds * kTicksPerSecond; left > 0; --left) {
      // Refilled hearts and healed heroes keep the fight from being lost, and a new monster every
      // 30 ticks keeps it busy.
      world.values.heart = 1000;
      for (ActorAIBase* hero : world.heroList) hero->Cure(hero->IsAlive() ? 10000 : 0);
      if (world.IsFighting() && left % 30 == 0) world.CreateMonster(2008, 1, 0, {}, 0);
      battle.ClearEvents();
      player.Play();
      battle.Step();
    }
  };
  // Ten minutes of warm-up let buffers reach their full size, so the half minute after it is
  // measured in a steady state. Kills must rise in that time, or an idle battle would pass.
  run(600);
  const size_t before = Allocations();
  const int32_t kills = world.enemyKilledNum;
  run(30);
  EXPECT_EQ(Allocations(), before);
  EXPECT_GT(world.enemyKilledNum, kills);
}

}  // namespace
}  // namespace game::battle

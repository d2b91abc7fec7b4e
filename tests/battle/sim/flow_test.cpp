/*
 * Checks the course of a battle around its actors: orders and their refusals, coins and mana,
 * remembered placements, waves, and the ways a battle can end. Orders go in through Do, which
 * answers with a Refusal, and results are read from the world, its record and the list of events.
 * Most tests change wave, walker or setup first and let Open or Fight build the battle from them.
 * Tests that need several waves in one run register each row under a new id and create the battle
 * themselves.
 */
#include "battle/sim/arena.h"
#include "battle/sim/report.h"
#include "battle/sim/wave_spawn.h"
#include "enums/battle.h"
#include "protocol/war.h"
#include "tables/rows/base.h"
#include "tables/rows/waves.h"

namespace game::battle {
namespace {

using FlowTest = ArenaTest;
using enum CommandKind;

TEST_F(FlowTest, EveryRefusedOrderNamesItsReason) {
  setup.lockedPosts = {3};
  wave.startRes = 250;
  const BattleWorld& world = Open();
  // The steps depend on each other through the coins. From 250, the archer costs 100 and his level
  // 60, which leaves 90, too little for the guard's 100. Sending the guard to the archer's own
  // post refunds the 160 first, so 250 - 100 = 150 remain. An order that names no hero means the
  // first one.
  const std::pair<Command, Refusal> steps[] = {
      {{.kind = StartFight}, Refusal::NoHeroOnPosts},
      {{.kind = SendHero, .post = 9}, Refusal::NoSuchPost},
      {{.kind = SendHero, .post = 3}, Refusal::PostLocked},
      {{.kind = SendHero, .post = 1, .hero = -1}, Refusal::NoSuchHero},
      {{.kind = SellHero, .post = 1}, Refusal::PostEmpty},
      {{.kind = SendHero, .post = 1}, Refusal::None},
      {{.kind = SendHero, .post = 2}, Refusal::HeroOnPost},
      {{.kind = LevelUpHero, .post = 1}, Refusal::None},
      {{.kind = LevelUpHero, .post = 1}, Refusal::AlreadyLevelledUp},
      {{.kind = SendHero, .post = 2, .hero = 1}, Refusal::NotEnoughRes},
      {{.kind = SendHero, .post = 1, .hero = 1}, Refusal::None},  // paid from the refund
      {{.kind = CastSkill, .post = 1}, Refusal::NoSkill},
      {{.kind = StartFight}, Refusal::None},
      {{.kind = StartFight}, Refusal::NotBegun},
      {{.kind = SendHero, .post = 2}, Refusal::NotBegun}};
  for (const auto& step : steps) EXPECT_EQ(Do(step.first), step.second) << "step " << &step - steps;
  EXPECT_EQ(world.values.heroRes, 150);
  EXPECT_EQ(Count(EventKind::FightCalled), 1);
  // All steps but the four that expect None.
  EXPECT_EQ(Count(EventKind::Refused), 11);
}

TEST_F(FlowTest, ARecallInTheFightRefundsAShareAndKeepsTheHeroWaiting) {
  const BattleWorld& world = Fight();
  EXPECT_EQ(Send(kArcher, 1).actorInfo.attack, 40);
  Do({.kind = LevelUpHero, .post = 1});
  EXPECT_EQ(world.heroList[0]->actorInfo.attack, 60);
  Send(kGuard, 2);
  EXPECT_EQ(Do({.kind = SendHero, .post = 3, .hero = 2}), Refusal::HeroLimit);
  Do({.kind = SellHero, .post = 1});
  // Of the 300 coins, 100 and 60 went into the archer and 100 into the guard, which leaves 40. The
  // refund in a fight is a share of the 160 spent on him.
  EXPECT_NEAR(world.values.heroRes, 40 + 160 * world.constants.battleSellPercent / 10000, 2);
  EXPECT_EQ(Do({.kind = SendHero, .post = 1}), Refusal::HeroCoolingDown);
  Run(TicksOfMilliseconds(world.constants.pveherocd));
  // Back at 40, so the level bought before the recall is lost.
  EXPECT_EQ(Send(kArcher, 3).actorInfo.attack, 40);
  // The archer's second stay goes on in his first entry, which now names the new post; a third
  // entry would count him twice.
  EXPECT_EQ(world.record->warReportHero.size(), 2u);
  EXPECT_EQ(world.record->warReportHero[0]->towerIndex, 3);
}

TEST_F(FlowTest, AHeroWhomTheLevelSendsIsNoneOfThePlayersAndTakesNoCoins) {
  // The copy becomes hero 3 of the setup. He comes already levelled up, costs nothing and refunds
  // nothing, and does not count as one of the heroes without whom a fight cannot start.
  setup.heroes.push_back(setup.heroes[kArcher]);
  setup.heroes.back().roleKey = 0;
  setup.heroes.back().scripted = true;
  const BattleWorld& world = Open();
  ASSERT_EQ(Do({.kind = AutoSendHero, .post = 1, .hero = 3}), Refusal::None);
  EXPECT_TRUE(world.heroList[0]->As<HeroAI>()->isLevelUp);
  EXPECT_EQ(world.values.heroRes, 300);
  EXPECT_EQ(world.posts->HeroNumOnTower(), 0);
  EXPECT_EQ(Do({.kind = StartFight}), Refusal::NoHeroOnPosts);
  Do({.kind = SellHero, .post = 1});
  EXPECT_EQ(world.values.heroRes, 300);
}

TEST_F(FlowTest, ABorrowedHeroStandsOnOnePostOnly) {
  setup.heroes[kArcher].isBorrowed = true;
  // With a key of 0 he must still be recognised as standing on a post already.
  setup.heroes[kArcher].xyKey = 0;
  Open();
  Send(kArcher, 1);
  EXPECT_EQ(Do({.kind = SendHero, .post = 2, .hero = kArcher}), Refusal::HeroOnPost);
}

TEST_F(FlowTest, ABorrowedHeroLeavesNoHoleInTheRememberedPlacement) {
  setup.heroes.push_back(setup.heroes[kArcher]);
  setup.heroes.back().isBorrowed = true;
  setup.heroes.back().xyKey = 0;
  setup.placement = {{77012, 1}};
  const LevelTowerHero& posts = *Open().posts;
  // The guest takes the post on which the remembered guard was placed by Open. Sending him away
  // again must leave the guard's entry as it was.
  Send(3, 1);
  Do({.kind = SellHero, .post = 1});
  EXPECT_EQ(posts.CurrentPlacement(), (std::vector<Placement>{{77012, 1}}));
  Send(kGuard, 2);
  EXPECT_EQ(posts.CurrentPlacement(), (std::vector<Placement>{{77012, 2}})) << "where he went instead";
}

TEST_F(FlowTest, WhoeverMakesRoomForAGuestIsThereAgainInTheNextStage) {
  constexpr int32_t kThird = 2, kGuest = 3;
  setup.heroes.push_back(setup.heroes[kArcher]);
  setup.heroes.back().isBorrowed = true;
  setup.heroes.back().xyKey = 0;
  const Command archer_leaves{.kind = SellHero, .post = 1}, guard_leaves{.kind = SellHero, .post = 2};
  const auto sends = [](int32_t hero, int32_t post) {
    return Command{.kind = SendHero, .post = post, .hero = hero};
  };
  // The team holds two, so a guest needs somebody to step back, and that hero stays remembered. If
  // several have left, it is the one whose post the guest takes. If that hero has been replaced
  // already or stands elsewhere, as in the third and fifth cases, it is the other who left.
  // Whoever left without being needed for the guest is forgotten, like the guard in the second
  // case.
  struct {
    std::string_view what;
    std::vector<Command> orders;
    std::vector<Placement> remembered;
  } const cases[] = {{"his place in the team", {archer_leaves, sends(kGuest, 3)}, {{77012, 2}, {77011, 1}}},
                     {"his post", {archer_leaves, guard_leaves, sends(kGuest, 1)}, {{77011, 1}}},
                     {"after he was replaced himself",
                      {archer_leaves, sends(kThird, 3), guard_leaves, sends(kGuest, 1)},
                      {{77013, 3}, {77012, 2}}},
                     {"beside somebody new on the other's post",
                      {archer_leaves, guard_leaves, sends(kThird, 1), sends(kGuest, 2)},
                      {{77013, 1}, {77012, 2}}},
                     {"after a change of posts",
                      {archer_leaves, guard_leaves, sends(kArcher, 3), sends(kGuest, 1)},
                      {{77011, 3}, {77012, 2}}}};
  setup.placement = {{77011, 1}, {77012, 2}};
  for (const auto& test : cases) {
    // A new battle from the same placement, so no case sees the orders of the one before.
    Open();
    for (const Command& order : test.orders) EXPECT_EQ(Do(order), Refusal::None) << test.what;
    EXPECT_EQ(battle->World().posts->CurrentPlacement(), test.remembered) << test.what;
  }
}

TEST_F(FlowTest, TheRememberedPlacementLosesStrangersAndWhoeverExceedsTheLimit) {
  wave.heroCountLimit = 1;
  // Hero 5 is not in the team. Of the other two the limit leaves the guard on post 2, although the
  // hero on post 3 is listed first.
  setup.placement = {{77013, 3}, {77012, 2}, {5, 1}};
  const LevelTowerHero& posts = *Open().posts;
  EXPECT_EQ(posts.CurrentPlacement(), (std::vector<Placement>{{77012, 2}}));
  EXPECT_EQ(posts.HeroNumOnTower(), 1);
}

TEST_F(FlowTest, CoinsAreRefusedAtTheirBoundsAndManaIsClipped) {
  BattleWorld& world = Open();
  world.values.heroResMax = 305;
  // From 300 coins, 10 more would pass the maximum of 305 and 301 less would fall below zero.
  // Neither may change anything, since the next line needs exactly 5 to fit.
  EXPECT_FALSE(world.ChangeRes(10) || world.ChangeRes(-301));
  EXPECT_TRUE(world.ChangeRes(5));
  // The largest possible gain must end at the cap, not overflow; the wave's manaCap of 10 stands
  // for 100000 here.
  world.ChangeMana(INT32_MAX);
  EXPECT_EQ(world.values.curMana, 100000);
  world.ChangeMana(-200000);
  EXPECT_EQ(world.values.curMana, 0);
}

TEST_F(FlowTest, CallingAWaveEarlyPaysForTheSkippedTime) {
  wave.monster = "0,77003,1~9000~0,77003,1~3000";  // two waves, 9 s apart
  const BattleWorld& world = Fight();
  EXPECT_EQ(Do({.kind = CallNextWave}), Refusal::NoWaveWaiting);
  Run(2 + 10);  // ten ticks of the pause, or 330 ms
  const int32_t before = world.values.heroRes;
  EXPECT_EQ(Do({.kind = CallNextWave}), Refusal::None);
  // The payment is for the 8670 ms that were still to wait, at a rate per second.
  EXPECT_EQ(world.values.heroRes - before, (9000 - 330) * world.constants.nextWaveReward / 1000);
  EXPECT_EQ(world.waveSpawn->WaveIndex(), 2);
  EXPECT_EQ(world.waveSpawn->WaveCount(), 2);
}

TEST_F(FlowTest, AnEmptyFieldIsNoVictoryWhileTheLastMonsterIsQueued) {
  wave.monster = "0,77003,1";
  const BattleWorld& world = Fight();
  RunToEnd();
  // The monster reaches the end and takes one heart of ten, and the battle is still won, with the
  // hearts left as its ep. Had the empty field counted before it appeared, all ten would remain.
  EXPECT_EQ(world.values.heart, 9);
  EXPECT_TRUE(world.outcome.isWin);
  EXPECT_EQ(world.record->ep, 9);
}

TEST_F(FlowTest, AWaveEndsThoughItsLastMonsterHasNoRow) {
  wave.monster = "0,77003,1";
  group.monster1 = "0,404";
  Fight();
  // The assertion inside RunToEnd is the whole test: a monster that cannot be created must not
  // keep the wave open.
  RunToEnd();
}

TEST_F(FlowTest, WhatCouldNeverEndIsRefusedAtTheStart) {
  BattleSetup no_road = setup, no_posts = setup, no_end = setup, no_wave = setup;
  // A wave of the sample game, so that the only thing wrong with each copy is the part taken out
  // below.
  no_road.waveId = no_posts.waveId = no_end.waveId = 10101;
  no_road.level.paths.clear();
  no_posts.level.posts.clear();
  no_end.level.endPoints.clear();
  no_wave.waveId = 404;
  // The first group has no row. One valid group after it does not save the wave.
  wave.monster = "0,404,1~0,77003,1";
  EXPECT_THROW(Open(), GameError);
  for (const BattleSetup& lacking : {no_road, no_posts, no_end}) EXPECT_THROW(Battle{lacking}, GameError);
  EXPECT_THROW(Battle{no_wave}, GameError);
  EXPECT_THROW(ReadLevel(R"({"paths": [{"id": 1}]})"), GameError);
}

TEST_F(FlowTest, AWaveNeedsMonstersOrAnotherEnd) {
  // Registers the group and the walker, which the waves below refer to.
  Open();
  const auto plays = [&](std::string_view monsters, BattleXtreme kind, int32_t milliseconds) {
    wave.waveID = ++setup.waveId;
    wave.monster = monsters;
    wave.isXtreme = static_cast<int32_t>(kind);
    wave.time = milliseconds;
    BattleNormalSetVODataCenter::AddTemplateVO(wave.waveID, wave);
    try {
      // The constructor is what refuses a wave. An empty one is accepted if a time limit can end
      // it, and a box wave needs its marks even if it has monsters.
      battle.emplace(setup);
      return true;
    } catch (const GameError&) {
      return false;
    }
  };
  EXPECT_FALSE(plays("", BattleXtreme::NORMAL, 0));
  EXPECT_TRUE(plays("", BattleXtreme::NORMAL, 3000));
  EXPECT_FALSE(plays("0,77003,1", BattleXtreme::BOX, 0)) << "without box marks";
}

TEST_F(FlowTest, OnlyTheFirstEndOfATickCounts) {
  // Each of the two monsters could take all ten hearts, and both arrive in the same tick. The
  // first one ends the battle, so the second must not hurt the end point again, nor may a later
  // call turn the defeat into a victory.
  walker.damage = 10;
  BattleWorld& world = Fight();
  Spawn(1790);
  Spawn(1790);
  RunToEnd();
  world.WinLose(true);
  EXPECT_EQ(Count(EventKind::BattleEnded), 1);
  EXPECT_EQ(Count(EventKind::EndPointHurt), 1);
  EXPECT_FALSE(world.outcome.isWin);
}

TEST_F(FlowTest, TheTimeLimitWinsDailyBattlesAndLosesOthers) {
  wave.time = 3000;
  // Needed for the rows of the group and the walker. The battles of the loop are created by hand
  // under new wave ids, and Fight then continues those instead of opening another.
  Open();
  for (const auto mode : {EBattleGameMode::NORMAL, EBattleGameMode::DAILY_SILVER}) {
    wave.waveID = ++setup.waveId;
    wave.gameMode = static_cast<int32_t>(mode);
    BattleNormalSetVODataCenter::AddTemplateVO(wave.waveID, wave);
    battle.emplace(setup);
    const BattleWorld& world = Fight();
    RunToEnd();
    const bool daily = mode == EBattleGameMode::DAILY_SILVER;
    EXPECT_NEAR(world.BattleTime(), 3, 0.05);
    EXPECT_EQ(world.outcome.isWin, daily);
    EXPECT_EQ(world.outcome.report,
              daily ? BattleOutcome::Report::DailyEnd : BattleOutcome::Report::WarReport);
  }
}

TEST_F(FlowTest, ABossWinsTheBattleByDyingButNotByEscaping) {
  walker.boss = wave.isBossToWin = 1;
  const BattleWorld& world = Fight();
  // 210 from the end, which takes just over two seconds. The boss leaves the field and costs a
  // heart, but only the death of the next one wins.
  Spawn(1790);
  Run(3 * kTicksPerSecond);
  EXPECT_EQ(world.values.heart, 9);
  EXPECT_FALSE(battle->IsOver());
  Spawn(100).Hurt(nullptr, 100);
  RunToEnd();
  EXPECT_TRUE(world.outcome.isWin);
  EXPECT_EQ(Count(EventKind::SlowMotion), 2);
}

TEST_F(FlowTest, AnEscapedDailyBossIsReportedWithTheHitPointsItKept) {
  walker.boss = 1;
  wave.gameMode = static_cast<int32_t>(EBattleGameMode::DAILY_BOSS);
  wave.time = 5000;
  const BattleWorld& world = Fight();
  Spawn(1790).Hurt(nullptr, 25);
  RunToEnd();
  EXPECT_TRUE(world.monsterList.empty());
  // 75 of 100 hit points, in ten-thousandths.
  EXPECT_EQ(world.outcome.dailyValue, 7500);
}

TEST_F(FlowTest, AScreenEffectFreezesNewcomersTooAndEndsWithItsCaster) {
  BattleWorld& world = Fight();
  // The monster below is spawned after the effect has begun and must stand still all the same; the
  // battle's counter stands still with it.
  world.CastSkillScreenEffects(Send(kArcher, 1), true);
  const MonsterAI& monster = Spawn(100);
  const Vec3 start = monster.position;
  Run(10);
  EXPECT_EQ(monster.position, start);
  EXPECT_EQ(world.battleCounter, 0);
  // Without its caster nobody would end the effect, so selling him has to release the field.
  Do({.kind = SellHero, .post = 1});
  Run(10);
  EXPECT_GT(monster.position.x, start.x);
}

TEST_F(FlowTest, AnEscortWinsAtTheEndOfItsPathAndCallsWavesOnTheWay) {
  wave.gameMode = static_cast<int32_t>(EBattleGameMode::NPC);
  setup.level.npc = LevelMark{kWalker, {}, 90, 1};
  // The arena's wave holds its monster back until called. That one monster appeared shows that the
  // escort passed the mark halfway along the road.
  setup.level.triggerMarks = {{1000, 0, 0}};
  const BattleWorld& world = Fight();
  RunToEnd();
  EXPECT_EQ(world.enemySpawnedNum, 1);
  EXPECT_TRUE(world.outcome.isWin);
  EXPECT_EQ(world.record->ep, 10000);
}

TEST_F(FlowTest, TheFightIsLostWithTheEscort) {
  wave.gameMode = static_cast<int32_t>(EBattleGameMode::NPC);
  setup.level.npc = LevelMark{kWalker, {}};
  // Far more than the escort's 100 hit points, so it dies before its path matters.
  Fight().npcAI->Hurt(nullptr, 1e9f);
  RunToEnd();
  EXPECT_FALSE(battle->World().outcome.isWin);
  EXPECT_EQ(battle->World().record->ep, 0);
}

TEST_F(FlowTest, TappedBoxesScoreUpToTheGoalAndOthersVanish) {
  BattleBoxVO boxes{};
  boxes.interval1 = boxes.interval2 = 1000;  // without weights, all are golden chests, worth 5 for 4.5 s
  BattleBoxVODataCenter::AddTemplateVO(kWave, boxes);
  wave.isXtreme = static_cast<int32_t>(BattleXtreme::BOX);
  wave.npcLv = 8;
  setup.level.boxMarks = {{300, 0, 200}};
  const BattleWorld& world = Fight();
  Run(2 * kTicksPerSecond + 5);
  ASSERT_EQ(world.objectList.size(), 1u);
  // Keeps the id of a box that nobody taps. It vanishes after its 4.5 seconds, and an order that
  // still names it has to be refused.
  const Command late{.kind = ClickActor, .actor = world.objectList[0]->Id()};
  // The first four seconds let the untapped box expire; the bound on the tick stops the loop if
  // the goal is never reached.
  for (Run(4 * kTicksPerSecond); !battle->IsOver() && world.tick < 600;) {
    Run(kTicksPerSecond + 5);
    if (!world.objectList.empty()) Do({.kind = ClickActor, .actor = world.objectList[0]->Id()});
  }
  EXPECT_EQ(Count(EventKind::BoxObtained), 2);
  // Two chests of 5 make 10, cut to the goal of 8.
  EXPECT_EQ(world.record->ep, 8);
  EXPECT_NE(Do(late), Refusal::None);
}

TEST_F(FlowTest, AnInteractiveObjectCoolsDownAndIsSpent) {
  SceneInteractiveTemplateVO trap{};
  trap.sceneID = 77020;
  trap.BeginIsAbled = trap.triggerType = 1;
  trap.triggerTimes = 2;
  trap.cooldown = 1000;
  SceneInteractiveTemplateVODataCenter::AddTemplateVO(trap.sceneID, trap);
  setup.level.interactives = {{trap.sceneID, {}}};
  const Command tap{.kind = ClickActor, .actor = Fight().objectList[0]->Id()};
  // Taps come 20 ticks apart and the cooldown lasts about 30. The second and fourth tap are too
  // early and the third is in time. The fifth comes 40 ticks after the last use, so it can only
  // fail because both uses are spent.
  for (const Refusal expected :
       {Refusal::None, Refusal::NotReady, Refusal::None, Refusal::NotReady, Refusal::NotReady}) {
    EXPECT_EQ(Do(tap), expected);
    Run(20);
  }
}

TEST(WaveRecordTest, LifeTimesAreAveragedWithoutOverflow) {
  WaveRecord record(1, 1, 1, 1);
  const auto died = record.GetMonster(1), unborn = record.GetMonster(2);
  died->monsterCount = 4;
  for (const float seconds : {2000.0f, 5000.0f, 1000.0f}) record.ReportLifeTime(*died, seconds);
  record.BattleEnd(12.34f, -3, 7);
  // Times are kept in tenths of a second and each is cut to 3000 seconds. The sum of 20000 + 30000
  // + 10000 is divided by the four monsters counted, not by the three reported, which gives 15000.
  EXPECT_EQ(std::tuple(died->ta, died->tl, died->ts), std::tuple(15000, 30000, 10000));
  // No life of this monster was reported, so its shortest one has to read 0.
  EXPECT_EQ(unborn->ts, 0);
  EXPECT_EQ(record.warReportInfo->battleTime, 123);
  // The negative value given to BattleEnd is raised to 0.
  EXPECT_EQ(record.ep, 0);
}

}  // namespace
}  // namespace game::battle

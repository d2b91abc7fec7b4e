/*
 * Plays small fights in the arena and checks how single actors hit, move, die, change sides and
 * are summoned. A test first changes the walker's row or the setup, since Open hands both to the
 * battle, then sends heroes, spawns monsters at a distance along the road and runs a number of
 * ticks. Expected values follow from the arena's figures, such as an attack of 40, 500 hit points
 * for a hero and a walker's speed of 100 a second.
 */
#include "battle/sim/actor_lookups.h"
#include "battle/sim/actors/summon.h"
#include "battle/sim/arena.h"
#include "battle/sim/report.h"
#include "battle/sim/skills/skill_enums.h"
#include "protocol/war.h"
#include "tables/rows/base.h"
#include "tables/rows/skills.h"

namespace game::battle {
namespace {

using ActorsTest = ArenaTest;

// Real damage less its avoidance is added to the attack, the sum is at least 1, and the crit
// multiplies that sum. "real damage" gives 40 + 15 - 5 = 50. "crit" gives (40 + 10) doubled, or
// 100; with the crit taken first it would be 90.
TEST_F(ActorsTest, ANormalHitAppliesRealDamageThenTheCrit) {
  struct Case {
    const char* name;
    int32_t attack, realDamage, realAvoid;
    bool sureCrit;
    int32_t dealt;
  };
  const Case cases[] = {{"plain", 40, 0, 0, false, 40},
                        {"real damage", 40, 15, 5, false, 50},
                        {"at least 1", 40, 0, 90, false, 1},
                        {"crit", 40, 10, 0, true, 100},
                        {"beyond 32 bits", INT32_MAX, 0, 0, true, INT32_MAX}};
  Fight();
  HeroAI& hero = Send(kArcher, 1);
  for (const Case& c : cases) {
    MonsterAI& monster = Spawn(100);
    hero.actorInfo.attack = c.attack;
    hero.actorInfo.realDamage = c.realDamage;
    hero.actorInfo.critDamage = 10001;
    hero.MakeNextHitCritical(c.sureCrit);
    monster.actorInfo.realAvoid = c.realAvoid;
    EXPECT_EQ(monster.CalculateAttackDamage(hero, 0), c.dealt) << c.name;
    EXPECT_EQ(monster.actorInfo.curHp, std::max(100 - c.dealt, 0)) << c.name;
  }
  // The five hits together exceed 32 bits, so the total has to stop at the largest value instead
  // of wrapping round.
  EXPECT_EQ(hero.report->hitTotal, INT32_MAX);
  EXPECT_EQ(hero.report->critCount, 2);
}

// The dodge of 3500 less the hero's hit of 500 leaves 3000 in 10000, hence 300 of 1000 blows. The
// remaining 700 are blocked at the capped chance, and a block lets 10 of the 40 through. Each blow
// must be counted once, as a dodge, a block or a crit, so a critical block would push the sum
// above 1000.
TEST_F(ActorsTest, LuckKeepsDodgesAndBlocksAtTheirChanceAndABlockIsNeverCritical) {
  walker.hp = 1'000'000;
  walker.dodge = 3500;
  walker.block = 9999;  // above the cap
  walker.blockValue = 2501;
  const BattleWorld& world = Fight();
  HeroAI& hero = Send(kArcher, 1);
  hero.actorInfo.hit = 500;
  MonsterAI& monster = Spawn(100);
  for (int i = 0; i < 1000; ++i) {
    hero.MakeNextHitCritical(true);
    const int32_t dealt = monster.CalculateAttackDamage(hero, 0);
    EXPECT_TRUE(dealt == 0 || dealt == 10 || dealt == 40) << dealt;
  }
  const WarReportActor& taken = *monster.report;
  EXPECT_NEAR(taken.dodgeCount, 300, 2);
  EXPECT_NEAR(taken.parryCount, 700 * world.constants.parryChance / 10000, 4);
  EXPECT_EQ(taken.dodgeCount + taken.parryCount + taken.beCritCount, 1000);
}

TEST_F(ActorsTest, ARangedHeroShootsTheForemostMonsterOnceEveryAttackInterval) {
  walker.moveSpeed = 0;
  walker.hp = 10000;
  Fight();
  // This one and the next are equally far from the post at 500, so nearness cannot decide between
  // them; the one further along the road has to win.
  Spawn(400);
  MonsterAI& foremost = Spawn(600);
  Spawn(900);  // out of range
  HeroAI& hero = Send(kArcher, 1);
  Run(10 * kTicksPerSecond);
  EXPECT_EQ(hero.attackTarget(), &foremost);
  EXPECT_EQ(foremost.actorInfo.curHp, 10000 - 10 * 40);
}

TEST_F(ActorsTest, AttacksFollowEachOtherAtTheirInterval) {
  walker.moveSpeed = 0;
  walker.hp = 10000;
  for (const int32_t interval : {1000, 1300, 1500, 2000}) {
    setup.heroes[kArcher].heroBean->attackSpeed = interval;
    Open();
    Send(kArcher, 1);
    Fight();
    // Waiting for the first hit removes the hero's start from the measurement. Ten more intervals
    // then bring ten more hits, 11 * 40 = 440 in all. An interval that ran even one tick long
    // would add up to ten ticks and cost the last hit.
    const MonsterAI& monster = Spawn(500);
    while (monster.actorInfo.curHp == 10000) Run(1);
    Run(10 * interval * kTicksPerSecond / 1000);
    EXPECT_EQ(monster.actorInfo.curHp, 10000 - 11 * 40) << interval;
  }
}

TEST_F(ActorsTest, AMeleeHeroHoldsAsManyMonstersAsItsTaunt) {
  walker.target = ActorAIBase::TargetBoth;
  walker.hp = 10000;
  Open();
  HeroAI& guard = Send(kGuard, 2);
  Send(kArcher, 1);
  const BattleWorld& world = Fight();
  // The guard's taunt of 2 stops two of the three. The third walks on to the end point within the
  // 25 seconds and takes one of the ten hearts.
  for (const float distance : {100.0f, 150.0f, 200.0f}) Spawn(distance);
  Run(25 * kTicksPerSecond);
  EXPECT_EQ(guard.tauntCount, 2);
  EXPECT_EQ(world.values.heart, 9);
  EXPECT_EQ(world.posts->Heroes()[kArcher].actor->actorInfo.curHp, 500);  // off the road
}

TEST_F(ActorsTest, AMonsterOutOfAMeleeHerosReachComesBackOntoTheRoad) {
  walker.target = ActorAIBase::TargetBoth;
  walker.hp = 10000;
  Open();
  HeroAI& guard = Send(kGuard, 1);
  Fight();
  MonsterAI& monster = Spawn(560);
  // About 108 away from the guard at (500, 0), and so beyond its range of 60. The monster has to
  // come closer by itself, and heading for the stale step at z = 900 would show at once as a
  // growing z.
  monster.position = {560, 0, 90};
  monster.nextStepPos = {560, 0, 900};  // of an earlier fight
  monster.SetAttackTarget(guard);
  monster.ChangeState(ActorStatus::Attack);
  for (int i = 0; i < 3 * kTicksPerSecond; ++i) {
    Run(1);
    ASSERT_LE(monster.position.z, 90) << i;
  }
  EXPECT_LT(monster.actorInfo.curHp, 10000);
}

TEST_F(ActorsTest, AHeroAwaitsAMonsterThatWasKnockedUpOnTheGround) {
  walker.hp = 10000;
  Open();
  const HeroAI& guard = Send(kGuard, 1);
  Fight();
  Run(2 * kTicksPerSecond);
  MonsterAI& monster = Spawn(660);
  // The monster hangs in the air while it is within the guard's warning distance of 170. The guard
  // may walk out towards it, but must not take over its height.
  monster.BeKnockOff({660, 300, 0}, 1);
  Run(15);
  EXPECT_GT(monster.position.y, 0);
  EXPECT_GT(guard.position.x, 510);
  EXPECT_EQ(guard.position.y, 0);
}

TEST_F(ActorsTest, AHeroReturnsToItsPlaceAfterAPush) {
  Open();
  HeroAI& guard = Send(kGuard, 1);
  HeroAI& archer = Send(kArcher, 2);
  Fight();
  // Gives both heroes time to stand still, because the position read below is the one they must
  // come back to.
  Run(2 * kTicksPerSecond);
  for (HeroAI* hero : {&guard, &archer}) {
    const Vec3 place = hero->position;
    hero->BeRepel({1, 0, 0}, 100);
    Run(4);
    EXPECT_NEAR(Distance(hero->position, place), 100, 1);
    Run(2 * kTicksPerSecond);
    EXPECT_NEAR(Distance(hero->position, place), 0, 1);
  }
}

TEST_F(ActorsTest, AMoveOrderBringsAKnockedUpHeroDown) {
  Open();
  HeroAI& guard = Send(kGuard, 1);
  Fight();
  Run(2 * kTicksPerSecond);
  // Still in the air after five ticks, as checked next, so it is the order that puts the guard on
  // the ground.
  guard.BeKnockOff({500, 300, 0}, 1);
  Run(5);
  EXPECT_GT(guard.position.y, 0);
  EXPECT_EQ(Do({.kind = CommandKind::MoveGuard, .post = 1, .point = {600, 0, 0}}), Refusal::None);
  Run(5);
  EXPECT_EQ(guard.position.y, 0);
}

TEST_F(ActorsTest, AFallenHeroFreesItsAttackersAndItsPostAndCannotReturn) {
  walker.target = ActorAIBase::TargetBoth;
  walker.hp = walker.attack = 10000;
  Open();
  // An ActorRef turns false when the life it points to ends, which a plain reference could not
  // show.
  const ActorRef guard = Send(kGuard, 1);
  const BattleWorld& world = Fight();
  const MonsterAI& monster = Spawn(300);
  Run(10 * kTicksPerSecond);
  EXPECT_FALSE(guard);
  EXPECT_TRUE(monster.IsMoving());
  EXPECT_EQ(world.record->HeroDiedNum(), 1);
  EXPECT_EQ(Do({.kind = CommandKind::SendHero, .post = 1, .hero = kGuard}), Refusal::HeroDead);
  // Send itself expects the order to be accepted, and that is the check that the post is free
  // again.
  Send(kArcher, 1);
}

// The coins start at 300, so one payment of 1000 makes the quotient 1 and a second one would make
// it 2. Killing the monster twice must not pay twice, and nothing may arrive before the last tick
// of the balls' flight.
TEST_F(ActorsTest, AKillPaysOnceWhenItsBallsLand) {
  walker.killRes = 1000;
  walker.killMana = 20000;
  const BattleWorld& world = Fight();
  MonsterAI& monster = Spawn(100);
  monster.Hurt(nullptr, 100);
  monster.ChangeState(ActorStatus::Die);  // as after a skill cast at death
  Run(kBallTicks - 1);
  EXPECT_LT(world.values.heroRes, 1000);
  Run(1);
  EXPECT_EQ(world.values.heroRes / 1000, 1);
  Run(3 * kTicksPerSecond);
  EXPECT_EQ(world.values.heroRes / 1000, 1);
  EXPECT_EQ(world.values.curMana, 20000);
}

// The second monster sits at the same address as the first, so whatever is not reset would show in
// it: the long dizziness, the lost hit points, or a reference to the old life that comes true
// again.
TEST_F(ActorsTest, APooledMonsterIsANewLife) {
  Fight();
  MonsterAI& first = Spawn(100);
  const ActorRef old_life = first;
  first.BeDizziness(60);
  first.Hurt(nullptr, 100);
  first.BeRepel({1, 0, 0}, 50);  // must not wake the dead
  first.ChangeState(ActorStatus::Reborn);
  Run(2 * kTicksPerSecond);
  MonsterAI& second = Spawn(100);
  EXPECT_EQ(&second, &first);
  EXPECT_FALSE(old_life);
  EXPECT_FALSE(second.CannotMove());
  EXPECT_EQ(second.actorInfo.curHp, 100);
}

TEST_F(ActorsTest, ATemptedMonsterChangesSidesAndWalksOnAfterwards) {
  const BattleWorld& world = Fight();
  MonsterAI& monster = Spawn(450);
  const HeroAI& hero = Send(kArcher, 1);
  Run(2);
  // Tempting moves the monster from monsterList to heroList, so the archer must let go of its
  // target. BeTempted(0) ends the spell early, after which heroList holds the archer alone.
  monster.BeTempted(5);
  EXPECT_EQ(hero.attackTarget(), nullptr);
  EXPECT_TRUE(world.monsterList.empty());
  EXPECT_EQ(monster.curState, ActorStatus::Idle);
  monster.BeTempted(0);
  EXPECT_EQ(world.heroList.size(), 1u);
  EXPECT_TRUE(monster.IsMoving());
}

TEST_F(ActorsTest, ATemptedHeroOrNpcFightsFromWhereItStands) {
  setup.level.npc = LevelMark{kWalker, {900, 0, 0}};
  const BattleWorld& world = Open();
  const HeroAI& guard = Send(kGuard, 1);
  HeroAI& archer = Send(kArcher, 2);
  Fight();
  archer.position = archer.towerPos = guard.towerPos;  // off the road, out of the guard's reach
  archer.BeTempted(5);
  world.npcAI->BeTempted(5);
  Run(3 * kTicksPerSecond);
  EXPECT_LT(guard.actorInfo.curHp, 500);
  // A tempted escort has changed sides but is not dead, so the battle must not end over it.
  EXPECT_TRUE(world.IsFighting());
}

TEST_F(ActorsTest, AMonsterCannotBeTargetedInAPortalAndComesOutAtItsEnd) {
  // From 190 the monster reaches the entrance at 200 in a tenth of a second. It is hidden after 15
  // ticks, and after 40 it has come out at 1200 and walked on a little.
  setup.level.paths[0].portal = LevelPortal{200, 1200, 1, PortalType::Invisible};
  Fight();
  const MonsterAI& monster = Spawn(190);
  Run(15);
  EXPECT_FALSE(monster.IsAvailable());
  Run(25);
  EXPECT_TRUE(monster.IsAvailable());
  EXPECT_NEAR(monster.position.x, 1220, 30);
}

TEST_F(ActorsTest, ASummonTakesItsShareAndAShadowGoesWithItsSummoner) {
  BattleWorld& world = Fight();
  HeroAI& hero = Send(kArcher, 1);
  SkillEffectTemplateVO stage{};
  stage.attribute = kWalker;
  stage.duration = 4000;
  stage.percentValue = 5001;
  stage.percentValue2 = 20001;
  // Both kinds share one stage, whose 5001 and 20001 count in ten-thousandths: 500 * 0.5001 is 250
  // in whole points. They join heroList behind the archer, hence the indices 1 and 2.
  for (const auto type : {SkillEffectPoint::Summon, SkillEffectPoint::SummonShadow}) {
    stage.type = static_cast<int32_t>(type);
    world.Summon(stage, {500, 0, 0}, hero);
  }
  const ActorRef summon = world.heroList[1], shadow = world.heroList[2];
  EXPECT_EQ(GetHeroById(world, kWalker)->Id(), summon->Id());
  EXPECT_FALSE(GetEnemyById(world, kWalker));
  EXPECT_EQ(summon->actorInfo.maxHp, 350);  // its own 100, and half of the hero's 500
  EXPECT_EQ(summon->actorInfo.attack, 40);  // twice the half of the hero's
  // Selling the summoner takes the shadow away at once, while the summon lives out its 4000 ms:
  // still there after two seconds, gone after six.
  Do({.kind = CommandKind::SellHero, .post = 1});
  Run(2 * kTicksPerSecond);
  EXPECT_TRUE(summon && !shadow);
  Run(4 * kTicksPerSecond);
  EXPECT_TRUE(world.heroList.empty());
}

TEST_F(ActorsTest, AGuardPositionIsPulledIntoReachOrRefusedWithItsReason) {
  Open();
  const HeroAI& guard = Send(kGuard, 1);
  Send(kArcher, 2);
  const auto move = [&](int32_t post, float x, float z) {
    return Do({.kind = CommandKind::MoveGuard, .post = post, .point = {x, 0, z}});
  };
  EXPECT_EQ(move(2, 1000, 0), Refusal::NotMelee);
  // The guard may stand 220 from its post. 900 is too far to be corrected, (500, 200) is near
  // enough but off the road, and 750 is slightly too far and gets pulled back to 220.
  EXPECT_EQ(move(1, 900, 0), Refusal::OutOfReach);
  EXPECT_EQ(move(1, 500, 200), Refusal::NoPath);
  EXPECT_EQ(move(1, 750, 0), Refusal::None);
  Run(3 * kTicksPerSecond);
  EXPECT_NEAR(Distance(guard.position, guard.towerPos), 220, 1);
}

}  // namespace
}  // namespace game::battle

#include <fstream>
#include <map>
#include <regex>
#include <set>

#include "battle/sim/mechanics/fixture.h"
#include "support/folders.h"
#include "support/log.h"

namespace game::battle {
namespace {

using SkillsTest = MechanicsTest;
using Condition = SkillTriggerConditions;

TEST_F(SkillsTest, AreasReachWhatTheyCover) {
  const struct {
    SkillTargetTemplateVO area;
    Vec2 inside, outside;  // x and z; the hero stands at (500, 0) and aims at (800, 0)
  } cases[] = {
      {{.castRange = +Shape::Circle, .castCenter = +Center::mine, .castRadius = 100}, {400, 0}, {601, 0}},
      {{.castRange = +Shape::Circle, .castCenter = +Center::worldPoint, .castRadius = 100},
       {800, 100},
       {600, 0}},
      {{.castRange = +Shape::Sector, .castCenter = +Center::mine, .castRadius = 200, .castAngle = 90},
       {600, 95},
       {600, 105}},
      {{.castRange = +Shape::Sector, .castCenter = +Center::mine, .castRadius = 200, .castAngle = 90},
       {500, 0},
       {450, 0}},
      {{.castRange = +Shape::Rectangle, .castCenter = +Center::mine, .castRadius = 200, .castAngle = 100},
       {699, 49},
       {600, 51}},
      {{.castRange = +Shape::Rectangle, .castCenter = +Center::mine, .castRadius = 200, .castAngle = 100},
       {501, 0},
       {500, 0}},
      {{.castRange = +Shape::ThroughScreen, .castCenter = +Center::worldPoint, .castRadius = 100},
       {100, 50},
       {800, 51}},
      {{.castRange = +Shape::FullScreen, .castCenter = +Center::worldPoint}, {100, 490}, {100, 510}},
      {{.castRange = +Shape::RangeX, .castCenter = +Center::worldPoint, .castRadius = 300, .minRadius = 100},
       {700, 100},
       {900, 0}},
      {{.castRange = +Shape::ThroughScreenUpDown, .castCenter = +Center::worldPoint, .castRadius = 100},
       {850, 400},
       {851, 0}},
  };
  for (auto c : cases) {
    SCOPED_TRACE(c.area.castRange);
    Begin();
    MonsterAI &inside = Dummy(c.inside.x, c.inside.y), &outside = Dummy(c.outside.x, c.outside.y);
    c.area.targetType = +Target::EnemyAll;
    Cast(*hero, {.target = c.area}, {800, 0, 0});
    EXPECT_EQ(Lost(inside), 100);
    EXPECT_EQ(Lost(outside), 0);
  }
}

TEST_F(SkillsTest, ActiveSkillsShowTheirAreaAndPassiveOnesOnlyASector) {
  const struct {
    Shape shape;
    Target target;
    When trigger;
    int32_t shown;
  } cases[] = {{Shape::Circle, Target::EnemyAll, {}, 1},
               {Shape::Circle, Target::Mine, {}, 0},
               {Shape::Circle, Target::EnemyAll, When::OnPressSkill, 0},
               {Shape::Sector, Target::EnemyAll, When::OnPressSkill, 1}};
  for (const auto& [shape, target, trigger, shown] : cases) {
    Begin();
    Dummy(600);
    Cast(*hero, {.target = {.targetType = +target,
                            .castRange = +shape,
                            .castCenter = +Center::mine,
                            .castRadius = 200},
                 .trigger = {.condition = +trigger}});
    EXPECT_EQ(Count(EventKind::AreaStruck), shown) << +shape << " " << +target << " " << +trigger;
  }
}

TEST_F(SkillsTest, TheCastersTargetComesFirstAmongALimitedNumber) {
  Begin();
  for (int i = 0; i < 9; ++i) Dummy(600);
  MonsterAI& target = Dummy(700);
  const SkillRows rows{.target = {.targetType = +Target::EnemyAll,
                                  .targetNum = 2,
                                  .castRange = +Shape::Circle,
                                  .castCenter = +Center::target}};
  EXPECT_FALSE(Teach(*hero, rows)->StartSkillEffects({}));
  hero->SetAttackTarget(target);
  EXPECT_EQ(Cast(*hero, rows)->stages[0]->skillTotalDamage, 200);
  EXPECT_EQ(Lost(target), 100);
}

TEST_F(SkillsTest, OnlyAMonsterAimsAtAPointOfItsPath) {
  Begin();
  const SkillRows rows{.target = {.targetType = +Target::EnemyAll,
                                  .castRange = +Shape::Circle,
                                  .castCenter = +Center::enemyPath,
                                  .castRadius = 100,
                                  .castAngle = 50}};
  EXPECT_FALSE(Teach(*hero, rows)->StartSkillEffects({}));
  EXPECT_FLOAT_EQ(Cast(Dummy(600), rows)->stages[0]->posTarget.x, 1000);
}

TEST_F(SkillsTest, TargetTypesPickTheirActors) {
  const struct {
    Target type;
    bool caster, ally, target, enemy;
  } cases[] = {{Target::NoTarget, false, false, false, false},
               {Target::EnemyAll, false, false, true, true},
               {Target::EnemyHpMax, false, false, true, true},
               {Target::EnemyHpMin, false, false, true, true},
               {Target::FriendAll, true, true, false, false},
               {Target::FriendHpMaxLose, true, true, false, false},
               {Target::FriendHpMinLose, true, true, false, false},
               {Target::Mine, true, false, false, false},
               {Target::Target, false, false, true, false},
               {Target::PVP_CrtFriend, false, false, false, false}};
  for (const auto& c : cases) {
    SCOPED_TRACE(+c.type);
    Begin();
    const HeroAI& ally = Send(kGuard, 2);
    MonsterAI &target = Dummy(600), &enemy = Dummy(700);
    hero->SetAttackTarget(target);
    Cast(*hero, {.target = {.targetType = +c.type, .castRange = +Shape::Circle, .castCenter = +Center::mine},
                 .effect = {.type = +Effect::Buff},
                 .skill = {.buffId1 = AddBuff(BuffType::Armor)}});
    const auto reached = [](const ActorAIBase& actor) {
      return actor.buffManager.StackCount(BuffType::Armor) > 0;
    };
    EXPECT_EQ(reached(*hero), c.caster);
    EXPECT_EQ(reached(ally), c.ally);
    EXPECT_EQ(reached(target), c.target);
    EXPECT_EQ(reached(enemy), c.enemy);
  }
}

TEST_F(SkillsTest, EveryStageTypeActs) {
  struct Scene {
    HeroAI& hero;
    MonsterAI& monster;  // has lost 1000 hit points
    BattleWorld& world;
  };
  const std::string buff = Join(AddBuff(BuffType::Armor, {.numberValue = 5, .interval = 9000, .amount = 2}));
  const struct {
    SkillEffectTemplateVO effect;
    bool (*acted)(Scene);
    bool by_monster = false;
  } cases[] = {
      {{.type = +Effect::Damage, .percentValue = 5000, .numberValue = 7},
       [](Scene s) { return Lost(s.monster) == 1057; }},
      {{.type = +Effect::GroundDamage, .numberValue = 7}, [](Scene s) { return Lost(s.monster) == 1007; }},
      {{.type = +Effect::Cure, .percentValue = 5000}, [](Scene s) { return Lost(s.monster) == 950; }},
      {{.type = +Effect::CurePrecent, .percentValue = 625}, [](Scene s) { return Lost(s.monster) == 375; }},
      {{.type = +Effect::Summon, .duration = 5000, .attribute = kWalker},
       [](Scene s) { return s.world.heroList.size() == 2; }},
      {{.type = +Effect::SummonShadow, .duration = 5000, .attribute = kWalker},
       [](Scene s) { return s.world.heroList.size() == 2; }},
      {{.type = +Effect::Revive}, [](Scene s) { return s.monster.curState == ActorStatus::Move; }},
      {{.type = +Effect::Taunt}, [](Scene s) { return s.monster.attackTarget() == &s.hero; }},
      {{.type = +Effect::Attraction, .duration = 500},
       [](Scene s) { return s.monster.curState == ActorStatus::Attraction; }},
      {{.type = +Effect::ClearBuff, .extraBuffId = buff},
       [](Scene s) { return s.monster.buffManager.Buffs().empty(); }},
      {{.type = +Effect::CalcBuff, .extraBuffId = buff},
       [](Scene s) { return !s.monster.buffManager.Buffs()[0]->isActive; }},
      {{.type = +Effect::HpConvertDmg, .numberValue = 10, .targetBuffId = "5000|2000|5000"},
       [](Scene s) { return Lost(s.hero) == 5000 && Lost(s.monster) == 1000 + 10 + 100; }},
      {{.type = +Effect::KnockOff, .numberValue = 90},
       [](Scene s) { return s.monster.curState == ActorStatus::KnockOff; }},
      {{.type = +Effect::ExtraMana, .numberValue = 9000, .numberValue3 = 7},
       [](Scene s) { return s.monster.killMana == 7; }},
      {{.type = +Effect::ExtraMana, .numberValue = 8999, .numberValue3 = 7},
       [](Scene s) { return s.monster.killMana == 0; }},
      {{.type = +Effect::HundredPercentCrit, .numberValue = 100},
       [](Scene s) { return Lost(s.monster) == 1150; }},
      {{.type = +Effect::Summon, .attribute = kWalker},
       [](Scene s) { return s.world.monsterList.size() == 2; },
       true},
      {{.type = +Effect::SummonShow, .attribute = kWalker},
       [](Scene s) { return !s.world.monsterList.at(1)->As<MonsterAI>()->summoner; },
       true},
      {{.type = +Effect::ShiftShape}, [](Scene s) { return s.monster.shapeShift == 1; }, true},
      {{.type = +Effect::TeleportWithRoadPercent, .percentValue = 5000, .numberValue2 = "1"},
       [](Scene s) { return std::abs(s.monster.position.x - 1000) < 1; },
       true},
      {{.type = +Effect::SummonMonsterWithRoadPercent,
        .percentValue = 5000,
        .numberValue2 = "1",
        .attribute = kWalker},
       [](Scene s) { return std::abs(s.world.monsterList.at(1)->position.x - 1000) < 1; },
       true},
  };
  walker.target = ActorAIBase::TargetBoth;
  for (const auto& c : cases) {
    SCOPED_TRACE(c.effect.type);
    Begin();
    hero->actorInfo.critDamage = 5000;
    MonsterAI& monster = Dummy(600);
    monster.Hurt(nullptr, 1000);
    Give(monster, std::stoi(buff));
    Cast(c.by_monster ? static_cast<ActorAIBase&>(monster) : *hero, {.effect = c.effect});
    EXPECT_TRUE(c.acted({*hero, monster, World()}));
  }
}

TEST_F(SkillsTest, ARevivalRaisesTheFallenAndLeavesTheLivingAlone) {
  Begin();
  HeroAI& fallen = Send(kGuard, 2);
  Kill(fallen);
  hero->Hurt(nullptr, 100);
  Cast(*hero, {.target = {.targetType = +Target::FriendAll, .castRange = +Shape::Circle},
               .effect = {.type = +Effect::Revive}});
  EXPECT_TRUE(fallen.IsAlive());
  EXPECT_EQ(Lost(*hero), 100);
}

TEST_F(SkillsTest, ExtraCoinsArePaidForEveryKillWhateverTheLimit) {
  Begin();
  Dummy(600), Dummy(700);
  Cast(*hero, {.target = {.targetType = +Target::EnemyAll, .targetNum = 1, .castRange = +Shape::Circle},
               .effect = {.type = +Effect::ExtraCoin, .numberValue = kHp, .numberValue3 = 7}});
  Run(60);
  int64_t coins = 0;
  for (const Event& event : battle->Events()) coins += event.kind == EventKind::MoneyBall ? event.value : 0;
  EXPECT_EQ(coins, 14);
}

TEST_F(SkillsTest, StageTypesWithoutAnOperationAreLogged) {
  Begin();
  MonsterAI& monster = Dummy(600);
  LoggedLines log;
  for (const Effect type :
       {Effect::Vampire, Effect::Counterattack, Effect::Aura, Effect::ChangeId, Effect::GroundCure})
    Cast(*hero, {.effect = {.type = +type, .numberValue = 100}});
  EXPECT_EQ(log.Take().size(), 5u);
  EXPECT_EQ(Lost(monster), 0);
}

TEST_F(SkillsTest, ExtraBuffsNeedAListedBuffOnTheTarget) {
  Begin();
  MonsterAI &marked = Dummy(600), &plain = Dummy(700);
  const std::string mark = Join(AddBuff(BuffType::Hit)), extra = Join(AddBuff(BuffType::Armor));
  Give(marked, std::stoi(mark));
  Cast(*hero, {.effect = {.type = +Effect::Buff, .targetBuffId = mark, .extraBuffId = extra}});
  EXPECT_EQ(marked.buffManager.StackCount(BuffType::Armor), 1);
  EXPECT_EQ(plain.buffManager.StackCount(BuffType::Armor), 0);
}

TEST_F(SkillsTest, PhasesRunInOrderAndTicksFallOnTime) {
  Begin();
  MonsterAI& monster = Dummy(600);
  const auto skill =
      Cast(*hero, {.effect = {.type = +Effect::Damage, .numberValue = 100, .amount = 3, .duration = 500},
                   .skill = {.startTime1 = 100},
                   .control = {.releaseTime = 200, .placeTime = 300},
                   .show = {.release = "a", .placement = "b"}});
  EXPECT_EQ(skill->GetPreCastTime(), 1600);
  std::vector<int32_t> hits;
  for (int32_t tick = 1; tick < 60; ++tick) {
    const int64_t before = Lost(monster);
    Run(1);
    if (Lost(monster) != before) hits.push_back(tick);
    EXPECT_EQ(Playing(skill->SkillId()), (tick >= 6) + (tick >= 15));
  }
  EXPECT_EQ(hits, (std::vector{18, 33, 48}));
  EXPECT_EQ(Count(EventKind::SkillTotalDamage), 1);
  EXPECT_EQ(Teach(*hero, {.effect = {.type = +Effect::Damage, .duration = 500}})->GetPreCastTime(), 0);
}

TEST_F(SkillsTest, AnInterruptEndsStagesAndEffectsUnlessTheSkillIsProtected) {
  for (const int32_t is_protected : {0, 1}) {
    Begin();
    MonsterAI& monster = Dummy(600);
    const auto skill =
        Cast(*hero, {.skill = {.startTime1 = 200, .interruptSkill = is_protected}, .show = {.release = "a"}});
    Run(1);
    hero->skillAI->Interrupt();
    Run(10);
    EXPECT_EQ(Lost(monster), is_protected * 100);
    EXPECT_EQ(Playing(skill->SkillId()), is_protected);
  }
}

TEST_F(SkillsTest, ABossStrikesAtTheEndOfHisChargeUnlessHeIsStopped) {
  using Stop = void (*)(ActorAIBase&);
  const Stop stops[] = {[](ActorAIBase&) {}, [](ActorAIBase& boss) { boss.BeDizziness(1); },
                        [](ActorAIBase& boss) { boss.BeSilence(1); },
                        [](ActorAIBase& boss) { boss.BeKnockOff(boss.position + Vec3(0, 90, 0), 3); }};
  for (const int32_t id : {2101, 2102, 2103, 2104}) {
    for (const Stop& stop : stops) {
      const bool is_stopped = &stop != stops;
      SCOPED_TRACE(Join(id, " ", &stop - stops));
      Begin();
      MonsterAI& boss = *World().CreateMonster(id, 1, 600, {600, 0, 0}, 0);
      boss.SetAttackTarget(*hero);
      const Shared<SkillManager> skill = boss.skillAI->passiveSkill1;
      ASSERT_TRUE(boss.skillAI->PlayPassiveSkilll(skill));
      Run(15);
      EXPECT_TRUE(boss.IsCharging());
      stop(boss);
      Run(60);
      EXPECT_EQ(Count(EventKind::CastInterrupted), is_stopped);
      EXPECT_EQ(skill->stages[0]->effectCount, is_stopped ? 0 : skill->stages[0]->skillEffectTemp->amount);
    }
  }
}

TEST_F(SkillsTest, TheChallengedFightOnBeyondTheirSightButNotBeyondTheRoad) {
  walker.target = ActorAIBase::TargetBoth;
  Begin();
  MonsterAI& monster = Dummy(690);  // which sees 90 far
  Cast(*hero, {.effect = {.type = +Effect::Taunt}});
  Run(30);
  EXPECT_EQ(monster.attackTarget(), hero.Get());
  hero->position.z = 200;
  Run(1);
  EXPECT_FALSE(monster.atkTarget);
}

TEST_F(SkillsTest, AWeaknessThatAHitLeavesRaisesTheNext) {
  Begin();
  MonsterAI& monster = Dummy(600);
  const SkillRows rows{.skill = {.buffId1 = AddBuff(BuffType::DamAddition, {.percentValue = 5000})}};
  Cast(*hero, rows);
  EXPECT_EQ(Lost(monster), 100);
  Cast(*hero, rows);
  EXPECT_EQ(Lost(monster), 250);
}

TEST_F(SkillsTest, EveryTargetFeelsWhatTheCasterHasPaid) {
  Begin();
  MonsterAI &first = Dummy(600), &second = Dummy(700);
  Cast(*hero,
       {.effect = {.type = +Effect::HpConvertDmg, .numberValue = 10, .targetBuffId = "5000|2000|5000"}});
  EXPECT_EQ(Lost(*hero), 5000);
  EXPECT_EQ(Lost(first), 110);
  EXPECT_EQ(Lost(second), 110);
}

TEST_F(SkillsTest, CheckAndPaymentUseTheSameCost) {
  Begin();
  const auto skill = Teach(*hero, {.skill = {.consume = 30000, .cooldown = 1000}});
  World().values.activeSkillCost = 20001;  // on top; there is mana for 50000
  EXPECT_FALSE(hero->skillAI->PlayHeroSkill({}));
  World().values.activeSkillCost = -90000;
  EXPECT_EQ(skill->consumeMana(), 0);
  World().values.activeSkillCost = 10000;
  EXPECT_EQ(Teach(*hero, {.trigger = {.condition = +When::NonOfUse}})->consumeMana(), 0);
  EXPECT_TRUE(hero->skillAI->PlayHeroSkillDir({0, 0, 1}));
  EXPECT_EQ(World().values.curMana, 10000);
  World().ChangeMana(50000);
  Run(28);  // of the 30 ticks that it cools down
  EXPECT_FALSE(skill->CanCast());
  Run(4);
  EXPECT_TRUE(skill->CanCast());
  EXPECT_FALSE(Teach(*hero, {.skill = {.cooldown = -1000}})->CanCast());
}

TEST_F(SkillsTest, TriggersTestWhatIsOffered) {
  struct Case {
    Condition condition;
    int32_t parameter, fires, holds;
  };
  Begin();
  const auto fires = [&](Condition condition, int32_t parameter, int32_t offered) {
    const auto skill =
        Teach(*hero, {.trigger = {.condition = static_cast<int32_t>(condition), .parameter = parameter}});
    const bool fired = skill->CheckPassiveSkillTrigger(condition, offered);
    EXPECT_FALSE(skill->CheckPassiveSkillTrigger(condition, offered)) << "twice in a tick";
    return fired;
  };
  using enum SkillTriggerConditions;
  for (const Case c : {Case{OnKill, 3, 4, 2},
                       {OnAttackCount, 3, 6, 0},
                       {OnAttackCount, 3, 3, 4},
                       {OnCastSkill, 7, 7, 8},
                       {OnPathPercent, 2500, 50, 51},
                       {OnPathPercent, 50, 0, 1},
                       {BeforeSkill, 7, 7, 8},
                       {AttackTime, 3, 3, 2},
                       {AttackCount, 3, 3, 2},
                       {CalcBuffCount, 3, 3, 2},
                       {RemoveBuffCount, 3, 3, 2},
                       {OnManaMoreThan, 5000, 5000, 4999}}) {
    EXPECT_TRUE(fires(c.condition, c.parameter, c.fires)) << static_cast<int>(c.condition);
    EXPECT_FALSE(fires(c.condition, c.parameter, c.holds)) << static_cast<int>(c.condition);
  }
  for (const Condition roll :
       {OnAttack, BeDodge, OnDodge, BeCrit, BeParry, OnParry, OnPressSkill, Always, BeAttack, BeAttackCount,
        BeSkillAttack, OnHit, HasBuff, NonOfUse, AfterActiveSkill, IntervalSecond}) {
    EXPECT_TRUE(fires(roll, 10001, 0)) << static_cast<int>(roll);
    EXPECT_FALSE(fires(roll, 0, 0)) << static_cast<int>(roll);
  }
  EXPECT_TRUE(fires(OnDie, 0, 0));

  MonsterAI& target = Dummy(600);
  hero->SetAttackTarget(target);
  for (const bool hurt : {false, true}) {
    for (const Condition state : {BeHpPercent, OnHppercent, OnSomeOneHpNotEnough})
      EXPECT_EQ(fires(state, 5000, 0), hurt) << static_cast<int>(state);
    hero->Hurt(nullptr, 6000);
    target.Hurt(nullptr, 6000);
  }
}

TEST_F(SkillsTest, AnIntervalIsCutToWholeSecondsAndAHitPointTriggerFiresOnce) {
  Begin();
  const auto timed =
      Teach(*hero, {.trigger = {.condition = +When::IntervalSecond, .parameter = 10001, .increase = 1500}});
  const auto weak = Teach(*hero, {.trigger = {.condition = +When::OnHppercent, .parameter = 20000}});
  for (int i = 0; i < 3; ++i) {
    hero->Offer(Condition::OnHppercent);
    Run(31);
  }
  EXPECT_EQ(timed->triggerCount, 3);
  EXPECT_EQ(weak->triggerCount, 1);
}

TEST_F(SkillsTest, AConditionThatComesAfterAllOthersFires) {
  Begin();
  constexpr Condition kNext{+Condition::IntervalSecond + 1};
  const auto skill = Teach(*hero, {.trigger = {.condition = +kNext, .parameter = 10001}});
  EXPECT_TRUE(hero->Offer(kNext));
  EXPECT_EQ(skill->triggerCount, 1);
}

TEST_F(SkillsTest, APassiveThatFiresBeforeAnotherReplacesIt) {
  Begin();
  MonsterAI& monster = Dummy(600);
  const auto first =
      Teach(*hero, {.skill = {.cooldown = 1000}, .trigger = {.condition = +When::OnHit, .parameter = 10000}});
  Teach(*hero, {.effect = {.type = +Effect::Damage, .numberValue = 7},
                .trigger = {.condition = +When::BeforeSkill, .parameter = first->SkillId()}});
  EXPECT_TRUE(hero->Offer(Condition::OnHit));
  EXPECT_EQ(Lost(monster), 7);
  EXPECT_GT(first->CDTime, 0);
}

TEST_F(SkillsTest, ASummonIsRefusedBesideTheRoad) {
  Begin();
  Teach(*hero, {.effect = {.type = +Effect::Summon}});
  Command order = {.kind = CommandKind::CastSkill, .post = hero->towerID, .point = {600, 0, 300}};
  EXPECT_EQ(Do(order), Refusal::SummonOffRoad);
  order.point.z = 0;
  EXPECT_EQ(battle->Check(order), Refusal::None);
}

TEST_F(SkillsTest, AMonsterThatSummonsItsOwnKindOnItsArrivalDoesNotRecurse) {
  walker.skill2 = AddSkill({.effect = {.type = +Effect::SummonShow, .attribute = kWalker},
                            .trigger = {.condition = +When::OnDie}});
  walker.skill3 = AddSkill({.effect = {.type = +Effect::Summon, .attribute = kWalker},
                            .trigger = {.condition = +When::Always, .parameter = 10000}});
  Begin();
  LoggedLines log;
  Dummy(600);
  EXPECT_EQ(World().monsterList.size(), 3u);
  EXPECT_EQ(log.Take().size(), 4u);
}

TEST_F(SkillsTest, AHeroSurvivesBeingRebuiltByItsOwnRevival) {
  Begin();
  Teach(*hero, {.target = {.targetType = +Target::Mine},
                .effect = {.type = +Effect::Revive},
                .trigger = {.condition = +When::OnDie}});
  MonsterAI& monster = Dummy(600);
  monster.actorInfo.attack = 2 * kHp;
  hero->CalculateAttackDamage(monster, 0);
  Run(60);
  EXPECT_TRUE(hero->IsAlive());
}

TEST_F(SkillsTest, TheTipSumsTheStages) {
  Begin();
  const int32_t burn = AddBuff(BuffType::CurHP, {.numberValue = -40, .amount = 5});
  const auto skill = Teach(*hero, {.effect = {.type = +Effect::Damage, .percentValue = 5000, .amount = 3},
                                   .skill = {.buffId1 = burn}});
  EXPECT_EQ(skill->SkillTip([](std::string_view key) { return Join(key, ":"); }),
            "pve_damage:150    pve_damage_overtime:-200");
  EXPECT_EQ(skill->SkillDamage(), 150);
}

// What the text of a hero's skill calls "120% damage" is what its first hit does.
TEST_F(SkillsTest, TheTextsTellTheDamageOfEverySkill) {
  std::map<std::string, int64_t, std::less<>> told;
  std::ifstream texts(SourceFolder() + "/content/texts/English/skills.txt");
  for (std::string line; std::getline(texts, line);) {
    std::smatch found;
    if (std::regex_search(line, found, std::regex("^(\\w+) = .*?(\\d+)% damage")))
      told[found[1]] = std::stoi(found[2]);
  }
  std::set<int32_t> skills;
  const std::function<void(int32_t)> add = [&](int32_t id) {
    if (id <= 0 || !skills.insert(id).second) return;
    const auto row = SkillTemplateVODataCenter::GetTemplateVO(id, true);
    add(row->nextLevelSkillId);
    add(row->pveUpgradeSkillId);
  };
  for (const HeroSkillTemplateVO& hero_row : HeroSkillTemplateVODataCenter::All()) {
    for (const int32_t id : {hero_row.skill1, hero_row.skill2, hero_row.skill3}) add(id);
  }
  int compared = 0;
  for (const int32_t id : skills) {
    const auto text = told.find(SkillTemplateVODataCenter::GetTemplateVO(id, true)->descId);
    if (text == told.end()) continue;
    Begin();
    MonsterAI& monster = Dummy(560);
    hero->SetAttackTarget(monster);
    hero->actorInfo.curHp /= 2;  // of which a skill may take the rest
    const auto skill = hero->skillAI->skill1 = SkillManager::CreateSkill(SkillType::Active, id);
    skill->SetSkillInfo(*hero, 0, 0);
    ASSERT_TRUE(skill->StartSkillEffects({560, 0, 0})) << id;
    for (int tick = 0; tick < 90 && Lost(monster) == 0; ++tick) Run(1);
    const auto hit = std::ranges::find(battle->Events(), monster.Id(), [](const Event& event) {
      const bool hurts = event.kind == EventKind::Damage || event.kind == EventKind::CritDamage;
      return hurts ? event.actor : 0;
    });
    ASSERT_NE(hit, battle->Events().end()) << text->first;
    EXPECT_NEAR(std::abs(hit->value), text->second, 1) << text->first;
    ++compared;
  }
  EXPECT_GT(compared, 100);
}

TEST_F(SkillsTest, LightningAndTheStoneWolfDoWhatTheirTextsTell) {
  constexpr int32_t kUpToEight = 103111, kSeventyPercent = 102911;
  const auto cast = [this](int32_t id) {
    Begin();
    for (int i = 0; i < 12; ++i) Dummy(560);
    const auto skill = hero->skillAI->skill1 = SkillManager::CreateSkill(SkillType::Active, id);
    skill->SetSkillInfo(*hero, 0, 0);
    ASSERT_TRUE(skill->StartSkillEffects({560, 0, 0}));
    Run(60);
  };
  cast(kUpToEight);
  EXPECT_EQ(Count(EventKind::Damage), 8);
  cast(kSeventyPercent);
  ASSERT_EQ(World().heroList.size(), 2);
  const ActorInfo& wolf = World().heroList.back()->actorInfo;
  EXPECT_EQ(wolf.attack, 70);
  EXPECT_EQ(wolf.maxHp, kHp * 7 / 10);
}

TEST_F(SkillsTest, EverySampleHerosSkillDoesSomething) {
  for (const SkillPveTipsTemplateVO& tips : SkillPveTipsTemplateVODataCenter::All()) {
    Begin();
    for (const float x : {560, 600, 640}) Dummy(x);
    const int32_t id = HeroSkillTemplateVODataCenter::GetTemplateVO(tips.heroID, true)->skill1;
    const auto skill = hero->skillAI->skill1 = SkillManager::CreateSkill(SkillType::Active, id);
    skill->SetSkillInfo(*hero, 0, 0);
    World().values.curMana = skill->consumeMana();
    ASSERT_TRUE(hero->skillAI->PlayHeroSkill({600, 0, 0})) << id;
    Run(200);
    EXPECT_FALSE(skill->isPlaying) << id;
    using enum EventKind;
    EXPECT_GT(Count(Damage) + Count(CritDamage) + Count(Cure) + Count(BuffAdded) + Count(ActorAdded), 3)
        << id;
  }
}

}  // namespace
}  // namespace game::battle

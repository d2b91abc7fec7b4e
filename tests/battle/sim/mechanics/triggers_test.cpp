/*
 * Checks when skills fire and what follows, by staging small fights. A test begins a fight with
 * the fixture's Begin, teaches skills to the hero or to a dummy monster, causes a deed such as a
 * blow or a cast, and where needed runs some ticks before it looks at the counts. Rows have to be
 * in the tables before the skill that names them is taught or cast, and the level's layout has to
 * be in `setup` before Begin. The last test deals out random skills and buffs instead and checks
 * after each tick what must hold for both sides.
 */
#include "battle/sim/mechanics/fixture.h"
#include "support/log.h"
#include "support/scale.h"
#include "tables/rows/waves.h"

namespace game::battle {
namespace {

using Condition = SkillTriggerConditions;

// Listen serves the tests that expect one exact trigger, while RandomBuff and RandomSkill feed the
// random fights. Random's Int leaves out its upper bound, so both helpers wrap it in `any`, which
// includes it: any(0, 3) can give 0, 1, 2 or 3.
class TriggersTest : public MechanicsTest {
 protected:
  // A passive skill that does nothing but count how often it fires.
  Shared<SkillManager> Listen(ActorAIBase& actor, Condition condition, int32_t parameter) {
    return Teach(actor, {.effect = {.type = +Effect::Buff},
                         .trigger = {.condition = static_cast<int32_t>(condition), .parameter = parameter}});
  }
  // Rows whose columns hold any of the values that a table may give them.
  int32_t RandomBuff(Random& random) {
    const auto any = [&](int32_t from, int32_t to) { return random.Int(from, to + 1); };
    SkillBuffTemplateVO row{.percentValue = any(-12000, 12000), .interval = any(0, 2) * 300};
    row.amount = any(0, 3);
    row.auraTarget = any(0, 4);
    row.auraRadius = any(0, 200);
    return AddBuff(BuffType{any(1, 46)}, row);
  }
  // The buff is made first and its id goes into the skill's row, so an effect that hands out a
  // buff has an existing one to give.
  SkillRows RandomSkill(Random& random) {
    const auto any = [&](int32_t from, int32_t to) { return random.Int(from, to + 1); };
    // These values are not consecutive, so they are drawn by index, 0 to 8 for nine entries. A new
    // entry needs a higher bound in the draw below.
    constexpr int32_t kTargetTypes[] = {0, 1, 2, 3, 9, 10, 11, 14, 15};
    SkillRows rows;
    rows.skill.buffId1 = RandomBuff(random);
    rows.target.targetType = kTargetTypes[any(0, 8)];
    rows.target.targetNum = any(0, 4);
    rows.target.specialEffect = any(0, 9);
    rows.target.castRange = any(0, 8);
    rows.target.castCenter = any(1, 5);
    rows.target.castRadius = any(0, 300);
    rows.effect.type = any(1, 28);
    rows.effect.numberValue = any(0, 3000);
    rows.effect.numberValue2 = "1";
    rows.effect.attribute = kWalker;
    rows.effect.amount = any(0, 3);
    rows.effect.duration = any(0, 500);
    rows.trigger.condition = any(1, 31);
    // What the parameter means depends on the condition. About half the rows get a small count
    // from 1 to 3, which a condition such as AttackCount can reach, and the others a number up to
    // 10000, as a chance would be.
    rows.trigger.parameter = any(0, 1) ? any(1, 3) : any(0, 10000);
    rows.show.flight = any(0, 1) ? "shot" : "";
    rows.show.flyType = any(0, 5);
    return rows;
  }
};

// Each row of the table names a condition, who listens, the parameter and a deed that should set
// it off. One firing is enough to pass.
TEST_F(TriggersTest, TheFightOffersEachConditionToItsOwner) {
  using enum SkillTriggerConditions;
  // The lambdas below hold this by reference and the loop sets it anew after each Begin, so a deed
  // acts on the monster of its own case.
  Ptr<MonsterAI> monster;
  const auto hit = [&] { monster->CalculateAttackDamage(*hero, 0); };
  // The defence is chosen by pointer to member, so one helper serves dodge and block. Twenty blows
  // keep the test from hanging on the outcome of a single one.
  const auto hit_often = [&](int32_t ActorInfo::*defence) {
    monster->actorInfo.*defence = 10000;
    for (int i = 0; i < 20; ++i) hit();
  };
  const auto strike = [&] { Cast(*hero, {}); };
  // The id is kept as text because CalcBuff and RemoveBuff are called with a string; Give gets it
  // back as a number through stoi.
  const std::string buff = Join(AddBuff(BuffType::Armor, {.interval = 9000}));
  const struct {
    Condition condition;
    bool to_hero;
    int32_t parameter;  // for most conditions their chance, of which 10000 is certain
    std::function<void()> deed;
  } cases[] = {
      {OnAttack, true, 10000,
       [&] {
         hero->SetAttackTarget(*monster);
         hero->ChangeState(ActorStatus::Attack);
       }},
      {BeDodge, true, 10000, [&] { hit_often(&ActorInfo::dodge); }},
      {OnDodge, false, 10000, [&] { hit_often(&ActorInfo::dodge); }},
      {BeParry, true, 10000, [&] { hit_often(&ActorInfo::block); }},
      {OnParry, false, 10000, [&] { hit_often(&ActorInfo::block); }},
      {BeCrit, false, 10000,
       [&] {
         hero->MakeNextHitCritical(true);
         hit();
       }},
      {OnHppercent, false, 10000, hit},
      {BeAttack, false, 10000, hit},
      {OnHit, true, 10000, hit},
      {AttackCount, true, 1, hit},
      {OnAttackCount, true, 1, hit},
      {BeSkillAttack, false, 10000, strike},
      {AfterActiveSkill, true, 10000, strike},
      {OnKill, true, 1,
       [&] {
         // With attack raised to kHp one blow is enough to kill, which OnKill for the hero and
         // OnDie for the monster wait for.
         hero->actorInfo.attack = kHp;
         hit();
       }},
      {OnDie, false, 0,
       [&] {
         hero->actorInfo.attack = kHp;
         hit();
       }},
      {Always, true, 10000, [&] { hero->StartBattle(); }},
      {Always, false, 10000, [&] { monster->StartBattle(); }},
      {OnSomeOneHpNotEnough, false, 0,
       [&] {
         monster->Hurt(nullptr, 1);
         Run(1);
       }},
      {OnPathPercent, false, 100,
       [&] {
         monster->actorInfo.moveSpeed = 600;
         Run(2);
       }},
      {AttackTime, true, 1,
       [&] {
         hero->SetAttackTarget(*monster);
         Run(31);
       }},
      {CalcBuffCount, false, 1, [&] { monster->buffManager.CalcBuff(buff); }},
      {RemoveBuffCount, false, 1, [&] { monster->buffManager.RemoveBuff(buff); }},
      {OnManaMoreThan, true, 5001, [&] { World().ChangeMana(10000); }},
      {IntervalSecond, false, 10000, [&] { Run(1); }},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(static_cast<int>(c.condition));
    // A new fight for each case keeps raised stats, wounds and earlier listeners out of the next
    // one.
    Begin();
    monster = &Dummy(600);
    // The buff is given before the skill listens, so that RemoveBuff finds something to remove and
    // the giving itself is not counted.
    Give(*monster, std::stoi(buff));
    // The two branches have different actor types, so one is cast to the common base to give the
    // conditional expression a single type.
    const auto skill =
        Listen(c.to_hero ? static_cast<ActorAIBase&>(*hero) : *monster, c.condition, c.parameter);
    c.deed();
    EXPECT_GT(skill->triggerCount, 0);
  }
}

// No tick runs after the press, so the active skill is still playing at the checks. The OnHit
// listener has a certain chance, so a false from Offer means that it was shut out, not that the
// chance failed.
TEST_F(TriggersTest, WhileTheActiveSkillPlaysOnlyItsOwnCastIsTold) {
  Begin();
  const auto active = Teach(*hero, {.skill = {.startTime1 = 500}});
  const auto pressed = Listen(*hero, Condition::OnPressSkill, 10000);
  // OnCastSkill takes a skill id as its parameter here, so the active skill has to be taught
  // first.
  const auto told = Listen(*hero, Condition::OnCastSkill, active->SkillId());
  Listen(*hero, Condition::OnHit, 10000);
  ASSERT_TRUE(hero->skillAI->PlayHeroSkill({600, 0, 0}));
  EXPECT_EQ(pressed->triggerCount, 1);
  EXPECT_EQ(told->triggerCount, 1);
  EXPECT_FALSE(hero->Offer(Condition::OnHit));
}

TEST_F(TriggersTest, TheThirdPassiveIsAskedLastAndTheDeadHearOfTheirDeathOnly) {
  Begin();
  const auto third = Listen(*hero, Condition::OnHit, 10000);
  // Clearing the list and then setting the slot leaves the skill in passiveSkill3 alone. The next
  // Listen fills the list again.
  hero->skillAI->ClearPassiveSkill();
  hero->skillAI->passiveSkill3 = third;
  const auto listed = Listen(*hero, Condition::OnHit, 10000);
  Listen(*hero, Condition::OnDie, 0);
  // Both skills have a certain chance, so the counts show the order: the listed one takes the
  // offer and the third does not fire.
  EXPECT_TRUE(hero->Offer(Condition::OnHit));
  EXPECT_EQ(listed->triggerCount, 1);
  EXPECT_EQ(third->triggerCount, 0);
  Kill(*hero);
  EXPECT_FALSE(hero->Offer(Condition::OnHit));
  EXPECT_TRUE(hero->Offer(Condition::OnDie));
}

TEST_F(TriggersTest, ALaterStageRunsWhereItsConditionHolds) {
  struct Case {
    When condition;
    int32_t parameter;
    bool runs, runs_when_hurt;
  };
  for (const Case c : {Case{When::BeHpPercent, 5000, false, true},
                       {When::OnHppercent, 5000, false, true},
                       {When::OnSomeOneHpNotEnough, 0, false, true},
                       {When::OnCastSkill, 0, false, false},
                       {When::OnKill, 0, false, false}}) {
    for (const bool hurt : {false, true}) {
      SCOPED_TRACE(Join(+c.condition, hurt ? " hurt" : ""));
      Begin();
      MonsterAI& target = Dummy(600);
      hero->SetAttackTarget(target);
      // Hero and target are both wounded, so a case need not care whose health its condition
      // reads.
      if (hurt) hero->actorInfo.curHp = target.actorInfo.curHp = 4000;
      const int32_t later = AddSkill({.effect = {.type = +Effect::Damage, .numberValue = 7},
                                      .trigger = {.condition = +c.condition, .parameter = c.parameter}});
      LoggedLines log;
      const auto skill =
          Cast(*hero, {.skill = {.triggerId2 = later, .targetId2 = later, .effectId2 = later}});
      // SkillDamage adds up the stages whether or not they run: 100 from the first and 7 from the
      // second. What the second really dealt is in its skillTotalDamage.
      EXPECT_EQ(skill->SkillDamage(), 107);
      EXPECT_EQ(skill->stages[1]->skillTotalDamage, (hurt ? c.runs_when_hurt : c.runs) ? 7 : 0);
      EXPECT_EQ(log.Take().size(), c.condition == When::OnKill ? 1u : 0u);
    }
  }
}

// The trap stands at 900 with a radius of 100. A monster at 700 is 200 away and stays untouched;
// one at 850 is 50 away and gets slowed.
TEST_F(TriggersTest, ATrapStrikesByItselfWhenAMonsterComesNear) {
  SceneInteractiveTemplateVO trap{.sceneID = 77030,
                                  .BeginIsAbled = 1,
                                  .triggerType = 3,
                                  .triggerCondition = +SceneInteractiveTriggerConditions::OnHaveAI,
                                  .castRange = 100};
  const int32_t slowed = AddBuff(BuffType::MoveSpeed, {.percentValue = -5000, .interval = 4000});
  trap.skillId = AddSkill({.target = {.targetType = +Target::FriendAll,  // it belongs to the monsters' side
                                      .castRange = +Shape::Circle,
                                      .castCenter = +Center::mine,
                                      .castRadius = 100},
                           .effect = {.type = +Effect::Buff},
                           .skill = {.buffId1 = slowed},
                           .trigger = {.condition = +When::Always, .parameter = 10000}});
  SceneInteractiveTemplateVODataCenter::AddTemplateVO(trap.sceneID, trap);
  setup.level.interactives = {{trap.sceneID, {900, 0, 0}}};
  Begin();
  for (const int x : {700, 850}) {
    MonsterAI& monster = Dummy(static_cast<float>(x));
    Run(10);
    EXPECT_EQ(monster.buffManager.StackCount(BuffType::MoveSpeed) > 0, x == 850) << x;
  }
}

TEST_F(TriggersTest, APlayingSkillHoldsUpTheNextUnlessTheyCoexist) {
  for (const int32_t coexists : {0, 1}) {
    Begin();
    const auto playing = Teach(*hero, {.skill = {.startTime1 = 500, .skillCoexistence = coexists},
                                       .trigger = {.condition = +When::NonOfUse}});
    const auto next = Teach(*hero, {.skill = {.cooldown = -1000}, .trigger = {.condition = +When::NonOfUse}});
    playing->StartSkillEffects({});
    // Ten ticks are about 333 ms, less than the 500 of startTime1, so `playing` is still busy at
    // the check. A CDTime below 1 shows that `next` was not held up.
    Run(10);
    EXPECT_EQ(next->CDTime < 1, coexists == 1);
  }
}

TEST_F(TriggersTest, TheSoundOfACastMayWait) {
  Begin();
  const auto skill = Teach(
      *hero, {.trigger = {.condition = +When::NonOfUse}, .control = {.SoundID = 5, .flyTimeSound = 300}});
  hero->skillAI->PlayPassiveSkilll(skill);
  // At 30 ticks a second eight ticks are about 267 ms and nine are 300, so a sound with
  // flyTimeSound 300 is due on the ninth.
  Run(8);
  EXPECT_EQ(Count(EventKind::Sound), 0);
  Run(1);
  EXPECT_EQ(Count(EventKind::Sound), 1);
}

// Whatever skills meet, everybody stays either alive or on the way out, and each buff with its carrier.
TEST_F(TriggersTest, RandomSkillsLeaveNobodyBetweenLifeAndDeath) {
  using enum ActorStatus;
  LoggedLines log;  // of stage types that do nothing, and of summons without end
  // A seed draws the same skills, buffs and carriers again, so the number in the trace is enough
  // to repeat a failing draw.
  for (int seed = 0; seed < Runs(400); ++seed) {
    SCOPED_TRACE(seed);
    Random random(seed);
    Begin();
    for (const float x : {560, 620, 680, 740}) Dummy(x).actorInfo.moveSpeed = 60;
    // The monsters come first and the hero last, at index 4. The draws below reach all five, while
    // `tick % 4` further down picks monsters alone.
    std::vector<ActorAIBase*> actors(World().monsterList);
    actors.push_back(hero.Get());
    for (int i = 0; i < 12; ++i) {
      Teach(*actors[random.Int(0, 5)], RandomSkill(random));
      Give(*actors[random.Int(0, 5)], RandomBuff(random));
    }
    hero->actorInfo.attack = 700;
    hero->SetAttackTarget(*actors[0]);
    for (int tick = 0; tick < 300; ++tick) {
      // The hero hits the monsters in turn: the one struck is the object of the call and the
      // attacker its argument.
      actors[tick % 4]->CalculateAttackDamage(*hero, 0);
      Run(1);
      for (const ActorList* side : {&World().heroList, &World().monsterList}) {
        for (const ActorAIBase* actor : *side) {
          // An actor without life must be in one of these states. CastSkill is among them, so a
          // cast under way may outlast its caster's health.
          const bool leaves = actor->curState == Die || actor->curState == Grave ||
                              actor->curState == Disappear || actor->curState == CastSkill;
          ASSERT_TRUE(actor->IsAlive() || leaves) << "state " << static_cast<int>(actor->curState);
          for (const BuffInfo* buff : actor->buffManager.Buffs()) ASSERT_EQ(buff->myActor.Get(), actor);
        }
      }
    }
  }
}

}  // namespace
}  // namespace game::battle

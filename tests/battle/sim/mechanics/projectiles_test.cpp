#include <numeric>

#include "battle/sim/effects/animation.h"
#include "battle/sim/mechanics/fixture.h"

namespace game::battle {
namespace {

class ProjectilesTest : public MechanicsTest {
 protected:
  int32_t Shoot(ActorAIBase& target, EffectFlyType type, int32_t speed = 600) {
    const int32_t id =
        AddSkill({.show = {.flight = "shot", .flyType = static_cast<int32_t>(type), .flySpeed = speed}});
    World().effects->PlayEffect(id, *hero, EffectPlayType::FLIGHT)->ShootBullet(*hero, &target, nullptr);
    return id;
  }
  static SkillRows Flying(SkillSpecialEffect special, int32_t count) {
    return {.target = {.targetType = +Target::EnemyAll,
                       .targetNum = count,
                       .specialEffect = static_cast<int32_t>(special),
                       .castRange = +Shape::Circle,
                       .castCenter = +Center::worldPoint,
                       .castRadius = 250,
                       .castAngle = 90,
                       .bulletRadius = 20},
            .effect = {.type = +Effect::Damage, .percentValue = 10001, .amount = 3, .duration = 100},
            .show = {.flight = "shot", .flyType = +EffectFlyType::Line, .flySpeed = 600}};
  }
};

TEST_F(ProjectilesTest, ALineShotHitsOnArrival) {
  // A speed below 200 is none: such a shot has the usual one, which is 2000.
  for (const auto& [speed, ticks] : {std::pair{600, 10}, {200, 30}, {150, 3}}) {
    Begin();
    MonsterAI& target = Dummy(700);
    const int32_t shot = Shoot(target, EffectFlyType::Line, speed);
    Run(ticks - 1);
    EXPECT_EQ(Lost(target), 0);
    Run(1);
    EXPECT_EQ(Lost(target), 100);
    EXPECT_EQ(Playing(shot), 0);
  }
}

TEST_F(ProjectilesTest, AShotSparesTheNextLifeOfItsTarget) {
  Begin();
  MonsterAI& target = Dummy(700);
  const int32_t shot = Shoot(target, EffectFlyType::Line);
  World().DestroyActor(target);
  ASSERT_EQ(&Dummy(700), &target);
  Run(20);
  EXPECT_EQ(Lost(target), 0);
  EXPECT_EQ(Playing(shot), 0);
}

TEST_F(ProjectilesTest, APenetratingAttackHitsItsTargetAgainAndABouncingOneFails) {
  Begin();
  MonsterAI &target = Dummy(600), &behind = Dummy(700);
  Shoot(target, EffectFlyType::Penetrate);
  Shoot(target, EffectFlyType::Bounce);
  Run(20);
  EXPECT_EQ(Lost(target), 200);
  EXPECT_EQ(Lost(behind), 100);
}

TEST_F(ProjectilesTest, SpecialEffectsSpreadTheirHits) {
  using enum SkillSpecialEffect;
  const struct {
    SkillSpecialEffect special;
    int32_t count;
    std::array<int64_t, 4> lost;  // by the monsters ahead at 100 and 200, at 45 degrees, and far away
    Effect type = Effect::Damage;
  } cases[] = {
      {None, 1, {300, 0, 0, 0}},
      {Follow, 1, {300, 0, 0, 0}},
      {ChainHeal, 1, {300, 0, 0, 0}},
      {Screen, 1, {300, 0, 0, 0}},
      {ScrAuto, 0, {300, 300, 300, 0}},
      {Ground, 0, {300, 300, 300, 0}},
      {Penetrate, 0, {100, 100, 0, 0}},
      {Penetrate, 1, {100, 0, 0, 0}},
      {MultiShot, 3, {100, 0, 100, 0}},
      {Bounce, 4, {200, 100, 100, 0}},
      {Bounce, 3, {100, 150, 200, 0}, Effect::BounceIncrease},
      {ChainLightning, 1, {100, 100, 0, 0}},
      {ChainLightning, 9, {100, 100, 100, 0}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(Join(static_cast<int>(c.special), " x", c.count));
    Begin();
    const std::array monsters = {&Dummy(600), &Dummy(700), &Dummy(620, 120), &Dummy(1200)};
    hero->SetAttackTarget(*monsters[0]);
    SkillRows rows = Flying(c.special, c.count);
    rows.effect.type = +c.type;
    rows.effect.percentValue2 = 5000;
    const auto skill = Cast(*hero, rows, {600, 0, 0});
    Run(90);
    for (size_t i = 0; i < monsters.size(); ++i) EXPECT_EQ(Lost(*monsters[i]), c.lost[i]) << i;
    EXPECT_FALSE(skill->isPlaying);
    EXPECT_EQ(Playing(skill->SkillId()), 0);
    std::vector<int64_t> totals;
    for (const Event& event : battle->Events()) {
      if (event.kind == EventKind::SkillTotalDamage) totals.push_back(event.value);
    }
    EXPECT_EQ(totals, std::vector{std::accumulate(c.lost.begin(), c.lost.end(), int64_t{0})});
  }
}

TEST_F(ProjectilesTest, AMonstersFanHitsHeroesAndPushesAlongItsFlight) {
  Begin();
  MonsterAI &shooter = Dummy(700), &fellow = Dummy(600);
  shooter.forward = {-1, 0, 0};
  SkillRows rows = Flying(SkillSpecialEffect::MultiShot, 3);
  rows.effect.numberValue = 30;  // how far it pushes, and no damage
  shooter.actorInfo.attack = 50;
  Cast(shooter, rows);
  Run(12);
  EXPECT_EQ(Lost(fellow), 0);
  EXPECT_EQ(Lost(*hero), 50);
  EXPECT_LT(hero->position.x, 490);
}

TEST_F(ProjectilesTest, AStageGoesOnWhenItsShotExpires) {
  Begin();
  MonsterAI& target = Dummy(700);
  hero->SetAttackTarget(target);
  SkillRows rows = Flying(SkillSpecialEffect::None, 1);
  rows.show.totalLen = 50;
  const auto skill = Cast(*hero, rows);
  Run(30);
  EXPECT_FALSE(skill->isPlaying);
}

TEST_F(ProjectilesTest, AScreenEffectPlaysOutWithoutATarget) {
  Begin();
  SkillRows rows = Flying(SkillSpecialEffect::Screen, 0);
  rows.show.totalLen = 1000;
  const auto skill = Cast(*hero, rows, {600, 0, 0});
  Run(28);
  EXPECT_EQ(Playing(skill->SkillId()), 1);
  Run(3);
  EXPECT_EQ(Playing(skill->SkillId()), 0);
}

TEST_F(ProjectilesTest, ABeamHoldsItsTargetsWhileTheyAreInRange) {
  Begin();
  MonsterAI &target = Dummy(600), &second = Dummy(650), &third = Dummy(700);
  // What nothing triggers shapes his beam: it hits one target more.
  hero->skillAI->passiveSkill1 =
      Teach(*hero, {.target = {.targetNum = 1}, .trigger = {.condition = +When::NonOfUse}});
  hero->skillAI->ClearPassiveSkill();
  hero->targetType = ActorAIBase::TargetBoth;
  hero->ChangeState(ActorStatus::WinIdle);  // no attacks of its own
  hero->SetAttackTarget(target);
  const int32_t beam = Shoot(target, EffectFlyType::Laser);
  Run(40);
  EXPECT_EQ(Lost(target), 200);
  EXPECT_EQ(Lost(second), 200);
  EXPECT_EQ(Lost(third), 0);
  EXPECT_EQ(Playing(beam), 2);
  Kill(*hero);
  Run(1);
  EXPECT_EQ(Playing(beam), 0);
  EXPECT_EQ(hero->curState, ActorStatus::Die);
}

TEST_F(ProjectilesTest, AnOldReferenceNeverStopsAnotherPlay) {
  Begin();
  const int32_t id = AddSkill({.show = {.totalLen = 1000, .release = "a"}});
  EffectRef old = World().effects->PlayEffectRelease(id, {});
  EffectData* holder = old.Get();
  Run(20);
  holder->Stop();
  holder->Stop();
  Run(1);
  const EffectRef first = World().effects->PlayEffectRelease(id, {}),
                  second = World().effects->PlayEffectRelease(id, {});
  EXPECT_EQ(first.Get(), holder);
  EXPECT_NE(second.Get(), holder);
  StopEffect(old);
  Run(29);
  EXPECT_EQ(Playing(id), 2);
  Run(1);
  EXPECT_EQ(Playing(id), 0);
  EXPECT_FALSE(World().effects->PlayEffectFly(id, {}));
}

TEST_F(ProjectilesTest, AnEffectFollowsItsActorUnlessItLiesOnTheGround) {
  Begin();
  MonsterAI& monster = Dummy(600);
  const auto play = [&](std::string_view point) {
    const int32_t id = AddSkill({.show = {.bindRelease = point, .release = "a"}});
    return World().effects->PlayEffect(id, monster, EffectPlayType::RELEASE);
  };
  constexpr std::string_view kGround = "4";  // points may also be given by their numbers
  const EffectRef worn = play("Head"), left = play(kGround);
  monster.pathFinding.myPosition.x = 700;
  Run(1);
  EXPECT_EQ(worn->position.x, 700);
  World().DestroyActor(monster);
  Run(1);
  EXPECT_FALSE(worn);
  EXPECT_EQ(left->position.x, 600);
}

TEST_F(ProjectilesTest, AnimationsLastAsTheirClipsAndSpeedsSay) {
  using enum AniType;
  AnimationTemplateVODataCenter::AddTemplateVO(77005, {.totalLen = 1500});  // model 77, Attack1
  AnimationTemplateVODataCenter::AddTemplateVO(77108, {.totalLen = 500});   // part a of its Skill1
  AnimationController clock;
  clock.SetModel(77);
  EXPECT_FLOAT_EQ(clock.PlayAni(Attack1, 2), 0.75);
  EXPECT_FLOAT_EQ(clock.PlayAniInTime(Attack1, 3), 1.5);
  EXPECT_GT(clock.PlayAniInTime(Attack1, 0), 0);
  EXPECT_TRUE(std::isfinite(clock.Current().speed));
  EXPECT_FLOAT_EQ(clock.PlayAniWithTime(Attack1, 3), 3);
  EXPECT_FLOAT_EQ(clock.Current().speed, 0.5);
  EXPECT_EQ(clock.PlayAni(None), 0);
  EXPECT_EQ(clock.Current().type, Attack1);
  EXPECT_FLOAT_EQ(clock.PlayAniABC(Skill1, 'a'), 0.5);
  EXPECT_FALSE(clock.HasAniABC(Attack1));
  clock.Update();
  EXPECT_EQ(clock.Current().time, kTickSeconds);
}

}  // namespace
}  // namespace game::battle

/*
 * Checks the arithmetic behind the battle panel with plain numbers and without a scene: how many
 * stars are lit, how the stacked health bars of a boss fill and drain, and where the mark of an
 * aimed skill lies. The health bars keep their state from one update to the next, so their steps
 * build on each other, while the cases for stars and aims stand alone.
 */
#include <gtest/gtest.h>

#include "battle/sim/skills/skill_enums.h"
#include "features/battle_hud/level_score.h"
#include "features/battle_hud/skill_aim.h"
#include "tables/rows/skills.h"

namespace game::battle_hud {
namespace {

// The marks are in ten-thousandths, so 5000 is 0.5 and 8000 is 0.8. A star is lost at its mark and
// not just below it: exactly 0.5 leaves one, and the last goes out only at zero.
TEST(LevelScoreTest, AStarGoesOutWhenTheTimeReachesItsMark) {
  for (const auto& [progress, stars] : {std::pair(1.0f, 3), {0.79f, 2}, {0.5f, 1}, {0.001f, 1}, {0.0f, 0}})
    EXPECT_EQ(LitStars(progress, 5000, 8000), stars) << progress;
}

TEST(BossHpStackTest, FillsUpToTheBossesHealth) {
  BossHpStack stack(1);
  // A whole stack fills in three seconds, so 0.9 seconds give 0.3. The next 0.4 would lead to
  // 0.43, but the filling stops at the health of 0.4.
  stack.Update(0.4f, 0.9f);
  EXPECT_NEAR(stack.Top().fill, 0.3f, 1e-4);
  EXPECT_TRUE(stack.IsFilling());
  stack.Update(0.4f, 0.4f);
  EXPECT_FLOAT_EQ(stack.Top().fill, 0.4f);
  EXPECT_FALSE(stack.IsFilling());
}

TEST(BossHpStackTest, ShowsTheTopBarAndTrailsLosses) {
  // Health is spread over three bars: 0.9 of it is 2.7 bars, so bar 2 is shown at 0.7. The trail
  // falls by 0.6 bars a second, from 3 to 2.85 in a quarter of a second. The boss counts as
  // drained only when the trail has reached zero, too.
  const struct {
    float health, seconds;
    int32_t bar;
    float fill, trail;
    bool drained;
  } steps[] = {
      {1, 3, 2, 1, 1, false},       {0.9f, 0.25f, 2, 0.7f, 0.85f, false},
      {0.5f, 0, 1, 0.5f, 1, false},  // the trail is still on the bar above
      {1, 0, 2, 1, 1, false},        // a cure
      {0, 4.5f, 0, 0, 0.3f, false}, {0, 1, 0, 0, 0, true},
  };
  BossHpStack stack(3);
  for (const auto& step : steps) {
    SCOPED_TRACE(&step - steps);
    stack.Update(step.health, step.seconds);
    EXPECT_EQ(stack.Top().index, step.bar);
    EXPECT_NEAR(stack.Top().fill, step.fill, 1e-4);
    EXPECT_NEAR(stack.Trail(), step.trail, 1e-4);
    EXPECT_EQ(stack.IsDrained(), step.drained);
  }
}

TEST(SkillAimTest, TheMarkLiesWhereTheSkillWillHit) {
  using enum battle::ECircleType;
  using Shape = battle::SkillRangeType;
  using Center = battle::SkillRangeCenter;
  // The point lies straight ahead along z, so the direction from the caster is exactly (0, 0, 1).
  const Vec3 kCaster{100, 0, 100}, kPoint{100, 0, 400};
  const struct {
    Shape shape;
    Center center;
    bool heals, forbidden;
    battle::ECircleType mark;
    Vec3 place;
  } cases[] = {
      {Shape::Circle, Center::worldPoint, false, false, SkillPointCircle, kPoint},
      {Shape::Circle, Center::mine, true, false, HealRange, kCaster},
      {Shape::Circle, Center::worldPoint, true, true, SkillRangeForbid, kPoint},
      {Shape::Sector, Center::mine, false, false, SkillRangeSector, kCaster},
      {Shape::Line, Center::worldPoint, false, false, SkillRangeLine, kCaster},
      {Shape::ThroughScreen, Center::worldPoint, false, false, ThroughScreen, kPoint},
      {Shape::RangeX, Center::worldPoint, false, false, RangeX, kPoint},
  };
  // A forbidden place outranks the mark for healing, and a line starts at the caster even when its
  // centre is the chosen point.
  for (const auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    const SkillTargetTemplateVO row{.castRange = static_cast<int32_t>(c.shape),
                                    .castCenter = static_cast<int32_t>(c.center),
                                    .castRadius = 150};
    const SkillAim aim{row, kCaster, kPoint, c.heals, c.forbidden};
    EXPECT_EQ(aim.Mark().type, c.mark);
    EXPECT_EQ(aim.Mark().center, c.place);
    // Only the line is ordered by its direction; the other shapes hand on the point itself, even
    // those centred on the caster.
    const bool directed = c.shape == Shape::Line;
    EXPECT_EQ(aim.Order(1).kind,
              directed ? battle::CommandKind::CastSkillDir : battle::CommandKind::CastSkill);
    EXPECT_EQ(aim.Order(1).point, directed ? Vec3(0, 0, 1) : kPoint);
  }
}

}  // namespace
}  // namespace game::battle_hud

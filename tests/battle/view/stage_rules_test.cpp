/*
 * Checks the rules of the battle view that need no running game: the projection of the ground, the
 * drawing order, the poses of figures, and the tips that pop up over the field. The objects are
 * made directly and fed by hand. Time goes in as plain numbers, to BattleTipsMgr through Update
 * and to the pose functions as arguments, so the results don't depend on a clock.
 */
#include <gmock/gmock.h>

#include "battle/view/batch_order.h"
#include "battle/view/battle_tips.h"
#include "battle/view/figure_pose.h"
#include "battle/view/table_view.h"
#include "battle/view/tip_behaviours.h"
#include "engine/base/random.h"

namespace game::battle {
namespace {

TEST(TableViewTest, ATapFindsTheGroundThatIsDrawnThere) {
  // The ground runs from -200 to 1200 and from 50 to 950, so the points are two opposite corners
  // and one inside.
  const TableView table({-200, 50, 1400, 900});
  for (const Vec3 point : {Vec3(-200, 0, 50), Vec3(1200, 0, 950), Vec3(333, 0, 444)}) {
    EXPECT_LT(Distance(table.ToGround(table.ToStage(point)).value(), point), 0.01f);
  }
  // A tap beyond the ground has no place on it, which callers must be ready for.
  EXPECT_EQ(table.ToGround({0, 2000}), std::nullopt);
}

TEST(BatchOrderTest, WhatOverlapsIsDrawnFarFirstInFewBatches) {
  Random random(3);
  const int textures[4] = {};
  BatchOrder order;
  for (int32_t i = 0; i < 100; ++i) {
    const Vec2 at = {random.Float(0, 1280), random.Float(0, 720)};
    order.Add({i, at.y, &textures[i % 4], Rect::Around(at, {70, 90})});
  }
  const auto items = order.Sort();
  int switches = 0;
  for (size_t i = 1; i < items.size(); ++i) {
    switches += items[i].texture != items[i - 1].texture;
    for (size_t before = 0; before < i; ++before) {
      // Two boxes that overlap must come with the greater depth first. Those that don't overlap
      // may change places, which is what gives the sort its freedom to form batches.
      EXPECT_TRUE(!items[before].box.Overlaps(items[i].box) || items[before].depth >= items[i].depth);
    }
  }
  // Sorting by depth alone would change the texture at about three of four neighbours, some 74
  // times.
  EXPECT_LT(switches, 25);
}

TEST(FigurePoseTest, EveryDeedMovesTheFigure) {
  const FigurePose still = PoseOf({.type = AniType::BattleIdle}, 0.2f, 0.2f);
  // Goes through the numbers from Run to JumpLanding, so a new type placed between them is tested
  // too.
  for (auto id = static_cast<int32_t>(AniType::Run); id <= static_cast<int32_t>(AniType::JumpLanding); ++id) {
    const auto type = static_cast<AniType>(id);
    if (type == AniType::Idle || type == AniType::BattleIdle) continue;
    const FigurePose pose = PoseOf({.type = type}, 0.2f, 0.2f);
    // One difference is enough. The two idle types are left out above, as standing still is what
    // the others are compared with.
    EXPECT_TRUE(pose.limbs.lean != still.limbs.lean || pose.hop != still.hop || pose.upright != still.upright)
        << InfoOf(type).clipName;
  }
}

TEST(FigurePoseTest, ASecondAttackThrustsWhereTheFirstOneSwings) {
  // Both are looked at in the same moment, at 0.55 of a length of 1, so only the reach differs.
  const auto reach = [](AniType type) { return PoseOf({.type = type, .length = 1}, 0.55f, 0).lunge; };
  EXPECT_GT(reach(AniType::DuelAttack2), 1.5f * reach(AniType::DuelAttack1));
}

TEST(BattleTipsTest, ANewTipPushesOnlyTheOnesAtItsPlaceUp) {
  BattleTipsMgr tips;
  tips.Show(battleTipsType::Score, {96, 0});
  for (int i = 0; i < 3; ++i) tips.Show(battleTipsType::Score, {0, 0});
  std::vector<float> heights;
  for (const BattleTip& tip : tips.Tips()) heights.push_back(tip.y);
  // The first tip stands at another place and stays at 0. Of the other three, each new one lifts
  // the older ones by 36, so the oldest is at 72.
  EXPECT_THAT(heights, testing::ElementsAre(0, 72, 36, 0));
}

TEST(BattleTipsTest, NumbersOverNeighboursStayApart) {
  BattleTipsMgr tips;
  for (int i = 0; i < 3; ++i) {
    for (const Vec2 monster : {Vec2{0, 0}, Vec2{40, 40}}) tips.Show(battleTipsType::Score, monster, 567);
  }
  std::vector<float> heights;
  for (const BattleTip& tip : tips.Tips()) heights.push_back(tip.y);
  // Tips are not stored by height, and the gap must hold between all six, whichever monster they
  // belong to.
  std::ranges::sort(heights);
  for (size_t i = 1; i < heights.size(); ++i) EXPECT_GE(heights[i] - heights[i - 1], 18);
}

TEST(BattleTipsTest, TipsEndInRealTimeAndTheOneSkillTotalInGameTime) {
  BattleTipsMgr tips;
  tips.Show(battleTipsType::SkillTotal, {}, 5);
  // Replaces the first total, so there is one tip left with the value 9.
  tips.Show(battleTipsType::SkillTotal, {}, 9);
  tips.Show(battleTipsType::Damage, {}, 1);
  // The first argument is real time, the second game time. While the game stands still the damage
  // tip runs out and the total stays.
  tips.Update(2, 0);
  ASSERT_EQ(tips.Tips().size(), 1u);
  EXPECT_EQ(tips.Tips()[0].value, 9);
  tips.Update(0, 1.5f);
  EXPECT_TRUE(tips.Tips().empty());
}

TEST(BattleTipsTest, ACountStandsUntilItIsHiddenAndFewWordsShowAtOnce) {
  BattleTipsMgr tips;
  // The second count at the same place takes over the tip of the first.
  for (const int64_t seconds : {9, 8}) tips.Show(battleTipsType::Grave, {5, 5}, seconds);
  for (int i = 0; i < 5; ++i) tips.Show(battleTipsType::DeadWord, {0, 0}, i);
  EXPECT_EQ(tips.Tips().size(), 1 + BattleTipsMgr::DEADWORD_MAX);
  tips.Update(60, 60);
  ASSERT_EQ(tips.Tips().size(), 1u);
  EXPECT_EQ(tips.Tips()[0].value, 8);
  // A count doesn't end with time, so whoever shows one has to hide it, by the same type and
  // place.
  tips.Hide(battleTipsType::Grave, {5, 5});
  EXPECT_TRUE(tips.Tips().empty());
}

TEST(BattleTipsTest, BehavioursPopRiseAndFade) {
  using enum BehaviorType;
  const struct {
    BehaviorType type;
    float seconds;
    TipPose pose;
  } cases[] = {{BlowOut, 0, {1.4f, 0, 1}},      {BlowOut, 0.04f, {2, 0, 1}},
               {BlowOut, 0.76f, {1, 3, 0.48f}}, {Breathe, 0.2f, {1.4f, 30, 1}},
               {Breathe, 0.55f, {1, 87, 0.5f}}, {Combo, 0.75f, {1, 75, 0.5f}},
               {DeadWord, 1.13f, {1, 0, 0.54f}}};
  for (const auto& [type, seconds, expected] : cases) {
    // No pose is given once a tip is over, so value() also checks that the behaviour still runs at
    // this moment.
    const TipPose pose = TipPoseAt(type, seconds).value();
    EXPECT_LT(Distance({pose.scale, pose.rise, pose.alpha}, {expected.scale, expected.rise, expected.alpha}),
              0.01f)
        << static_cast<int>(type) << " at " << seconds;
  }
}

}  // namespace
}  // namespace game::battle

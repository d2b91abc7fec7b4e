/*
 * Checks the rules behind the campaign map: which wave it opens on and where its arrow points,
 * when stages and difficulties open, what refills and events give, and how star boxes, the ring
 * and the camera are computed. The fixture's tests start from a veteran's saved progress and
 * change single fields of the live state before asking the rules. The plain tests need no game, as
 * they work on values alone.
 */
#include "core/deadline.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/hang_up_data_center.h"
#include "data/campaign/stage_rules.h"
#include "data/role/role_data_center.h"
#include "features/campaign/level_ring.h"
#include "features/campaign/map_camera.h"
#include "support/game_test.h"
#include "tables/rows/waves.h"

namespace game::campaign {
namespace {

using enum EmFbDifficulty;

// A wave's number is that of its level and its place there. Elite stages begin with place 51, nightmare
// stages with 61, and fights for a gift with 71.
class MapRulesTest : public GameTest {
 protected:
  MapRulesTest() : GameTest("veteran") {}
};

TEST_F(MapRulesTest, TheMapOpensAsFarAsThePlayerHasCome) {
  // 10204 is place 4 of level 102 and opens as asked. 10351 has not been reached, so the map falls
  // back to 10251. 10273 is a fight for a gift and opens the last normal stage of its level,
  // 10210. With nothing asked it opens on the next stage, 10310, and with 0 on the idle one,
  // 10309.
  const struct {
    std::optional<int32_t> asked;
    int32_t wave;
    EmFbDifficulty difficulty;
  } cases[] = {{{}, 10310, Normal},   {10204, 10204, Normal},    {10351, 10251, Elite},
               {10151, 10151, Elite}, {10161, 10161, Nightmare}, {10273, 10210, Normal},
               {0, 10309, Normal}};
  // Takes away the messages sent so far, so that the check after the loop sees those of OpenAt
  // alone.
  Sent();
  for (const auto& each : cases) {
    MapPosition position;
    position.OpenAt(each.asked, each.asked);
    EXPECT_EQ(std::tuple(position.curWaveID, position.curShowArrowWaveID, position.curDifficulty),
              std::tuple(each.wave, each.wave, each.difficulty));
  }
  Settle();
  EXPECT_THAT(Sent(), testing::IsEmpty());  // the idle team stays where it is
}

TEST_F(MapRulesTest, TheArrowLeadsOnWhereverTheMapIsOpenedFirst) {
  MapPosition position;
  position.OpenAt(10204, {});  // where the team rests
  // With a wave but no arrow asked for, the map shows the team's wave while the arrow points to
  // the next stage to win.
  EXPECT_EQ(std::pair(position.curWaveID, position.curShowArrowWaveID), std::pair(10204, 10310));
}

TEST_F(MapRulesTest, OnlyARoleWithoutAnIdleWaveIsGivenOne) {
  // A wave of 0 stands for no idle wave, the one case in which opening the map has to choose one
  // and tell the server.
  HangUpDataCenter::State().waveId = 0;
  MapPosition().OpenAt(0, {});
  Settle();
  EXPECT_EQ(HangUpDataCenter::State().waveId, 10309);
}

TEST_F(MapRulesTest, ADifficultyThatHasNotBegunIsNotEntered) {
  RoleDataCenter::War().maxHardWave = 0;
  MapPosition position;
  position.OpenAt(10161, {});
  // The map falls back to the next normal stage, and the later attempt to change must leave the
  // difficulty as it was.
  EXPECT_EQ(position.curWaveID, 10310);
  EXPECT_FALSE(position.ChangeDifficulty(Nightmare));
  EXPECT_EQ(position.curDifficulty, Normal);
}

TEST_F(MapRulesTest, NightmareStagesOpenOnTheLastForWhichTheRoleIsGrown) {
  // Nightmare needs elite progress, as the test above shows. With that given and no nightmare
  // stage won, the level alone decides here: 29 reaches the first stage, 32 the second and 35 the
  // third.
  RoleDataCenter::War().maxHardWave = 10361;
  BattleFieldDataCenter::State().nightmareBattleFieldList.clear();  // none is won
  for (const auto& [level, wave] : {std::pair(29, 10161), {32, 10261}, {35, 10361}}) {
    RoleDataCenter::Info().lv = level;
    MapPosition position;
    position.OpenAt({}, {});
    EXPECT_TRUE(position.ChangeDifficulty(Nightmare));
    EXPECT_EQ(std::pair(position.curWaveID, position.curShowArrowWaveID), std::pair(wave, wave));
  }
}

TEST_F(MapRulesTest, AWonStageStaysOpenWhateverItsLevel) {
  // At level 1 the next stage, 10310, is closed by its conditions, while 10309 and 10151 are won
  // and stay open.
  RoleDataCenter::Info().lv = 1;
  const std::pair<int32_t, bool> stages[] = {{10309, true}, {10310, false}, {10151, true}};
  for (const auto& [wave, open] : stages) {
    EXPECT_EQ(StageConditions::Of(*BattleNormalSetVODataCenter::GetTemplateVO(wave, true)).Met(), open)
        << wave;
  }
}

TEST_F(MapRulesTest, RefillsFollowWhatWasUsedToday) {
  const int32_t max = FightRefills::Of(10151, true).max;
  const auto record = BattleFieldDataCenter::FindWave(10151);
  // FindWave gives the live record, so a change here is seen by the next FightRefills::Of.
  record->resetTimes = 2;
  EXPECT_EQ(FightRefills::Of(10151, true).cost, 100);
  // One more than the maximum must give 0 left and not -1.
  record->resetTimes = max + 1;
  EXPECT_EQ(FightRefills::Of(10151, true).left, 0);
  EXPECT_EQ(FightRefills::Of(10101, false).left, 0);  // normal fights are not for sale
}

TEST_F(MapRulesTest, EventsMultiplyWhatNormalAndEliteStagesGive) {
  Answer("GC_Show_Activity",
         Join(R"({"activityList": [{"operType": 1, "activityId": 21, "type": 21, "endTime": )",
              ServerNow() + 5000, "}]}"));
  Answer("GC_Show_DoubleWarDetail", R"({"activityId": 21, "doubleWar": 2, "doubleEliteWar": 3})");
  // A factor of 0 means that no event applies: nightmare stages have none, and neither has a
  // number that belongs to no stage.
  const std::pair<int32_t, int32_t> factors[] = {{10101, 2}, {10110, 2}, {10151, 3}, {10161, 0}, {1, 0}};
  for (const auto& [wave, factor] : factors) EXPECT_EQ(RewardFactorOf(wave), factor) << wave;
  Pass(6);
  EXPECT_EQ(RewardFactorOf(10101), 0);
}

TEST(StarBoxes, StatesFollowTheStarsAndTheClaims) {
  using enum EmAwardState;
  StarBoxes boxes{.stars = 12, .boxes = {{{5, true, ""}, {10, false, ""}, {15, false, ""}}}};
  EXPECT_THAT((std::array{boxes.StateOf(1), boxes.StateOf(2), boxes.StateOf(3)}),
              testing::ElementsAre(ALREADY_GET, CAN_GET, CAN_NOT_GET));
  // Between 9 and 12 stars the box for 10 was reached, which is number 2. Counting from 10 it was
  // reached already, so the answer is 0 for none. Boxes are numbered from 1 here, but from 0 in
  // the array.
  EXPECT_EQ(boxes.FirstReachedSince(9), 2);
  EXPECT_EQ(boxes.FirstReachedSince(10), 0);
  // A box that needs no stars does not exist, so its state is NONE and not one that can be
  // collected.
  boxes.boxes[2].needed = 0;
  EXPECT_EQ(boxes.StateOf(3), NONE);
  EXPECT_FLOAT_EQ(boxes.Progress(5), 0.5f);
  EXPECT_FLOAT_EQ(StarBoxes().Progress(5), 0);
}

TEST(Ring, AnItemGrowsOnlyNearTheFront) {
  // The scale falls by 0.1 for every 15 degrees from the front and stays at 0.8 from 30 on. Angles
  // wrap around, so 345 is as near to the front as 15.
  const std::pair<float, float> scales[] = {{0, 1}, {15, 0.9f}, {345, 0.9f}, {-30, 0.8f}, {180, 0.8f}};
  for (const auto& [angle, scale] : scales) EXPECT_FLOAT_EQ(RingPlace::At(angle).scale, scale) << angle;
}

TEST(MapView, CoversTheScreenAndStaysOnTheMap) {
  // A screen 2000 wide needs the map of 1600 stretched by 2000 / 1600 = 1.25; its height would
  // need less, and the larger factor wins.
  EXPECT_FLOAT_EQ(MapView::Of({1600, 1000}, {2000, 720}, {}, 1).scale, 1.25f);
  const MapView near = MapView::Of({1600, 1000}, {1280, 720}, {700, -100}, 0.8f);
  // At 0.8 the screen sees 1280 * 0.8 = 1024 of the map's 1600, so the centre may move (1600 -
  // 1024) / 2 = 288 to either side, and 700 is held there. The limit for the height is (1000 -
  // 576) / 2 = 212, so -100 stays.
  EXPECT_FLOAT_EQ(near.centre.x, 288);
  EXPECT_FLOAT_EQ(near.centre.y, -100);
}

TEST_F(MapRulesTest, AnotherSupperInTheBagCanBeEatenWhereTheOwnOneIsMissing) {
  Open("City/StrengthEnergyBuyPanel", {5});
  EXPECT_THAT(Texts("labelOthers"), testing::Contains(testing::HasSubstr("Hearty Supper")));
  // Using the other supper leads to the bag's own panel for using items, so nothing is eaten by
  // this tap alone.
  Tap("useBtn");
  EXPECT_TRUE(IsOpen("City/BagBatchUse"));
}

}  // namespace
}  // namespace game::campaign

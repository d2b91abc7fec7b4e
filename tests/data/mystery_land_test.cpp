/*
 * Checks the board's life from its first message to a reset, and which incidents can be drawn for
 * an event type or a point.
 */
#include <set>

#include "data/mystery_land/mystery_land_data_center.h"
#include "support/mode_test.h"

namespace game {
namespace {

using testing::ElementsAre;

struct MysteryLandTest : ModeTest {
  using Land = MysteryLandDataCenter;

  MysteryLandTest() {
    Tables({{"MysteryLandPathTemplateVO", "pointID,nextPointId,eventBoxId\n1,2,\"1,2\"\n2,0,1\n"},
            {"MysteryLandEventTemplateVO", "eventId,eventType\n11,1\n12,1\n21,2\n31,3\n"}});
  }
};

TEST_F(MysteryLandTest, AJourneyEndsOnTheLastPointAndAResetStartsAnew) {
  Receive<GC_Select_Hero_Msg>([](auto& msg) { msg.heroKey = 7; });
  EXPECT_EQ(Land::State().data->heroKey, 0) << "there is no board to change yet";
  Receive<GC_Show_Treasure_Data_Msg>();
  Receive<GC_Select_Hero_Msg>([](auto& msg) { msg.heroKey = 7; });
  EXPECT_FALSE(Land::IsEnd());
  // Point 2 has 0 as its next point, which makes it the last one.
  Receive<GC_Play_Blocking_Msg>([](auto& msg) { msg.point = msg.dice = msg.moldeId = 2; });
  EXPECT_TRUE(Land::IsEnd());
  Receive<GC_Reset_Treasure_Msg>();
  const auto& board = *Land::State().data;
  // The reset goes back to point 1 and clears hero and moldeId, but the dice keeps its 2.
  EXPECT_EQ(std::tuple(board.point, board.heroKey, board.moldeId, board.dice), std::tuple(1, 0, 0, 2));
}

TEST_F(MysteryLandTest, OnlyAPointWithSeveralEventTypesHasIncidents) {
  const auto incidents = [](int32_t (*draw)(int32_t), int32_t of) {
    std::set<int32_t> seen;
    // Draws are random, so the test relies on a thousand of them turning up each possible id. The
    // set sorts them for the comparison.
    for (int time = 0; time < 1000; ++time) seen.insert(draw(of));
    return seen;
  };
  EXPECT_THAT(incidents(Land::IncidentOfType, 1), ElementsAre(11, 12));
  EXPECT_THAT(incidents(Land::IncidentAt, 1), ElementsAre(0, 11, 12, 21));
  EXPECT_THAT(incidents(Land::IncidentAt, 2), ElementsAre(0));
}

}  // namespace
}  // namespace game

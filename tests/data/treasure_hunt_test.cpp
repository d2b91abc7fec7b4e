/*
 * Checks the treasure draws: when the red dot for a free draw is lit, how luck adds up and is
 * described, when the slider moves and what a change of role clears. The fixture loads a table of
 * draw kinds and one of luck bands; Overview sends the list of draws from which the store sets the
 * dot and its timers. Tests let time pass after that and look at the dot, the state or the
 * published events.
 */
#include "data/treasure_hunt/treasure_data_center.h"
#include "data_types/TREASURE_UPDATESLIDER.h"
#include "enums/red_points.h"
#include "support/mode_test.h"

namespace game {
namespace {

using testing::IsEmpty;

struct TreasureHuntTest : ModeTest {
  using Treasure = TreasureDataCenter;
  // The id picks a row of the table and with it the free type; cool_down is counted from now and
  // becomes a deadline in Overview.
  struct Kind {
    int32_t id, left;
    int64_t cool_down;
  };

  // A draw of type 1 is free while some are left, one of type 2 once its time is up, and type 0 never.
  TreasureHuntTest() {
    // Band 1 spans 0 to 9000 but has no description, so it also covers the values for which no tip
    // is expected.
    Tables(
        {{"LotteryTemplateVO", "ID,freeType\n1,1\n2,2\n3,0\n"},
         {"luckyValueTemplateVO", "ID,luckyValuelow,luckyValueup,describe\n1,0,9000,\n2,2500,5000,warm\n"}});
  }

  void Overview(std::vector<Kind> kinds) {
    Receive<GC_Show_Lottery_Msg>([&](auto& msg) {
      for (const Kind& kind : kinds) {
        LotteryInfo& info = Add(msg.lotteryList);
        info.id = kind.id;
        info.leftTimes = kind.left;
        info.freeCdTime = Deadline::In(kind.cool_down);
      }
    });
  }
  static bool IsFree() { return IsDotLit(EmRedPointType::TreasureHaveFree); }
};

TEST_F(TreasureHuntTest, TheDotShowsADrawThatIsFreeNow) {
  const std::pair<Kind, bool> cases[] = {
      {{1, 1, 0}, true}, {{1, 0, 0}, false}, {{2, 0, 0}, true}, {{2, 5, 900}, false}, {{3, 1, 0}, false}};
  // Each overview replaces the one before. Draw 2 is free with none left, and is not free with
  // five left while 900 remain.
  for (const auto& [kind, lit] : cases) {
    Overview({kind});
    EXPECT_EQ(IsFree(), lit) << kind.id << " " << kind.left;
  }
}

TEST_F(TreasureHuntTest, ADrawDoesNotDelayTheDotOfAnotherKind) {
  Overview({{1, 1, 0}, {2, 0, 10000}});
  // The draw of kind 1 comes at 7000. Kind 2 is due at 10000, so the dot is dark at 9500 and lit
  // at 10500.
  Pass(7000);
  Receive<GC_Lottery_Msg>([](auto& msg) { msg.id = 1; });
  Pass(2500);
  EXPECT_FALSE(IsFree());
  Pass(1000);
  EXPECT_TRUE(IsFree());
}

TEST_F(TreasureHuntTest, LuckIsSummedWithoutAnOverviewAndDescribedByItsBand) {
  Receive<GC_Lottery_Msg>([](auto& msg) {
    // Both gains add 10, but only the second is critical. The count rises by one for it, not by
    // its strength of 2.
    for (const int32_t critical : {0, 2}) {
      LotteryLuckInfo& gain = Add(msg.lotteryLuckList);
      gain.luck = 10;
      gain.criticalStrike = critical;
    }
  });
  EXPECT_EQ(Treasure::State().totalLuckValue, 20);
  EXPECT_EQ(Treasure::State().totalLuckCritCount, 1);
  // Bands are kept in ten-thousandths and include both ends: 0.25 is 2500 and 0.5 is 5000.
  for (const auto& [luck, tip] : {std::pair(0.2f, ""), {0.25f, "warm"}, {0.5f, "warm"}, {0.6f, ""}})
    EXPECT_EQ(Treasure::GetCurrentTreasureTips(luck), tip);
}

TEST_F(TreasureHuntTest, OnlyTheOverviewAfterARefreshMovesTheSlider) {
  const auto& moves = Published(EmDataType::TREASURE_UPDATESLIDER);
  // The refresh arms the slider and the first overview uses that up, so the second moves nothing.
  Receive<GC_Ref_Prop_Msg>();
  for (int overviews = 0; overviews < 2; ++overviews) {
    Overview({});
    Frames(3);
  }
  EXPECT_EQ(moves.size(), 1u);
}

TEST_F(TreasureHuntTest, NoTimerOrPrizeReachesTheNextRole) {
  Overview({{2, 0, 1000}});
  Receive<GC_Get_Luck_Prop_Id_Msg>();
  LogOut();
  LoadRole(2);
  // The first role's timer would have run out at 1000, well within this wait.
  Pass(2000);
  EXPECT_FALSE(IsFree());
  EXPECT_THAT(Treasure::State().receiveLuckyItemList, IsEmpty());
}

}  // namespace
}  // namespace game

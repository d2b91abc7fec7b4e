#include "data/role/role_data_center.h"
#include "features/offerings/offering_rules.h"
#include "panels/ImpressPanel.h"
#include "support/game_test.h"

namespace game::offerings {
namespace {

using testing::Contains;
using testing::ElementsAre;

class OfferingsTest : public GameTest {
 protected:
  OfferingsTest() : GameTest("veteran") { Open(panels::ImpressPanel); }
};

TEST_F(OfferingsTest, AnOfferingBringsGoldAndAStickToDraw) {
  const int64_t gold = RoleDataCenter::Resources().gold;
  Tap("offer");
  EXPECT_GT(RoleDataCenter::Resources().gold, gold);
  Tap("sticksTab");
  EXPECT_THAT(Texts("sticksLeft"), ElementsAre("Fortune sticks to draw: 1"));
  Tap("draw");
  Pass(2);
  EXPECT_TRUE(IsShown("resultNumber"));
  Tap("closeResult");
  const auto drawn = Texts("records/0");

  SignInAgain();
  Open(panels::ImpressPanel);
  Tap("sticksTab");
  EXPECT_EQ(Texts("records/0"), drawn);
}

TEST_F(OfferingsTest, TheLastOfferingOfTheDayLeavesNone) {
  Answer("GC_Worship", R"({"useWorship": 21, "canBallot": 21})");
  EXPECT_FALSE(IsShown("offer"));
  EXPECT_TRUE(IsShown("recharge"));
}

TEST_F(OfferingsTest, ARefusedDrawCanBeTriedAgain) {
  Tap("offer");
  Tap("sticksTab");
  Serve(Serving::Refusing);
  Tap("draw");
  Serve(Serving::Usual);
  Sent();
  Tap("draw");
  EXPECT_THAT(Sent(), Contains("CG_Ballot times=1"));
}

TEST(OfferingRulesTest, GoldGrowsWithTheLevelAndEachOffering) {
  EXPECT_EQ(OfferingGold(10000, 6000, 0, 300), 6000);
  EXPECT_EQ(OfferingGold(25000, 6000, 0, 300), 15000);
  EXPECT_EQ(OfferingGold(10000, 6000, 10, 5000), 36000);
}

TEST(OfferingRulesTest, SeveralSticksAreDrawnFromAVipLevelOn) {
  EXPECT_EQ(SticksAtOnce(7, 2, 3), 1);
  EXPECT_EQ(SticksAtOnce(7, 3, 3), 5);
  EXPECT_EQ(SticksAtOnce(3, 3, 3), 3);
  EXPECT_EQ(SticksAtOnce(0, 3, 3), 0);
}

TEST(OfferingRulesTest, ADrawIsShownInTheOrderOfItsSticks) {
  Sticks sticks;
  for (const int64_t time : {40, 10, 30, 20}) {
    sticks.push_back(MakeShared<BallotBean>());
    sticks.back()->time = time;
  }
  const Sticks drawn = DrawnLast(sticks, 2);
  ASSERT_EQ(drawn.size(), 2u);
  EXPECT_EQ(drawn[0]->time, 30);
  EXPECT_EQ(drawn[1]->time, 40);
}

}  // namespace
}  // namespace game::offerings

/*
 * Plays the offering and stick-drawing screen as a player would, then checks the rules behind it
 * on their own. The fixture opens the panel in its constructor, so each screen test starts with it
 * up and goes on by taps, pushed answers and passing time. The rule tests need no screen: they
 * call the functions with literal values.
 */
#include "data/role/role_data_center.h"
#include "engine/accelerometer.h"
#include "engine/format.h"
#include "features/offerings/offering_rules.h"
#include "panels/ImpressPanel.h"
#include "support/game_test.h"
#include "tables/rules/shares.h"

namespace game::offerings {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsSupersetOf;
using testing::Not;

class OfferingsTest : public GameTest {
 protected:
  OfferingsTest() : GameTest("veteran") { Open(panels::ImpressPanel); }
};

TEST_F(OfferingsTest, AnOfferingBringsGoldAndAStickToDraw) {
  const int64_t gold = RoleDataCenter::Resources().gold;
  const auto promised = Texts("gold");
  Tap("offer");
  EXPECT_THAT(promised, Contains(Format("{0:N0}", RoleDataCenter::Resources().gold - gold)));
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

TEST_F(OfferingsTest, SeveralSticksAreNumberedAsTheyWereDrawn) {
  Tap("sticksTab");
  // Two of the three sticks belong to this draw, as curTimes says: those of times 2 and 3, shown
  // in that order as 2222 and 3333. The one of time 1 is left out.
  Answer("GC_Ballot", R"({"canBallot": 1, "curTimes": 2, "BallotsList": [
      {"BallotCode": 1111, "time": 1}, {"BallotCode": 3333, "time": 3}, {"BallotCode": 2222, "time": 2}]})");
  Pass(2);
  EXPECT_THAT(Texts("results/0"), IsSupersetOf({"1", "No. 2222"}));
  EXPECT_THAT(Texts("results/1"), IsSupersetOf({"2", "No. 3333"}));
}

TEST_F(OfferingsTest, ARefusedDrawCanBeTriedAgain) {
  Tap("offer");
  Tap("sticksTab");
  Serve(Serving::Refusing);
  Tap("draw");
  Serve(Serving::Usual);
  // Empties the record of sent messages, so that the check below sees only the second try.
  Sent();
  Tap("draw");
  EXPECT_THAT(Sent(), Contains("CG_Ballot times=1"));
}

TEST_F(OfferingsTest, ShakingThePhoneDrawsAStickToo) {
  // A reading at rest, a frame to feel it, then one 2.5 to the side: it is the change between the
  // two that makes the shake.
  const auto shake = [this] {
    for (const float sideways : {0.0f, 2.5f}) {
      Accelerometer::Current().Report({sideways, 0, 1});
      Frames(1);
    }
    Settle();
  };
  EXPECT_FALSE(Accelerometer::Exists());
  Tap("offer");
  Tap("sticksTab");
  Sent();
  shake();
  EXPECT_THAT(Sent(), Contains("CG_Ballot times=1"));
  Pass(2);
  EXPECT_TRUE(IsShown("resultNumber"));
  // Gives the player another stick, so that the next shake is ignored because of the open result
  // and not for want of sticks.
  Answer("GC_Show_Ballot", R"({"canBallot": 1})");
  shake();  // while the result is read
  EXPECT_THAT(Sent(), Not(Contains("CG_Ballot times=1")));
  Tap("closeResult");
  Tap("aboutSticks");
  shake();  // while the help is read
  EXPECT_THAT(Sent(), Not(Contains("CG_Ballot times=1")));
  Tap("UIHelpPanel/closeButton");
  Pass(1);
  shake();
  EXPECT_THAT(Sent(), Contains("CG_Ballot times=1"));
  Close(panels::ImpressPanel);
  EXPECT_FALSE(Accelerometer::Exists());
}

TEST(OfferingRulesTest, AShakeIsAJoltSidewaysAndCountsOnce) {
  struct Case {
    double time;
    float sideways;
    bool shaken;
  };
  Shake shake;
  // From 1 to 3.5 is a jolt of 2.5 and counts; from 5 to 7 is only 2. The 6 at 0.7 comes 0.4
  // seconds after that shake and is ignored, and the 9 at 0.8 is a new starting point for the jolt
  // of 3 at 0.9.
  for (const Case& each : std::initializer_list<Case>{{0.0, 5, false},  // held like that from the start
                                                      {0.1, 7, false},
                                                      {0.2, 1, false},  // back
                                                      {0.3, 3.5f, true},
                                                      {0.4, 0, false},
                                                      {0.7, 6, false},  // within half a second
                                                      {0.8, 9, false},  // felt anew
                                                      {0.9, 12, true}}) {
    EXPECT_EQ(shake.Feel(each.sideways, each.time), each.shaken) << each.time;
  }
}

TEST(OfferingRulesTest, GoldGrowsWithTheLevelAndEachOffering) {
  constexpr int32_t kBase = 6000, kNone = 0, kTen = 10;  // made today
  EXPECT_EQ(OfferingGold(kWholeShare, kBase, kNone, 300), 6000);
  EXPECT_EQ(OfferingGold(kWholeShare * 5 / 2, kBase, kNone, 300), 15000);
  // Ten offerings at half a share each add five wholes to the first: 6000 * (1 + 5) = 36000.
  EXPECT_EQ(OfferingGold(kWholeShare, kBase, kTen, kWholeShare / 2), 36000);
}

TEST(OfferingRulesTest, SeveralSticksAreDrawnFromAVipLevelOn) {
  constexpr int32_t kVip = 3;
  EXPECT_EQ(SticksAtOnce(7, kVip - 1, kVip), 1);
  // From kVip on, as many as are left but at most five: 7 gives 5, and 3 gives 3.
  EXPECT_EQ(SticksAtOnce(7, kVip, kVip), 5);
  EXPECT_EQ(SticksAtOnce(3, kVip, kVip), 3);
  EXPECT_EQ(SticksAtOnce(0, kVip, kVip), 0);
}

TEST(OfferingRulesTest, ADrawIsShownInTheOrderOfItsSticks) {
  Sticks sticks;
  for (const int64_t time : {40, 10, 30, 20}) {
    sticks.push_back(MakeShared<BallotBean>());
    sticks.back()->time = time;
  }
  // The two latest of 40, 10, 30 and 20 are taken, then put in rising order.
  const Sticks drawn = DrawnLast(sticks, 2);
  ASSERT_EQ(drawn.size(), 2u);
  EXPECT_EQ(drawn[0]->time, 30);
  EXPECT_EQ(drawn[1]->time, 40);
}

}  // namespace
}  // namespace game::offerings

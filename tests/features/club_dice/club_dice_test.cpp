/*
 * Checks the dice game of a club, first the rule that places the sixes and then the panel as a
 * player uses it. The fixture signs in as a member and opens the panel, so each panel test begins
 * in front of the dice. From there the tests tap buttons and read texts, nodes and the state of
 * the data center, or feed in a server message as JSON. Signing in again or coming back later
 * closes the loop, since the panel must then be opened anew.
 */
#include "data/club/club_shake_dice_data_center.h"
#include "data/club/own_club.h"
#include "data/role/role_data_center.h"
#include "engine/base/random.h"
#include "features/club_dice/dice_row.h"
#include "features/happy_go/public/dice.h"
#include "panels/CommonRewardPanel.h"
#include "panels/ShakeDicePanel.h"
#include "support/game_test.h"

namespace game::club_dice {
namespace {

using namespace testing;
using Dice = ClubShakeDiceDataCenter;

TEST(ThrownFacesTest, SixesLieAtTheEndAndNoOtherDiceShowsOne) {
  Random chance(7);
  // The last three cases are the edges: all sixes, more sixes asked for than dice thrown, and no
  // dice at all, which must give an empty list.
  for (const auto& [thrown, sixes] : {std::pair<size_t, size_t>(6, 2), {5, 0}, {4, 4}, {3, 9}, {0, 1}}) {
    const auto faces = ThrownFaces(thrown, sixes, chance);
    ASSERT_EQ(faces.size(), thrown);
    // With 6 dice and 2 sixes, i = 3 gives 3 <= 2 and no six, while i = 4 gives 2 <= 2 and a six.
    // As i stays below thrown, the unsigned difference cannot wrap.
    for (size_t i = 0; i < thrown; ++i)
      EXPECT_EQ(faces[i] == kSix, thrown - i <= sixes) << thrown << ' ' << i;
    EXPECT_THAT(faces, Each(AllOf(Ge(1), Le(kSix))));
  }
}

class ClubDiceTest : public GameTest {
 protected:
  ClubDiceTest() : GameTest("member") { Open(panels::ShakeDicePanel); }
  void Throw(std::string_view button) {
    Tap(button);
    Pass(3);
  }
  // A die is read by the number of its active child nodes, so the lists can be compared without
  // knowing the picture of a face.
  std::vector<ptrdiff_t> Faces() {
    std::vector<ptrdiff_t> faces;
    for (const auto* die : Find("shakeCubeResult").GetComponentsInChildren<happy_go::DiceCtrl>())
      faces.push_back(std::ranges::count_if(die->node().Children(), &Node::IsActive));
    return faces;
  }
};

TEST_F(ClubDiceTest, ThePlayerStandsBelowTheMembers) {
  Tap("membersTab");
  EXPECT_THAT(Texts("members/ownRow"), Contains("Ember"));
}

TEST_F(ClubDiceTest, TheOwnClubInTheRankingLeadsToItsMembers) {
  Answer("GC_Club_Dice_Rank", Join(R"({"clubDiceRankList": [{"rank": 1, "clubId": 1, "clubName": "Owls"},
                                      {"rank": 2, "clubName": "Night Watch", "clubId": )",
                                   OwnShortClubId(), "}]}"));
  // The foreign club comes first, because the members would already be shown once the own row had
  // been tapped.
  for (const auto& [row, leads] : {std::pair("clubs/0", false), {"clubs/1", true}}) {
    Tap(row);
    EXPECT_EQ(IsShown("members"), leads) << row;
  }
}

TEST_F(ClubDiceTest, TheDiceLieAsTheyDidWhenThePlayerComesBack) {
  for (const auto* button : {"shake", "changeFree"}) {
    Throw(button);
    const auto faces = Faces();
    ASSERT_THAT(faces, SizeIs(6));
    Close(panels::ShakeDicePanel);
    Open(panels::ShakeDicePanel);
    Pass(3);
    EXPECT_EQ(Faces(), faces) << button;
  }
}

TEST_F(ClubDiceTest, AThrowIsImprovedAndPaidAndTheThrowIsSpent) {
  Throw("shake");
  // Copied as a number, since the next throw changes the state it is read from.
  const int32_t first = Dice::State().shakeDiceData->imageCount;
  Throw("changeFree");
  const int32_t sixes = Dice::State().shakeDiceData->imageCount;
  EXPECT_GE(sixes, first);
  EXPECT_THAT(Texts("changeFree"), ElementsAre("Throw again (2/3)"));

  SignInAgain();  // the dice stay on the table
  Open(panels::ShakeDicePanel);
  EXPECT_EQ(Dice::State().shakeDiceData->imageCount, sixes);
  Throw("takeAward");
  EXPECT_TRUE(IsOpen(panels::CommonRewardPanel));
  Close(panels::CommonRewardPanel);
  EXPECT_THAT(Texts("throws"), ElementsAre("Throws left: 2"));
  SignInAgain();
  Open(panels::ShakeDicePanel);
  EXPECT_THAT(Texts("throws"), ElementsAre("Throws left: 2"));
}

TEST_F(ClubDiceTest, TheOwnLineWaitsInTheHiddenRankingOfMembers) {
  Tap("membersTab");
  EXPECT_THAT(Texts("members/ownRow"), Contains(RoleDataCenter::Info().name));
}

TEST_F(ClubDiceTest, EachDayHasItsOwnThrows) {
  Throw("shake");
  Throw("takeAward");
  Close(panels::CommonRewardPanel);
  EXPECT_THAT(Texts("throws"), ElementsAre("Throws left: 2"));
  ComeBackAfter(24);
  Open(panels::ShakeDicePanel);
  EXPECT_THAT(Texts("throws"), ElementsAre("Throws left: 3"));
}

TEST_F(ClubDiceTest, OnceTheFreeChangesAreSpentTheNextOnesCostMore) {
  Answer("GC_Club_Start_Dice", R"({"gameStatus": 1, "gameTimes": 1, "imageCount": 2})");
  // The price does not grow without end: ten more for each paid change would make 520 after 50,
  // but 80 is expected.
  for (const auto& [paid, price] : {std::pair(0, "20"), {1, "30"}, {50, "80"}}) {
    Answer("GC_Club_Change_Dice",
           Join(R"({"imageCount": 3, "changeShakeTimes": 0, "payChangeShakeTimes": )", paid, "}"));
    Pass(3);
    EXPECT_THAT(Texts("changePaid"), ElementsAre(price));
    EXPECT_FALSE(IsShown("changeFree"));
  }
}

}  // namespace
}  // namespace game::club_dice

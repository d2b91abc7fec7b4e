/*
 * Signs days on the weekly, monthly and luxury tracks and checks the rewards, the labels and the
 * red dot that follow. Several tests plant the state of a track with WillHold and log in again, so
 * that the screen opens on a chosen day. Cells of the grids count from 0 while signed days count
 * from 1, so cell 2 is the third day.
 */
#include "data/dots/dots.h"
#include "data/items/owned.h"
#include "data/sign_in/sign_in_logic.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "support/game_test.h"

namespace game::sign_in {
namespace {

using testing::Contains;
using testing::HasSubstr;

class SignInTest : public GameTest {
 protected:
  using GameTest::GameTest;
};

TEST_F(SignInTest, EachDayIsSignedOnce) {
  WillAnswer("GC_Sys_Reward", "{}");
  Open("City/SignInPanel");
  const int64_t gems = OwnedCount(EItemType::Diamond);
  Tap("weekGrid/listGrid/2/signBtn");
  EXPECT_EQ(OwnedCount(EItemType::Diamond), gems + 60);
  EXPECT_THAT(Texts("weekGrid/listGrid/2"), Contains("Signed"));
  EXPECT_THAT(Texts("weekGrid/listGrid/3"), Contains("Tomorrow"));

  SignInAgain();
  Open("City/SignInPanel");
  // The signed day is remembered across a login, and no other button may appear until the next
  // day.
  EXPECT_FALSE(IsShown("signBtn"));
  ComeBackAfter(24);
  Open("City/SignInPanel");
  Tap("weekGrid/listGrid/3/signBtn");
  // Cell 3 is the fourth day, so four days are signed now.
  EXPECT_EQ(SignInLogic::GetSignInDays(EmSignInType::sevenDays), 4);
}

TEST_F(SignInTest, AHeroOfTheDayIsSeenBeforeTheRewards) {
  // Seven days are done, and the eighth brings a hero. The state has to be planted before the
  // login that loads it.
  WillHold("signIn", R"({"tracks": [{"type": 1, "progress": 7, "status": 0, "day": 0}]})");
  SignInAgain();
  Open("City/SignInPanel");
  Tap("signBtn");
  ASSERT_TRUE(IsOpen("City/HeroComposeUIPanel"));
  // The rewards wait until the hero's panel is closed.
  EXPECT_FALSE(IsOpen("Global/CommonRewardPanel"));
  Close("City/HeroComposeUIPanel");
  EXPECT_TRUE(IsOpen("Global/CommonRewardPanel"));
}

TEST_F(SignInTest, TheLastWeekTellsWhereSigningGoesOn) {
  // Fourteen days are two full weeks, so this signing falls in the week after them.
  WillHold("signIn", R"({"tracks": [{"type": 1, "progress": 14, "status": 0, "day": 0}]})");
  SignInAgain();
  Open("City/SignInPanel");
  Tap("signBtn");
  Close("Global/CommonRewardPanel");
  EXPECT_THAT(Texts("UILogPanel"), Contains(HasSubstr("Shows")));
}

class SignInMonthTest : public SignInTest {
 protected:
  SignInMonthTest() : SignInTest("reveller") {}
};

TEST_F(SignInMonthTest, ThePatronsTrackOpensWithAPurchase) {
  Open("City/SignInPanel");
  Tap("monthGrid/listGrid/11/icon");
  Close("Global/CommonRewardPanel");
  EXPECT_EQ(SignInLogic::GetSignInDays(EmSignInType::thirtyDays), 12);
  Tap("SignInPanel/luxuryTab");
  Tap("monthGrid/listGrid/3/icon");
  // Without the purchase the tap brings an offer, and the track stays at 3 days.
  EXPECT_TRUE(IsShown("luxuryTip"));
  EXPECT_EQ(SignInLogic::GetSignInDays(EmSignInType::luxury), 3);
  Tap("luxuryTip/later");
  EXPECT_FALSE(IsDotLit(EmRedPointType::SignInCanSign));
  // Pushed to the client while the panel is open: the dot, the tab and the cell must all light up
  // without reopening it.
  Answer("GC_SignIn",
         R"({"signInInfo": {"type": 3, "progress": 4, "status": 0}})");  // which a purchase brings
  EXPECT_TRUE(IsDotLit(EmRedPointType::SignInCanSign));
  EXPECT_TRUE(IsShown("luxuryTab/luxuryReady"));
  EXPECT_TRUE(IsShown("monthGrid/listGrid/3/ready"));
  Close("City/SignInPanel");
  Open("City/SignInPanel");
  EXPECT_THAT(Texts("daysIn30"), Contains("Signed 12 of 30"));  // everybody's track comes first
}

}  // namespace
}  // namespace game::sign_in

/*
 * Checks the beginners' recruiting event: the favoured group, the likes for line-ups, the count of
 * recruits and the end after a week. NewbieUpTest opens the event's panel in its constructor, so
 * its tests begin with taps at once. NewcomersLuckTest prepares a fresh account and starts the
 * city, and its tests come to the event through the recruit panel.
 */
#include "data/recruit/newbie_up.h"
#include "features/guide/beginners_guide.h"
#include "panels/NBOnTrackPanel.h"
#include "panels/OpenFunctionShinePanel.h"
#include "panels/RecruitPanel.h"
#include "panels/UITenRecruitHeroPanel.h"
#include "protocol/newbierecruitup.h"
#include "shell/game_state.h"
#include "support/game_test.h"

namespace game::recruit {
namespace {

using testing::Contains;
using testing::ElementsAre;

class NewbieUpTest : public GameTest {
 protected:
  NewbieUpTest() : GameTest("patron") { Open(panels::NBOnTrackPanel); }
  static int32_t Favoured() { return NewbieUpControl::GetCurrentSelectHero()->GetID(); }
};

TEST_F(NewbieUpTest, ASavedGroupIsFavoured) {
  ASSERT_EQ(Favoured(), 1);
  // Rows count from 0 and the ids from 1, so choosing groups/1 and saving turns Favoured() from 1
  // into 2.
  Tap("groups/1/choose");
  Tap("save");
  EXPECT_FALSE(IsOpen(panels::NBOnTrackPanel));
  SignInAgain();
  EXPECT_EQ(Favoured(), 2);
}

TEST_F(NewbieUpTest, AnUnsavedGroupIsAskedForOnce) {
  Tap("groups/1/choose");
  // Drops the requests made so far, so that the empty list below speaks for the two attempts to
  // close.
  Sent();
  Tap("NBOnTrackPanel/closeButton");
  // Cancelling the question leaves the panel open. The second attempt then closes it without
  // asking again.
  Tap("CancelBtn");
  EXPECT_TRUE(IsOpen(panels::NBOnTrackPanel));
  Tap("NBOnTrackPanel/closeButton");
  EXPECT_FALSE(IsOpen(panels::NBOnTrackPanel));
  EXPECT_THAT(Sent(), ElementsAre());
  EXPECT_EQ(Favoured(), 1);
}

TEST_F(NewbieUpTest, NewsOfTheGroupsLeavesAnUnsavedChoice) {
  Tap("groups/1/choose");
  // The news comes between choosing and saving. If it reset the choice, the group saved below
  // would be the old one and Favoured() would stay 1.
  NewbierecruitupCGMessage::CG_Show_NewbieRecruit_Up_Info(true);
  Pass(1);
  Tap("save");
  EXPECT_EQ(Favoured(), 2);
}

TEST_F(NewbieUpTest, HeroesWhoAreDrawnInARowCountToo) {
  const int32_t before = NewbieUpControl::GetRecruitCount();
  Open(panels::UITenRecruitHeroPanel, {int64_t{1}, /*withGems=*/true});
  EXPECT_EQ(NewbieUpControl::GetRecruitCount(), before + 10);
}

TEST_F(NewbieUpTest, ALikeCanBeTakenBack) {
  Tap("lineUpsTab");
  Tap("lineUps/1/like");
  // Type 1 gives the like and type 0 takes it back; lineUps/1 is the line-up with id 2.
  EXPECT_THAT(Sent(), Contains("CG_NewbieRecruit_Up_Agree type=1 lineUpId=2"));
  EXPECT_THAT(Texts("lineUps"), Contains("19"));
  Tap("lineUps/1/like");
  EXPECT_THAT(Sent(), Contains("CG_NewbieRecruit_Up_Agree type=0 lineUpId=2"));
}

// Who has just opened the event by reaching its level, on his first evening.
class NewcomersLuckTest : public GameTest {
 protected:
  NewcomersLuckTest() : GameTest("newcomer") {
    // The answer has to be prepared before the login that is to receive it.
    WillAnswer("GC_Loading_Role", R"({"roleInfoBean": {"lv": 4}, "roleResBean": {"diamond": 3000}})");
    SkipGuide();
    SignInAgain();
    GameStateManager::Instance().Start(SceneStart::City);
    Settle();
  }
};

TEST_F(NewcomersLuckTest, ANewcomerChoosesAPairInThePlayhouseAndRecruitsWithLuck) {
  while (IsOpen(panels::OpenFunctionShinePanel)) {  // for what else is new, with a tour
    Tap("OpenFunctionShinePanel/close (1)");
    guide::SkipGuide();
    Settle();
  }
  Tap("SceneUIPanelCity/playhouse");
  Pass(0.5);
  ASSERT_TRUE(IsOpen(panels::RecruitPanel));
  EXPECT_FALSE(IsShown("newbieUpView/title_TotalCount")) << "his recruits don't count yet";
  Tap("newbieUpView/emptyGo");
  Tap("groups/1/choose");
  Tap("save");
  EXPECT_THAT(Texts("newbieUpView"), Contains("Lucky recruits left: 60"));
  EXPECT_TRUE(IsShown("newbieUpView/title_TotalCount"));
  Tap("advanceRecruit/onceBtn");
  // One draw has used one of the 60, and the count of 59 must hold after a new login.
  SignInAgain();
  Open(panels::RecruitPanel);
  EXPECT_THAT(Texts("newbieUpView"), Contains("Lucky recruits left: 59"));
}

TEST_F(NewcomersLuckTest, ItEndsAfterAWeek) {
  constexpr int kWeek = 7 * 24;
  // After 167 of 168 hours the event is still there. Two more make 169, and it has to vanish from
  // the panel while that is open.
  ComeBackAfter(kWeek - 1);
  Open(panels::RecruitPanel);
  EXPECT_TRUE(IsShown("newbieUpView/parentGo"));
  LetHoursPass(2);
  EXPECT_FALSE(IsShown("newbieUpView/parentGo"));
}

}  // namespace
}  // namespace game::recruit

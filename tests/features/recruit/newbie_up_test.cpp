#include "data/recruit/newbie_up.h"
#include "panels/NBOnTrackPanel.h"
#include "protocol/newbierecruitup.h"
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
  Tap("groups/1/choose");
  Tap("save");
  EXPECT_FALSE(IsOpen(panels::NBOnTrackPanel));
  SignInAgain();
  EXPECT_EQ(Favoured(), 2);
}

TEST_F(NewbieUpTest, AnUnsavedGroupIsAskedForOnce) {
  Tap("groups/1/choose");
  Sent();
  Tap("NBOnTrackPanel/closeButton");
  Tap("CancelBtn");
  EXPECT_TRUE(IsOpen(panels::NBOnTrackPanel));
  Tap("NBOnTrackPanel/closeButton");
  EXPECT_FALSE(IsOpen(panels::NBOnTrackPanel));
  EXPECT_THAT(Sent(), ElementsAre());
  EXPECT_EQ(Favoured(), 1);
}

TEST_F(NewbieUpTest, NewsOfTheGroupsLeavesAnUnsavedChoice) {
  Tap("groups/1/choose");
  NewbierecruitupCGMessage::CG_Show_NewbieRecruit_Up_Info(true);
  Pass(1);
  Tap("save");
  EXPECT_EQ(Favoured(), 2);
}

TEST_F(NewbieUpTest, ALikeCanBeTakenBack) {
  Tap("lineUpsTab");
  Tap("lineUps/1/like");
  EXPECT_THAT(Sent(), Contains("CG_NewbieRecruit_Up_Agree type=1 lineUpId=2"));
  EXPECT_THAT(Texts("lineUps"), Contains("19"));
  Tap("lineUps/1/like");
  EXPECT_THAT(Sent(), Contains("CG_NewbieRecruit_Up_Agree type=0 lineUpId=2"));
}

}  // namespace
}  // namespace game::recruit

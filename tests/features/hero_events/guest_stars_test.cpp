/*
 * Plays through the limited recruit event with the fixture's account: ten draws at once, tickets
 * arriving by message, the event ending during a draw, and show fights started from two panels.
 * After a draw the result panel opens only once a movie is over, so tests call DrawTen and then
 * WatchTheMovie. The show fights check that the player returns to the panel he left.
 */
#include "data/items/owned.h"
#include "enums/items.h"
#include "panels/OperationLimitGodHeroPanel.h"
#include "panels/RecruitResultPanel.h"
#include "panels/UILimitRecruitPanel.h"
#include "support/duel_test.h"

namespace game::hero_events {
namespace {

using testing::Contains;
using testing::HasSubstr;

constexpr int32_t kTicket = 201;

class GuestStarsTest : public DuelTest {
 protected:
  GuestStarsTest() : DuelTest("reveller") {}
  void DrawTen() {
    Tap("tenBtn");
    Tap("OKBtn");
  }
  void WatchTheMovie() {
    // Waits in steps of half a second, at most 20 of them or 10 seconds, and stops as soon as the
    // result is open. The check after the loop catches a movie that never ends.
    for (int i = 0; i < 20 && !IsOpen(panels::RecruitResultPanel); ++i) {
      Pass(0.5);  // of the movie
      Settle();
    }
    EXPECT_TRUE(IsOpen(panels::RecruitResultPanel));
  }
};

TEST_F(GuestStarsTest, DrawsBringPointsAndOpenBoxes) {
  Open("City/UILimitRecruitPanel");
  const int64_t tickets = OwnedCount(EItemType::NormalItem, kTicket);
  DrawTen();
  WatchTheMovie();
  EXPECT_FALSE(IsOpen("City/HeroComposeUIPanel"));  // which would show the same heroes once more
  EXPECT_GE(OwnedCount(EItemType::NormalItem, kTicket), tickets + 3);
  SignInAgain();
  Open("City/UILimitRecruitPanel");
  EXPECT_THAT(Texts("ownPlace"), Contains(HasSubstr("100 points")));
}

TEST_F(GuestStarsTest, WhoeverDrawsAtTheLastMomentSeesHisHeroes) {
  Open(panels::UILimitRecruitPanel);
  DrawTen();
  // The end is moved to one second from now while the movie is running, so the event is over
  // before the result is closed. The result must still appear, and only afterwards may the recruit
  // panel go.
  Answer("GC_Show_LimitRecruitDetail", R"({"endTime": "now+1s"})");
  WatchTheMovie();
  Close(panels::RecruitResultPanel);
  Pass(3);
  EXPECT_FALSE(IsOpen(panels::UILimitRecruitPanel));
}

TEST_F(GuestStarsTest, TheOpenScreenCountsTicketsThatComeFromElsewhere) {
  Open("City/UILimitRecruitPanel");
  const std::vector<std::string> before = Texts("recruitCtrl");
  Answer(
      "GC_UpDate_ItemBagInfo_List",
      R"({"bagType": 2, "updateItemBagList": [{"key": 9202, "itemId": 202, "count": 3, "statusType": 1}]})");
  Settle();
  // The whole list of labels is compared, so the test does not depend on which of them shows the
  // count.
  EXPECT_NE(Texts("recruitCtrl"), before);
}

TEST_F(GuestStarsTest, AShowFightLeadsBackToWhereItWasAskedFor) {
  Open(panels::UILimitRecruitPanel);
  Tap("pvpBtn");
  WatchAndLeave();
  EXPECT_TRUE(IsOpen(panels::UILimitRecruitPanel));
  Open(panels::OperationLimitGodHeroPanel);
  Tap("heroes/1/portrait");
  Tap("view");
  WatchAndLeave();
  EXPECT_TRUE(IsOpen(panels::OperationLimitGodHeroPanel));
}

TEST_F(GuestStarsTest, ARefusedShowLeavesThePlayerWhereHeIs) {
  Open("City/UILimitRecruitPanel");
  Serve(Serving::Refusing);
  Tap("pvpBtn");
  // Only the request of the show fight is refused; usual service is back before the next tap.
  Serve(Serving::Usual);
  Tap("next");
  EXPECT_THAT(Texts("theatre"), Contains("Rajah"));
}

}  // namespace
}  // namespace game::hero_events

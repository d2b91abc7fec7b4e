/*
 * Tests the wish events, in which coins buy wishes and wishes open chests, for a player and for
 * everyone together. One test runs the same course through three events, which differ in their
 * panels and their WishEvent object. Others change the outside conditions: the running time of the
 * event, the wishes already made, the server's answer. Checks that matter beyond one visit are
 * repeated after the panel is reopened or after a new sign-in.
 */
#include "data/items/owned.h"
#include "data/wishes/wish_events.h"
#include "engine/ui/sprite.h"
#include "enums/items.h"
#include "features/wishes/wish_event.h"
#include "panels/OtherPlayerInfoPanel.h"
#include "support/game_test.h"

namespace game::wishes {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::Not;
using testing::StartsWith;

class WishesTest : public GameTest {
 protected:
  WishesTest() : GameTest("reveller") {}
  static int64_t Coins(const WishEvent& event) { return OwnedCount(EItemType::NormalItem, event.coin()); }
};

TEST_F(WishesTest, AWishCostsACoinAndAReachedChestIsTakenOnce) {
  struct Case {
    std::string_view panel, popup;
    // A reference to the event itself, so own() and common() give the current numbers at each
    // call.
    const WishEvent& event;
  };
  const Case cases[] = {{"City/AnniversaryWishPanel", "City/AnniversaryWishBuyPopup", kWishingWell},
                        {"City/SpringFestivalWishPanel", "City/SpringFestivalWishBuyPopup", kSpringFestival},
                        {"City/ChristmasWishMainPanel", "City/ChristmasWishPanel", kChristmas}};
  for (const auto& [panel, popup, event] : cases) {
    SCOPED_TRACE(panel);
    Open(panel);
    const int64_t coins = Coins(event), wishes = event.own().wishes, of_all = event.common().wishes;
    Tap("wishBtn");
    ASSERT_TRUE(IsOpen(popup));
    // The popup starts with one wish, and plus makes it two. That is why the coins fall by 2 and
    // both counts rise by 2.
    Tap("plus");
    Tap("confirm");
    EXPECT_EQ(Coins(event), coins - 2);
    EXPECT_EQ(event.own().wishes, wishes + 2);
    EXPECT_EQ(event.common().wishes, of_all + 2);

    // This copy keeps the steps alive while the iterator points into them. Only the place is used
    // later, since the state of the chest changes once it is collected.
    const Ladder ladder = event.own();
    const auto ready = std::ranges::find(ladder.steps, RewardState::Collect, &RewardLine::state);
    ASSERT_NE(ready, ladder.steps.end());
    const auto place = ready - ladder.steps.begin();
    const std::string chest = Join("ownSteps/chests/", place, "/box");
    Tap(chest);
    Settle();
    EXPECT_EQ(event.own().steps[static_cast<size_t>(place)].state, RewardState::Collected);
    // Both the wishes and the emptied chest have to survive a new sign-in, or the chest could be
    // taken twice.
    SignInAgain();
    Open(panel);
    EXPECT_EQ(event.own().wishes, wishes + 2);
    EXPECT_EQ(event.own().steps[static_cast<size_t>(place)].state, RewardState::Collected);
  }
}

TEST_F(WishesTest, NoWishBringsAChestCloserOnceAllAreReached) {
  Open("City/AnniversaryWishPanel");
  EXPECT_TRUE(IsShown("ownAbout"));
  EXPECT_THAT(Texts("ownNextTitle"), ElementsAre("In the next chest"));
  // 100000 wishes are more than the last chest needs. The panel is opened again so that it shows
  // this number.
  WillHold("wishes465", R"({"made": 100000})");
  Open("City/AnniversaryWishPanel");
  EXPECT_TRUE(kWishingWell.own().all_reached);
  EXPECT_FALSE(IsShown("ownAbout"));
  EXPECT_THAT(Texts("ownNextTitle"), ElementsAre("In the last chest")) << "until it is collected";
}

TEST_F(WishesTest, WhoeverStaysCanWishAgainInTheNextEdition) {
  // Announces the event with a given end; unless told otherwise it began a day ago. Calls that
  // keep the default begin therefore describe the same edition.
  const auto lists = [&](std::string_view end, std::string_view begin = "now-1d") {
    Answer("GC_Show_Activity",
           Join(R"({"activityList": [{"operType": 1, "activityId": 465, "type": 465, "startTime": ")", begin,
                R"(", "endTime": ")", end, R"("}]})"));
  };
  Open("City/AnniversaryWishPanel");
  lists("now+2s");
  Tap("wishBtn");
  // The event ends after two seconds while the popup is open, so the popup has to close by itself,
  // and the next tap must not bring it back.
  Pass(4);
  Settle();
  EXPECT_FALSE(IsOpen("City/AnniversaryWishBuyPopup")) << "it is over";
  Tap("wishBtn");
  EXPECT_FALSE(IsOpen("City/AnniversaryWishBuyPopup"));
  // The panel has stayed open throughout, and the later end alone has to make wishing possible
  // again.
  lists("now+7d");
  Tap("wishBtn");
  EXPECT_TRUE(IsOpen("City/AnniversaryWishBuyPopup"));
  // The event is still running, but with a new begin it is a different edition, so the popup of
  // the old one has to go.
  lists("now+14d", "now");
  EXPECT_FALSE(IsOpen("City/AnniversaryWishBuyPopup")) << "one edition ends as the next one begins";
}

TEST_F(WishesTest, OnlyWhoPlaysOnTheOwnServerCanBecomeAFriend) {
  Open("City/AnniversaryWishPanel");
  Tap("commonTab");
  for (const std::string_view row : {"ranks/0", "ranks/1"}) {
    // Matches only returns a bool, so a row from another server doesn't fail here but sets what is
    // expected of the button.
    const bool is_near = testing::Matches(Contains("S3"))(Texts(row));
    Tap(row);
    EXPECT_EQ(IsShown("addFriendBtn"), is_near) << row;
    Close(panels::OtherPlayerInfoPanel);
  }
}

TEST_F(WishesTest, EachVisitBeginsWithTheOwnWishes) {
  Open("City/AnniversaryWishPanel");
  Tap("commonTab");
  EXPECT_FALSE(IsShown("ownSteps"));
  Close("City/AnniversaryWishPanel");
  // The panel was closed on the common tab and must not come back with it.
  Open("City/AnniversaryWishPanel");
  EXPECT_TRUE(IsShown("ownSteps"));
}

TEST_F(WishesTest, EveryChestOfAllTownsLightsAStringOnTheTree) {
  Open("City/ChristmasWishMainPanel");
  // States 2 and 1 both light their string, and 0 leaves it dark.
  Answer("GC_Show_Server_Christma_Info", R"({"serverChristmaNum": 6000, "christmaRewardList": [
    {"rewardId": 1201, "rewardState": 2}, {"rewardId": 1202, "rewardState": 1}, {"rewardId": 1203, "rewardState": 0}]})");
  std::vector<bool> burns;  // by string, of which each has three lamps
  // Lamps 0 to 2 belong to the first string, 3 to 5 to the second and 6 to 8 to the third, so one
  // lamp of each is enough.
  for (const char* lamp : {"lights/0", "lights/3", "lights/6"})
    burns.push_back(Find(lamp).GetComponent<UISprite>()->SpriteName() != "marks/dot_grey");
  EXPECT_THAT(burns, ElementsAre(true, true, false));
}

TEST_F(WishesTest, ARefusedWishIsNotCelebrated) {
  Open("City/AnniversaryWishPanel");
  Tap("wishBtn");
  // The server refuses only after the popup is open, so it is the wish itself that fails.
  Serve(Serving::Refusing);
  Tap("confirm");
  Settle();
  EXPECT_THAT(Texts(), Not(Contains(StartsWith("The well has heard"))));
}

}  // namespace
}  // namespace game::wishes

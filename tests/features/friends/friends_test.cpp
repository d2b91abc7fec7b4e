/*
 * Drives the friend and invitation panels as a player would and checks the rows they show, the
 * requests they send and the data they leave behind. Tests either use the friends that the test
 * server supplies or hand in a list through Answer. Where a test must prove that nothing was sent,
 * it calls Sent() beforehand to drop the earlier requests. Leaving a tab and coming back builds
 * its page again, which several tests use to tell kept state from what was merely on screen.
 */
#include "data/friends/friend_data_center.h"
#include "data/friends/invite_data_center.h"
#include "data/items/owned.h"
#include "enums/items.h"
#include "panels/CommonRewardPanel.h"
#include "panels/FriendPanel.h"
#include "panels/InviteActivePanel.h"
#include "panels/OtherPlayerInfoPanel.h"
#include "support/game_test.h"

namespace game {
namespace {

using testing::Contains;
using testing::IsEmpty;
using testing::Not;

class FriendsTest : public GameTest {};

TEST_F(FriendsTest, PointsAreExchangedOnceADayAndKept) {
  const int64_t before = OwnedCount(EItemType::FriendShip, 0);
  Open(panels::FriendPanel);
  Tap("friendListGrid/0/sendFirendshipBtn");
  EXPECT_THAT(Texts("friendListGrid/0"), Contains("Given"));
  Tap("getAndSendFriendshipBtn");
  Close(panels::CommonRewardPanel);

  SignInAgain();
  // The count is compared after a new sign-in, so it comes from what the server kept and not from
  // the panel's own sum. Four friends with one point each make 4.
  EXPECT_EQ(OwnedCount(EItemType::FriendShip, 0), before + 4) << "one of each friend";
  Open(panels::FriendPanel);
  // Drops the requests of signing in and opening the panel, so that the check below sees only
  // those of the two taps.
  Sent();
  Tap("getAndSendFriendshipBtn");
  Tap("friendListGrid/0/getFriendshipBtn");
  EXPECT_THAT(Sent(), IsEmpty());
  Tap("searchTab");
  Tap("friendsTab");
  EXPECT_THAT(Texts("friendListGrid/0"), Contains("Given")) << "also when the page comes back";
}

TEST_F(FriendsTest, FriendsAreOrderedByPointAndAbsence) {
  Open(panels::FriendPanel);
  // Friend 5 has sent a point. `lastLoginTime` tells how many milliseconds ago a friend was seen.
  Answer("GC_Friend_Init", R"({"state": 1, "canReceieveFriendShipList": [5], "friendList": [
      {"roleId": 1, "headIcon": 1009, "lastLoginTime": 300000}, {"roleId": 2, "headIcon": 1009, "lastLoginTime": 299999},
      {"roleId": 3, "headIcon": 1009, "lastLoginTime": 3600000}, {"roleId": 5, "headIcon": 1009, "lastLoginTime": 9000000000}]})");
  // Friend 5 leads because of his point, though he was away longest: 9000000000 ms are about 104
  // days, yet the text stops at 7 d. Then the most recent come first: 299999 ms is just under five
  // minutes and still counts as online, 300000 ms is exactly 5 min, and 3600000 ms is 1 h.
  const char* const expected[] = {"Seen 7 d ago", "Online", "Seen 5 min ago", "Seen 1 h ago"};
  for (int row = 0; row < 4; ++row) EXPECT_THAT(Texts(Join("friendListGrid/", row)), Contains(expected[row]));
}

TEST_F(FriendsTest, AFriendKeepsHisPlaceWhileHeartsAreCollected) {
  Open(panels::FriendPanel);
  const auto names = [&] {
    std::vector<std::string> names;
    // The first text of a row serves as the friend's name, so a row without any text would break
    // this.
    for (int row = 0; row < 3; ++row) names.push_back(Texts(Join("friendListGrid/", row)).front());
    return names;
  };
  const auto before = names();
  for (int row = 0; row < 3; ++row) {
    Tap(Join("friendListGrid/", row, "/getFriendshipBtn"));
    Pass(6);  // its notice comes and goes
    EXPECT_EQ(names(), before);
  }
  // Only coming back to the tab may sort the list anew. Sorting during the taps would move another
  // friend under the player's finger.
  Tap("searchTab");
  Tap("friendsTab");
  EXPECT_NE(names(), before);
}

TEST_F(FriendsTest, AWholeRowLeadsToItsPlayer) {
  for (const auto& [tab, list] : {std::pair("friendsTab", "friendListGrid"),
                                  {"searchTab", "searchListGrid"},
                                  {"applyTab", "applyListGrid"}}) {
    Open(panels::FriendPanel);
    Tap(tab);
    // Taps the row itself and not one of its buttons.
    Tap(Join(list, "/0"));
    EXPECT_TRUE(IsOpen(panels::OtherPlayerInfoPanel)) << list;
    Close(panels::OtherPlayerInfoPanel);
  }
}

TEST_F(FriendsTest, AnEmptyListLeadsToWhereFriendsAreFound) {
  Open(panels::FriendPanel);
  Answer("GC_Friend_Init", R"({"state": 1, "friendList": []})");
  Tap("friendListGrid/find");
  EXPECT_TRUE(IsShown("searchPanel"));
  EXPECT_FALSE(IsShown("friendPanel"));
}

TEST_F(FriendsTest, AnApplicantBecomesAFriendAndTheOwnKeyIsNotSent) {
  Open(panels::FriendPanel);
  Tap("applyTab");
  Tap("applyListGrid/0/accept");
  // One of two applicants moves over: the applicants drop to 1 and the friends rise from 4 to 5.
  // Both lists must change without being fetched again by the test.
  EXPECT_EQ(FriendDataCenter::FriendDataBuffer()->applyList->size(), 1u);
  EXPECT_EQ(FriendDataCenter::FriendDataBuffer()->friendList->size(), 5u)
      << "profiles look up here who is a friend";
  Tap("friendsTab");
  EXPECT_THAT(Texts(), Contains("Friends 5/30"));

  Tap("searchTab");
  Sent();
  const char *const own_key = "10010002", *const friends_key = "20010001";
  // Nothing entered, the player's own key and the key of somebody who is already a friend are all
  // turned down before a request is made.
  for (const char* refused : {"", own_key, friends_key}) {
    Type("uidInput", refused);
    Tap("applyByKey");
    EXPECT_THAT(Sent(), IsEmpty()) << refused;
  }
  Pass(5);  // the toasts go
  Type("uidInput", "123");
  Tap("applyByKey");
  EXPECT_THAT(Texts(), Contains("No player of your server has this ID. Check it and try again."));
  // A failed search leaves the suggested players in the list. They go only once a search has
  // succeeded, as checked at the end.
  EXPECT_THAT(Texts("searchListGrid"), Contains("Nettle"));
  // A right-to-left mark, the Arabic-Indic digits for 20110001 and a trailing space. The input has
  // to be reduced to plain digits before it can match a key.
  Type("uidInput", "\u200F\u0662\u0660\u0661\u0661\u0660\u0660\u0660\u0661 ");  // from an Arabic text
  Tap("applyByKey");
  EXPECT_TRUE(FriendDataCenter::IsMyFriend(20110001));
  EXPECT_THAT(Texts("searchListGrid"), Not(Contains("Nettle")));
}

TEST_F(FriendsTest, InvitationRewardsAreClaimedOnceAndACodeIsEnteredOnce) {
  Open(panels::InviteActivePanel);
  EXPECT_FALSE(IsShown("guestRewards/2/collect"));
  Tap("guestRewards/1/collect");
  Close(panels::CommonRewardPanel);
  // Claiming row 1 leaves row 0 open, so each reward is claimed by itself and a higher one does
  // not include the lower ones.
  EXPECT_TRUE(IsShown("guestRewards/0/collect"));
  EXPECT_FALSE(IsShown("guestRewards/1/collect"));

  Tap("activeTab");
  Tap("companyRewards/0/collect");
  Close(panels::CommonRewardPanel);
  EXPECT_THAT(Texts("companyRewards/0"), Contains("Not yet"));  // for more active friends

  Tap("codeTab");
  Sent();
  // Confirms an empty field. The check of Sent() further down covers this tap as well as the one
  // with the player's own code.
  Tap("btnOk");
  ASSERT_EQ(InviteDataCenter::State().inviteActiveData->invitationnum, "LAMP-4821");
  // Differs from the own code only in its case and a trailing space, so the comparison has to
  // ignore both.
  Type("inputInviteCode", "lamp-4821 ");  // the player's own, as keyboards complete it
  Tap("btnOk");
  EXPECT_THAT(Sent(), IsEmpty());
  Type("inputInviteCode", "Wick-1207 ");
  Tap("btnOk");
  EXPECT_FALSE(IsShown("btnOk"));
}

}  // namespace
}  // namespace game

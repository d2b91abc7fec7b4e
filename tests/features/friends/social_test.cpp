/*
 * Covers the social centre: linking the account, trading stamina, inviting friends and the signed
 * request that sends stamina. The first test goes through the panels against the test server. The
 * others hand replies to FBGetResultFromServer and put a FakeHttp in place, either to keep real
 * answers from overwriting that state or to read the request that was made.
 */
#include "core/digest.h"
#include "data/friends/fb_invite_data_center.h"
#include "data/login/login_account.h"
#include "engine/scene/world.h"
#include "panels/FBInviteMainUIPanel.h"
#include "panels/FBInvite_popUIpanel.h"
#include "panels/FriendPanel.h"
#include "protocol/friend.h"
#include "shell/download_manager.h"
#include "support/fake_http.h"
#include "support/game_test.h"

namespace game {
namespace {

using testing::Contains;

// The centre's replies that the tests hand in read "code;field;...":
//   20800;NAME                        the account is linked, and goes by this name there
//   20700;INVITED;PLACES;SENT         friends by name: who was invited, who can be sent stamina, who has been
class SocialTest : public GameTest {};

TEST_F(SocialTest, TheAccountIsLinkedStaminaIsTradedAndFriendsAreInvitedOnce) {
  Open(panels::FriendPanel);
  Tap("socialBtn");
  Tap("bind");
  Tap("btnPhysicalSend");
  EXPECT_THAT(Texts("physicalSendPage"), Contains("6/30"));
  Tap("getTab");
  Tap("btnPhysicalGet");
  EXPECT_THAT(Texts("physicalGetPage"), Contains("6/30"));

  Tap("sendTab");
  Tap("invite");
  Tap("btnAllCheck");
  // All friends are ticked at first, so this tap takes the tick off the first one. He is then the
  // single entry left in fbInviteNoList after the invitation.
  Tap("fbFriendGrid/0");
  EXPECT_THAT(Texts(), Contains("+15")) << "only that friend is unticked";
  Tap("btnInvite");
  ASSERT_EQ(FBInviteDataCenter::State().fbInviteNoList.size(), 1u);

  SignInAgain();
  // The link is forgotten with the login. Opening the panel fetches it again, together with the
  // counts and the invited friends.
  EXPECT_FALSE(FBInviteDataCenter::State().isBind);
  Open(panels::FBInviteMainUIPanel);
  EXPECT_THAT(Texts("physicalSendPage"), Contains("6/30"));
  EXPECT_EQ(FBInviteDataCenter::State().fbInviteHasList.at(0)->fbName, "Elsie & Co");
}

TEST_F(SocialTest, AFreePlaceOfTheSendListLeadsToTheInvitation) {
  // This request has to be settled before the FakeHttp below exists, as that would leave it
  // without an answer.
  FriendCGMessage::CG_Show_Draw_Data();
  Settle();
  FBInviteDataCenter::FBGetResultFromServer("20800;Wick");
  FakeHttp http(World::Current());  // answers nothing, also not the game's own requests
  FBInviteDataCenter::FBGetResultFromServer("20700;;Ada||Basil");
  Open(panels::FBInviteMainUIPanel);
  EXPECT_FALSE(IsShown("sendPhyysicalGrid/0/inviteObj"));
  Tap("sendPhyysicalGrid/1/inviteObj");
  EXPECT_TRUE(IsOpen(panels::FBInvite_popUIpanel));
}

TEST_F(SocialTest, NamesAreEncodedTwiceAndSignedAsTheCentreExpects) {
  // The last two replies are malformed and must neither fail nor change what the second one set.
  for (const char* reply : {"20800;A B", "20700;;C&D||E;E", "no number;null", ""})
    FBInviteDataCenter::FBGetResultFromServer(reply);
  EXPECT_EQ(FBInviteDataCenter::State().physicalSend, 2);
  FakeHttp http(World::Current());
  // E is also listed as already sent to, so the request names only C&D.
  FBInviteDataCenter::FBPhysicalSendAll({});
  const std::string& passport = LoginAccount::Current().userID;
  const std::string key = DownloadManager::Instance().Setting("socialSigningKey");
  // Encoding twice turns a space into %20 and then %2520, and & into %26 and then %2526. The
  // signature covers the passport, the linked name as it is (A B), the friends' names as encoded
  // twice, and the key, in this order and without separators. The game code is not part of it.
  EXPECT_THAT(http.requests.at(0).url,
              testing::EndsWith(Join("sendFaceBookVim.py?passportId=", passport,
                                     "&fbName=A%2520B&fbFriendNames=C%2526D&gameCode=6&safeMd5=",
                                     MUtils::Get16Md5Capitals(Join(passport, "A BC%2526D", key)))));
}

}  // namespace
}  // namespace game

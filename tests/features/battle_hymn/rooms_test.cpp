/*
 * Plays the rooms of the battle hymn through their panels: a team is sent, time passes, and a box
 * is opened or the heroes are called back. OpenRooms leads to the list and Send fills and sends a
 * team for its first room, so Send needs the list to be open. Several tests change how the server
 * answers, to see that the rooms shown follow its state and not what the player has just tapped.
 */
#include "data/battle_hymn/on_hook_rooms.h"
#include "data/soul_gear/yuhun_data_center.h"
#include "features/battle_hymn/rules.h"
#include "protocol/war.h"
#include "support/game_test.h"

namespace game::battle_hymn {
namespace {

using testing::Contains;
using testing::ElementsAre;
using Rooms = VuvazavOnHookDataCenter;

// Three verses are won, which has opened two rooms.
class HymnRoomsTest : public GameTest {
 protected:
  HymnRoomsTest() : GameTest("veteran") {}

  void OpenRooms() {
    Open("City/LostBattleHymnEntranceUIpanel");
    Tap("rooms");
  }
  // Works on the first room and expects it to be free. Settle comes last so that the answer is in
  // before a test looks at the room.
  void Send() {
    Tap("roomGrid/0/free");
    Tap("fill");
    Tap("send");
    Settle();
  }
};

TEST_F(HymnRoomsTest, HeroesWorkWhileThePlayerIsAwayAndLeaveABox) {
  OpenRooms();
  Send();
  ASSERT_FALSE(IsOpen("City/LostBattleHymnSendPanel"));
  EXPECT_TRUE(IsShown("roomGrid/0/working"));
  EXPECT_EQ(Rooms::CountFreeRooms(), 1);
  // Taken before the box is opened, since the reward is measured as growth and not as a fixed
  // number.
  const int32_t stones = YuHunDataCenter::GetYuHunCount();
  Close("City/LostBattleHymnAdventureEntranceUIpanel");
  EXPECT_TRUE(IsShown("boat"));
  ComeBackAfter(5);
  Open("City/LostBattleHymnEntranceUIpanel");
  EXPECT_FALSE(IsShown("boat")) << "they have done their work";
  Tap("rooms");
  Tap("roomGrid/0/open");
  Pass(2);
  Settle();
  EXPECT_TRUE(IsOpen("Global/CommonRewardPanel"));
  EXPECT_GT(YuHunDataCenter::GetYuHunCount(), stones);
  // Signing in again shows that the server, too, has the room free, and not just the open panel.
  SignInAgain();
  OpenRooms();
  EXPECT_TRUE(IsShown("roomGrid/0/free"));
  EXPECT_EQ(Rooms::CountFreeRooms(), 2);
}

TEST_F(HymnRoomsTest, APaidExtraBringsAsManyMoreStonesAsItSays) {
  constexpr int32_t kUsual = 2;  // one an hour
  OpenRooms();
  Tap("roomGrid/0/free");
  Tap("fill");
  Tap("offer2");
  EXPECT_THAT(Texts("offer2/bonus"), ElementsAre("+50% stones"));
  Tap("send");
  Settle();
  EXPECT_THAT(Texts("roomGrid/0/speedUp"), ElementsAre("+50% stones"));
  const int32_t stones = YuHunDataCenter::GetYuHunCount();
  ComeBackAfter(5);
  OpenRooms();
  Tap("roomGrid/0/open");
  Pass(2);
  Settle();
  // Evaluated from the left this is 2 * 3 / 2 = 3 stones. With 3 / 2 in brackets it would be cut
  // to 1, and the usual 2 stones would pass.
  EXPECT_GE(YuHunDataCenter::GetYuHunCount(), stones + kUsual * 3 / 2);
}

TEST_F(HymnRoomsTest, NobodyCountsRoomsBeforeTheirAnswer) {
  AskForHymn();
  Settle();
  // The hymn itself is answered before the server falls silent, so just the rooms are unknown when
  // the panel opens. The label has to stay empty, as a number would be a guess.
  Serve(Serving::Silent);
  Open("City/LostBattleHymnAdventureEntranceUIpanel");
  EXPECT_THAT(Texts("freeRooms"), testing::IsEmpty());
}

TEST_F(HymnRoomsTest, ARefusedBoxCanBeOpenedAgain) {
  OpenRooms();
  Send();
  ComeBackAfter(5);
  OpenRooms();
  // The first tap is refused and the second one answered. The reward panel at the end shows that
  // the refusal has not left the box locked.
  Serve(Serving::Refusing);
  Tap("roomGrid/0/open");
  Pass(2);
  Serve(Serving::Usual);
  Tap("roomGrid/0/open");
  Pass(2);
  Settle();
  EXPECT_TRUE(IsOpen("Global/CommonRewardPanel"));
}

TEST_F(HymnRoomsTest, ARefusalShowsTheRoomsAsTheyAreNow) {
  OpenRooms();
  Send();
  // This empty list makes the client believe that the room is free while the heroes sent before
  // are still at work for the server. The next Send is therefore refused, and the room must turn
  // back to working.
  Answer("GC_Elegy_Auto_Init", R"({"elegyAutoBeanList": []})");
  ASSERT_TRUE(IsShown("roomGrid/0/free"));
  Send();
  Close("City/LostBattleHymnSendPanel");
  EXPECT_TRUE(IsShown("roomGrid/0/working"));
}

TEST_F(HymnRoomsTest, ATeamThatIsTooSmallStays) {
  OpenRooms();
  Tap("roomGrid/0/free");
  Tap("heroes/0/portrait");
  Tap("send");
  EXPECT_THAT(Texts(), Contains("The room asks for more. Look at the stars above your team."));
  // A tap on a filled place takes the hero out again, so the sum falls back to 0 stars.
  Tap("places/0/portrait");
  EXPECT_THAT(Texts("totalStars"), Contains(testing::StartsWith("0/")));
}

TEST_F(HymnRoomsTest, WhoIsOnGuardInTheCampaignCanWorkHere) {
  // Asks for the garrison first, because the flag on the portrait depends on knowing who is
  // stationed.
  WarCGMessage::CG_QuickGarrison_StationedInfo();
  Settle();
  OpenRooms();
  Tap("roomGrid/0/free");
  EXPECT_TRUE(IsShown("heroes/0/stationFlag"));
  Tap("heroes/0/portrait");
  EXPECT_THAT(Texts("totalStars"), testing::Not(Contains(testing::StartsWith("0/"))));
}

TEST_F(HymnRoomsTest, HeroesComeHomeWhenTheyAreCalled) {
  OpenRooms();
  Send();
  Tap("roomGrid/0/recall");
  Tap("OKBtn");
  Settle();
  EXPECT_TRUE(IsShown("roomGrid/0/free"));
}

}  // namespace
}  // namespace game::battle_hymn

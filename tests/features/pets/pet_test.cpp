/*
 * Plays through the pet's panels as a player would, by taps, and then compares the client's state,
 * the items owned and the messages sent. Feeding, stale honey, the question on leaving and skins
 * each have a test. Where something has to last, the test signs in again and reads the state once
 * more.
 */
#include "data/items/cost.h"
#include "data/pets/pet_data_center.h"
#include "enums/items.h"
#include "panels/MaterialOriginPanel.h"
#include "panels/PetPanel.h"
#include "panels/PetUnrealPanel.h"
#include "panels/PetUpSuccessPanel.h"
#include "panels/UILogPromptPanel.h"
#include "protocol/war.h"
#include "support/game_test.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::Not;
using testing::StartsWith;

constexpr int32_t kHoney = 108, kYarn = 1711;  // items
constexpr int32_t kHoneysStage = 10108;

class PetTest : public GameTest {
 protected:
  PetTest() : GameTest("veteran") {}
  static const PetDataCenter::Pet& Pet() { return PetDataCenter::State(); }
  static int64_t Items(int32_t id) { return Cost(EItemType::NormalItem, id, 0).Owned(); }
  void WatchGrowth() {
    // Waits in quarter seconds, 15 seconds at most, and stops as soon as the success panel is
    // open. The texts are read before the tap on continue, which moves on from that panel.
    for (int i = 0; i < 60 && !IsOpen(panels::PetUpSuccessPanel); ++i) {
      Pass(0.25);
      Settle();
    }
    gained_ = Texts("successDes").front();
    stars_ = Texts("fromRank").front();
    Tap("PetUpSuccessPanel/continue");
    Pass(1);
    Settle();
  }

  std::string gained_, stars_;
};

TEST_F(PetTest, FeedingToTheBrimEarnsAStar) {
  const int64_t honey = Items(kHoney);
  Open(panels::PetPanel);
  // The id rises by one with each star, and the panel's old rank is one less than the old id: from
  // id 5 it reads "Stars: 4" and the id becomes 6.
  const int32_t before = Pet().curPetID;
  Tap("autoObj");
  Tap("OKBtn");
  WatchGrowth();
  EXPECT_THAT(gained_, testing::StartsWith("A new star!"));
  EXPECT_THAT(stars_, testing::EndsWith(Join("Stars: ", before - 1)));
  EXPECT_EQ(Pet().curPetID, before + 1);
  EXPECT_TRUE(IsShown("autoObj"));
  EXPECT_LT(Items(kHoney), honey);

  const int64_t left = Items(kHoney);
  SignInAgain();
  EXPECT_EQ(Pet().curPetID, before + 1);
  EXPECT_EQ(Items(kHoney), left);
}

TEST_F(PetTest, ARefusedMealEndsTheFeedingAndCanBeRepeated) {
  Open(panels::PetPanel);
  Serve(Serving::Refusing);
  Tap("autoObj");
  Tap("OKBtn");
  Pass(1);
  Settle();
  // Taking the messages here discards those of the refused meal, so the next check sees only what
  // is sent in the two seconds after it.
  Sent();
  Pass(2);
  Settle();
  EXPECT_THAT(Sent(), Not(Contains("CG_Pet_Up")));
  Serve(Serving::Usual);
  Tap("advanceBtn");
  EXPECT_THAT(Sent(), Contains("CG_Pet_Up"));
}

TEST_F(PetTest, FreshHoneyMakesTheOldGoodAgain) {
  Open(panels::PetPanel);
  EXPECT_THAT(Texts("honeyTimer"), ElementsAre(StartsWith("The honey keeps for 22:")));
  // Less than 23 hours were left on the timer, so 24 hours outlast it.
  ComeBackAfter(24);
  Open(panels::PetPanel);
  EXPECT_FALSE(IsShown("advanceBtn"));
  EXPECT_FALSE(IsShown("autoObj"));
  Tap("freshHoney");
  ASSERT_TRUE(IsOpen(panels::MaterialOriginPanel));
  // The sweep brings in new honey while the origin panel is still open. Its reward panels are
  // closed in a loop, since more than one may follow.
  WarCGMessage::CG_War_Sweeps(0, kHoneysStage, 1, true);
  Settle();
  while (IsOpen("Global/CommonRewardPanel")) Close("Global/CommonRewardPanel");
  Close(panels::MaterialOriginPanel);
  EXPECT_TRUE(IsShown("advanceBtn"));
  EXPECT_FALSE(IsShown("freshHoney"));
}

TEST_F(PetTest, LeavingWishesBehindIsAskedAboutOnceADay) {
  Open(panels::PetPanel);
  Tap("PetPanel/closeButton");
  ASSERT_TRUE(IsOpen(panels::UILogPromptPanel));
  Tap("cancelBtn");
  EXPECT_TRUE(IsOpen(panels::PetPanel));
  // The first answer was to stay, without the box ticked, so the question has to come again. Only
  // leaving with the box ticked silences it.
  Tap("PetPanel/closeButton");
  Tap("checkBox");
  Tap("sureBtn");
  EXPECT_FALSE(IsOpen(panels::PetPanel));

  Open(panels::PetPanel);
  Tap("PetPanel/closeButton");
  EXPECT_FALSE(IsOpen(panels::PetPanel));
}

TEST_F(PetTest, ASkinIsUnlockedAndWorn) {
  Open(panels::PetUnrealPanel);
  const int64_t yarn = Items(kYarn);
  // The same button serves both steps. Unlocking takes 20 yarn and wearing takes nothing, so the
  // count is the same after both rounds.
  for (const char* action : {"Unlock", "Wear"}) {
    EXPECT_THAT(Texts("changeBtn"), Contains(action));
    Tap("changeBtn");
    EXPECT_EQ(Items(kYarn), yarn - 20);
  }
  EXPECT_THAT(Texts("changeBtn"), Contains("Take off"));
  SignInAgain();
  constexpr int32_t kFirstSkin = 101;
  EXPECT_EQ(Pet().curUnrealID, kFirstSkin);
}

}  // namespace
}  // namespace game

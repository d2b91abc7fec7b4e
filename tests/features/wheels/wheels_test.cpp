/*
 * Covers the prize wheels on two levels. The plain tests check the arithmetic without a running
 * game: how far a disc has turned at a given time, and which slot a prize belongs to. The
 * WheelsTest cases then spin the wheels in their panels, with refused and silent servers,
 * purchases on the way and new sign-ins. A spin takes time, so they wait with Pass and Settle
 * before they look for the reward.
 */
#include <cmath>

#include "data/activities/online_reward.h"
#include "data/items/owned.h"
#include "enums/items.h"
#include "features/city/button_rules.h"
#include "features/wheels/prize_wheel.h"
#include "features/wheels/roulette.h"
#include "support/game_test.h"
#include "tables/rows/city.h"

namespace game::wheels {
namespace {

Shared<RewardItemData> Slot(EItemType kind, int32_t id, int32_t count) {
  const auto slot = MakeShared<RewardItemData>();
  slot->rewardKind = static_cast<int32_t>(kind);
  slot->rewardId = id;
  slot->rewardCount = count;
  return slot;
}

TEST(PrizeWheel, TurnsForwardAndStopsWithTheSlotAtTheTop) {
  // Ten slots are 36 degrees apart. Slot 3 stands 108 degrees clockwise, so the disc has to stop
  // at 252 degrees beyond a full turn, as 252 + 108 = 360. The remainder is then 0 for any number
  // of turns.
  for (int slot = 0; slot < 10; ++slot) {
    const float from = 100;
    float last = from;
    for (float time = 0; time <= kSpinSeconds; time += 0.05f) {
      // Sampled every 0.05 seconds, the angle may stand still but must not go back.
      const float turned = TurnAt(time, from, slot, 10);
      EXPECT_GE(turned, last);
      last = turned;
    }
    EXPECT_GT(last, from + 3 * 360);
    // The slot stands so many degrees clockwise from the top of the disc.
    EXPECT_NEAR(std::remainder(TurnAt(9, from, slot, 10) + static_cast<float>(slot) * 36, 360), 0, 0.01);
  }
}

TEST(Roulette, APrizeIsFoundOnTheWheel) {
  using enum EItemType;
  // Two slots hold the same item and differ only in their count, and two hold diamonds, so the
  // kind alone doesn't identify a slot.
  const Slots slots = {Slot(Diamond, 0, 3000), Slot(NormalItem, 201, 1), Slot(Diamond, 0, 150),
                       Slot(NormalItem, 201, 5)};
  struct Case {
    Shared<RewardItemData> prize;
    int64_t pool;
    int slot;
  };
  // An item has to match in its count, so five are slot 3 and two are nowhere. Diamonds are a
  // share of the pool in ten-thousandths: 100,000 * 150 / 10,000 = 1500 is slot 2, and 1590 is
  // still closest to it. For the last case 900,000 * 3000 = 2,700,000,000, which is beyond a
  // signed 32-bit number.
  const Case cases[] = {{Slot(NormalItem, 201, 5), 0, 3},
                        {Slot(NormalItem, 201, 2), 0, -1},
                        {Slot(Diamond, 0, 1500), 100'000, 2},
                        {Slot(Diamond, 0, 1590), 100'000, 2},      // others have moved the pool
                        {Slot(Diamond, 0, 270'000), 900'000, 0}};  // more than 32 bits on the way
  for (const auto& [prize, pool, slot] : cases)
    EXPECT_EQ(SlotOf(*prize, slots, pool), slot) << prize->rewardCount;
  // An empty wheel gives -1 as well.
  EXPECT_EQ(SlotOf(*Slot(Diamond, 0, 5), {}, 0), -1);
}

class WheelsTest : public GameTest {
 protected:
  WheelsTest() : GameTest("reveller") {}
};

TEST_F(WheelsTest, ASpinEndsWithItsPrizeAndTheWheelIsFreeAgain) {
  Open("City/RoulettePanel");
  Tap("oneBtn");
  Pass(5);
  Settle();
  EXPECT_TRUE(IsOpen("City/RoulettleRewardPanel"));
  EXPECT_EQ(OwnedCount(EItemType::RouletteScore), 10);
  SignInAgain();
  EXPECT_EQ(OwnedCount(EItemType::RouletteScore), 10);
}

TEST_F(WheelsTest, WhoWantsNoAnimationSaysSoOnce) {
  Open("City/RoulettePanel");
  Tap("skipAnim");
  SignInAgain();
  Open("City/RoulettePanel");
  Tap("oneBtn");
  // There is no Pass after the tap: with the animation skipped, the reward has to be open at once.
  // The choice was made before the new sign-in, so it has to be stored.
  EXPECT_TRUE(IsOpen("City/RoulettleRewardPanel"));
}

TEST_F(WheelsTest, AfterALostSpinThePlayerMayTryAgain) {
  Open("City/RoulettePanel");
  // The first spin is refused, and the button has to be usable again without reopening the panel.
  Serve(Serving::Refusing);
  Tap("oneBtn");
  Serve(Serving::Usual);
  Tap("oneBtn");
  Pass(5);
  Settle();
  EXPECT_TRUE(IsOpen("City/RoulettleRewardPanel"));
}

TEST_F(WheelsTest, AtItsEndTheWheelClosesWithThePurchaseOfTokens) {
  Open("City/RoulettePanel");
  Answer("GC_Show_TurnTable", R"({"freeTime": 5000, "oneTurnCost": 1, "remainFreeTime": 99999999})");
  Tap("tenBtn");
  ASSERT_TRUE(IsOpen("City/ShopMulBuy"));
  // From here on the server says nothing, so the client has to notice the end by its own clock.
  // The 5000 in the message run out within the six seconds that pass.
  Serve(Serving::Silent);
  Pass(6);
  EXPECT_FALSE(IsOpen("City/ShopMulBuy") || IsOpen("City/RoulettePanel"));
}

TEST_F(WheelsTest, TokensThatAreBoughtForASpinDoNotHideIt) {
  Open("City/RoulettePanel");
  // This time the wheel stays open for long, so only the purchase decides what happens.
  Answer("GC_Show_TurnTable", R"({"freeTime": 999999, "oneTurnCost": 1, "remainFreeTime": 99999999})");
  Tap("tenBtn");
  ASSERT_TRUE(IsOpen("City/ShopMulBuy"));
  Sent();
  Tap("ShopMulBuy/confirm");
  Pass(1);
  // Confirming the purchase has to send the ten spins by itself, and no panel for the bought
  // tokens may cover the wheel.
  EXPECT_THAT(Sent(), testing::Contains("CG_Play_TurnTable playCount=10"));
  EXPECT_FALSE(IsOpen("Global/CommonRewardPanel"));
}

TEST_F(WheelsTest, TheIntervalsWheelTurnsThreeTimesADayWhetherGiftsWaitOrNot) {
  // The gifts have to be waiting here, as the wheel must be listed among the entries in spite of
  // them.
  ASSERT_TRUE(OnlineRewardDataCenter::IsRewardShown());
  const auto entries = city::TimedEntries(false);
  const auto wheel =
      std::ranges::find(entries, "City/AdvertRoulettePanel", [](const auto& row) { return row->goTo; });
  ASSERT_NE(wheel, entries.end());
  Open((*wheel)->goTo);
  // Each reward is closed before the next spin, and after the third the panel says that none are
  // left.
  for (int spin = 0; spin < 3; ++spin) {
    Tap("lotteryBtn");
    Pass(5);
    Settle();
    ASSERT_TRUE(IsOpen("Global/CommonRewardPanel"));
    Close("Global/CommonRewardPanel");
  }
  EXPECT_THAT(Texts("AdvertRoulettePanel"), testing::Contains("No spins left"));
}

TEST_F(WheelsTest, OnTheWayToTheLittleGameLiesAGiftOnceADay) {
  Open("City/AdvertRoulettePanel");
  ASSERT_TRUE(IsShown("giftDot"));
  const int64_t gold = OwnedCount(EItemType::Silver);
  Tap("ADGameBtn");
  EXPECT_TRUE(IsOpen("Global/CommonRewardPanel"));
  // The gift is paid on the way into the little game. After a new sign-in the dot has to stay
  // away, so the server must remember the gift.
  EXPECT_EQ(OwnedCount(EItemType::Silver), gold + 8000);
  Close("Global/CommonRewardPanel");
  Frames(5);
  Settle();
  Tap("back");
  EXPECT_TRUE(IsOpen("City/AdvertRoulettePanel"));
  SignInAgain();
  Open("City/AdvertRoulettePanel");
  EXPECT_FALSE(IsShown("giftDot"));
}

}  // namespace
}  // namespace game::wheels

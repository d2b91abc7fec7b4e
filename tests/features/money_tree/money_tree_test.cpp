/*
 * Checks the game of catching diamonds in two layers: the bare game, stepped by hand with a fixed
 * seed, and the panel around it, where a paid round must survive sleep, other panels and the back
 * key, and pays out what was caught. The fixture goes through one start and the purchase of a pot
 * and closes what that may have opened. Amounts owned are compared before and after, so the moment
 * of reading them matters.
 */
#include "features/money_tree/catch_game.h"

#include <algorithm>
#include <limits>

#include "app/back_key.h"
#include "data/items/owned.h"
#include "enums/items.h"
#include "panels/CombineShopPanel.h"
#include "panels/CommonRewardPanel.h"
#include "panels/MoneyTreePanel.h"
#include "panels/UIRechargeRebateOperationPanel.h"
#include "support/game_test.h"

namespace game::money_tree {
namespace {

// Those that have fallen past the pot come last.
float SecondsToPot(const CatchGame::Gem& gem) {
  // A gem below the mouth would have a negative time, win the search for the smallest and draw the
  // pot to something it cannot catch any more.
  const float way = gem.at.y - CatchGame::kMouthHeight;
  return way < 0 ? std::numeric_limits<float>::max() : way / gem.speed;
}

TEST(CatchGameTest, ItLastsFifteenSecondsAndAPotThatFollowsTheDiamondsCatchesMost) {
  // The limit of ticks makes a game that does not end fail instead of hanging.
  constexpr int32_t kCount = 12, kValue = 5, kMostTicks = 900;
  constexpr float kWidth = 800;
  for (const bool follows : {true, false}) {  // a pot that stays beside them must not make the game longer
    const float aside = follows ? 0 : CatchGame::kMouth + 1;
    Random random(7);
    const auto deal = [] { return kValue; };
    CatchGame game(random, kCount, deal, kWidth);
    int32_t caught = 0, ticks = 0;
    for (; !game.Over() && ticks < kMostTicks; ++ticks) {
      const auto next = std::ranges::min_element(game.Gems(), {}, SecondsToPot);
      // With no gem in the air the pot goes to 0; otherwise it heads for the gem that arrives
      // next.
      caught += game.Step(next == game.Gems().end() ? 0 : next->at.x + aside);
    }
    EXPECT_TRUE(game.Over());
    EXPECT_GE(static_cast<float>(ticks) * CatchGame::kStep, CatchGame::kSeconds);
    if (follows) {
      // Two of the twelve may be missed, which leaves at least 10 * 5 = 50.
      EXPECT_GE(caught, (kCount - 2) * kValue);
    }
  }
}

class MoneyTreeTest : public GameTest {
 protected:
  MoneyTreeTest() : GameTest("reveller") {
    Open(panels::MoneyTreePanel);
    Tap("MoneyTreePanel/start");
    Tap("MoneyTreePanel/buyPot");
    if (IsOpen(panels::CommonRewardPanel)) Close(panels::CommonRewardPanel);
    if (IsOpen(panels::UIRechargeRebateOperationPanel)) Close(panels::UIRechargeRebateOperationPanel);
  }
  void PressBackKey() {
    ReturnUtil::AndroidEscapeForReturn();
    Settle();
  }
};

TEST_F(MoneyTreeTest, ARoundThatIsPaidForEndsOnlyOnceThePlayerAgreesAndPaysWhatWasCaught) {
  constexpr double kLeadIn = 6, kRound = 20;
  PressBackKey();
  EXPECT_FALSE(IsOpen(panels::MoneyTreePanel)) << "nothing is paid yet";
  // Stopped after 3 seconds, before gems can be caught, and after 16, in the middle of the round.
  // The first must pay 0, the second more.
  for (const double played : {kLeadIn / 2, kLeadIn + kRound / 2}) {
    Open(panels::MoneyTreePanel);
    if (played < kLeadIn) Tap("twice");  // it stays chosen
    Tap("MoneyTreePanel/start");
    // Read after the start, so the price of the round is already gone and just the prize is added
    // below.
    const int64_t gems = OwnedCount(EItemType::Diamond);
    Frames(static_cast<int>(played * 30));
    // One frame that lasts a whole round must not use the round up.
    Frames(1, kRound);  // the phone has slept
    EXPECT_FALSE(IsShown("award"));
    Open(panels::CombineShopPanel, {1});
    // Long enough for lead-in and round together, so the award would show if the game went on
    // under another panel.
    Pass(kLeadIn + kRound);
    Close(panels::CombineShopPanel);
    PressBackKey();
    Pass(kLeadIn + kRound);  // it waits for the answer
    Tap("UILogPanel/CancelBtn");
    EXPECT_FALSE(IsShown("award"));
    PressBackKey();
    Tap("UILogPanel/OKBtn");
    EXPECT_TRUE(IsShown("award"));
    const std::string caught = Texts("totalLine").front();
    EXPECT_EQ(OwnedCount(EItemType::Diamond), gems + std::stoll(caught));
    EXPECT_EQ(caught == "0", played < kLeadIn) << caught;
    const double factor = std::stod(Texts("factorLine").front());
    EXPECT_GT(factor, 1.5) << "he has paid for more";
    // The caught amount times the factor is rounded to whole diamonds, hence half a diamond of
    // tolerance.
    EXPECT_NEAR(std::stod(caught), std::stod(Texts("caughtLine").front()) * factor, 0.5);
    Tap("MoneyTreePanel/take");
    PressBackKey();
    EXPECT_FALSE(IsOpen(panels::MoneyTreePanel));
  }
}

TEST_F(MoneyTreeTest, ARoundThatWasCutOffIsPaidBackBeforeTheNextOne) {
  // Read before the round is paid for; reopening the panel has to bring back exactly this amount,
  // whether the round ended by a new login or by closing the panel.
  const int64_t gems = OwnedCount(EItemType::Diamond);
  for (const bool by_login : {true, false}) {
    Tap("MoneyTreePanel/start");
    EXPECT_LT(OwnedCount(EItemType::Diamond), gems);
    if (by_login) {
      SignInAgain();
    } else {
      Close(panels::MoneyTreePanel);
    }
    Open(panels::MoneyTreePanel);
    EXPECT_EQ(OwnedCount(EItemType::Diamond), gems) << by_login;
  }
}

}  // namespace
}  // namespace game::money_tree

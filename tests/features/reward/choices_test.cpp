/*
 * Taps through three reward panels as a "veteran" player and checks both what the panels show and
 * what the player owns afterwards. The two tests that hand out goods read the owned count first
 * and sign in again before comparing, so the result has to outlast the session and not only stand
 * in the panel. The third looks at the panel alone: which card holds the reward, and when the
 * button for leaving appears.
 */
#include "data/items/owned.h"
#include "data/items/rewards.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "framework/panels/panel.h"
#include "panels/GiftpackageChoosePanel.h"
#include "panels/UICommonlyFragmentPanel.h"
#include "panels/UIRondomAwardPanel.h"
#include "support/game_test.h"

namespace game {
namespace {

using testing::Contains;
using testing::IsEmpty;

class RewardChoicesTest : public GameTest {
 protected:
  RewardChoicesTest() : GameTest("veteran") {}
};

TEST_F(RewardChoicesTest, AGiftGivesTheLastRewardChosen) {
  constexpr int32_t kSecondHerosPieces = 1013400, kGift = 405;
  const int64_t before = OwnedCount(EItemType::HeroDebris, kSecondHerosPieces);
  Open(panels::GiftpackageChoosePanel);
  Tap("0/selectBox");
  // The second tap on the same box takes the choice back, so the counter reads 0 of 1 again.
  Tap("0/selectBox");
  EXPECT_THAT(Texts("selectCountLab"), Contains("Chosen: 0/1"));
  Tap("0/selectBox");
  // With one choice allowed, this tap replaces the first reward and is not refused.
  Tap("1/selectBox");
  Tap("sure");
  EXPECT_FALSE(IsOpen(panels::GiftpackageChoosePanel));
  SignInAgain();
  EXPECT_EQ(OwnedCount(EItemType::HeroDebris, kSecondHerosPieces), before + 10);
  EXPECT_EQ(OwnedCount(EItemType::NormalItem, kGift), 1);
}

TEST_F(RewardChoicesTest, ScrapsAreExchangedTenAtATimeAndThenTheRest) {
  constexpr int32_t kHerosPieces = 1003400, kScraps = 2900;
  const int64_t before = OwnedCount(EItemType::HeroDebris, kHerosPieces);
  Open(panels::UICommonlyFragmentPanel);
  Tap("exchangeTen");
  // After ten are exchanged 7 remain, and the button offers just those: the two taps give 10 + 7 =
  // 17 pieces and use up the scraps.
  EXPECT_THAT(Texts("exchangeTen"), Contains("Exchange 7"));
  Tap("exchangeTen");
  // Called to empty the record of requests, so that the check below sees only what the next tap
  // sends.
  Sent();
  Tap("exchangeOnce");
  EXPECT_THAT(Sent(), IsEmpty());
  SignInAgain();
  EXPECT_EQ(OwnedCount(EItemType::HeroDebris, kHerosPieces), before + 17);
  EXPECT_EQ(OwnedCount(EItemType::NormalItem, kScraps), 0);
}

TEST_F(RewardChoicesTest, ThePickedCardHoldsTheRewardAndThereIsAlwaysAWayOut) {
  Open(panels::UIRondomAwardPanel);
  EXPECT_FALSE(IsShown("returnBtn"));
  Find("UIRondomAwardPanel").GetComponent<UIPanelCtrlBase>()->CloseClick();  // beside the cards
  Pass(2);
  EXPECT_FALSE(IsShown("returnBtn")) << "only a tap on a card picks one";
  Tap("card 1");
  Pass(2);
  EXPECT_THAT(Texts("card 1"), Contains("20"));
  EXPECT_THAT(Texts("UIRondomAwardPanel"), Contains(testing::HasSubstr("Gems")).Times(1));
  Tap("returnBtn");

  Open(panels::UIRondomAwardPanel, {EmFunctionID::ArenaNew, MakeRewardData({2, 2, 20}), -5});
  Tap("card 1");
  EXPECT_TRUE(IsShown("returnBtn")) << "though no row has -5 points";
}

}  // namespace
}  // namespace game

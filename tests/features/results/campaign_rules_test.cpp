/*
 * Plays campaign waves, star chests and purchases through the client's own messages and checks
 * what the data centers hold afterwards. A fight is a start message followed by a report of the
 * hearts left, with Settle after both so that the stores are up to date before they are read.
 * Signing in again shows what the server has kept, as opposed to what the client still remembers.
 */
#include "data/campaign/battle_field_data_center.h"
#include "data/items/owned.h"
#include "data/role/role_data_center.h"
#include "data/shop/shop_data_center.h"
#include "enums/items.h"
#include "protocol/mall.h"
#include "support/game_test.h"
#include "tables/rules/waves.h"

namespace game {
namespace {

using Progress = BattleFieldDataCenter;

// The stores against the local server's rules. Wave 10107 is number 7 of level 101, the next for this player.
class CampaignRulesTest : public GameTest {
 protected:
  // Sends a result without a start, so that a test can also report a wave that was not begun.
  void Report(int32_t wave, int64_t hearts) {
    WarReportInfo info;
    info.waveId = wave;
    WarCGMessage::CG_War_Report(hearts, "", 0, 0, 0, 0, 0, 0, info, {}, {}, {}, {}, {});
    Settle();
  }
  // As if the scene of this wave had been entered.
  void Fight(int32_t wave, int64_t hearts) {
    WarCGMessage::CG_War_Start(/*isFast=*/0, wave, /*num=*/1);
    Settle();
    Report(wave, hearts);
  }
  // Gifts count from 1 and the list from 0, so gift 2 is read at index 1.
  int32_t GiftState(int32_t gift) { return Progress::FindLevel(101)->GiftInfoList->At(gift - 1)->state; }
  int64_t Gold() { return RoleDataCenter::Resources().gold; }
};

TEST_F(CampaignRulesTest, AWinIsBookedAndOpensTheNextWave) {
  const int64_t gold = Gold();
  Fight(10107, 6);
  EXPECT_EQ(Progress::StarsOf(10107), 2);
  EXPECT_EQ(RoleDataCenter::GetLevel(), 13);

  // A second fight without hearts must come through as a defeat, yet the two stars of the first
  // have to survive it below.
  Fight(10107, 0);
  EXPECT_EQ(Progress::State().battleJieSuanMsg->win, 0) << "the second result of a wave is no repetition";

  SignInAgain();
  EXPECT_EQ(Progress::StarsOf(10107), 2);
  EXPECT_EQ(Progress::GetNormalLevelStar(101), 16);
  EXPECT_EQ(RoleDataCenter::War().maxWave, 10108);
  EXPECT_EQ(Gold(), gold + 3100);
}

TEST_F(CampaignRulesTest, TheLastWaveOfALevelOpensTheNextLevelAndTheEliteWave) {
  // In ascending order, because a wave opens when the one before it is won.
  for (int32_t wave = 10107; wave <= 10110; ++wave) Fight(wave, 10);
  Settle();
  EXPECT_TRUE(Progress::HasNewNormalLevel());
  EXPECT_EQ(GiftState(2), kGiftClaimable);
  EXPECT_EQ(RoleDataCenter::War().maxWaveEssence, 10151);
  Fight(10151, 10);
  EXPECT_EQ(Progress::GetEliteLevelStar(10151), 3);
  EXPECT_EQ(RoleDataCenter::War().maxHardWave, 10161);
}

TEST_F(CampaignRulesTest, WhatIsNotOpenOrNotStartedGivesNothing) {
  const int64_t gold = Gold();
  // Four ways to ask for too much: a closed wave, a report without a start, a sweep and a locked
  // gift. Gold and gift have to stay as they were.
  Fight(10108, 10);
  Report(10101, 10);
  WarCGMessage::CG_War_Sweeps(1, 10103, 2);  // has one star
  WarCGMessage::CG_War_getReward(101, 2);
  Settle();
  EXPECT_EQ(Gold(), gold);
  EXPECT_EQ(GiftState(2), kGiftLocked);
}

TEST_F(CampaignRulesTest, AStarChestIsWonByItsScoreOrByALivingEscort) {
  SignIn("veteran");
  for (const int32_t wave : {10303, 10306, 10309, 10310}) Fight(wave, 10);  // all stars of both levels
  // The first asks for a score of 30, the second for an escort that lives.
  for (const auto& [wave, lost, won] : {std::tuple{10273, 29, 30}, {10373, 0, 1}}) {
    const auto state = [&] { return Progress::FindLevel(LevelOfWave(wave))->GiftInfoList->At(2)->state; };
    // A failed try leaves the chest claimable, so the same wave can be fought again: 29 misses the
    // score of 30, and the next fight reaches it.
    Fight(wave, lost);
    EXPECT_EQ(state(), kGiftClaimable) << wave;
    Fight(wave, won);
    EXPECT_NE(state(), kGiftClaimable) << wave;
  }
}

TEST_F(CampaignRulesTest, StaminaRefillsCostWhatTheClientShowsUpToTheDaysLimit) {
  constexpr int32_t kRefill = 5;  // an item
  const auto offer = ShopDataCenter::QuickShopBuyInfo(EItemType::NormalItem, kRefill);
  const int64_t left = RoleDataCenter::Resources().diamond - offer->GetPrice(3);
  // Three are bought and the fourth is refused, so the diamonds fall by the price of three.
  for (const int32_t count : {3, 1}) MallCGMessage::CG_Buy_Mall(ShopDataCenter::GOLD_SHOP, offer->id, count);
  Settle();
  EXPECT_EQ(RoleDataCenter::Resources().diamond, left);
  EXPECT_EQ(OwnedCount(EItemType::NormalItem, kRefill), 3);
}

}  // namespace
}  // namespace game

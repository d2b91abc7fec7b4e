/*
 * Uses the shops as a player does, by opening tabs and tapping, and compares the cells and the
 * owned amounts before and after. One test calls the workshop's formula directly, and the last one
 * adds a shop from here to see that the list of shops takes it in.
 */
#include "features/shop/public/shop.h"
#include "data/items/owned.h"
#include "enums/items.h"
#include "features/shop/gold_workshop.h"
#include "features/shop/shops.h"
#include "panels/CombineShopPanel.h"
#include "panels/SystemGoldMetallurgyPanel.h"
#include "panels/TotalShop.h"
#include "shell/texts.h"
#include "support/game_test.h"

namespace game::shop {
namespace {

using testing::Contains;
using testing::Not;

class ShopTest : public GameTest {
 protected:
  ShopTest() : GameTest("veteran") {}
  void OpenShop(Tab tab) { Open(panels::CombineShopPanel, {static_cast<int32_t>(tab), 0}); }
};

TEST_F(ShopTest, ASpecialOfferIsBoughtOnceAndEachCellShowsItsOwn) {
  constexpr int32_t kOffersTab = 1;
  Open(panels::TotalShop, {kOffersTab});
  const int64_t gems = OwnedCount(EItemType::Diamond);
  // Kept whole, so that the check after the purchase notices any change in the neighbouring cell.
  const std::vector<std::string> second = Texts("offerGrid/1");
  Tap("offerGrid/0/buy");
  Tap("OKBtn");
  EXPECT_LT(OwnedCount(EItemType::Diamond), gems);
  EXPECT_THAT(Texts("offerGrid/0"), Contains(TextOf("Shop_Bought")));
  EXPECT_EQ(Texts("offerGrid/1"), second);
  SignInAgain();
  Open(panels::TotalShop, {kOffersTab});
  EXPECT_THAT(Texts("offerGrid/0"), Contains(TextOf("Shop_Bought")));
}

TEST_F(ShopTest, AVipLevelOpensItsOwnChestAndThoseBelow) {
  constexpr int kChestsTab = 2, kLevelsAhead = 3;  // which are listed, too
  Open(panels::TotalShop, {kChestsTab});
  // The list begins with the levels still ahead: entries 0 to 2 lead to a recharge, and entry 3 is
  // the chest of the player's own level, which can be bought.
  EXPECT_TRUE(IsShown(Join("gifts/", kLevelsAhead - 1, "/rechargeBtn")));
  EXPECT_FALSE(IsShown(Join("gifts/", kLevelsAhead, "/rechargeBtn")));
  EXPECT_TRUE(IsShown(Join("gifts/", kLevelsAhead, "/buy")));
}

TEST_F(ShopTest, TheWorkshopGivesGoldAndThenLetsThePlayerWait) {
  // The second argument is a bonus in ten-thousandths: 1000 + 1000 * 1500 / 10000 = 1150.
  // Fractions are cut off, so 333 with 3000 gives 432 and not 432.9.
  EXPECT_EQ(WorkshopGold(1000, 1500), 1150);
  EXPECT_EQ(WorkshopGold(333, 3000), 432);
  Open(panels::SystemGoldMetallurgyPanel);
  const int64_t gold = OwnedCount(EItemType::Silver);
  EXPECT_FALSE(IsShown("untilFree"));
  Tap("free/take");
  EXPECT_GT(OwnedCount(EItemType::Silver), gold);
  EXPECT_TRUE(IsShown("untilFree"));

  // The free gold has brought up the reward panel, which is closed before the other ways are
  // tried.
  Close("Global/CommonRewardPanel");
  const auto left = [this](std::string_view way) { return std::stoi(Texts(Join(way, "/left")).front()); };
  const int32_t some = left("some"), much = left("much");
  Tap("some/take");
  Tap("OKBtn");
  // Each way has its own count: taking "some" uses one of its own and none of "much".
  EXPECT_EQ(std::pair(left("some"), left("much")), std::pair(some - 1, much));
}

TEST_F(ShopTest, AShopThatIsClosedGivesWayToAnother) {
  OpenShop(Tab::ClubWar);
  // The club war's shop is closed here, so asking for its tab leads to the mystery shop, and its
  // name is missing from the list.
  EXPECT_TRUE(IsShown("mysteryShop"));
  EXPECT_THAT(Texts("shopList"), Not(Contains(TextOf("Shop_ClubWar"))));
}

constexpr GoodsShelf kFurtherShelf[] = {
    {.type = ShopDataCenter::GOLD_SHOP, .name = "Shop_Bought", .currency = EItemType::Silver}};
constexpr Shop kFurtherShop[] = {{.tab = Tab{90}, .name = "Shop_Bought", .shelves = kFurtherShelf}};
// Being at namespace scope, it registers the shop at start-up, just as the tests register
// themselves, so no test has to add it first.
const ShopTabs kFurtherTab(kFurtherShop);

TEST_F(ShopTest, AShopFromAnotherFileStandsBehindTheOthers) {
  OpenShop(Tab{90});
  EXPECT_THAT(Texts("shelfTabs"), Contains(TextOf("Shop_Bought")));
  EXPECT_EQ(Shops().back()->tab, Tab{90});
  // Registering the same tab again is reported as an error, which TakeErrors hands to the check.
  const ShopTabs twice(kFurtherShop);
  EXPECT_THAT(TakeErrors(), Contains(testing::HasSubstr("have the same tab")));
}

}  // namespace
}  // namespace game::shop

#include "features/shop/public/shop.h"
#include "data/items/owned.h"
#include "data/role/role_data_center.h"
#include "data/shop/shop_data_center.h"
#include "features/shop/gold_workshop.h"
#include "panels/CombineShopPanel.h"
#include "panels/SystemGoldMetallurgyPanel.h"
#include "panels/TotalShop.h"
#include "shell/texts.h"
#include "support/game_test.h"

namespace game::shop {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::Not;

class ShopTest : public GameTest {
 protected:
  ShopTest() : GameTest("veteran") {}
  void OpenShop(Tab tab) { Open(UIPanelDefine::CombineShopPanel, {static_cast<int32_t>(tab), 0}); }
};

TEST_F(ShopTest, GoodsCostWhatTheyShowAndRunOutUntilNextWeek) {
  OpenShop(Tab::AllStar);
  const int64_t points = OwnedCount(EItemType::AllStarIntegral),
                tickets = OwnedCount(EItemType::NormalItem, 202);
  const auto offers = ShopDataCenter::ShopList(ShopDataCenter::ALLSTAR_SHOP);
  const auto offer = *std::ranges::find(offers, 202, [](const auto& each) { return each->tmpl->itemID; });
  const int32_t stock = offer->GetCanBuyNum();
  const int64_t price = offer->GetPrice(stock);
  int place = 0;
  while (Texts(Join("goodsGrid/", place, "/goodsName")).front() != "Grand Ticket") ++place;
  Tap(Join("goodsGrid/", place, "/buy"));
  for (int i = 1; i < stock; ++i) Tap("plus");
  Tap("confirm");
  EXPECT_THAT(Sent(), Contains(HasSubstr(Join("count=", stock))));
  const auto holds = [&] {
    EXPECT_EQ(OwnedCount(EItemType::AllStarIntegral), points - price);
    EXPECT_EQ(OwnedCount(EItemType::NormalItem, 202), tickets + stock);
    EXPECT_EQ(ShopDataCenter::Find(offer->id)->GetCanBuyNum(), 0);
  };
  holds();
  SignInAgain();
  holds();
  ComeBackAfter(24 * 7);
  EXPECT_EQ(ShopDataCenter::Find(offer->id)->GetCanBuyNum(), stock);
}

TEST_F(ShopTest, ASpecialOfferIsBoughtOnceAndEachCellShowsItsOwn) {
  Open(UIPanelDefine::TotalShop, {1});
  const int64_t gems = OwnedCount(EItemType::Diamond);
  const std::vector<std::string> second = Texts("offerGrid/1");
  Tap("offerGrid/0/buy");
  Tap("OKBtn");
  EXPECT_LT(OwnedCount(EItemType::Diamond), gems);
  EXPECT_THAT(Texts("offerGrid/0"), Contains(TextOf("Shop_Bought")));
  EXPECT_EQ(Texts("offerGrid/1"), second);
  SignInAgain();
  Open(UIPanelDefine::TotalShop, {1});
  EXPECT_THAT(Texts("offerGrid/0"), Contains(TextOf("Shop_Bought")));
}

TEST_F(ShopTest, TheWorkshopGivesGoldAndThenLetsThePlayerWait) {
  EXPECT_EQ(WorkshopGold(1000, 1500), 1150);
  EXPECT_EQ(WorkshopGold(333, 3000), 432);
  Open(UIPanelDefine::SystemGoldMetallurgyPanel);
  const int64_t gold = OwnedCount(EItemType::Silver);
  EXPECT_FALSE(IsShown("untilFree"));
  Tap("free/take");
  EXPECT_GT(OwnedCount(EItemType::Silver), gold);
  EXPECT_TRUE(IsShown("untilFree"));
}

TEST_F(ShopTest, AShopThatIsClosedGivesWayToAnother) {
  OpenShop(Tab::ClubWar);
  EXPECT_FALSE(Texts("marketGrid").empty());
  EXPECT_THAT(Texts("shopList"), Not(Contains(TextOf("Shop_ClubWar"))));
}

}  // namespace
}  // namespace game::shop

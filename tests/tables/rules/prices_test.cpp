/*
 * Checks what goods and fights cost: prices that rise with the purchases already made, limits by
 * VIP level, and tiers that are summed up or turned into an affordable number.
 */
#include "tables/rules/prices.h"

#include <gtest/gtest.h>

#include "support/tables.h"
#include "tables/rows/shop.h"

namespace game {
namespace {

TEST(PricesTest, OfGoodsGrowWithPurchases) {
  PvPshopTemplateVO goods{
      .isIncreasing = 1, .increasingParameter = 5, .increasingPrice = 10, .originalPrice = 10};
  // Purchases 4 and 5 cost 10 each, 6 and 7 cost 20 each.
  EXPECT_EQ(GoodsCost(goods, 4, 3), 60);  // four after the first three: every five of them raise the price
  // 8000 of 10000 is the share to be paid: 60 * 0.8.
  EXPECT_EQ(GoodsCost(goods, 4, 3, 8000), 48);
  EXPECT_EQ(GoodsCost(goods, 0, 3), 0);
  goods.increasingParameter = 0;
  EXPECT_EQ(GoodsCost(goods, 4, 3), 40);
  goods.isIncreasing = 0;
  EXPECT_EQ(GoodsCost(goods, 3, 99), 30);
  EXPECT_EQ(GoodsCost(goods, -1), 0);
}

TEST(PricesTest, AllowMoreToVips) {
  constexpr int32_t kNoLimit = 1, kOnce = 2;
  PvPshopTemplateVO goods{.shopModel = kOnce, .purchaseQuantity = 1, .v1 = 2, .v15 = 9};
  EXPECT_EQ(GoodsLimit(goods, 0), 1);
  EXPECT_EQ(GoodsLimit(goods, 1), 2);
  EXPECT_EQ(GoodsLimit(goods, 15), 9);
  EXPECT_EQ(GoodsLimit(goods, 16), 0) << "the table knows 15 levels";
  goods.shopModel = kNoLimit;
  EXPECT_EQ(GoodsLimit(goods, 16), -1) << "any number";
}

TEST(PricesTest, ComeInTiers) {
  LoadTables({{"csaBatNumTemplateVO", "ID,buyNumUp,buyNumLower,price\n1,1,3,10\n2,4,5,20\n9,0,0,50\n"},
              {"csaConstantTemplateVO", "id,crossAllStarArenaBuyMaxId\n1,9\n"}});
  // Fights 1 to 3 cost 10, 4 and 5 cost 20; from the sixth on, the row named by
  // crossAllStarArenaBuyMaxId sets 50.
  const PriceTiers prices = AllStarFightPrices();
  EXPECT_EQ(prices.Cost(0, 3), 30);
  EXPECT_EQ(prices.Cost(2, 5), 10 + 40 + 100);
  EXPECT_EQ(prices.Cost(7, 2), 100);
  for (const auto& [money, count] :
       {std::pair{9, 0}, {30, 3}, {49, 3}, {50, 4}, {70, 5}, {119, 5}, {170, 7}}) {
    EXPECT_EQ(prices.Affordable(0, money), count) << money;
    EXPECT_LE(prices.Cost(0, count), money);
  }
}

TEST(PricesTest, StayWhereATableEnds) {
  LoadTables({{"worldBossBuyFightTemplateVO", "id,price\n1,10\n2,20\n"}});
  // Counts outside the table take its nearest row; an empty table gives 0.
  EXPECT_EQ(WorldBossFightPrice(0), 10);
  EXPECT_EQ(WorldBossFightPrice(INT32_MAX), 20);
  LoadTables({});
  EXPECT_EQ(WorldBossFightPrice(0), 0);
}

}  // namespace
}  // namespace game

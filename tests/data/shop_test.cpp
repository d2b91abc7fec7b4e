/*
 * Checks shop offers, recharge prices and month cards against small tables. The constructor loads
 * the tables, the role with its diamonds, and an answer telling what was bought of offer 1. The
 * tests then vary level, rank or cards and read the data centers or the recorded requests and
 * messages.
 */
#include <gmock/gmock.h>

#include "data/charge/charge_data_center.h"
#include "data/role/role_data_center.h"
#include "data/shop/shop_data_center.h"
#include "shell/texts.h"
#include "support/stores.h"
#include "support/tables.h"
#include "tables/rows/charge.h"

namespace game {
namespace {

struct ShopTest : testing::Test, Stores {
  using Texts = std::vector<std::string>;
  ShopTest() {
    LoadTables({{"PvPshopTemplateVO",
                 "ID,shopType,sort,sellType,originalPrice,shopModel,purchaseQuantity,v1,ranking,isIncreasing,"
                 "increasingParameter,increasingPrice\n"
                 "1,3,5,2,10,3,2,9,0,1,5,10\n2,3,3,2,2000000000,1,0,0,0,0,0,0\n3,3,5,2,1,1,0,0,0,0,0,0\n"
                 "4,2,1,2,1,1,0,0,50,0,0,0\n5,7,1,2,1,1,0,0,3,0,0,0\n6,28,1,2,999,1,0,0,0,0,0,0\n7,33,1,2,1,"
                 "1,0,0,0,0,0,0\n"},
                {"ChargeTemplateVO",
                 "ID,chargeRmb,platform,statusID,isMonthCard\n1,4.99,other,7,1\n2,6,,7,1\n3,12500000,,8,0\n"},
                {"ChargeStatusTemplateVO", "ID\n7\n"}});
    LoadRole();
    RoleDataCenter::Resources().diamond = 100;
    Receive<GC_Show_Mall_List_Msg>([](auto& answer) {
      // With 3 already bought, the next 4 are the fourth to the seventh. A discount of 8000 leaves
      // 8000 / 10000 of the price, so 60 becomes 48.
      auto& offer = *answer.mallInfoList->emplace_back(MakeShared<MallInfo>());
      offer.shopId = 1;
      offer.buyCount = 3;
      offer.incrementBuyCount = 3;
      offer.isDiscount = 1;
      offer.discount = 8000;
    });
  }
  Shared<MonthCardInfo> Card(int32_t id, int64_t left) {
    auto card = MakeShared<MonthCardInfo>();
    card->rechargeId = id;
    card->endTime = ServerNow() + left;
    return card;
  }
};

TEST_F(ShopTest, OffersAreSortedPricedAndLimitedByTheVipLevel) {
  std::vector<int32_t> ids;
  for (const auto& offer : ShopDataCenter::ShopList(ShopDataCenter::GOLD_SHOP)) ids.push_back(offer->id);
  EXPECT_THAT(ids, testing::ElementsAre(2, 1, 3));
  const auto offer = ShopDataCenter::Find(1);
  EXPECT_EQ(offer->GetPrice(4), 48);  // two at 10 and, from the sixth on, two at 20; less a fifth
  // Level 1 reads its limit from v1, and 9 less the 3 bought leaves 6. At the other levels the
  // result must be 0, not a negative count.
  for (const auto& [vip, left] : {std::pair(1, 6), std::pair(0, 0), std::pair(16, 0)}) {
    Receive<GC_Update_Role_Msg>([vip = vip](auto& answer) { answer.roleInfoBean->vipLv = vip; });
    EXPECT_EQ(offer->GetCanBuyNum(), left) << vip;
  }
}

TEST_F(ShopTest, APurchaseIsSentOrThePlayerHearsWhyNot) {
  ShopDataCenter::selfPvpRank() = 51;
  // The offer, how many of it, what is sent, and what the player is told.
  const std::tuple<int, int, Texts, Texts> cases[] = {
      {3, 1, {"CG_Buy_Mall"}, {}},
      {3, 0, {}, {"notice SHOP_ITEM_REACH_LIMIT"}},
      {1, 1, {}, {"notice SHOP_ITEM_REACH_LIMIT"}},
      {2, 2, {}, {}},  // a price beyond 32 bits is no bargain
      {2, 500'000, {}, {}},
      {4, 1, {}, {"notice RankLess"}},
      {5, 1, {}, {"notice Club_Level_less"}},
      {6, 1, {}, {"tip item_not_enough"}},
      {7, 5, {}, {"tip airShip62"}},  // the plane war is not running
  };
  // Offer 2 costs 2,000,000,000 apiece. Two of them make 4,000,000,000, which wraps to
  // -294,967,296 in a signed 32-bit number and would look affordable to a role with 100 diamonds.
  for (const auto& [id, count, sent, told] : cases) {
    ShopDataCenter::Find(id)->Buy(count);
    EXPECT_EQ(requests.Take(), sent) << id;
    EXPECT_EQ(messages.Take(), told) << id;
  }
}

TEST_F(ShopTest, PricesHaveNoExponentAndOnlyThisEditionSells) {
  Localization::Install("million = {0}M");
  // An unknown id gives 0. Default stream formatting would turn 12500000 into 1.25e+07; here it is
  // counted in millions and put into the installed text.
  for (const auto& [id, text] : {std::pair(-1, "0"), {1, "4.99"}, {2, "6"}, {3, "12.5M"}}) {
    EXPECT_EQ(ChargeDataCenter::GetPriceWithMultilanguage(id), text);
  }
  Localization::Clear();
  // Rows 1 and 2 share status 7, but row 1 names another platform. Status 8 is missing from the
  // status table, and its row 3 is no month card.
  EXPECT_EQ(ChargeDataCenter::GetChargeTemplateVOByStatus(7)->ID, 2);
  EXPECT_FALSE(ChargeDataCenter::GetChargeTemplateVOByStatus(8));
}

TEST_F(ShopTest, CardsWithoutARowAreDroppedAndAWholeHourCountsAsADay) {
  constexpr int64_t kHour = 3'600'000;
  Receive<GC_Show_MonthCard_Info_Msg>([&](auto& answer) {
    answer.monthCardList = ListOf({Card(7, 1), Card(8, 1), Card(7, 2)});
  });
  EXPECT_EQ(ChargeDataCenter::State().monthCardList.size(), 2u);
  Receive<GC_Update_MonthCard_Info_Msg>([&](auto& answer) { answer.monthCardList = Card(7, 5 * kHour); });
  EXPECT_EQ(ChargeDataCenter::State().monthCardList.size(), 1u);
  EXPECT_NEAR(ChargeDataCenter::MonthCardTimeLeft(), 5 * kHour, 5000);
  // 46 half hours are 23 hours, less than a day and so 0. 97 are 48.5 hours, where the spare half
  // hour adds nothing; 99 are 49.5, where the spare full hour makes a third day.
  for (const auto& [half_hours, days] : {std::pair(46, 0), {97, 2}, {99, 3}}) {
    EXPECT_EQ(ChargeDataCenter::GetMonthCardRemainTime(Card(7, half_hours * kHour / 2)).days, days);
  }
}

}  // namespace
}  // namespace game

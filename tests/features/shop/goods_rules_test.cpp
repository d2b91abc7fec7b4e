/*
 * Tests the rules of sale without opening a panel. StateOf judges one offer for one buyer, GoodsOn
 * filters and sorts a shelf, MostOf limits a purchase by stock and purse, and NextLimitGain looks
 * for the VIP level that allows more. Most offers are rows built in the test, and the buyer is
 * passed in as an argument. Gems are the exception: they are read from the shared role data, so a
 * test sets them before it asks.
 */
#include "features/shop/public/goods_rules.h"

#include "data/items/cost.h"
#include "data/role/role_data_center.h"
#include "data/shop/goods_state.h"
#include "enums/items.h"
#include "features/shop/public/goods_page.h"
#include "features/shop/public/purchase_panel.h"
#include "shell/texts.h"
#include "support/game_test.h"
#include "tables/rows/shop.h"

namespace game::shop {
namespace {

using testing::ElementsAre;
using Stores = ShopDataCenter;

// How often an offer can be bought: its `shopModel`.
constexpr auto kNoLimit = static_cast<int32_t>(ShopLimitType::NoLimit);
constexpr auto kOnce = static_cast<int32_t>(ShopLimitType::ForeverLimit);
constexpr auto kDaily = static_cast<int32_t>(ShopLimitType::DayLimit);
constexpr auto kWeekly = static_cast<int32_t>(ShopLimitType::WeekLimit);

constexpr auto kHeroPiece = static_cast<int32_t>(EItemType::HeroDebris);
constexpr auto kOtherGoods = static_cast<int32_t>(EItemType::NormalItem);
constexpr int32_t kHeroId = 10153;

class GoodsRulesTest : public GameTest {
 protected:
  // Gives the shared role data a known VIP level; tests that need another one pass it in with the
  // call.
  GoodsRulesTest() { RoleDataCenter::Info().vipLv = 0; }
};

TEST_F(GoodsRulesTest, TellsWhatStandsInTheWayOrWhatIsLeft) {
  using enum GoodsState::Sale;
  struct Case {
    // A row without `.purchaseQuantity` has nothing left: it is sold out under a limit, but still
    // open with kNoLimit.
    PvPshopTemplateVO goods;
    // An empty Buyer is held to the limits as well: a row with a `levelLimit` of 30 is locked for
    // it.
    Buyer buyer;
    GoodsState::Sale sale;
    // The words for a sold-out offer depend on both limit and shop: a daily limit reads
    // SHOP_ITEM_REFRESH_LIMIT in the gold shop and SHOP_ITEM_REACH_LIMIT in the junior arena's.
    std::string note;
  };
  // Owning no hero locks only hero pieces. The last two cases differ in `itemType` alone, and the
  // other goods stay open.
  const auto nobody = [](int32_t) { return false; };
  // `ranking` is what the shop asks for: a club's level, a rank in the arena, or the hero of the pieces.
  const Case cases[] = {
      {{.shopType = Stores::GOLD_SHOP, .shopModel = kNoLimit}, {}, Open, TextOf("SHOP_ITEM_NO_LIMIT")},
      {{.shopType = Stores::GOLD_SHOP, .shopModel = kDaily, .purchaseQuantity = 2},
       {},
       Open,
       TextOf("SHOP_ITEM_DAY_LIMIT", 2)},
      {{.shopType = Stores::GOLD_SHOP, .shopModel = kDaily}, {}, SoldOut, TextOf("SHOP_ITEM_REFRESH_LIMIT")},
      {{.shopType = Stores::ALLSTAR_SHOP, .shopModel = kWeekly},
       {},
       SoldOut,
       TextOf("SHOP_ITEM_REFRESH_LIMIT_WEEK")},
      {{.shopType = Stores::ARENA_JUNIOR_SHOP, .shopModel = kDaily},
       {.arena_level = Stores::ARENA_JUNIOR_SHOP},
       SoldOut,
       TextOf("SHOP_ITEM_REACH_LIMIT")},
      {{.shopType = Stores::GOLD_SHOP, .shopModel = kDaily, .vip = 2},
       {.vip = 1},
       Locked,
       TextOf("VIP_get_buy", 2)},
      {{.shopType = Stores::CLUB_NORMAL_SHOP, .shopModel = kNoLimit, .ranking = 4},
       {.club_level = 3},
       Locked,
       TextOf("SHOP_ITEM_CLUBLV_LIMIT", 4)},
      {{.shopType = Stores::CLUB_NORMAL_SHOP, .shopModel = kNoLimit, .ranking = 4},
       {.club_level = 4},
       Open,
       TextOf("SHOP_ITEM_NO_LIMIT")},
      // A rank that is just good enough is; a lower VIP level is told first.
      {{.shopType = Stores::ARENA_SENIOR_SHOP, .shopModel = kNoLimit, .ranking = 50},
       {.arena_level = Stores::ARENA_SENIOR_SHOP, .arena_rank = 50},
       Open,
       TextOf("SHOP_ITEM_NO_LIMIT")},
      {{.shopType = Stores::ARENA_SENIOR_SHOP, .shopModel = kNoLimit, .ranking = 50},
       {.arena_level = Stores::ARENA_SENIOR_SHOP, .arena_rank = 51},
       Locked,
       TextOf("SHOP_ITEM_RANK_LIMIT", 50)},
      {{.shopType = Stores::ARENA_SENIOR_SHOP, .shopModel = kNoLimit, .ranking = 50, .vip = 3},
       {.arena_level = Stores::ARENA_SENIOR_SHOP, .arena_rank = 51},
       Locked,
       TextOf("VIP_get_buy", 3)},
      {{.shopType = Stores::ARENA_SENIOR_SHOP, .shopModel = kNoLimit},
       {.arena_level = Stores::ARENA_JUNIOR_SHOP},
       Locked,
       TextOf("Shop_ArenaLocked")},
      {{.shopType = Stores::ARENANEW_SHOP, .shopModel = kNoLimit, .levelLimit = 30},
       {.level = 29},
       Locked,
       TextOf("ShopItem_limitLv", 30)},
      {{.shopType = Stores::GOLD_SHOP, .shopModel = kNoLimit, .levelLimit = 30},
       {},
       Locked,
       TextOf("ShopItem_limitLv", 30)},
      {{.shopType = Stores::SHAKE_DICE_SHOP,
        .itemType = kHeroPiece,
        .shopModel = kNoLimit,
        .ranking = kHeroId},
       {.owns_hero = nobody},
       Locked,
       TextOf("SHOP_ITEM_OWNHERO_CAN_EXCHANGE")},
      {{.shopType = Stores::SHAKE_DICE_SHOP,
        .itemType = kOtherGoods,
        .shopModel = kNoLimit,
        .ranking = kHeroId},
       {.owns_hero = nobody},
       Open,
       TextOf("SHOP_ITEM_NO_LIMIT")}};
  for (const Case& each : cases) {
    const GoodsState state = StateOf(ShopData::WithOwnRow(each.goods), each.buyer);
    EXPECT_EQ(state.note, each.note);
    EXPECT_EQ(state.sale, each.sale) << each.note;
  }
}

TEST_F(GoodsRulesTest, MoneyIsAskedForLastAndWhatIsFreeTakesNone) {
  using enum GoodsState::Sale;
  // A lock is told before an empty stock, and an empty stock before a lack of gems, so the cases
  // with 0 gems end in SoldOut or Locked and not in TooDear. The price counts for the whole
  // number: 3 at 5 cost 15, more than the 10 gems. A purse of -5 can still take what is free, and
  // asking for 0 pieces counts as sold out.
  constexpr struct {
    int32_t gems, price, stock, vip, count;
    GoodsState::Sale sale;
  } kCases[] = {{10, 10, 1, 0, 1, Open},    {9, 10, 1, 0, 1, TooDear}, {10, 5, 3, 0, 3, TooDear},
                {-5, 1, 1, 0, 1, TooDear},  {-5, 0, 1, 0, 1, Open},    {0, 10, 0, 0, 1, SoldOut},
                {10, 10, 1, 0, 0, SoldOut}, {0, 10, 0, 1, 1, Locked}};
  for (const auto& [gems, price, stock, vip, count, sale] : kCases) {
    RoleDataCenter::Resources().diamond = gems;
    const auto offer = ShopData::WithOwnRow({.shopType = Stores::GOLD_SHOP,
                                             .sellType = static_cast<int32_t>(EItemType::Diamond),
                                             .originalPrice = price,
                                             .shopModel = kDaily,
                                             .vip = vip,
                                             .purchaseQuantity = stock});
    EXPECT_EQ(StateOf(offer, {}, count).sale, sale) << gems << " gems for " << count << " at " << price;
  }
}

TEST_F(GoodsRulesTest, AShelfSortsItsGoodsAndLeavesOutWhatIsGone) {
  constexpr int32_t kVip = 2;  // the player's
  // `sort` equals the id, so wherever the ids are out of order, a rule has moved them.
  const auto offer = [](int32_t id, int32_t model, int32_t stock, int32_t vip) {
    return ShopData::WithOwnRow(
        {.ID = id, .shopModel = model, .sort = id, .vip = vip, .purchaseQuantity = stock});
  };
  // Offer 1 is bought up for good and 2 for the day, 3 has no limit, 4 has one piece left and
  // needs VIP 2, which the player has, and 5 needs VIP 6.
  const Stores::Offers offers = {offer(1, kOnce, 0, 0), offer(2, kDaily, 0, 0), offer(3, kNoLimit, 0, 0),
                                 offer(4, kDaily, 1, 2), offer(5, kNoLimit, 0, 6)};
  const auto ids = [&](const GoodsShelf& shelf) {
    std::vector<int32_t> list;
    for (const auto& each : GoodsOn(shelf, offers, {.vip = kVip})) list.push_back(each->id);
    return list;
  };
  // What can be bought comes first (4, 3), then the locked 5, then the sold-out 1 and 2.
  EXPECT_THAT(ids({}), ElementsAre(4, 3, 5, 1, 2));
  // Dropping what is bought up removes 1 but keeps 2, whose limit is only for the day. Offer 5
  // goes as well, since its VIP 6 is above 2 + 0.
  EXPECT_THAT(ids({.drops_bought_up = true, .vip_ahead = 0}), ElementsAre(4, 3, 2));
  // Only the sold-out offers move here: 3, 4 and 5 keep the order of `sort`, whether locked or
  // not.
  EXPECT_THAT(ids({.order = GoodsOrder::SoldOutLast}), ElementsAre(3, 4, 5, 1, 2));
  // Offer 4 leads because it needs VIP 2 and the others need none. Offer 5 is left out: VIP 6 is
  // more than 2 + 3 = 5.
  EXPECT_THAT(ids({.order = GoodsOrder::HighVipFirst, .vip_ahead = 3}), ElementsAre(4, 1, 2, 3));
}

TEST_F(GoodsRulesTest, WhatBelongsToAnEventIsOnSaleWhileItRuns) {
  constexpr int32_t kEggHammers = 3017;
  // Looked up by its id and not built here. The shelf leaves it out until the server's notice
  // lists the activity of type 362, and then shows the same offer.
  const Stores::Offers offers = {Stores::Find(kEggHammers)};
  EXPECT_THAT(GoodsOn({}, offers, {}), testing::IsEmpty());
  Answer("GC_Show_Activity", R"({"activityList": [{"operType": 1, "activityId": 362, "type": 362}]})");
  EXPECT_EQ(GoodsOn({}, offers, {}), offers);
}

TEST_F(GoodsRulesTest, StockAndPurseLimitHowManyCanBeBought) {
  RoleDataCenter::Resources().diamond = 100;
  Purchase purchase{.thing = {},
                    .cost = [](int32_t count) { return Cost(EItemType::Diamond, 0, 30).Times(count); }};
  // `left` has not been set, so only the purse counts: 100 gems pay for 3 at 30 each, and a fourth
  // would make 120.
  EXPECT_EQ(MostOf(purchase), 3);
  purchase.left = 2;
  // The stock of 2 is now tighter than the 3 that the gems allow.
  EXPECT_EQ(MostOf(purchase), 2);
  // A price that grows with the number: one costs 60 and two cost 240, so 100 gems pay for one.
  // The answer has to come from the cost of the whole number, not from a division by a unit price.
  purchase.cost = [](int32_t count) { return Cost(EItemType::Diamond, 0, count * count * 60); };
  EXPECT_EQ(MostOf(purchase), 1);
  RoleDataCenter::Resources().diamond = 0;
  EXPECT_EQ(MostOf(purchase), 0);
}

TEST_F(GoodsRulesTest, AHigherVipLevelAllowsMore) {
  // VIP 1 allows 2, which is no gain, so it is passed over. VIP 2 allows 5, and the increase is 5
  // - 2 = 3.
  const auto gain = NextLimitGain({.shopModel = kDaily, .purchaseQuantity = 2, .v1 = 2, .v2 = 5}, 0);
  ASSERT_TRUE(gain);
  EXPECT_EQ(std::pair(gain->level, gain->increase), std::pair(2, 3));
  // Without a limit no level can allow more, and the result is empty.
  EXPECT_FALSE(NextLimitGain({.shopModel = kNoLimit}, 0));
}

}  // namespace
}  // namespace game::shop

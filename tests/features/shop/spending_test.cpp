/*
 * Buys goods through taps on the shop, recharge and mail panels, then checks the purse, the bag
 * and the remaining stock. Purchases made by BuyOne are noted in things_, and Holdings counts just
 * those kinds again, so a snapshot from before a login can be compared with one from after it.
 * Serve decides how requests are answered, which lets the later tests look at refused and
 * unanswered purchases. Cells of a shop are read through OfferAt, so the shop has to be open
 * first.
 */
#include "data/items/cost.h"
#include "data/items/owned.h"
#include "data/items/rewards.h"
#include "data/mail/mail_data_center.h"
#include "data/role/role_data_center.h"
#include "data/shop/shop_data_center.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "features/shop/public/goods_cell.h"
#include "features/shop/public/shop.h"
#include "panels/CombineShopPanel.h"
#include "panels/CommonRewardPanel.h"
#include "panels/MailPanel.h"
#include "panels/RechargeCompilationPanel.h"
#include "panels/ShopMulBuy.h"
#include "panels/TotalShop.h"
#include "panels/UIRechargePanel.h"
#include "shell/texts.h"
#include "support/game_test.h"
#include "tables/rows/shop.h"

namespace game::shop {
namespace {

using testing::Contains;

class SpendingTest : public GameTest {
 protected:
  SpendingTest() : GameTest("veteran") {}

  static int64_t Gems() { return OwnedCount(EItemType::Diamond); }
  void OpenShop(Tab tab) { Open(panels::CombineShopPanel, {static_cast<int32_t>(tab), 0}); }
  void OpenPrivilege(EmFunctionID function) {
    Open(panels::RechargeCompilationPanel, {static_cast<int32_t>(function)});
  }
  // Looks the cell up anew on each call, so after a purchase it gives what the cell holds by then.
  // Places count from 0. The pointer is shared with the cell, and a test that changes the offer
  // changes what the cell sells.
  Shared<ShopData> OfferAt(int place) {
    return Find(Join("goodsGrid/", place)).GetComponent<UIShopItemDetail>()->Data<ShopData>();
  }

  // One of the first goods, at the price that it shows.
  void BuyOne() {
    // Price, goods and both counts are read before the first tap, since the checks below need the
    // state from before the purchase. The goods must be of another kind than the price, or the two
    // checks would contradict each other.
    const auto offer = OfferAt(0);
    const Cost price = offer->CostOf(1);
    const Amount goods = {offer->tmpl->itemType, offer->tmpl->itemID, offer->tmpl->theNumber};
    const int64_t purse = price.Owned(), owned = OwnedCount(goods.kind, goods.id);
    Tap("goodsGrid/0/buy");
    // Some goods ask for a count in ShopMulBuy, others only for a yes in a plain dialog, and the
    // two name their buttons differently.
    Tap(IsOpen(panels::ShopMulBuy) ? "confirm" : "OKBtn");
    EXPECT_EQ(price.Owned(), purse - price.count);
    EXPECT_EQ(OwnedCount(goods.kind, goods.id), owned + goods.count);
    things_.emplace_back(price, goods);
  }
  void CollectMail() {
    Open(panels::MailPanel);
    Tap("collectAll");
  }
  // What the letters that wait will bring, such as the prizes of rankings, which some days have more of than
  // others.
  int64_t GemsInLetters() {
    // Has to be called before CollectMail, because letters whose reward was taken are skipped and
    // would add nothing.
    Open(panels::MailPanel);
    int64_t gems = 0;
    for (const auto& letter : *MailDataCenter::Mails()) {
      if (letter->email->status == MailDataCenter::USED_REWARD) continue;
      for (const Amount& thing : Rewards(letter->email->rewardDataList)) {
        if (thing.kind == EItemType::Diamond) gems += thing.count;
      }
    }
    return gems;
  }
  // Gems come first, followed by two counts for each purchase in the order in which they were
  // made. Three purchases thus give seven numbers. Two results can be compared only if no BuyOne
  // lies between them.
  std::vector<int64_t> Holdings() const {
    std::vector<int64_t> counts = {Gems()};
    for (const auto& [price, goods] : things_) {
      counts.push_back(OwnedCount(price.kind, price.id));
      counts.push_back(OwnedCount(goods.kind, goods.id));
    }
    return counts;
  }

 private:
  std::vector<std::pair<Amount, Amount>> things_;  // what was paid with, and for
};

// Pays with gems, an item, honour and money in turn, then lets a login and a day pass.
TEST_F(SpendingTest, WhatWasBoughtIsStillThereAfterTheNextLogin) {
  // Empties the mailbox, so that the second CollectMail below brings the daily gems of the week
  // card and no older prizes.
  CollectMail();
  Open(panels::TotalShop);  // for gems
  BuyOne();
  OpenShop(Tab::GoldenLeaves);  // for an item
  BuyOne();
  OpenShop(Tab::Arena);  // for honour
  BuyOne();
  constexpr int kProduct = 66, kWeekCard = 100, kDailyOfIt = 60;  // gems
  Open(panels::UIRechargePanel);                                  // for money
  // Read only after the three shop purchases, as the first of them is paid in gems.
  const int64_t gems = Gems();
  Tap("gridCharge/2/buyProduct");
  EXPECT_EQ(Gems(), gems + kProduct);

  OpenPrivilege(EmFunctionID::RechargeWeekCard);
  Tap("weekCard/buyCard");
  CollectMail();
  // 66 from the product, 100 at once from the card and 60 from its first letter make 226 more than
  // before.
  EXPECT_EQ(Gems(), gems + kProduct + kWeekCard + kDailyOfIt);
  OpenPrivilege(EmFunctionID::GrowthFund);
  Tap("growthFund/buyBtn");
  Tap("growthFund/collect");
  // The fund's first reward has to add something, but its size is left open.
  EXPECT_GT(Gems(), gems + kProduct + kWeekCard + kDailyOfIt);

  const std::vector<int64_t> holdings = Holdings();
  SignInAgain();
  EXPECT_EQ(Holdings(), holdings);
  OpenPrivilege(EmFunctionID::RechargeWeekCard);
  EXPECT_THAT(Texts("weekCard"), Contains(TextOf("Charge_LeftDays", 7)));
  OpenPrivilege(EmFunctionID::GrowthFund);
  EXPECT_THAT(Texts("growthFund"), Contains(TextOf("Fund_Bought")));
  ComeBackAfter(24);
  // Counted while the letters are still unopened. The two cards bring at least 60 + 100 = 160, and
  // other prizes may come on top, hence the lower bound here and the exact sum after collecting.
  const int64_t letters = GemsInLetters();
  constexpr int kDailyOfMonthCard = 100;  // which he has had all the time
  EXPECT_GE(letters, kDailyOfIt + kDailyOfMonthCard);
  CollectMail();
  // Entry 0 of the holdings is the gems, so nothing but the letters may have changed them during
  // the day.
  EXPECT_EQ(Gems(), holdings[0] + letters);
}

TEST_F(SpendingTest, GoodsRunOutUntilTheirShopIsRenewed) {
  // One shop is renewed after a day and the other after a week, which is 168 hours.
  const struct {
    Tab shop;
    int place, hours;
    std::string_view key;
  } cases[] = {{Tab::Arena, 0, 24, "SHOP_ITEM_DAY_LIMIT"}, {Tab::AllStar, 1, 24 * 7, "SHOP_ITEM_WEEK_LIMIT"}};
  for (const auto& [shop, place, hours, key] : cases) {
    const std::string cell = Join("goodsGrid/", place);
    OpenShop(shop);
    const int32_t id = OfferAt(place)->id, stock = OfferAt(place)->GetCanBuyNum();
    // The price of the whole stock at once, because "max" below chooses all that may still be
    // bought.
    const Cost price = OfferAt(place)->CostOf(stock);
    const int64_t purse = price.Owned();
    EXPECT_THAT(Texts(cell), Contains(TextOf(key, stock)));
    Tap(cell + "/buy");
    Tap("max");
    Tap("confirm");
    EXPECT_EQ(price.Owned(), purse - price.count);
    EXPECT_EQ(OfferAt(place)->id, id) << "a higher VIP level may buy more";
    Close(panels::CommonRewardPanel);
    Tap(cell + "/buy");  // which is told once they are sold out
    EXPECT_THAT(Texts("vipGain"), Contains(TextOf("id_item_vip_explain", 12, 1)));
    Tap("confirm");
    EXPECT_THAT(Texts(), Contains(TextOf("SHOP_ITEM_REACH_LIMIT")));
    Close(panels::ShopMulBuy);
    SignInAgain();
    // Asked by id from the data, since no shop has been opened since the login and there is no
    // cell to read.
    EXPECT_EQ(ShopDataCenter::Find(id)->GetCanBuyNum(), 0);
    ComeBackAfter(hours);
    OpenShop(shop);
    // The same text as before the purchase, with the full stock in it again.
    EXPECT_THAT(Texts(cell), Contains(TextOf(key, stock)));
  }
}

TEST_F(SpendingTest, TheLastOneIsSoldWhereAHigherVipLevelIsTold) {
  OpenShop(Tab::Arena);
  Tap("goodsGrid/0/buy");
  Tap("max");
  // One less than the maximum, so that exactly one is left for the second purchase.
  Tap("minus");
  Tap("confirm");
  ASSERT_EQ(OfferAt(0)->GetCanBuyNum(), 1);
  Close(panels::CommonRewardPanel);
  Tap("goodsGrid/0/buy");
  EXPECT_THAT(Texts("vipGain"), Contains(TextOf("id_item_vip_explain", 12, 1)));
  // The hint about a higher VIP level must not stand in the way: the stock goes from 1 to 0.
  Tap("confirm");
  EXPECT_EQ(OfferAt(0)->GetCanBuyNum(), 0);
}

TEST_F(SpendingTest, WhoWasRefusedFindsTheCountThatHeHadChosen) {
  OpenShop(Tab::Arena);
  Tap("goodsGrid/0/buy");
  const auto one = Texts("ShopMulBuy/price");
  Tap("plus");
  Tap("plus");
  // The count starts at 1, and two taps on "plus" make it 3.
  const auto three = Texts("ShopMulBuy/price");
  Serve(Serving::Refusing);
  Tap("confirm");
  Serve(Serving::Usual);
  Tap("goodsGrid/0/buy");
  EXPECT_EQ(Texts("ShopMulBuy/price"), three);
  Tap("confirm");
  Close(panels::CommonRewardPanel);
  // The purchase that went through has cleared the remembered count, so the panel starts at one
  // again.
  Tap("goodsGrid/0/buy");
  EXPECT_EQ(Texts("ShopMulBuy/price"), one);
}

TEST_F(SpendingTest, ABoughtCostumeIsAnnounced) {
  constexpr int32_t kCostume = 66001;
  OpenShop(Tab::Altar);
  // The costume is sought by its id, so the test does not depend on its place. The search ends
  // only at a match, which means that the Altar shop has to offer it.
  int place = 0;
  while (OfferAt(place)->tmpl->itemID != kCostume) ++place;
  Tap(Join("goodsGrid/", place, "/buy"));
  Tap("OKBtn");
  EXPECT_THAT(Texts(), Contains(TextOf("Skin_Use_Success", AppearanceOf(EItemType::Skin, kCostume).Name())));
}

TEST_F(SpendingTest, GiftsForMoneyAreLimited) {
  constexpr int32_t kTicket = 201, kTicketsInGift = 12;
  const int64_t tickets = OwnedCount(EItemType::NormalItem, kTicket);
  OpenShop(Tab::VipGifts);
  const auto first = Texts("gifts/0/goodsName");
  // The gift may be bought three times and stays in the first place until then, for 3 * 12 = 36
  // tickets in all. After the third time another gift takes its place.
  for (int bought = 1; bought <= 3; ++bought) {
    EXPECT_EQ(Texts("gifts/0/goodsName"), first);
    Tap("gifts/0/buyGift");
    EXPECT_EQ(OwnedCount(EItemType::NormalItem, kTicket), tickets + kTicketsInGift * bought);
    Close("Global/CommonRewardPanel");
  }
  EXPECT_NE(Texts("gifts/0/goodsName"), first);
  SignInAgain();
  OpenShop(Tab::VipGifts);
  EXPECT_THAT(Texts("gifts"), Contains(TextOf("Vip_GiftLimitNum")));
}

TEST_F(SpendingTest, WhoIsInDebtStillGetsWhatIsFree) {
  Open(panels::TotalShop);
  const auto offer = OfferAt(0);
  offer->mallInfo = MakeShared<MallInfo>();
  offer->mallInfo->isDiscount = 1;  // of the whole price
  // Less than nothing is owned, so merely comparing the purse with a price of 0 would turn the
  // player away.
  RoleDataCenter::Resources().diamond = -5;
  Tap("goodsGrid/0/buy");
  EXPECT_TRUE(IsOpen(panels::ShopMulBuy));
  Tap("confirm");
  EXPECT_THAT(Sent(), Contains(testing::HasSubstr("CG_Buy_Mall")));
}

TEST_F(SpendingTest, AHastyFingerWaitsForTheAnswer) {
  Open(panels::UIRechargePanel);
  Serve(Serving::Silent);
  Tap("gridCharge/2/buyProduct");
  // While the first request has no answer, a second tap on the same button has to fail instead of
  // sending another purchase.
  EXPECT_THROW(Tap("gridCharge/2/buyProduct"), GameError);
}

TEST_F(SpendingTest, ARefusedPurchaseChangesNothing) {
  const int64_t gems = Gems();
  Serve(Serving::Refusing);
  Open(panels::UIRechargePanel);
  Tap("gridCharge/2/buyProduct");
  EXPECT_EQ(Gems(), gems);
  Open(panels::TotalShop);
  const int32_t stock = OfferAt(0)->GetCanBuyNum();
  Tap("goodsGrid/0/buy");
  Tap("confirm");
  EXPECT_EQ(Gems(), gems);
  EXPECT_EQ(OfferAt(0)->GetCanBuyNum(), stock);
  // With answers as usual again, BuyOne shows that the refusals have left the shop usable.
  Serve(Serving::Usual);
  BuyOne();
}

}  // namespace
}  // namespace game::shop

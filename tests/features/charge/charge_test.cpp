/*
 * Plays purchases through the game's own panels and checks what they bring: diamonds, daily gifts,
 * chained parcels, and the panels that follow. Most tests read a balance, tap a button by its
 * name, and compare the balance or the messages from Sent() afterwards. Reading Sent() also
 * empties it, so a bare call drops whatever came before the step under test. SignInAgain and
 * ComeBackAfter show whether a result outlasts the session or the day. Two tests open no panel and
 * hand made-up input straight to charge::ProductsFor and charge::LimitedGifts.
 */
#include "tables/rows/charge.h"
#include "core/durations.h"
#include "data/activities/activity_record.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/items/owned.h"
#include "data/role/role_data_center.h"
#include "engine/input.h"
#include "engine/tapped_spot.h"
#include "engine/ui/dump.h"
#include "enums/items.h"
#include "features/charge/limited_gifts.h"
#include "features/charge/products.h"
#include "panels/CommonRewardPanel.h"
#include "panels/FirstChargePanel.h"
#include "panels/GuestBindNoticeInGame.h"
#include "panels/MainCityPanel.h"
#include "panels/OperationLevelRecommendedPanel.h"
#include "panels/OperationLimitActivityPanel.h"
#include "panels/QuorrinPayPanel.h"
#include "panels/RechrgeResultPanel.h"
#include "panels/UIRechargePanel.h"
#include "panels/VanTorPanel.h"
#include "platform/login/level_manager_login.h"
#include "protocol/activity.h"
#include "shell/download_manager.h"
#include "shell/texts.h"
#include "support/game_test.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"

namespace game {
namespace {

using testing::Contains;
using testing::HasSubstr;

class ChargeTest : public GameTest {};

// The gems of a pouch, its bonus, and those that a purchase brings along at the player's level.
constexpr int32_t kPouch = 680 + 70 + 60;

TEST_F(ChargeTest, ADirectChargeRaisesTheDiamonds) {
  const int32_t before = RoleDataCenter::Resources().diamond;
  Open(panels::VanTorPanel);
  EXPECT_THAT(Texts(), Contains("$9.99"));
  Tap("buy");
  EXPECT_THAT(Sent(), Contains("CG_Charge_Direct chargeId=4"));
  EXPECT_EQ(RoleDataCenter::Resources().diamond, before + kPouch);
  // The same balance must stand after a new login: 810 more than before, neither lost with the
  // session nor added a second time.
  SignInAgain();
  EXPECT_EQ(RoleDataCenter::Resources().diamond, before + kPouch);
}

TEST_F(ChargeTest, WhoTapsHisRewardsAwayBuysOnce) {
  const auto bought = [this](const auto& panel, std::string_view button) {
    Open(panel);
    Pass(2);
    // Worked out once, before the first tap, so that all later taps hit the same spot of the
    // screen whatever panel has come to lie there.
    const Vec2 place = PointToTap(button).value();
    const auto tap_on = [&] {
      Input::Current().Down(0, place);
      Frames(2);
      Input::Current().Up(0, place);
      Frames(15);
    };
    // Drops what opening the panel has sent, which leaves only the messages of the taps for the
    // return value.
    Sent();
    // The switch is static and outlives the lambda, hence it goes off again before the return. A
    // failed EXPECT does not leave the function, so that line is reached in any case.
    TappedSpot::minds_haste = true;
    tap_on();
    EXPECT_TRUE(IsOpen(panels::CommonRewardPanel));
    // Stops as soon as the rewards are gone. The eight taps of the next loop then fall on the page
    // beneath, where the buy button was.
    for (int i = 0; i < 20 && IsOpen(panels::CommonRewardPanel); ++i) tap_on();
    for (int i = 0; i < 8; ++i) tap_on();  // long after he has seen the page
    TappedSpot::minds_haste = false;
    return Sent();
  };
  // Matches an order for any chargeId, and fails on none at all just as on two.
  const auto once = Contains(HasSubstr("CG_Charge_Direct")).Times(1);
  EXPECT_THAT(bought(panels::UIRechargePanel, "buyProduct"), once);
  EXPECT_THAT(bought(panels::OperationLimitActivityPanel, "buyGift"), once);
}

TEST_F(ChargeTest, WhatCannotBePaidHereBringsNothing) {
  const int32_t before = RoleDataCenter::Resources().diamond;
  Open(panels::QuorrinPayPanel);
  Tap("friends");
  EXPECT_THAT(Texts("UILogPanel"), Contains(TextOf("Pay_Unavailable")));
  Tap("OKBtn");
  // A late delivery would show up too, since the balance is read only after a new login and
  // another second.
  SignInAgain();
  Pass(1);
  EXPECT_EQ(RoleDataCenter::Resources().diamond, before);
}

// Of an edition that leaves it to the player to say so.
TEST_F(ChargeTest, AnOrderThatThePlayerHasPaidIsDeliveredOnce) {
  const int32_t before = RoleDataCenter::Resources().diamond;
  DownloadManager::Instance().directlyRecharge = false;
  Open(panels::VanTorPanel);
  Tap("buy");
  Tap("OKBtn");  // the plain edition has no store
  // Both rounds claim the same single order, so the diamonds may rise by 810 but not by 1620.
  for (int time = 0; time < 2; ++time) {
    Open(panels::RechrgeResultPanel);
    Tap("paid");
    Pass(1);
  }
  EXPECT_EQ(RoleDataCenter::Resources().diamond, before + kPouch);
}

TEST_F(ChargeTest, AGuestSeesAllThatHisPurchaseHasBroughtBeforeHeIsOfferedAnAccount) {
  LevelManagerLogin::GetInstance().isGuest = true;
  Open(panels::VanTorPanel);
  Tap("buy");
  Tap("CommonRewardPanel/collect");
  Pass(1);
  EXPECT_TRUE(IsOpen(panels::OperationLevelRecommendedPanel));
  // The notice has to wait while the recommendation is open and appear once that is closed;
  // checking only the end would miss a notice that came too early.
  EXPECT_FALSE(IsOpen(panels::GuestBindNoticeInGame));
  Tap("OperationLevelRecommendedPanel/closeButton");
  EXPECT_TRUE(IsOpen(panels::GuestBindNoticeInGame));
  LevelManagerLogin::GetInstance().isGuest = false;
}

TEST_F(ChargeTest, CardsComeBeforeGemsUnlessTheGameIsInReview) {
  const auto ids = [](const charge::Customer& customer) {
    std::vector<int32_t> found;
    for (const auto& item : charge::ProductsFor(customer)) found.push_back(item.product->ID);
    return found;
  };
  using testing::ElementsAre;
  // Rows of ChargeTemplateVO: gems are 2 to 7, of which the last are for VIP 3, and the others are cards.
  EXPECT_THAT(ids({.first_month = true, .first_week = true}), ElementsAre(210, 209, 2, 3, 4, 5, 6));
  // Without first_week, card 202 stands in for 210; without first_month as well, card 1 stands in
  // for 209. ElementsAre checks the order too, and that nothing else is listed.
  EXPECT_THAT(ids({.first_month = true}), ElementsAre(209, 202, 2, 3, 4, 5, 6));
  EXPECT_THAT(ids({.vip = 2}), ElementsAre(202, 1, 2, 3, 4, 5, 6));
  EXPECT_THAT(ids({.vip = 3}), ElementsAre(202, 1, 2, 3, 4, 5, 6, 7));
  // Both cards drop out and the gems keep their order. Row 7 is absent as in the first two cases,
  // which set no vip either.
  EXPECT_THAT(ids({.in_review = true}), ElementsAre(2, 3, 4, 5, 6));
}

TEST_F(ChargeTest, TheGiftOfTheDayIsCollectedOnceADay) {
  constexpr int32_t kGifts = 2, kGold = 4000;  // in the gift of VIP 1
  const auto owned = [] { return OwnedCount(EItemType::Silver, 0); };
  const int64_t before = owned();
  Open(panels::UIRechargePanel, {kGifts});
  Tap("claim");
  EXPECT_EQ(owned(), before + kGold);
  EXPECT_THAT(Texts("claim"), Contains(TextOf("Task_button_gained")));
  ComeBackAfter(24);
  Open(panels::UIRechargePanel, {kGifts});
  Tap("claim");
  // Measured from the balance before the first day: two claims of 4000 make 8000.
  EXPECT_EQ(owned(), before + 2 * kGold);
}

TEST_F(ChargeTest, AFirstPurchaseIsFollowedByAGiftEachDay) {
  Open(panels::FirstChargePanel);
  Tap("recharge");
  EXPECT_THAT(Sent(), Contains("CG_Charge_Direct chargeId=211"));
  for (int day = 1; day <= 3; ++day) {
    // Read anew each day, so that every gift of 100 is checked by itself.
    const int64_t gems = OwnedCount(EItemType::Diamond);
    Open(panels::FirstChargePanel);
    EXPECT_THAT(Texts("dailyAbout"), Contains(TextOf("firstCharge9", day, 3)));
    // The button that bought on the first visit now collects the gift of the day.
    Tap("recharge");
    EXPECT_EQ(OwnedCount(EItemType::Diamond), gems + 100);
    EXPECT_THAT(Texts("vip"), Contains(day < 3 ? "You've had today's gift. There is a new one tomorrow!"
                                               : "Thank you for your support!"));
    // Collecting does not move the count: on day 2 the text names day 2 before and after the tap,
    // and only the next day changes it.
    EXPECT_THAT(Texts("dailyAbout"), Contains(TextOf("firstCharge9", day, 3)));
    ComeBackAfter(24);
  }
  Open(panels::FirstChargePanel);
  EXPECT_TRUE(IsShown("dayTaken"));
}

TEST_F(ChargeTest, EachParcelOpensTheNextOne) {
  Open(panels::OperationLimitActivityPanel);
  for (const char* parcel : {"Limited_Chain1", "Limited_Chain2", "Limited_Chain3"}) {
    // Counted anew for each parcel, because a purchase can change the list. The open parcel of the
    // chain is expected in the last place.
    const int last = static_cast<int>(charge::LimitedGifts().size()) - 1;
    EXPECT_THAT(Texts(Join("giftList/", last)), Contains(TextOf(parcel)));
    Tap(Join("giftList/", last, "/buyGift"));
    if (IsOpen("Global/CommonRewardPanel")) Close("Global/CommonRewardPanel");
  }
  for (const auto& gift : charge::LimitedGifts())
    EXPECT_NE(gift->limitActivityType, EmLimitActivityType::GiftChain);
}

TEST_F(ChargeTest, AnOperatorsGiftThatHasEndedIsNotListed) {
  Open(panels::OperationLimitActivityPanel);
  const auto listed = [&] { return Find("giftList").GetComponentInChildren<UISuperGrid>()->itemInfoCount(); };
  const int before = listed();
  // One gift ends an hour from now, the other ended an hour ago; keys and status ids differ too.
  for (const int64_t left : {kHour, -kHour}) {
    Answer("GC_Show_Activity_Gift",
           Join(R"({"limitNum": 1, "buyNum": 0, "giftBgd": "9300006", "giftKey": )", left > 0 ? 1 : 2,
                R"(, "statusId": )", left > 0 ? 901 : 902, R"(, "endTime": )", ServerNow() + left, "}"));
    Pass(1);
  }
  // Both gifts are stored, yet the list grows by one: the ended one is left out when listing, not
  // when receiving.
  EXPECT_EQ(ActivityStore::State().giftBagDataByGM.size(), 2u);
  EXPECT_EQ(listed(), before + 1);
}

TEST_F(ChargeTest, ABargainIsThereUntilItIsSoldOut) {
  Open(panels::OperationLimitActivityPanel);
  const auto title = [&] { return Texts("giftList/0/title"); };
  EXPECT_THAT(title(), Contains(TextOf("Limited_Bargain1")));
  for (int left = 2; left > 0; --left) {
    EXPECT_THAT(Texts("giftList/0/left"), Contains(TextOf("LimitedTimeGift_Limit", left)));
    Tap("giftList/0/buyGift");
    if (IsOpen("Global/CommonRewardPanel")) Close("Global/CommonRewardPanel");
  }
  // The sold-out bargain keeps its place with a disabled button, and its successor takes over only
  // after the next login.
  EXPECT_THAT(title(), Contains(TextOf("Limited_Bargain1"))) << "the next one comes under no finger";
  EXPECT_FALSE(Find("giftList/0/buyGift").GetComponent<UIButton3>()->isEnabled());
  SignInAgain();
  Open(panels::OperationLimitActivityPanel);
  EXPECT_THAT(title(), Contains(TextOf("Limited_Bargain2")));
}

TEST_F(ChargeTest, ANewLevelBringsAPackThatTheCityOffersOnce) {
  Open(panels::MainCityPanel);
  WillHold("levels", Join(R"({"25": )", ServerNow(), "}"));
  Open(panels::UIRechargePanel);
  Close(panels::UIRechargePanel);
  Pass(3);
  // Nothing was tapped to open this panel; it came by itself after the return to the city. The
  // steps below need it, hence ASSERT.
  ASSERT_TRUE(IsOpen(panels::OperationLimitActivityPanel));
  EXPECT_THAT(Texts("giftList/0/title"), Contains("Level 25, well done!"));
  const int32_t before = RoleDataCenter::Resources().diamond;
  Tap("giftList/0/buyGift");
  EXPECT_GE(RoleDataCenter::Resources().diamond, before + 400);
  Close(panels::OperationLimitActivityPanel);
  // The same wait as before, in which the offer opened the first time, now has to pass without it.
  Pass(3);
  EXPECT_FALSE(IsOpen(panels::OperationLimitActivityPanel));
}

TEST_F(ChargeTest, LimitedGiftsAreReadAsTheirKindOfActivityWritesThem) {
  const auto gift = [](int32_t type, int32_t id, std::string_view progress) {
    OperationActivityState& state = ActivityStore::State();
    state.LimitActivityID = {type};
    const auto entry = MakeShared<ActivityList>();
    std::tie(entry->type, entry->activityId, entry->activityKind) = std::tuple(type, id, 1);
    entry->activityName = "event_bargains";
    const auto activity = MakeShared<OperationActiviyData>(entry);
    activity->activityItemDetail = MakeShared<GC_Show_ActivityDetail_Msg>();
    // The end that counts when the progress text carries none, as in the case of type 456.
    activity->activityItemDetail->endTime = 7;
    activity->activityItemDetail->activityItemBeanList = MakeShared<List<Shared<ActivityItemBean>>>();
    activity->activityItemDetail->activityItemBeanList->push_back(MakeShared<ActivityItemBean>());
    activity->activityItemDetail->activityItemBeanList->front()->progress = progress;
    state.activityList = {activity};
    // With the chain gone and a single activity in the list, the first gift can come only from
    // that activity.
    state.activityGiftChain = nullptr;
    const auto gifts = charge::LimitedGifts();
    // An activity that yields no gift gives zeros, which match none of the expected values below.
    return gifts.empty() ? std::tuple(0, 0, int64_t{0}, 0)
                         : std::tuple(gifts[0]->buyTimes, gifts[0]->limitTimes, gifts[0]->surplusTime,
                                      gifts[0]->openlevel);
  };
  // How often it was bought and can be, its end, and the level that it needs, by type of activity.
  EXPECT_EQ(gift(456, 1, "1#3"), std::tuple(1, 3, 7, 0));
  EXPECT_EQ(gift(480, 1, "1#3#99"), std::tuple(1, 3, 99, 0));
  // Counted from zero, field 3 holds the end, 99, and field 7 the level, 5. The 99 takes
  // precedence over the endTime of 7.
  EXPECT_EQ(gift(156, -1, "1#3#0#99#0#0#0#5"), std::tuple(1, 3, 99, 5));
}

}  // namespace
}  // namespace game

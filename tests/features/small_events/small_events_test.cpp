/*
 * Plays through the small events one by one: a bargain, an exchange, gifts, a masquerade and the
 * screens that lead to others. The rules of the masquerade are tested on hand-made answers without
 * any screen, the rest through taps as a player who has the events running. Most tests compare
 * what is owned before and after a claim and then check that the claim cannot be repeated.
 */
#include "data/charge/charge_data_center.h"
#include "data/items/owned.h"
#include "enums/items.h"
#include "features/small_events/masquerade.h"
#include "protocol/charge.h"
#include "protocol/sign_in.h"
#include "support/game_test.h"
#include "widgets/buttons/button3.h"

namespace game::small_events {
namespace {

using testing::AnyOf;
using testing::Contains;
using testing::HasSubstr;
using testing::Not;

// The two thresholds are for money charged and for gems spent. A 0 means that the box does not ask
// for that one.
Shared<BellesAwardInfo> Box(int32_t id, int32_t recharge, int32_t cost) {
  const auto box = MakeShared<BellesAwardInfo>();
  box->id = id;
  box->recharge = recharge;
  box->cost = cost;
  return box;
}

// Boxes 1 and 2 ask for charging alone and are sorted by threshold, so box 2 with 100 comes first.
// Box 3 asks for spending alone, box 4 for both and so becomes the last one. Box 5 asks for
// nothing and must be in neither row, or it would count as reached with 0.
TEST(Masquerade, TheMasksMeetOnceAllBoxesAreReached) {
  GC_Show_Belles_Msg answer;
  answer.list = MakeShared<List<Shared<BellesAwardInfo>>>();
  *answer.list = {Box(1, 200, 0), Box(2, 100, 0), Box(3, 0, 50), Box(4, 200, 50), Box(5, 0, 0)};
  answer.recharge = 150;
  answer.cost = 50;
  const Masquerade event(answer);
  EXPECT_EQ(event.charge.front()->id, 2);
  EXPECT_EQ(event.last->id, 4);
  // A charge of 150 reaches 100 but not 200, and a spending of 50 just reaches 50, as an equal
  // amount is enough.
  EXPECT_EQ(event.Reached(event.charge), 1u);
  EXPECT_EQ(event.Reached(event.spending), 1u);
  EXPECT_EQ(event.StateOf(*event.last), RewardState::NotYet);
  // With 200 charged and 50 spent, both halves of box 4 are met.
  answer.recharge = 200;
  EXPECT_EQ(Masquerade(answer).StateOf(*event.last), RewardState::Collect);
}

class SmallEventsTest : public GameTest {
 protected:
  SmallEventsTest() : GameTest("reveller") {}
  // Sends the charge request directly, without going through a recharge screen.
  static void BuyGems() {
    constexpr int32_t kProduct = 21;
    ChargeCGMessage::CG_Charge_Direct(kProduct, true);
  }
};

TEST_F(SmallEventsTest, APurchaseCompletesTheBargainAndItsRewardIsTakenOnce) {
  BuyGems();
  Settle();
  // The purchase may bring up a rebate panel of its own, which would cover the main screen.
  if (IsOpen("City/UIRechargeRebateOperationPanel")) Close("City/UIRechargeRebateOperationPanel");
  Open("City/MainCityUIPanel");
  EXPECT_TRUE(IsShown("bargain/rewardDot"));
  Open("City/PreferentialRewardsPanel");
  const int64_t gems = OwnedCount(EItemType::Diamond);
  Tap("btnGetReward");
  EXPECT_GT(OwnedCount(EItemType::Diamond), gems);
  Close("Global/CommonRewardPanel");
  EXPECT_TRUE(IsShown("btnClose"));
  SignInAgain();
  EXPECT_FALSE(ChargeDataCenter::IsFitToShowBestSellOpen());
}

TEST_F(SmallEventsTest, AnExchangeTakesWhatItCostsAndIsCounted) {
  const int64_t silver = OwnedCount(EItemType::Silver);
  Open("City/OperationActivityInstanceMaterialExchangePanel");
  Tap("listGrid/2/exchangeBtn");
  EXPECT_EQ(OwnedCount(EItemType::Silver), silver - 20000);
  Close("Global/CommonRewardPanel");
  EXPECT_THAT(Texts("listGrid/2"), Contains("9 of 10 left"));

  // One less than the 20000 that an exchange takes, so the button has to go off while the panel
  // stays open.
  Answer("GC_Update_RoleRes", R"({"roleResBean": {"gold": 19999}})");  // spent elsewhere
  EXPECT_FALSE(Find("listGrid/2/exchangeBtn").GetComponent<UIButton3>()->isEnabled());
}

TEST_F(SmallEventsTest, AStarsGiftIsTakenOnce) {
  Open("City/UIRedPacket_star");
  Tap("listGrid/0/claim");
  Close("Global/CommonRewardPanel");
  EXPECT_FALSE(IsShown("claim"));
  constexpr int32_t kOpeningNightGift = 403;
  EXPECT_EQ(OwnedCount(EItemType::GoodieBag, kOpeningNightGift), 1);
}

TEST_F(SmallEventsTest, ABoxOfTheMasqueradeIsOpened) {
  Open("City/OperationChaosBellePanel");
  Tap("rightTrack/right1");
  Tap("receiveBtn");
  Close("Global/CommonRewardPanel");
  Tap("rightTrack/right1");
  EXPECT_FALSE(IsShown("receiveBtn"));
  Tap("closeDetail");
  Tap("OperationChaosBellePanel/center");
  EXPECT_FALSE(IsShown("detail"));  // the last box takes its time
  Pass(1);
  EXPECT_TRUE(IsShown("detail"));
}

TEST_F(SmallEventsTest, EachDayOfTheAnniversaryWeekBringsAGift) {
  const int64_t gems = OwnedCount(EItemType::Diamond);
  Open("City/AnniversaryTwoSignPanel");
  // Drops the requests sent so far, so that the count below covers the tap alone.
  Sent();
  Tap("days/2/award");
  Settle();
  // Exactly one request, since a second one would ask for the same gift again.
  EXPECT_THAT(Sent(), Contains(HasSubstr("CG_Get_ActivityReward")).Times(1));
  EXPECT_EQ(OwnedCount(EItemType::Diamond), gems + 100);
  Close("Global/CommonRewardPanel");
  EXPECT_TRUE(IsShown("days/2/taken"));
  EXPECT_FALSE(IsShown("days/3/ready"));
}

TEST_F(SmallEventsTest, TheAnniversaryLeadsToTheWell) {
  Open("City/AnniversaryInletlPanel");
  Tap("toWell");
  EXPECT_TRUE(IsOpen("City/AnniversaryWishPanel"));
}

TEST_F(SmallEventsTest, AfterTheLastPictureThePlayerSignsIn) {
  // Asks for the state of signing in first, as the last picture leads on to that screen.
  SignInCGMessage::CG_Show_SignIn(true);
  Open("City/AdvActivityPanel");
  // There are three pictures, and the tap on the third closes the panel.
  for (int picture = 0; picture < 3; ++picture) Tap("poster");
  EXPECT_FALSE(IsOpen("City/AdvActivityPanel"));
  EXPECT_TRUE(IsOpen("City/SignInPanel"));
}

TEST_F(SmallEventsTest, TheListOfShowsLeadsToThem) {
  Open("City/ActivityPanel");
  Tap("ActivityPanel/listGrid/0");
  EXPECT_TRUE(IsOpen("City/SignInPanel"));
}

// Plays as the default player instead of the reveller, for whom the events are running.
class QuietShowsTest : public GameTest {};

TEST_F(QuietShowsTest, GamesOfLuckThatRestAreNotListed) {
  Open("City/ActivityPanel");
  EXPECT_THAT(Texts("ActivityPanel/listGrid"), Not(Contains(AnyOf("Wheel of Fortune", "Lucky Bet"))));
}

}  // namespace
}  // namespace game::small_events

/*
 * Plays the screens that sell or give things away, from limited offers and packed gifts to the
 * welcome after a long absence and the daily thanks, and checks apart from them how a hero event's
 * goals are read. The purchase tests note a balance, tap, let the payment settle and compare the
 * difference. Several then sign in again to see what was kept. Where a state is hard to reach by
 * playing, the answer is pushed or prepared before the panel asks for it.
 */
#include "core/deadline.h"
#include "data/activities/activity_details.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/dots/dots.h"
#include "data/items/owned.h"
#include "data/offers/great_feedback.h"
#include "data/role/unseen_levels.h"
#include "enums/activities.h"
#include "enums/game_flow.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "features/offers/hero_event.h"
#include "panels/CommonRewardPanel.h"
#include "panels/OperationHugeAwardArrivePanel.h"
#include "protocol/activity.h"
#include "protocol/charge.h"
#include "shell/game_state.h"
#include "support/game_test.h"

namespace game::offers {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::Not;

class OffersTest : public GameTest {
 protected:
  OffersTest() : GameTest("reveller") {}
  static int64_t Gems() { return OwnedCount(EItemType::Diamond, 0); }
  // Settles first, so that the reward window is there to be tapped. The rebate panel is closed
  // only if it came, so this serves after a payment whether or not one follows.
  void CloseReward() {
    Settle();
    Tap("CommonRewardPanel/collect");
    // What a payment opens by itself.
    if (IsOpen("City/UIRechargeRebateOperationPanel")) Close("City/UIRechargeRebateOperationPanel");
  }
  // The city opens some windows only after a while, hence the three seconds. The second Settle
  // finishes what that wait has set off.
  void ComeToCity() {
    GameStateManager::Instance().Start(SceneStart::City);
    Settle();
    Pass(3);
    Settle();
  }
};

TEST_F(OffersTest, GetGemsLeadsToTheGems) {
  Open("City/OperationLimitedTimeOffersPanel");
  Tap("OperationLimitedTimeOffersPanel/charge");
  EXPECT_TRUE(IsShown("RechargePanel/products"));
}

TEST_F(OffersTest, WhoeverHasBoughtAllLimitedOffersIsLedToOthers) {
  // What is sold out keeps its place until he comes back.
  for (Open("City/LimitActivityPanel"); IsOpen("City/LimitActivityPanel"); Open("City/LimitActivityPanel")) {
    // Cell 0 holds another gift each round, because reopening the panel drops the one just bought.
    // Once none is left the panel no longer opens, which ends the loop.
    Tap("giftList/0/buyGift");
    CloseReward();
    Close("City/LimitActivityPanel");
  }
  EXPECT_THAT(Texts(), Contains("There's nothing on offer right now."));
  Open("City/UIRechargeRebateOperationPanel");
  Tap("UIRechargeRebateOperationPanel/recharge");
  EXPECT_TRUE(IsOpen("City/RechargeCompilationPanel"));
}

TEST_F(OffersTest, AGiftIsPackedThenPaidAndSoldOnce) {
  EXPECT_TRUE(IsDotLit(EmRedPointType::ZiriGiftRedPointEveryDay));
  Open("City/ZiriGiftPanel");
  // The dot goes out when the panel is opened; nothing has to be bought for it.
  EXPECT_FALSE(IsDotLit(EmRedPointType::ZiriGiftRedPointEveryDay));
  Tap("choiceGrid/0/qualityBg");
  Tap("ZiriGiftPanel/buy");
  EXPECT_THAT(Sent(), Not(Contains(HasSubstr("CG_RoyalTreasure_GetReward_ILR")))) << "one choice is missing";
  Tap("choiceGrid/1/qualityBg");
  const int64_t gems = Gems();
  Tap("ZiriGiftPanel/buy");
  Settle();
  EXPECT_EQ(Gems(), gems + 160);
  SignInAgain();
  Open("City/ZiriGiftPanel");
  EXPECT_THAT(Texts("ZiriGiftPanel/buy"), Contains("Bought"));
}

TEST_F(OffersTest, AGiftStaysPackedWhileItsPaymentIsUnderWay) {
  Open("City/ZiriGiftPanel");
  Tap("choiceGrid/0/qualityBg");
  Tap("choiceGrid/1/qualityBg");
  // Answers the payment as one not yet finished. Both choices must keep their marks meanwhile, and
  // the third cell, never tapped, shows that the mark is not simply on everywhere.
  WillAnswer("GC_Charge_Direct", R"({"feedback": -1001})");
  Tap("ZiriGiftPanel/buy");
  EXPECT_TRUE(IsShown("choiceGrid/0/select"));
  EXPECT_TRUE(IsShown("choiceGrid/1/select"));
  EXPECT_FALSE(IsShown("choiceGrid/2/select"));
}

TEST_F(OffersTest, AThingThatIsHeldTellsItsNameAndIsNotPicked) {
  Open("City/ZiriGiftPanel");
  // A press this long has to end as a look at the name. If letting go counted as a tap too, the
  // choice mark would appear.
  Hold("choiceGrid/6/qualityBg", 1.2);
  EXPECT_THAT(Texts(), Contains("Wheel Token"));
  EXPECT_FALSE(IsShown("choiceGrid/6/select"));
}

TEST_F(OffersTest, WhatThePlayerPaysOpensBoxes) {
  Open("City/UIGiftsLimitActivityPanel");
  Tap("UIGiftsLimitActivityPanel/buyBtn");
  CloseReward();
  Pass(2);
  EXPECT_THAT(Texts("UIGiftsLimitActivityPanel/buyBtn"), Contains("$1.99")) << "the next gift";
  Open("City/CombineShopPanel", {1});
  EXPECT_THAT(Texts("rebateEntry"), Contains("You've spent $1. Look what it brings!"));
  Open("City/UIRechargeRebateOperationPanel");
  const int64_t gems = Gems();
  Tap("UIRechargeRebateOperationPanel/boxGrid/0");
  Settle();
  EXPECT_EQ(Gems(), gems + 60);
  Tap("CommonRewardPanel/collect");
  // The box has already paid its 60 gems, so the second tap only brings the notice in the
  // condition line.
  Tap("UIRechargeRebateOperationPanel/boxGrid/0");
  EXPECT_THAT(Texts("UIRechargeRebateOperationPanel/condition"), Contains("You have collected this box."));
}

TEST_F(OffersTest, WhatAPaymentOpensWaitsUntilItsGoodsAreSeen) {
  Open("City/UIGiftsLimitActivityPanel");
  Tap("UIGiftsLimitActivityPanel/buyBtn");
  // Everything the payment sets off has had its time here, so a rebate panel that did not wait for
  // the reward window would already be open.
  Settle();
  EXPECT_TRUE(IsOpen(panels::CommonRewardPanel));
  EXPECT_FALSE(IsOpen("City/UIRechargeRebateOperationPanel"));
  Tap("CommonRewardPanel/collect");
  Settle();
  EXPECT_TRUE(IsOpen("City/UIRechargeRebateOperationPanel"));
}

TEST_F(OffersTest, WhatThePlayerHasSpentStaysHidden) {
  Open("City/UIGiftsLimitActivityPanel");
  Tap("UIGiftsLimitActivityPanel/buyBtn");
  CloseReward();
  Open("City/UIRechargeRebateOperationPanel");
  // The choice has to outlast the new sign-in and to hold in both places that tell the sum: this
  // panel and the shop's rebate entry.
  Tap("UIRechargeRebateOperationPanel/hide");
  SignInAgain();
  Open("City/UIRechargeRebateOperationPanel");
  EXPECT_THAT(Texts("paid"), Contains("Spent so far: ******"));
  EXPECT_THAT(Texts("UIRechargeRebateOperationPanel/hide"), Contains("Show"));
  Open("City/CombineShopPanel", {1});
  EXPECT_THAT(Texts("rebateEntry"), Contains("You've spent $******. Look what it brings!"));
}

TEST_F(OffersTest, WhoeverWasAwayForLongIsWelcomedInTheCityUntilHeTakesTheGift) {
  ComeBackAfter(8 * 24);
  constexpr std::string_view kGift = "City/OperationComebackRolePanel";
  for (const bool comes : {true, false, true}) {  // between them a championship's notice has its turn
    ComeToCity();
    // An ASSERT, because the tap on the gift below needs the panel that the third arrival leaves
    // open.
    ASSERT_EQ(IsOpen(kGift), comes);
  }
  const int64_t gems = Gems();
  Tap("OperationComebackRolePanel/take");
  Settle();
  EXPECT_FALSE(IsOpen("City/OperationComebackRolePanel"));
  EXPECT_EQ(Gems(), gems + 300);
  SignInAgain();
  ComeToCity();
  EXPECT_FALSE(IsOpen("City/OperationComebackRolePanel"));
}

TEST_F(OffersTest, AWelcomeComesAfterANewLevelNotBelowIt) {
  ComeBackAfter(8 * 24);
  BringLevelUpBack();
  ComeToCity();
  EXPECT_FALSE(IsOpen("City/OperationComebackRolePanel"));
  // The welcome is held back while the new level is shown and comes within two seconds of its
  // closing.
  Tap("LevelUpNotepanel/ok");
  Pass(2);
  EXPECT_TRUE(IsOpen("City/OperationComebackRolePanel"));
}

TEST_F(OffersTest, ThanksAreCollectedAndDrawnOnceADay) {
  Open("City/OperationGreatFeedbackPanel");
  const int64_t gems = Gems();
  Tap("claims/listView/listGrid/1/state/collect");
  Settle();
  EXPECT_EQ(Gems(), gems + 310);
  Close("Global/CommonRewardPanel");
  Tap("OperationGreatFeedbackPanel/draw");
  // How long the draw rolls is not fixed here: each round runs ten frames of 0.1 seconds, one
  // second in all, and the loop stops as soon as the reward is open, or after 60 rounds.
  for (int second = 0; second < 60 && !IsOpen("Global/CommonRewardPanel"); ++second) Frames(10, 0.1);
  Tap("CommonRewardPanel/collect");
  SignInAgain();
  Open("City/OperationGreatFeedbackPanel");
  // Forgets what signing in and opening the panel sent, so that an award request found below can
  // only come from the two taps.
  Sent();
  Tap("OperationGreatFeedbackPanel/draw");
  Tap("OperationGreatFeedbackPanel/bag");  // waits for the seventh draw
  EXPECT_THAT(Sent(), Not(Contains(HasSubstr("CG_Get_FeedBack_Award"))));
  EXPECT_TRUE(IsShown("dayGrid/0/award"));
}

TEST_F(OffersTest, TheBagOpensAfterTheSeventhDraw) {
  // Six days drawn leave the bag shut and seven open it. The requests are counted, not just looked
  // for, so that a doubled one would fail as well.
  for (const auto& [drawn, opens] : {std::pair{"[1, 2, 3, 4, 5, 6]", 0}, {"[1, 2, 3, 4, 5, 6, 7]", 1}}) {
    WillHold("thanks", Join(R"({"drawn": )", drawn, "}"));
    Open("City/OperationGreatFeedbackPanel");
    Sent();
    Tap("OperationGreatFeedbackPanel/bag");
    EXPECT_EQ(std::ranges::count(Sent(), "CG_Get_FeedBack_Award type=5"), opens) << drawn;
    Close("Global/CommonRewardPanel");
    Close("City/OperationGreatFeedbackPanel");
  }
}

TEST_F(OffersTest, WhatIsCollectedWhileTheDrawRollsIsTickedAtOnce) {
  Open("City/OperationGreatFeedbackPanel");
  const int32_t drawn = GreatFeedbackDataCenter::State().feedbackMsg->drawNum;
  // Counts the claims that can still be collected, by the exact text of their buttons.
  const auto ready = [&] { return std::ranges::count(Texts("claims"), "Collect"); };
  const auto before = ready();
  Tap("OperationGreatFeedbackPanel/draw");
  Tap("claims/listView/listGrid/1/state/collect");
  Settle();
  Close("Global/CommonRewardPanel");
  // Read while the draw is still rolling: the claim is already ticked and the draw already
  // counted. The last check, after the roll, makes sure that its end does not count the draw a
  // second time.
  EXPECT_EQ(ready(), before - 1);
  EXPECT_EQ(GreatFeedbackDataCenter::State().feedbackMsg->drawNum, drawn + 1);
  for (int second = 0; second < 60 && !IsOpen("Global/CommonRewardPanel"); ++second) Frames(10, 0.1);
  EXPECT_EQ(GreatFeedbackDataCenter::State().feedbackMsg->drawNum, drawn + 1);
}

TEST_F(OffersTest, OnOddDaysTheEndOfAWaitTellsThePriceForGood) {
  Open(panels::OperationHugeAwardArrivePanel);
  // With the server silent, only the answers pushed below decide what the panel shows.
  Serve(Serving::Silent);
  // Pushes an answer with the wait still left, in milliseconds, and returns the price line. At
  // 3000 the price still has a question mark in it; five seconds later, with -1, it is told in
  // full.
  const auto answer = [this](int milliseconds) {
    Answer("GC_Show_Favorable_Data",
           Join(R"({"day": 3, "buyNum": 1, "rechargeId": 3821, "lastTime": )", milliseconds, "}"));
    return Texts("footer/price");
  };
  EXPECT_THAT(answer(3000), Contains(HasSubstr("?")));
  Pass(5);
  EXPECT_THAT(answer(-1), Contains(HasSubstr("$2.99"))) << "asked again, as after a lost connection";
  EXPECT_THAT(Texts("buyFirst"), Contains("Bought"));
  EXPECT_THAT(Texts("buySecond"), Contains("Buy"));
}

TEST_F(OffersTest, EnoughGemsBringAlongWhatIsAdvisedAtThisLevel) {
  Open("City/OperationLevelRecommendedPanel");
  EXPECT_THAT(Texts("OperationLevelRecommendedPanel/hint"),
              Contains("Get 600 gems now, and these come along."));
  constexpr int32_t kSupper = 302, kGemsFor1280 = 5;
  const int64_t suppers = OwnedCount(EItemType::NormalItem, kSupper);
  // Bought by message and not through the panel: the advised goods have to come with the gems
  // wherever these are bought, here three of item 302.
  ChargeCGMessage::CG_Charge_Direct(kGemsFor1280);
  Settle();
  EXPECT_EQ(OwnedCount(EItemType::NormalItem, kSupper), suppers + 3);
}

TEST_F(OffersTest, TheStageGiftShowsItselfUntilToldNotTo) {
  // Looks the gift up on each call, since new details or a new sign-in may put another object in
  // the store.
  const auto gift = [] { return ActivityStore::State().stageGift; };
  ASSERT_TRUE(gift());
  GameStateManager::Instance().SetCurState(GameState::GS_LOGIN);  // from where he comes
  GameStateManager::Instance().Start(SceneStart::City);
  Settle();
  Tap("OperationSecondsKillPanel/notAtLogin");
  // New details arrive after the refusal, and the flag must still be 0 at the end in spite of
  // them.
  ActivityDetails::RequestActivityDetail(ActivityType::STAGEGIFT);  // as after a purchase
  Settle();
  Tap("OperationSecondsKillPanel/closeButton");
  Settle();
  SignInAgain();
  EXPECT_EQ(gift()->isShow, 0);
}

TEST_F(OffersTest, AnOfferThatEndsSaysSoAndCloses) {
  Open("City/UIGiftsLimitActivityPanel");
  // The end is set 2000 milliseconds ahead, so it falls within the three seconds passed below.
  // Times(1) fails on a second notice as well as on a missing one.
  Answer("GC_Show_Activity",
         Join(R"({"activityList": [{"operType": 1, "activityId": 459, "type": 459, "endTime": )",
              ServerNow() + 2000, "}]}"));
  Answer("GC_Show_NoGlobalNormalDetail",
         R"({"activityId": 459, "activityItemBeanList": [{"activityItemId": 1}]})");
  Pass(3);
  EXPECT_FALSE(IsOpen("City/UIGiftsLimitActivityPanel"));
  EXPECT_THAT(Texts(), Contains(HasSubstr("has just ended.")).Times(1));
}

// A goal's progress is "text#camp#0#target#reached"; the one without a target is for all others of its camp.
TEST(HeroEventTest, AGoalForAllCountsThoseOfItsCamp) {
  List<Shared<ActivityItemBean>> items;
  const auto add = [&](int32_t id, std::string progress, std::string jump) {
    ActivityItemBean& item = *items.emplace_back(MakeShared<ActivityItemBean>());
    item.activityItemId = id, item.progress = std::move(progress), item.jumpTo = std::move(jump);
  };
  add(9, "Herocollection1#2", "");
  add(2, "event_goal_own#2#0#4#4", "City/HeroPanel");
  add(1, "event_goal_own#2#0#6#4", "City/HeroPanel");
  add(3, "event_goal_own#1#0#1#1", "City/HeroPanel");
  add(4, "?", "");
  // Goal 3 is of camp 1 and goal 4 cannot be read, so 1, 2 and 9 remain. Goal 9 has no target and
  // counts the other two: goal 2 has reached 4 of 4, goal 1 only 4 of 6, which makes 1 of 2. It
  // comes last although it was added first. Goal 1 has somewhere to jump to and is in state Go;
  // goal 9 has nowhere and is NotYet.
  const auto goals = GoalsOfCamp(items, 2);
  ASSERT_EQ(goals.size(), 3u);
  EXPECT_EQ(std::tuple(goals[0].id, goals[0].have, goals[0].need), std::tuple(1, 4, 6));
  EXPECT_EQ(std::tuple(goals[2].id, goals[2].have, goals[2].need), std::tuple(9, 1, 2));
  EXPECT_EQ(std::pair(goals[0].state, goals[2].state), std::pair(RewardState::Go, RewardState::NotYet));
}

}  // namespace
}  // namespace game::offers

/*
 * Plays the activity screen the way a player does and checks what it shows, what is sent and what
 * the player owns afterwards. A test signs in as a sample player or keeps the default one, opens a
 * page by its type of activity and taps controls by their paths. Answer hands in a server message
 * at once, WillAnswer prepares the reply to a coming request, and WillHold changes what the server
 * will tell when asked again. Requests take time, so Settle or Pass stands between a tap and the
 * check of its outcome.
 */
#include <ctime>

#include "core/deadline.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/activities/gift_offers.h"
#include "data/activities/resident_activities.h"
#include "data/dots/dots.h"
#include "data/items/owned.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "features/activities/centre_list.h"
#include "panels/OperationActivityPanel.h"
#include "protocol/charge.h"
#include "support/game_test.h"
#include "widgets/grid/super_grid.h"

namespace game::activities {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsSupersetOf;
using testing::Not;

// Types of activities, by what they reward or sell.
constexpr int32_t kPatronDays = 2, kLevels = 5, kEvenings = 24, kExchange = 31, kChosenPack = 217,
                  kWeeklyPacks = 151, kPacks = 440, kNewcomers = 444, kArena = 315, kMines = 4500,
                  kBags = 461, kAuditions = 492;

class ActivityCentreTest : public GameTest {
 protected:
  // Takes the type, not the id. The two are the same for what List adds, but a test that answers
  // for a listed activity reads the id from its entry.
  void Show(int32_t type) { Open("City/OperationActivity", {type}); }
  // Lists an activity that no sample player has, with this number as its type and id.
  void List(int32_t type, int64_t end = 0) {
    // Times are in milliseconds. With an end of 0 the activity has no end of its own, so it stays
    // open until a detail brings one.
    Answer("GC_Show_Activity",
           Join(R"({"activityList": [{"operType": 1, "activityKind": 1, "activityId": )", type,
                R"(, "type": )", type, R"(, "endTime": )", end,
                R"(, "activityName": "event_levels", "activityNotice": "event_levels_about",
                    "activityPic": "9300006|2025"}]})"));
  }
  static int64_t Tickets() { return OwnedCount(EItemType::NormalItem, 201); }
  static int64_t Gems() { return OwnedCount(EItemType::Diamond, 0); }
};

TEST_F(ActivityCentreTest, EachKindOfActivityHasItsPage) {
  SignIn("reveller");
  ResidentActivities::RequestOperationActivityStaticData();
  Settle();
  size_t pages = 0;
  for (const int32_t tab : {0, 1}) {
    for (const auto& activity : Listed(tab)) {
      Show(activity->activityListData->type);
      EXPECT_TRUE(IsShown("viewPage/titleLabel")) << activity->activityListData->activityName;
      // Closed each time, so that every page has to open from nothing instead of following on from
      // the one before.
      Close("City/OperationActivity");
      ++pages;
    }
  }
  // Guards the loops above: with empty lists they would pass without having checked a page.
  EXPECT_GE(pages, 18u);
}

TEST_F(ActivityCentreTest, EachEditionIsNewsOnceAlsoToWhoeverWasAwayWhenItBegan) {
  SignIn("reveller");
  WillHold("activities", R"({"450": {"renews": true}, "490": {"renews": true}})");
  const auto is_news = [] {
    return std::pair(IsDotLit(EmRedPointType::MineralDoubleRedPoint),
                     GiftOffers::TakePantheonRecruitUpFrame());
  };
  EXPECT_EQ(is_news(), std::pair(true, true));
  SignInAgain();
  EXPECT_EQ(is_news(), std::pair(false, false));
  // The argument counts hours, so this is a week later. Both news were used up before, so they can
  // only be lit again by a new edition.
  ComeBackAfter(7 * 24);
  EXPECT_EQ(is_news(), std::pair(true, true));
}

TEST_F(ActivityCentreTest, TheArenaIsSettledTheEveningBeforeItsEventEnds) {
  SignIn("reveller");
  // That is 128 hours. The countdown begins with 0 there, and the two hours that pass below carry
  // it beyond the settlement while the event's page is still open.
  ComeBackAfter(5 * 24 + 8);
  Show(kArena);
  EXPECT_THAT(Texts("notes"), ElementsAre(HasSubstr("is settled in 0")));
  EXPECT_TRUE(IsShown("rewards/0/go"));
  LetHoursPass(2);
  Pass(6);  // a screen asks again after 5 s at the earliest
  EXPECT_THAT(Texts("notes"), ElementsAre("The places are settled."));
  // The reward hasn't been collected by now, so its way there must give place to the mark that it
  // was missed.
  EXPECT_FALSE(IsShown("rewards/0/go"));
  EXPECT_TRUE(IsShown("rewards/0/missed"));
}

TEST_F(ActivityCentreTest, RichMinesShowTheirPictureAndLeadThere) {
  SignIn("reveller");
  Show(kMines);
  EXPECT_TRUE(IsShown("viewFrame"));
  EXPECT_THAT(Texts("bonus"), testing::ElementsAre("+50%"));
  Tap("jumpButton");
  EXPECT_TRUE(IsOpen("City/MineralPanel"));
  Close("City/MineralPanel");
  // Lists the same id again with another activityPic. The page showed its frame a moment ago and
  // must not keep it from then.
  Answer("GC_Show_Activity",
         R"({"activityList": [{"operType": 1, "activityKind": 1, "activityId": 4500, "type": 4500,
                                 "modelType": 12, "activityName": "event_minerals", "activityPic": "9300012|5019"}]})");
  Show(kMines);
  EXPECT_FALSE(IsShown("viewFrame"));
}

TEST_F(ActivityCentreTest, ANewDayLightsOnlyWhatCanBeCollected) {
  SignIn("veteran");
  Show(0);                                          // whichever is first
  // The numbers in these paths are places in the grid, not ids, so the checks rest on the order of
  // this player's activities. Another order would put other entries at 1 and 4.
  EXPECT_TRUE(IsShown("activityItemGrid/1/dot"));   // levels that were reached long ago
  EXPECT_FALSE(IsShown("activityItemGrid/4/dot"));  // a market
  EXPECT_TRUE(IsShown("eventsTab/dot"));
  Close("City/OperationActivity");
  EXPECT_TRUE(IsDotLit(EmRedPointType::OperationActivity));  // for pages that were not opened
}

TEST_F(ActivityCentreTest, AGoalIsClaimedOnceAndForAll) {
  Show(kEvenings);
  const int64_t gold = OwnedCount(EItemType::Silver, 0);
  Tap("goalsView/listGrid/0/collect");
  Settle();
  EXPECT_EQ(OwnedCount(EItemType::Silver, 0), gold + 10'000);
  // Signing in again makes the page start from what the server remembers. Without it the check
  // could pass on the strength of what the open page had noted.
  SignInAgain();
  Show(kEvenings);
  EXPECT_THAT(Texts("goalsView"), Not(Contains("Collect")));
}

TEST_F(ActivityCentreTest, NoWayElsewhereComesUnderTheFingerThatCollects) {
  SignIn("reveller");
  Show(kNewcomers);
  Tap("listGrid/0/state/collect");
  Close("Global/CommonRewardPanel");
  // Right after the tap the row only says that it is collected. The way elsewhere appears in this
  // place when the page is opened anew, so a second quick tap can't lead the player away.
  EXPECT_TRUE(IsShown("listGrid/0/state/collected"));
  Close("City/OperationActivity");
  Show(kNewcomers);
  EXPECT_TRUE(IsShown("listGrid/0/state/go"));
}

TEST_F(ActivityCentreTest, AnotherActivityBeginsAtItsBeginning) {
  Show(kLevels);
  Show(kEvenings);  // both are known now
  // Both activities show their goals in this one grid, so the pointer still serves after the
  // switch. For the same reason the grid would keep its offset if nobody reset it.
  const auto list = Find("goalsView/listGrid").GetComponent<UISuperGrid>();
  const float beginning = list->GetCurrentOffset();
  list->SelectItem(list->itemInfoCount() - 1);
  // An assertion, as the last check would prove nothing if the list had never moved.
  ASSERT_GT(list->GetCurrentOffset(), beginning);
  Tap("activityItemGrid/1");
  EXPECT_THAT(Texts("goalsView"), Contains("Road to Fame"));
  EXPECT_EQ(list->GetCurrentOffset(), beginning);
}

TEST_F(ActivityCentreTest, WhoeverReachedEachDayIsRewardedForAll) {
  Show(kPatronDays);
  // The only day is collected already (rewardState 2), while the reward for all days can be
  // claimed (globalRewardState 1). So the button can only mean the latter.
  Answer(
      "GC_Show_ActivityDetail",
      R"({"activityId": 2, "curDay": 1, "globalRewardState": 1, "globalRewardList": [{"rewardKind": 2, "rewardCount": 9}],
             "activityItemBeanList": [{"activityItemId": 1, "progress": "event_goal_top_up#1#1", "rewardState": 2}]})");
  Tap("daysView/rewards/collect");
  // The reward for all days has no entry in the list above; it is asked for with the item id 100.
  EXPECT_THAT(Sent(), Contains("CG_Activity_GetReward activityType=2 activityItemId=100"));
}

TEST_F(ActivityCentreTest, WhoeverHasMissedADayIsPromisedNothingForAllOfThem) {
  Show(kPatronDays);
  // The last two parts of progress are the target and what is reached. On day 3 the first day
  // stands at 0 of 1 and is over, so it is missed. The second was reached and collected, and the
  // third is today and can still be reached.
  Answer("GC_Show_ActivityDetail",
         R"({"activityId": 2, "curDay": 3, "globalRewardList": [{"rewardKind": 2, "rewardCount": 9}],
             "activityItemBeanList": [{"activityItemId": 1, "progress": "event_goal_top_up#1#0"},
                                      {"activityItemId": 2, "progress": "event_goal_top_up#1#1", "rewardState": 2},
                                      {"activityItemId": 3, "progress": "event_goal_top_up#1#0"}]})");
  EXPECT_THAT(
      (std::array{IsShown("daysGrid/0/missed"), IsShown("daysGrid/1/missed"), IsShown("daysGrid/2/missed")}),
      ElementsAre(true, false, false));
  // One missed day is enough to lose the reward for all, although today is still open.
  EXPECT_THAT(Texts("daysView/rewards"), Contains("Missed"));
  Tap("daysGrid/0");
  EXPECT_THAT(Texts("rewardBtn"), ElementsAre("Missed"));
}

TEST_F(ActivityCentreTest, SeveralOfAThingAreExchangedAtOnce) {
  Show(kExchange);
  const int64_t gems = Gems(), tickets = Tickets();
  EXPECT_THAT(Texts("exchangeView/offers/0/buy"), Contains("24"));
  Tap("exchangeView/offers/0/buy");
  EXPECT_THAT(Texts("OperationActiviyMulBuy"), Contains("5 of 5 left"));
  // The count begins at 1, so one tap makes it 2. At 24 gems each that costs 48, brings 2 tickets
  // and leaves 3 of 5.
  Tap("OperationActiviyMulBuy/plus");
  Tap("OperationActiviyMulBuy/confirm");
  Settle();
  EXPECT_EQ(Tickets(), tickets + 2);
  EXPECT_EQ(Gems(), gems - 48);
  EXPECT_THAT(Texts("exchangeView/offers/0"), Contains("3 of 5 left"));
}

TEST_F(ActivityCentreTest, APackForMoneyIsDeliveredAndSellsOut) {
  Show(kPacks);
  Tap("packsView/listGrid/1/money");
  Settle();
  // The mark has to come from the server's record of the purchase, not from what the page
  // remembers of it.
  SignInAgain();
  Show(kPacks);
  EXPECT_THAT(Texts("packsView/listGrid/1"), Contains("Sold out"));
}

TEST_F(ActivityCentreTest, APlainPackPraisesNeitherBonusNorExperience) {
  Show(kPacks);
  // Shown with the sample data first, so that its absence below is the work of the new answer and
  // not of a row that never had it.
  EXPECT_TRUE(IsShown("packsView/listGrid/0/experience"));
  // This progress ends after the count bought and the limit, 0 of 1. The row is used again for it,
  // so whatever the earlier pack showed has to be hidden.
  Answer("GC_Show_ActivityDetail", R"({"activityId": 440, "activityItemBeanList": [
    {"activityItemId": 1, "progress": "0#1", "jumpTo": "3821", "param": "0"}]})");
  EXPECT_TRUE(IsShown("packsView/listGrid/0/money"));
  EXPECT_FALSE(IsShown("packsView/listGrid/0/bonus"));
  EXPECT_FALSE(IsShown("packsView/listGrid/0/experience"));
}

TEST_F(ActivityCentreTest, APackForGemsIsBoughtOnceThePlayerAgrees) {
  ResidentActivities::RequestOperationActivityStaticData();
  Settle();
  Show(kWeeklyPacks);
  const int64_t gems = Gems();
  Tap("packsView/listGrid/0/buy");
  // The first tap may only ask the player. The purchase is sent after the tap on OKBtn.
  EXPECT_THAT(Sent(), Not(Contains(HasSubstr("GiftBuy"))));
  Tap("OKBtn");
  Settle();
  EXPECT_EQ(Gems(), gems - 100);
}

TEST_F(ActivityCentreTest, TheDailyGiftIsAskedForOnce) {
  Open("City/OperationActivity");
  // Drops what opening the screen has sent, so that the count at the end covers the two taps on
  // the gift alone.
  Sent();
  Tap("dailyGift");
  Settle();
  // Puts the reward panel away, so that the second tap reaches the gift itself.
  Tap("CommonRewardPanel/collect");
  Tap("dailyGift");
  EXPECT_THAT(Sent(), Contains("CG_Get_Activity_Box").Times(1));
}

TEST_F(ActivityCentreTest, ARefusedGiftCanBeTakenLater) {
  Open("City/OperationActivity");
  WillAnswer("GC_Get_Activity_Box", R"({"feedback": -1001})");
  Tap("dailyGift");
  Settle();
  // The flag may follow only from an answer that grants the gift. Set at the tap already, it would
  // record a gift that was never given.
  EXPECT_FALSE(ActivityStore::State().hasGetDailyGift);
}

TEST_F(ActivityCentreTest, DetailsOfOthersDisturbNothing) {
  Show(kLevels);
  // The page on show belongs to type 5, so both answers concern others: one with a progress that
  // can't be read, one without any list.
  Answer("GC_Show_ActivityDetail",
         R"({"activityId": 18, "activityItemBeanList": [{"activityItemId": 1, "progress": "?"}]})");
  Answer("GC_Show_ActivityDetail", R"({"activityId": 77777})");
  EXPECT_THAT(Texts("goalsView"), Contains("Road to Fame"));
}

TEST_F(ActivityCentreTest, DetailsThatCannotBeReadDisturbNoPage) {
  SignIn("reveller");
  ResidentActivities::RequestOperationActivityStaticData();
  Settle();
  for (const auto& activity : Listed(0)) {
    const int32_t id = activity->activityListData->activityId;
    Show(activity->activityListData->type);
    // The entries are broken in different ways: with nothing in them, without separators, with
    // nothing but separators, and with a number too large for 32 bits. The answer after this one
    // lacks the whole list.
    Answer("GC_Show_ActivityDetail",
           Join(R"({"activityId": )", id,
                R"(, "activityItemBeanList": [{}, {"activityItemId": 1, "progress": "?"},
      {"progress": "#", "param": "|", "jumpTo": "nowhere"}, {"progress": "a#9999999999999#b#c#d#e#f#g#h"}]})"));
    EXPECT_TRUE(IsShown("viewPage/titleLabel")) << activity->activityListData->activityName;
    Answer("GC_Show_ActivityDetail", Join(R"({"activityId": )", id, "}"));
    EXPECT_TRUE(IsShown("viewPage/titleLabel")) << activity->activityListData->activityName;
    Close("City/OperationActivity");
  }
  // Holds for no errors at all too. What it rules out is an error of another kind than a failed
  // lookup.
  EXPECT_THAT(TakeErrors(), testing::Each(HasSubstr("isn't found in")));
}

// By the processor's time, which other programs don't lengthen.
TEST_F(ActivityCentreTest, ManyEventsOpenAtOnce) {
  std::string entries;
  for (int32_t id = 900; id < 925; ++id) {
    // The first entry, 900, goes without a comma, as JSON allows none before it. There are 25 in
    // all, up to 924.
    entries +=
        Join(id > 900 ? "," : "", R"({"operType": 1, "activityKind": 1, "activityId": )", id, R"(, "type": )",
             id, R"(, "activityName": "event_levels", "activityNotice": "event_levels_about",
      "activityPic": "9300006|2025"})");
  }
  Answer("GC_Show_Activity", Join(R"({"activityList": [)", entries, "]}"));
  const std::clock_t begin = std::clock();
  game::Open(panels::OperationActivityPanel, 900);
  // Runs one frame at a time and stops as soon as the page is there, so no idle frames are
  // measured. After 30 frames it gives up, which is why the title is checked again below.
  for (int frame = 0; frame < 30 && !IsShown("viewPage/titleLabel"); ++frame) Frames(1);
  const double milliseconds = 1000.0 * static_cast<double>(std::clock() - begin) / CLOCKS_PER_SEC;
  EXPECT_TRUE(IsShown("viewPage/titleLabel"));
  EXPECT_LT(milliseconds, 150);
}

TEST_F(ActivityCentreTest, WhatHappensElsewhereIsSeenOnTheWayBack) {
  Show(kPatronDays);
  Open("City/UIBagPanel");
  ChargeCGMessage::CG_Charge_Direct(3);  // any purchase
  Pass(6);
  Settle();
  while (IsOpen("Global/CommonRewardPanel")) Close("Global/CommonRewardPanel");
  // The page of the days lay underneath all the while. It isn't opened anew, so the reward can
  // only be collected if the page takes up the purchase when it is seen again.
  Close("City/UIBagPanel");
  Settle();
  Tap("daysView/rewards/collect");
  EXPECT_THAT(Sent(), Contains(HasSubstr("CG_Get_ActivityReward activityId=2")));
}

// They share a view, which forgets the last one.
TEST_F(ActivityCentreTest, OfSeveralEventsEachHasItsOwnDetailAndItsOwnEnd) {
  List(900);
  List(901);
  Show(900);
  Answer("GC_Show_ActivityDetail", Join(R"({"activityId": 900, "endTime": )", ServerNow() + 3000, "}"));
  Sent();
  // The detail of 901 is refused, so the shared view gets no end for it. If it still held the end
  // of 900, which comes after 3 s, it would close 901 during the 4 s below.
  Serve(Serving::Refusing);
  Show(901);
  Pass(4);
  Serve(Serving::Usual);
  // Having been refused doesn't matter here: the view must have asked for the detail of 901
  // instead of making do with that of 900.
  EXPECT_THAT(Sent(), Contains("CG_Show_ActivityDetail activityId=901"));
  EXPECT_TRUE(ListedActivities::IsActivityOpen(901));
}

TEST_F(ActivityCentreTest, WhatHasEndedIsNotListed) {
  // One ended a second ago, the other ends in a minute.
  List(900, ServerNow() - 1000);
  List(901, ServerNow() + 60'000);
  std::vector<int32_t> types;
  for (const auto& activity : Listed(0)) types.push_back(activity->activityListData->type);
  EXPECT_THAT(types, AllOf(Contains(901), Not(Contains(900))));
}

TEST_F(ActivityCentreTest, WhatEndsSaysSoOnceAndLeavesTheList) {
  List(900);
  Show(900);
  // The list gave no end, so this one is known only from the detail. It comes after 3 s, and 4 s
  // are let pass.
  const int64_t end = ServerNow() + 3000;
  Answer("GC_Show_ActivityDetail", Join(R"({"activityId": 900, "endTime": )", end, "}"));
  Pass(4);
  EXPECT_THAT(Texts(), Contains("“Road to Fame” has just ended.").Times(1));
  EXPECT_FALSE(ListedActivities::IsActivityOpen(900));
  // A late answer about what is over must not put it back into the grid.
  Answer("GC_Show_ActivityDetail", Join(R"({"activityId": 900, "endTime": )", end, "}"));
  EXPECT_THAT(Texts("activityItemGrid"), Not(Contains(HasSubstr("900"))));
}

TEST_F(ActivityCentreTest, AChosenPackRunsUntilItsTimeIsUp) {
  Open("City/OperationActivity");
  ResidentActivities::RequestOperationActivityStaticData();
  Settle();
  Show(kChosenPack);
  Tap("resetBtn");
  Tap("choiceGrid/1/choose");
  Tap("OKBtn");
  Pass(2);
  Settle();
  EXPECT_TRUE(IsShown("resetView/running"));
  // The choice must outlast the session, so it is looked up again after a new sign-in.
  SignInAgain();
  ResidentActivities::RequestOperationActivityStaticData();
  Settle();
  Show(kChosenPack);
  EXPECT_TRUE(IsShown("resetView/running"));
}

TEST_F(ActivityCentreTest, APackThatIsUsedUpIsNoChoice) {
  Open("City/OperationActivity");
  ResidentActivities::RequestOperationActivityStaticData();
  Settle();
  WillHold("packs", R"({"217": {"bought": {"2172": 3}}})");
  // The static data was loaded before the server's record changed, so it has to be fetched a
  // second time for the page to learn of the three purchases.
  ResidentActivities::RequestOperationActivityStaticData();
  Settle();
  Show(kChosenPack);
  Tap("resetBtn");
  // Empties the record of messages, so that the last check sees only what the tap on the used-up
  // pack causes, which is nothing.
  Sent();
  Tap("choiceGrid/1/choose");
  EXPECT_FALSE(IsShown("OKBtn"));
  EXPECT_THAT(Sent(), testing::IsEmpty());
}

TEST_F(ActivityCentreTest, ABagIsFilledClosedAndTakenHome) {
  Show(kBags);
  Tap("bagsView/itemsGrid/0/buyBtn");
  Tap("CoustomePackage/choiceGrid/0/qualityBg");
  Tap("completeButton");
  Pass(2);
  Settle();
  const int64_t tickets = Tickets();
  // The same button as above. It opened the choice while the bag was unfilled; now that the choice
  // is complete it hands over the bag.
  Tap("bagsView/itemsGrid/0/buyBtn");
  Settle();
  EXPECT_EQ(Tickets(), tickets + 2);

  ComeBackAfter(7 * 24);  // the next one is full already
  Show(kBags);
  Tap("bagsView/itemsGrid/0/buyBtn");
  // Closing without choosing anything settles the bag as it is, so the next tap on the button
  // takes it, again for 2 tickets.
  Tap("CoustomePackage/closeButton");
  Pass(2);
  Settle();
  const int64_t before = Tickets();
  Tap("bagsView/itemsGrid/0/buyBtn");
  Settle();
  EXPECT_EQ(Tickets(), before + 2);
}

TEST_F(ActivityCentreTest, ARecruitedHerosWelcomeGiftIsCollected) {
  SignIn("reveller");
  Show(kNewcomers);
  const int64_t gems = Gems();
  Tap("heroAwardsView/listGrid/0/collect");
  Settle();
  EXPECT_EQ(Gems(), gems + 80);
}

TEST_F(ActivityCentreTest, ATargetsRewardIsChosenFirst) {
  Show(kAuditions);
  Tap("reachView/conditionGrid/0/slotGrid/1");
  Tap("OperationConditionIPopup/choiceGrid/2/qualityBg");
  Tap("OperationConditionIPopup/closeButton");  // keeps it as well
  Settle();
  // This control stands for a choice that was made, so it shows that closing didn't discard it.
  EXPECT_TRUE(IsShown("reachView/conditionGrid/0/replaceGo"));
}

TEST_F(ActivityCentreTest, TargetsComeAgainUntilAllRoundsAreDone) {
  const auto collect = [this] {
    for (const std::string target : {"0", "1"}) {
      const std::string row = "reachView/conditionGrid/" + target;
      // Only a target without a choice gets one here, so the helper works in each round whether or
      // not the earlier choice still stands.
      if (!IsShown(row + "/replaceGo")) {
        Tap(row + "/slotGrid/1");
        Tap("OperationConditionIPopup/choiceGrid/0/qualityBg");
        Tap("OperationConditionIPopup/completeBtn");
      }
      Tap(row + "/rewardBtn");
      // The panel has to go before the next target's row can be tapped.
      Tap("CommonRewardPanel/collect");
    }
  };
  WillHold("recruit", R"({"draws": {"2": 7}})");
  Show(kAuditions);
  EXPECT_THAT(Texts("reachView"), IsSupersetOf({"Round 1 of 2", "Recruit 10 times (so far 7)"}));
  // 20 draws are enough for both targets in both rounds, as nothing more is drawn between the two
  // calls of collect.
  WillHold("recruit", R"({"draws": {"2": 20}})");
  Show(kAuditions);
  collect();
  EXPECT_THAT(Texts("reachView"), Contains("Round 2 of 2"));
  collect();
  // Once for each of the two targets.
  EXPECT_THAT(Texts("reachView"), Contains("All rounds done").Times(2));
}

}  // namespace
}  // namespace game::activities

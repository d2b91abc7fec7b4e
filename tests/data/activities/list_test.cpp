/*
 * Plays the server's part: Announce and SendDetail deliver messages, and the tests then look at
 * the stored list, the published data, the red dots and the opened screens. An announcement
 * changes the list, and a detail fills an activity already in it. Clock and day are moved by hand,
 * since several dots and rewards depend on them. Taking a dot or a publication also clears it, so
 * each check sees only what came after the one before.
 */
#include "data/activities/activity_centre.h"
#include "data/activities/activity_details.h"
#include "data/activities/activity_dots.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/activities/progress_texts.h"
#include "data/activities/resident_activities.h"
#include "data/dots/dots.h"
#include "data/surveys/surveys.h"
#include "data_types/OperationActivityShowItemDetail.h"
#include "data_types/OperationActivityShowItemDetail_limitActivity.h"
#include "data_types/OperationActivityShowList.h"
#include "enums/activities.h"
#include "protocol/activity.h"
#include "shell/script_entries.h"
#include "support/events_test.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// An announced entry is an id, an ActivityType, the place in the order and the operation: 0 removes, 1 adds
// or replaces, 2 only replaces. Of the types, 5 is the level goal, 18 the recruit goal, 24 the login goal,
// 440 the limited gifts and 454 the new battle pass. The place 367 makes an entry one of the day's deals.
struct ActivityListTest : EventsTest {
  // The types come in the order of the list, so a comparison checks the sorting too.
  static std::vector<int32_t> TypesOf(const ActivityStore::Activities& activities) {
    std::vector<int32_t> types;
    for (const auto& activity : activities) types.push_back(activity->activityListData->type);
    return types;
  }
};

TEST_F(ActivityListTest, EntriesAreAddedReplacedRemovedAndSorted) {
  LoadTables({{"artBattlePassEvenTemplateVO", "ID,pictureID\n454,pass\n"}});
  std::vector<size_t> events;
  ActivityStore::State().eventDispatcher.RegisterEvent("LEVEL_GOAL", [&](const Payload& payload) {
    if (payload) events.push_back(payload->size());
  });
  // The entry of type 5 stands here twice but is listed once. Type 18 is never added: there is
  // nothing to replace or remove, and operation 7 is ignored.
  Announce({{1, 5, 400},
            {2, 454, 20},
            {3, 24, 367, 1, 7},
            {1, 5, 400},
            {4, 18, 0, 2},
            {5, 18, 0, 0},
            {6, 18, 0, 7}});
  // The places 20, 367 and 400 decide the order, not the order of arrival.
  EXPECT_THAT(ListedActivities::GetAllActivityType(), ElementsAre(454, 24, 5));
  EXPECT_EQ(ListedActivities::GetActivityByTYpe(454)->activityListData->activityPic, "pass");
  EXPECT_EQ(ListedActivities::GetActivityByTYpe(24)->activityListData->modelType, 4);
  EXPECT_THAT(ActivityStore::State().LimitActivityID, ElementsAre(9, 151, 440));
  EXPECT_EQ(ListedActivities::GetActivityIdByType(ActivityType::RECRUIT_GOAL), 0);

  SendDetail(1, {{"a"}});
  Announce({{1, 5, 1, 2}});
  EXPECT_THAT(ListedActivities::GetAllActivityType(), ElementsAre(5, 454, 24));
  // Replacing the entry moves it to the front by its new place but keeps the items received
  // earlier.
  EXPECT_EQ(ListedActivities::GetActivityByTYpe(5)->Items().size(), 1u);
  Pass(100'000);
  // Time alone does not take the entry out; the removal below does.
  EXPECT_TRUE(ListedActivities::IsActivityOpen(5));
  Announce({{1, 5, 0, 0}});
  EXPECT_FALSE(ListedActivities::IsActivityOpen(5));
  // The payload holds what is listed of the type, so its size falls to 0 with the removal.
  EXPECT_THAT(events, ElementsAre(1, 1, 0));
}

TEST_F(ActivityListTest, WhatHasEndedIsRemovedAndNothingElse) {
  LoadTables({{"FunctionTemplateVO", "FunctionID,TypeID\n151,1\n152,2\n"}});
  Announce({{7, 462}});
  Pass(60'000);
  // The id 462 is also the number of a type here, so a removal that mixed up ids and types would
  // show.
  Announce({{8, 462}, {462, 5}});
  for (const int32_t function : {151, 152})
    ResidentActivities::UpdateResidentOperationActivityData(function, 0);
  ListedActivities::RemoveEnded();
  EXPECT_EQ(ListedActivities::GetActivityIdByType(ActivityType{462}), 8);  // the next edition
  ListedActivities::RemoveActivityFromList(8);
  // Clears what earlier steps published, so that the check below sees the next call alone.
  TakePublished(EmDataType::OperationActivityShowList);
  // Removing by this id publishes the list again but leaves both resident entries in it. One of
  // them goes only when the activity itself is handed over, as below.
  ListedActivities::RemoveActivityFromList(OperationActiviyData::kResidentId);
  EXPECT_TRUE(TakePublished(EmDataType::OperationActivityShowList));
  EXPECT_THAT(ListedActivities::GetAllActivityType(), ElementsAre(5, 151, 152));
  ListedActivities::RemoveActivityFromList(ListedActivities::GetAllOperationActiveityList().back());
  ListedActivities::RemoveActivityFromList(462);
  EXPECT_THAT(ListedActivities::GetAllActivityType(), ElementsAre(151));
}

TEST_F(ActivityListTest, BandsAndTheLadderAreReadFromProgressTexts) {
  Announce({{1, 437}});
  const auto ranking = ListedActivities::GetActivityByTYpe(437);
  EXPECT_FALSE(ranking->MyRewardData());
  // A hash marks a band and a colon a step of the ladder. The number 4 falls into the band from 4
  // to 10, the third item, while x#y is passed over and 11 lies in no band.
  SendDetail(1, {{"1#3"}, {"x#y"}, {"4#10"}, {"900:40", 1}, {"500:45"}});
  EXPECT_EQ(ranking->GetBeanInRange(4)->activityItemId, 3);
  EXPECT_FALSE(ranking->GetBeanInRange(11));
  EXPECT_THAT(ranking->MyRewardData()->selfRewardState, ElementsAre(1, 0));
  SendDetail(1, {{"100:50"}});
  const auto ladder = ranking->MyRewardData();
  // The new detail has a single step, 100, which takes the first place. The second step, 500, and
  // the maximum, 900, stay from the detail before, while the current value becomes 50.
  EXPECT_THAT(ladder->selfRewardValue, ElementsAre(100, 500));
  EXPECT_EQ(std::pair(ladder->current, ladder->max), std::pair(50, 900));
}

TEST_F(ActivityListTest, ADetailIsPublishedByItsKindAndSetsTheDots) {
  constexpr auto kPlain = EmDataType::OperationActivityShowItemDetail;
  constexpr auto kLimited = EmDataType::OperationActivityShowItemDetail_limitActivity;
  Announce({{1, 454}, {2, 440}});
  // No activity has this id, so nothing is published although the item has a reward.
  SendDetail(99, {{"", 1}});
  EXPECT_FALSE(TakePublished(kPlain) || TakePublished(kLimited));
  SendDetail(1, {{"", 4}});
  EXPECT_TRUE(TakePublished(kPlain));
  EXPECT_EQ(TakeDot("OperationActivity454"), 0);
  // State 4 lights the second battle pass dot and neither the first nor the activity's own.
  EXPECT_EQ(std::pair(TakeDot("BattlePassI"), TakeDot("BattlePassII")), std::pair(0, 1));
  // One item with state 1 is enough to light the dot.
  SendDetail(2, {{"", 0}, {"", 1}});
  EXPECT_TRUE(TakePublished(kLimited) && !TakePublished(kPlain));
  EXPECT_EQ(TakeDot("OperationActivity440"), 1);

  Receive<GC_Show_DoubleWarDetail_Msg>([](auto& answer) {
    answer.activityId = 99;
    answer.doubleWar = 3;
  });
  // The value is stored even though the id is unknown, but no detail is published for it.
  EXPECT_EQ(ActivityStore::State().doubleWar, 3);
  EXPECT_FALSE(TakePublished(kPlain));
}

TEST_F(ActivityListTest, AnActivityWithoutDetailHasARewardOnlyOnANewDay) {
  Announce({{1, 5, 1}, {2, 24, 2}, {3, 11, 3}});
  SendDetail(2, {{"", 1}});
  Receive<GC_Show_ExchangeDetail_Msg>([](auto& answer) { answer.activityId = 3; });
  EXPECT_TRUE(ActivityDetails::HasReward(ActivityType::LOGIN_GOAL));
  SendDetail(2, {{"", 0}});
  EXPECT_FALSE(ActivityDetails::HasReward(ActivityType::LOGIN_GOAL));
  BeginNewDay();
  // Type 5 never received a detail, so the new day alone counts as a reward. Type 11 has had an
  // answer, if an empty one, and is judged by that.
  EXPECT_TRUE(ActivityDetails::HasReward(ActivityType::LEVEL_GOAL));
  EXPECT_FALSE(ActivityDetails::HasReward(ActivityType::LIMIT_TIME_EXCHANGE));
}

TEST_F(ActivityListTest, TheRebateOpensForNewStepsAndWaitsForAHeroReveal) {
  const std::string rebate = "City/UIRechargeRebateOperationPanel", reveal = "City/HeroComposeUIPanel";
  StandInFor({rebate});
  Announce({{1, 457}});
  // The saved text holds the edition and the number of steps already seen. The answer has two
  // steps reached, so 0#2 brings nothing new and 0#1 brings one.
  const auto send = [&](const char* passed) {
    PlayerPreferEntries::SetString("RechargeRebateJumpLevel", passed);
    Receive<GC_Show_NoGlobalNormalDetail_Msg>([](auto& answer) {
      answer.activityId = 1;
      answer.param = "30";
      AppendItems(answer.activityItemBeanList, {{"", 1}, {"", 1}, {"", 0}});
    });
    return TakeOpened();
  };
  EXPECT_THAT(send("0#2"), IsEmpty());
  EXPECT_EQ(ActivityDetails::GetRechargeRebateMoneyCount(), 30);
  EXPECT_THAT(send("9#2"), ElementsAre(rebate)) << "they were seen in the last edition";
  EXPECT_THAT(send("0#1"), IsEmpty()) << "it is open already";
  Close(rebate);
  Open(reveal);
  EXPECT_THAT(send("0#1"), IsEmpty());
  Close(reveal);
  // The request made during the reveal was kept, and closing the reveal carries it out. It is used
  // up by that: a second reveal opens nothing more.
  EXPECT_THAT(TakeOpened(), ElementsAre(rebate));
  Open(reveal);
  Close(reveal);
  EXPECT_THAT(TakeOpened(), IsEmpty());
}

TEST_F(ActivityListTest, TheCentreListsWhatHasNoScreenOfItsOwnByTab) {
  LoadTables({{"activitiesTabTemplateVO", "id,functionId,tab\n1,24,2\n2,24,3\n"}});
  Announce({{1, 5, 1}, {2, 24, 2}, {3, 448, 3}, {4, 443, 4}, {5, 498, 5}, {6, 440, 6}, {7, 18, 7, 1, 0, 2}});
  // The entry 99999 leads the list without having been announced. Types 448, 443 and 498 are left
  // out, and 18 appears only in the separate list below.
  EXPECT_THAT(TypesOf(ActivityCentre::GetOperationActivityListShowInPanel(-1, false)),
              ElementsAre(99999, 5, 24, 440));
  // Type 5 has no row in the table and comes under tab 0; type 24 has rows and comes under tab 1.
  EXPECT_THAT(TypesOf(ActivityCentre::GetOperationActivityListShowInPanel(0, true)), ElementsAre(99999, 5));
  EXPECT_THAT(TypesOf(ActivityCentre::GetOperationActivityListShowInPanel(1, true)), ElementsAre(24));
  EXPECT_THAT(TypesOf(ActivityCentre::GetOperationDavevezActivity()), ElementsAre(18));

  // Answers every script call with false, which is enough to hide a list that is not empty. The
  // object is passed to nobody, so it has to stay alive during the check.
  struct HidesAll : ScriptPort {
    std::optional<Value> Call(std::string_view, std::string_view, const Args&) override {
      return Value(false);
    }
  } script;
  EXPECT_FALSE(ActivityCentre::HasActivityToShow());
}

TEST_F(ActivityListTest, TheSurveyShowsUntilAllAreAnsweredAndItsDotUntilAllAreOpened) {
  Announce({{1, 508}});
  // Until a detail arrives, a survey is assumed to be open.
  EXPECT_TRUE(MayHaveOpenSurvey());
  SendDetail(1, {{"", 1}, {"", 2}});
  EXPECT_FALSE(MayHaveOpenSurvey());
  PlayerPreferEntries::SurveyClickFirst.Set("3-0,4-0");  // of an event that began at 0
  // Opening one of the two leaves the dot lit; it goes out when both keys are set.
  for (const auto& [opened, lit] : {std::pair("3-0", 1), {"4-0", 0}}) {
    PlayerPreferEntries::SurveyClick.Set(opened, true);
    UpdateSurveyDot();
    EXPECT_EQ(TakeDot("SurveyNew"), lit);
  }
}

TEST_F(ActivityListTest, ProgressTextsAndBarsSurviveAnyText) {
  // K_Red and K_red are different keys: the state picks between green and red, and the task text
  // uses the lower-case one.
  Localization::Install(
      "K_Green = done {0}/{1}{9}\nK_Red = open {0}/{1}{9}\nK_red = task {0}{1}\nN = Wick\n"
      "Lamps_Red = light {0:1 lamp|0 lamps}\n");
  const auto item = [](const char* progress, int32_t state = 0) {
    ActivityItemBean bean;
    bean.progress = progress;
    bean.rewardState = state;
    return bean;
  };
  EXPECT_EQ(ProgressTexts::GetProgressText(item("K#1500#3", 2)), "done 1,500/3");
  // The parts after the key fill the places from 0, so the exclamation mark is number 9 and the
  // last two are dropped. The dollar sign has N looked up as a text of its own.
  EXPECT_EQ(ProgressTexts::GetProgressText(item("K#$N#2#3#4#5#6#7#8#9#!#11#12")), "open Wick/2!");
  EXPECT_EQ(ProgressTexts::GetProgressText(item("K#2#9", 3)), "open 2/9") << "too late";
  EXPECT_EQ(ProgressTexts::GetProgressText(item("Lamps#1#0")), "light 1 lamp");
  EXPECT_EQ(ProgressTexts::GetProgressText(item("")), "");
  // The special text passes over the first two values and begins with the third.
  EXPECT_EQ(ProgressTexts::GetSpecialProgressTextForTaskReach(item("K#1#2#A#B")), "task AB");
  // The share is the second number divided by the first: 3 / 10 = 0.3. It is not held at 1, and a
  // zero or unreadable divisor gives 0.
  for (const auto& [progress, share] : {std::pair("K#10#3", 0.3f), {"K#2#5", 2.5f}, {"K#0#5", 0}, {"K#x", 0}})
    EXPECT_FLOAT_EQ(ProgressTexts::GetProgressBarValue(item(progress)), share) << progress;
  // The special bar uses the last two numbers, 1 / 4.
  EXPECT_FLOAT_EQ(ProgressTexts::GetSpecialProgressBarValue(item("K#1#2#4#1")), 0.25f);
  // What is left is the second number less the first, never below 0. Anything but exactly two
  // numbers gives 0.
  for (const auto& [progress, left] : {std::pair("3#5", 2), {"5#3", 0}, {"5", 0}, {"1#5#9", 0}})
    EXPECT_EQ(ProgressTexts::GetLimitNum(item(progress)), left) << progress;
}

TEST_F(ActivityListTest, AFirstSeenDotLightsOnceForEachInstance) {
  const std::pair<int32_t, const char*> kinds[] = {
      {459, "GIFTSLIMIT_ACTIVITY"},    {460, "NewTaskReachRedPoint"},   {450, "MineralDoubleRedPoint"},
      {445, "NewHeroRecruitRedPoint"}, {461, "CoustomGiftBagRedPoint"}, {462, "ZillionaireRedPoint"},
      {492, "NewReachActivityOnce492"}};
  for (const auto& [type, dot] : kinds) {
    std::vector<int32_t> published;
    // Adding lights the dot, and repeating the same entry publishes nothing. Removal puts it out
    // and forgets the entry, so the same id lights it once more.
    for (const int32_t operation : {1, 1, 0, 1, 0}) {
      Announce({{7, type, 0, operation}});
      published.push_back(TakeDot(dot));
    }
    EXPECT_THAT(published, ElementsAre(1, kUnpublished, 0, 1, 0)) << dot;
  }
  // Clears an earlier value of this dot, so that the check sees the announcement alone.
  TakeDot("NewReachActivityOnce493");
  Announce({{8, 493}});
  EXPECT_EQ(TakeDot("NewReachActivityOnce493"), kUnpublished) << "492 is not running";
}

TEST_F(ActivityListTest, DailyDotsLightOnceOnANewDay) {
  const auto daily = [&] {
    Announce({{1, 473}});
    return std::vector{TakeDot("ZiriGiftRedPointEveryDay"), TakeDot("CoustomGiftBagRedPointEveryDay"),
                       TakeDot("CrossRecruitRankPerDay")};
  };
  // On a day already begun, the first dot is published as out, while the other two are not
  // published at all.
  EXPECT_THAT(daily(), ElementsAre(0, kUnpublished, kUnpublished));
  BeginNewDay();
  EXPECT_THAT(daily(), ElementsAre(1, 1, 1));
  // The new day is used up by the announcement before this one.
  EXPECT_THAT(daily(), ElementsAre(0, kUnpublished, kUnpublished));
  Pass(55'000);
  DispatchCrossRecruitRankRedPoint();
  EXPECT_EQ(TakeDot("CrossRecruitRankPerDay"), 0) << "the ranking has closed";

  // The new-day event is sent in both rounds, but the dot is published only in the first.
  for (const int32_t lit : {1, kUnpublished}) {
    DispatchNewDayEvent();
    DispatchOperationActivityTab();
    EXPECT_EQ(TakeDot("OperationActivity473"), lit);
  }
}

}  // namespace
}  // namespace game

/*
 * Checks that screens of timed events leave when their event ends, and that nothing else goes with
 * them. An end is brought about in two ways. Either a message puts it a few seconds ahead and Pass
 * lets them go by, or the player comes back after 143 hours, one short of six days, and
 * LetHoursPass(2) crosses the end of the sample edition. Most tests look at the screen before and
 * after, as a screen that never opened would seem to have left.
 */
#include "core/deadline.h"
#include "core/durations.h"
#include "data/activities/activity_list.h"
#include "data/system/server_day.h"
#include "panels/AdvertRoulettePanel.h"
#include "panels/GoldListRankingPanel.h"
#include "panels/GoldListRankingSelectPanel.h"
#include "panels/HeroContractChoosePanel.h"
#include "panels/HeroContractMainPanel.h"
#include "panels/HeroGiftUIPanel.h"
#include "panels/LevelRankPanel.h"
#include "panels/MoneyTreePanel.h"
#include "panels/MysteryLandMainPanel.h"
#include "panels/OperationActivityEquipExchangePanel.h"
#include "panels/OperationCardsPanel.h"
#include "panels/OperationGreatFeedbackPanel.h"
#include "panels/OperationHugeAwardArrivePanel.h"
#include "panels/OperationLimitGodHeroInfoPanel.h"
#include "panels/OperationLimitGodHeroPanel.h"
#include "panels/OperationLimitedTimeOffersPanel.h"
#include "panels/RecruitPanel.h"
#include "panels/RecruitRankingPanel.h"
#include "panels/UIGiftsLimitActivityPanel.h"
#include "panels/UILimitRecruitPanel.h"
#include "panels/UIRechargeRebateOperationPanel.h"
#include "panels/UIRedPacket_backmoney.h"
#include "panels/UISearchTreasureActivityPanel.h"
#include "support/game_test.h"

namespace game::activities {
namespace {

using testing::Contains;
using testing::HasSubstr;

class EventEndsTest : public GameTest {
 protected:
  // Lists an edition of the event that began and will end so many seconds from now.
  void List(int32_t type, int64_t begin, int64_t end) {
    // Turns seconds from now into the server's milliseconds, so -100 and 3 mean begun 100 s ago
    // and ending in 3 s. The type serves as the id too, so listing a type again gives its event
    // new times.
    Answer("GC_Show_Activity",
           Join(R"({"activityList": [{"operType": 1, "activityId": )", type, R"(, "type": )", type,
                R"(, "startTime": )", ServerNow() + begin * 1000, R"(, "endTime": )",
                ServerNow() + end * 1000, R"(, "activityPic": "9300011|2064|2064"}]})"));
  }
};

TEST_F(EventEndsTest, AScreenLeavesWithItsEventAndOnlyThatGoes) {
  SignIn("reveller");
  const std::pair<int32_t, std::string_view> screens[] = {{382, panels::OperationHugeAwardArrivePanel},
                                                          {467, panels::UISearchTreasureActivityPanel},
                                                          {457, panels::UIRechargeRebateOperationPanel},
                                                          {379, panels::GoldListRankingSelectPanel},
                                                          {436, panels::LevelRankPanel},
                                                          {34, panels::MysteryLandMainPanel},
                                                          {487, panels::AdvertRoulettePanel}};
  for (const auto& [type, screen] : screens) {
    SCOPED_TRACE(screen);
    List(type, -100, 3);
    Open(screen);
    // This ranking is opened from the selection and lies over it, so the end of the one event has
    // to close both.
    if (type == 379) Open(panels::GoldListRankingPanel, {1});
    // 2 of the 3 seconds: the screen must not leave early. Two more make 4 and are past the end.
    Pass(2);
    EXPECT_TRUE(IsOpen(screen));
    Pass(2);
    EXPECT_FALSE(IsOpen(screen) || IsOpen(panels::GoldListRankingPanel));
    EXPECT_FALSE(ListedActivities::IsActivityOpen(type));
    // The next edition has the same id. Clearing away what has ended must judge it by its new end,
    // not by that of the edition before.
    List(type, 0, 100);
    ListedActivities::RemoveEnded();
    EXPECT_TRUE(ListedActivities::IsActivityOpen(type));
  }
}

TEST_F(EventEndsTest, AScreenWithoutAClockOfItsOwnTellsWhatIsLeft) {
  SignIn("reveller");
  constexpr int32_t kGearExchange = 381;
  List(kGearExchange, -100, 3600);
  Open(panels::OperationActivityEquipExchangePanel);
  // A full hour is left when the event is listed, so by the time the screen is read the minutes
  // stand at 59.
  EXPECT_THAT(Texts("eventLeft"), testing::ElementsAre(HasSubstr("59:")));
  // The screen stays open and must take up the new end by itself: 1800 s are 30 minutes, read as
  // 29 and some seconds.
  List(kGearExchange, -100, 1800);
  EXPECT_THAT(Texts("eventLeft"), testing::ElementsAre(HasSubstr("29:")));
}

TEST_F(EventEndsTest, AScreenThatOpensAfterItsEventSaysSoAndLeaves) {
  SignIn("keeper");  // for whom none of these runs
  for (const std::string_view screen :
       {panels::MysteryLandMainPanel, panels::OperationLimitedTimeOffersPanel, panels::RecruitRankingPanel,
        panels::UIGiftsLimitActivityPanel, panels::UILimitRecruitPanel, panels::UIRedPacket_backmoney}) {
    Open(screen);
    EXPECT_FALSE(IsOpen(screen)) << screen;
  }
  EXPECT_THAT(Texts(), Contains(HasSubstr("has just ended.")));
}

TEST_F(EventEndsTest, WhatIsNewEachDayIsPromisedUntilTheLastOne) {
  SignIn("reveller");
  const std::pair<std::string_view, std::string_view> promises[] = {
      {panels::OperationCardsPanel, "New free ones in"},
      {panels::OperationGreatFeedbackPanel, "tomorrow's draw"}};
  for (const int64_t days : {1, 0}) {
    // With 1 the event outlasts the coming change of day by a whole day, so something new is still
    // to come. With 0 it ends at that very change and nothing may be promised. The number of days
    // is therefore also how often the promise is expected.
    const int64_t end = ServerNow() + TimeToNextDay().count() + days * kDay;
    WillHold("activities", Join(R"({"362": {"endTime": )", end, R"(}, "35": {"endTime": )", end, "}}"));
    // The new ends reach the player only with a new sign-in.
    SignInAgain();
    for (const auto& [screen, promise] : promises) {
      Open(screen);
      EXPECT_THAT(Texts(), Contains(HasSubstr(promise)).Times(static_cast<size_t>(days))) << screen;
      Close(screen);
    }
  }
}

TEST_F(EventEndsTest, TheContractsEndClosesItsChoiceToo) {
  SignIn("host");
  Open(panels::HeroContractMainPanel);
  Answer("GC_Hero_Trial_Info", Join(R"({"trialTime": 3000, "endTime": )", ServerNow() + 3000, "}"));
  Tap("contractBtn");
  ASSERT_TRUE(IsOpen(panels::HeroContractChoosePanel));
  Pass(4);
  EXPECT_FALSE(IsOpen(panels::HeroContractChoosePanel) || IsOpen(panels::HeroContractMainPanel));
  // Two screens close for the same end, but the player is told once.
  EXPECT_THAT(Texts(), Contains(HasSubstr("has just ended.")).Times(1));
}

TEST_F(EventEndsTest, TheGodsLeaveWithTheOneWhoIsLookedAt) {
  SignIn("reveller");
  ComeBackAfter(143);
  Open(panels::OperationLimitGodHeroPanel);
  // Opens the hero's own screen over the list, which must not stay behind when the list goes.
  Tap("heroes/0/portrait");
  ASSERT_TRUE(IsOpen(panels::OperationLimitGodHeroInfoPanel));
  LetHoursPass(2);
  EXPECT_FALSE(IsOpen(panels::OperationLimitGodHeroInfoPanel) || IsOpen(panels::OperationLimitGodHeroPanel));
}

TEST_F(EventEndsTest, AnAnswerWithoutTimeLeftClosesOnceAndALaterOneDoesNot) {
  SignIn("host");
  Open(panels::HeroGiftUIPanel);
  Answer("GC_Show_Hero_Gift_Data", R"({"lastTime": 0})");
  Pass(6);
  EXPECT_FALSE(IsOpen(panels::HeroGiftUIPanel));
  Open(panels::HeroGiftUIPanel);  // what the store still holds is of the last edition
  // As long a wait as the one that closed the panel before. If the stored 0 still counted, the
  // panel would be gone by now.
  Pass(6);
  EXPECT_TRUE(IsOpen(panels::HeroGiftUIPanel));
}

TEST_F(EventEndsTest, TheTreeLeavesThoughNobodyHasSeenItsEventsPage) {
  SignIn("reveller");
  ComeBackAfter(143);
  // Opened directly, without a look at the event's page in the activity centre, so the end has to
  // be known without that page's detail.
  Open(panels::MoneyTreePanel);
  LetHoursPass(2);
  EXPECT_FALSE(IsOpen(panels::MoneyTreePanel));
}

TEST_F(EventEndsTest, ThePlayhouseAnnouncesWhatIsOnAndNoLonger) {
  SignIn("patron");
  ComeBackAfter(143);
  Open(panels::RecruitPanel);
  EXPECT_TRUE(IsShown("recruitUpFrame") && IsShown("recruitEggFrame"));
  LetHoursPass(2);
  // Here only the two announcements depend on the events, so they are hidden while nothing is said
  // of the panel itself.
  EXPECT_FALSE(IsShown("recruitUpFrame") || IsShown("recruitEggFrame"));
}

}  // namespace
}  // namespace game::activities

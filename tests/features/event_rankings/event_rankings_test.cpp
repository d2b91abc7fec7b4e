/*
 * Tests the event races: which prize belongs to which place, the gift of the day, the pages of
 * players, the way to the recruits, the chests for strength and the mail after the end. The first
 * test feeds the prize rules directly and needs no player. The others open the panels as one, and
 * some put an answer of the server in its place by hand, to bring about an event or a late reply
 * that would not come by itself.
 */
#include "core/deadline.h"
#include "core/durations.h"
#include "data/items/owned.h"
#include "data/mail/mail_data_center.h"
#include "data/recruit/recruit_events.h"
#include "enums/items.h"
#include "features/event_rankings/race.h"
#include "framework/ui_context.h"
#include "support/game_test.h"

namespace game::event_rankings {
namespace {

using testing::Contains;
using testing::HasSubstr;

TEST(RacePrizes, EachPlaceHasThatOfItsRange) {
  const auto item = [](std::string_view progress, int32_t count) {
    const auto one = MakeShared<ActivityItemBean>();
    one->progress = progress;
    one->itemRewardList = Rewards{{EItemType::Diamond, 0, count}}.ToRewardData();
    return one;
  };
  // A range is written as first#last with both ends included. The entry 500:20 is no range of
  // places and must not give a prize to anybody.
  const Prizes prizes =
      PrizesOf(List<Shared<ActivityItemBean>>{item("1#1", 9), item("500:20", 1), item("2#10", 5)});
  // Place 2 and place 10 are the two ends of one range; 11 lies behind the last and gets an empty
  // prize, which counts as 0.
  for (const auto& [place, gems] : {std::pair(1, 9), {2, 5}, {10, 5}, {11, 0}}) {
    const Rewards& prize = PrizeFor(place, prizes);
    EXPECT_EQ(prize.empty() ? 0 : prize.front().count, gems) << place;
  }
}

class RacesTest : public GameTest {
 protected:
  RacesTest() : GameTest("reveller") {}

  static int64_t RecruitTickets() { return OwnedCount(EItemType::NormalItem, 201); }
};

TEST_F(RacesTest, TheDaysGiftIsTakenOnce) {
  // The second panel has a gift of its own, so the tickets are counted anew in each round.
  for (const std::string_view panel : {"City/RecruitRankingPanel", "City/NewRecruitRankingPanel"}) {
    const int64_t tickets = RecruitTickets();
    Open(panel);
    Tap("claimBtn");
    Settle();
    EXPECT_EQ(RecruitTickets(), tickets + 1) << panel;
    Close("Global/CommonRewardPanel");
    SignInAgain();
    Open(panel);
    EXPECT_THAT(Texts("claimBtn"), Contains("Collected")) << panel;
  }
}

TEST_F(RacesTest, EachPageShowsItsOwnPlayers) {
  Open("City/RecruitRankingPanel");
  Tap("allTowns");
  const auto towns = Texts("ranks");
  EXPECT_TRUE(IsShown("ownRow/detail")) << "the player's, too";
  Tap("ownTown");
  EXPECT_NE(Texts("ranks"), towns);
  EXPECT_FALSE(IsShown("ownRow/detail"));
  // This answer belongs to the page of all towns, while the page of the own town is open; it must
  // not replace the rows on the screen.
  Answer("GC_Show_CrossRecruit_ServerRankInfo", R"({"recruitRankList": [{"name": "Stranger", "rank": 1}]})");
  EXPECT_THAT(Texts("ranks"), testing::Not(Contains("Stranger"))) << "a late answer of the other page";
}

TEST_F(RacesTest, TheOwnLineTellsWhatItsPlaceBrings) {
  Open("City/LevelRankPanel");
  EXPECT_THAT(Texts("ownRow/placePrize"), Contains("500"));
}

TEST_F(RacesTest, TheRaceLeadsToTheRecruitsThatCount) {
  Open("City/RecruitRankingPanel");
  Tap("jumpBtn");
  EXPECT_TRUE(IsOpen("City/RecruitUIpanel"));
  EXPECT_FALSE(IsOpen("City/RecruitRankingPanel"));
}

TEST_F(RacesTest, ARaceOfStargazersLeadsToTheHoroscope) {
  // Puts in an event that ends a day from now, so it counts as running whenever the test is run.
  Answer(
      "GC_Show_Activity",
      Join(R"({"activityList": [{"operType": 1, "activityId": 473, "type": 473, "param": "3", "endTime": )",
           ServerNow() + kDay, "}]}"));
  Open("City/RecruitRankingPanel");
  EXPECT_THAT(Texts(), Contains("Stargazers' Race"));
  Tap("jumpBtn");
  EXPECT_THAT(Texts("DirectionalRecruitEntranceUIpanel"), Contains("Horoscope"));
}

TEST_F(RacesTest, WhatEarnsPointsIsStillKnownInTheListOfEvents) {
  Open("City/WorldBossEntencePanel");
  EXPECT_EQ(CrossRecruitRankControl::PointsText(), "Each recruit earns 10 points.");
}

TEST_F(RacesTest, OwnStrengthEarnsAChest) {
  // The dot may not be there at all, which counts as dark; otherwise its first value decides.
  const auto is_dot_lit = [] {
    const auto dot = UiContext::Current().redPoints.eventDispatcher.GetData("NewReachActivity437");
    return dot && dot->front().Or(0) > 0;
  };
  EXPECT_TRUE(is_dot_lit()) << "before the race has been opened";
  Open("City/PowerRankPanel");
  const int64_t gold = OwnedCount(EItemType::Silver, 1);
  Tap("steps/chests/0/box");
  Settle();
  EXPECT_EQ(OwnedCount(EItemType::Silver, 1), gold + 50000);
  Tap("CommonRewardPanel/collect");
  // How many more chests are within reach is left open. Each is tapped only while the dot is lit,
  // and its reward is closed so that it does not cover the next one.
  for (const std::string_view chest : {"steps/chests/1/box", "steps/chests/2/box"}) {
    if (is_dot_lit()) Tap(chest);
    if (IsShown("CommonRewardPanel/collect")) Tap("CommonRewardPanel/collect");
  }
  // A dot still lit here would promise a chest although those in reach have been taken.
  EXPECT_FALSE(is_dot_lit());
}

TEST_F(RacesTest, PrizesComeByMailWhenARaceHasEnded) {
  // Seven days on, the races are over and their prizes have been sent.
  ComeBackAfter(24 * 7);
  Open("City/MailPanel");
  std::vector<std::string> titles;
  for (const auto& mail : *MailDataCenter::Mails()) titles.push_back(mail->email->title);
  EXPECT_THAT(titles, Contains(HasSubstr("_race")));
}

}  // namespace
}  // namespace game::event_rankings

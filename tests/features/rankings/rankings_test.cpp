/*
 * Drives the ranking panels by tapping named nodes, then checks the texts on screen and the
 * requests that Sent() reports. Tests open a panel with a ranking type as its argument, or reach
 * it by taps from another panel, and one that needs a different account signs in again itself.
 * Where a result must outlast the session, a second login stands between the act and the check.
 * The last test leaves the panels aside and hands finishers it has built to TasksOf.
 */
#include <set>

#include "data/role/role_data_center.h"
#include "features/rankings/public/server_ranking.h"
#include "features/rankings/rank_tasks.h"
#include "panels/ArenaPanel.h"
#include "panels/FbRankPanel.h"
#include "panels/OtherPlayerInfoPanel.h"
#include "panels/RankingDetailPanel.h"
#include "panels/RankingEntrancePanel.h"
#include "panels/RankingPanel.h"
#include "panels/TotalRankingPanel.h"
#include "protocol/arena.h"
#include "support/game_test.h"
#include "support/lit_dots.h"

namespace game::rankings {
namespace {

using namespace testing;

constexpr auto kClubBoss = static_cast<int32_t>(ERankingType::ArmyBossRanking);
constexpr auto kEmber = static_cast<int32_t>(ERankingType::HeroCampRanking_1);  // of the heroes of a camp
constexpr int32_t kFirstEmberTask = 3501;

class RankingsTest : public GameTest {
 protected:
  RankingsTest() : GameTest("veteran") {}
};

TEST_F(RankingsTest, ATargetIsCollectedOnce) {
  Open(panels::RankingEntrancePanel);
  Tap("ember/look");
  ASSERT_TRUE(IsOpen(panels::RankingDetailPanel));
  EXPECT_THAT(Texts("ownRow"), Contains(RoleDataCenter::Info().name));
  EXPECT_TRUE(IsShown("tasksTab/tasksDot"));
  Tap("tasksTab");
  EXPECT_THAT(Texts("tasks/0"), Contains("Gather 500 points"));
  Tap("tasks/0/collect");
  EXPECT_THAT(Sent(), Contains("CG_Rank_Task_Receive taskId=3501 rankType=35"));

  // The new login shows that the collecting was kept: the first row has moved on from the 500
  // point target to the one for 1,000.
  SignInAgain();
  Open(panels::RankingDetailPanel, {kEmber});
  Tap("tasksTab");
  EXPECT_THAT(Texts("tasks/0"), Contains("Gather 1,000 points"));
}

TEST_F(RankingsTest, OneTapCollectsTheTargetsOfAllRankings) {
  Open(panels::RankingEntrancePanel);
  Tap("collectAll");
  Pass(1);
  EXPECT_THAT(LitDots(), Not(Contains("RANKING")));
  EXPECT_FALSE(IsShown("collectAll"));
  // A single tap has to clear the rewards. With one reward panel for each ranking, another would
  // still be open at the next line.
  Tap("CommonRewardPanel/collect");
  EXPECT_FALSE(IsOpen("Global/CommonRewardPanel")) << "all is shown together";
}

TEST_F(RankingsTest, TargetsNameTheLevelsOfEachMode) {
  // Both types use the same panel and differ only in its argument, so a title worded for the wrong
  // mode is caught: one counts plain floors, the other pairs such as 1-5.
  for (const auto& [type, title] : {std::pair(ERankingType::ClimbTowerRanking, "Floor 10 reached"),
                                    {ERankingType::DoubleTowerRanking, "Level 1-5 cleared"}}) {
    Open(panels::RankingDetailPanel, {static_cast<int32_t>(type)});
    Tap("tasksTab");
    EXPECT_THAT(Texts("tasks"), Contains(title));
    Close(panels::RankingDetailPanel);
  }
}

TEST_F(RankingsTest, ThePlayersOwnLineHasHisClubsFlagLikeTheOthers) {
  SignIn("leader");
  Open(panels::TotalRankingPanel);
  // EndsWith looks at one whole label, so the club's tag and its closing bracket must stand
  // directly before the name.
  EXPECT_THAT(Texts("ownRow"), Contains(EndsWith("LT]" + RoleDataCenter::Info().name)));
}

TEST_F(RankingsTest, TheArenaLeadsToItsOwnRanking) {
  Open(panels::ArenaPanel);
  Tap("purse/ranking");
  // Tabs count from 0, so this is the sixth. Its title would be there whichever tab is chosen,
  // which is why the selected mark is checked too.
  EXPECT_THAT(Texts("tabs/5"), ElementsAre("Old Arena"));
  EXPECT_TRUE(IsShown("tabs/5/selected"));
}

TEST_F(RankingsTest, InAHigherArenaNobodyElseIsFromThePlayersServer) {
  // Opens the level ranking, taps the second row and tells whether that player's card offers
  // friendship. Both panels are closed again, so the second call starts from the same point as the
  // first.
  const auto befriends = [this] {
    Open(panels::RankingPanel, {static_cast<int32_t>(ERankingType::LevelRanking)});
    Tap("ranks/1");
    const bool offers = IsShown("addFriendBtn");
    Close(panels::OtherPlayerInfoPanel);
    Close(panels::RankingPanel);
    return offers;
  };
  EXPECT_TRUE(befriends());
  Open(panels::ArenaPanel);
  // The held data is changed before the request goes out, and Settle() comes before the ranking is
  // opened again. The same row then has to give the opposite result.
  WillHold("ranked_arena", R"({"application": 2})");
  ArenaCGMessage::CG_Arena_Apply();
  Settle();
  EXPECT_FALSE(befriends());
}

TEST_F(RankingsTest, ThePlayersOwnLineLeadsToHisCard) {
  Open(panels::FbRankPanel);
  Tap("ownRow");
  EXPECT_THAT(Texts("OtherPlayerInfoPanel"), Contains(RoleDataCenter::Info().name));
  // The card has to go here, because the last check of this test asks whether the same panel is
  // open.
  Close(panels::OtherPlayerInfoPanel);

  Open(panels::TotalRankingPanel, {kClubBoss});
  Tap("ownRow");
  EXPECT_FALSE(IsOpen(panels::OtherPlayerInfoPanel));  // it stands for the club
}

TEST_F(RankingsTest, ALateAnswerDoesNotReplaceTheChosenRanking) {
  Open(panels::TotalRankingPanel);
  // Kept for the end, where the way back to the first tab must bring exactly these rows.
  const auto before = Texts("ranks");
  Serve(Serving::Refusing);
  Tap("tabs/1");
  EXPECT_THAT(Texts("ranks"), IsEmpty());  // rather than another ranking under this title
  TakeErrors();
  Serve(Serving::Usual);
  Tap("tabs/0");
  EXPECT_EQ(Texts("ranks"), before);
}

TEST_F(RankingsTest, ARankingIsAskedForAtEachVisitAndOnTheWayBack) {
  Serve(Serving::Refusing);
  Open(panels::TotalRankingPanel);
  TakeErrors();
  Serve(Serving::Usual);
  const auto asks = Contains(HasSubstr("CG_Show_Rank"));
  // The first pass closes the panel and opens it again, the second covers it with another panel
  // and uncovers it. The streamed flag tells which of the two has failed.
  for (const bool anew : {true, false}) {
    if (anew) {
      Close(panels::TotalRankingPanel);
      Open(panels::TotalRankingPanel);
    } else {
      Pass(6);
      Open(panels::FbRankPanel);  // covers it
      // Drops the requests made so far, the covering panel's own among them, so that the check
      // below sees only what closing that panel sets off.
      Sent();
      Close(panels::FbRankPanel);
    }
    EXPECT_THAT(Sent(), asks) << anew;
    EXPECT_THAT(Texts("ranks"), Not(IsEmpty())) << anew;
  }
  // This tab is the one already on screen, so tapping it has to ask again and not just count as no
  // change.
  Tap("tabs/0");
  EXPECT_THAT(Sent(), asks) << "after a refusal, for instance";
}

TEST_F(RankingsTest, WhatARankingIsAboutIsShownBesideThePlayer) {
  Open(panels::TotalRankingPanel);
  EXPECT_FALSE(IsShown("ranks/0/hero"));
  EXPECT_FALSE(IsShown("ownRow/rankedHero/hero"));
  Tap("tabs/2");  // the strongest heroes
  EXPECT_TRUE(IsShown("ranks/0/hero"));
  EXPECT_TRUE(IsShown("ownRow/rankedHero/hero"));
  EXPECT_THAT(Texts("headings"), Contains("Players of your arena: Back Yard"));
  Tap("tabs/6");  // of the whole server
  EXPECT_THAT(Texts("headings"), Contains("Player"));
  // The panel is still open from above and gets another ranking as its argument; the headings and
  // rows must follow it.
  Open(panels::TotalRankingPanel, {kClubBoss});
  EXPECT_THAT(Texts("headings"), Contains("Club"));
  // AllOf within Contains wants both parts in one and the same text. Two labels with one part each
  // would not do.
  EXPECT_THAT(Texts("ranks/0"), Contains(AllOf(HasSubstr("Boss 14"), HasSubstr("(VIP "))));
  SignIn("veteran");
  Open(panels::RankingDetailPanel, {static_cast<int32_t>(ERankingType::DoubleTowerRanking)});
  EXPECT_THAT(Texts("ownRow"), IsSupersetOf({"Ascent 2", "Level 2-1"}));
}

class HallMemberTest : public GameTest {
 protected:
  HallMemberTest() : GameTest("reveller") {}
};

TEST_F(HallMemberTest, SeesWhichClubsAreLedByMembers) {
  Open(panels::TotalRankingPanel, {static_cast<int32_t>(ERankingType::ClubRanking)});
  // The set reduces five rows to the cases that occur. It is sorted with false before true, so the
  // check below holds when at least one club is marked and at least one is not.
  std::set<bool> marked;
  for (int place = 0; place < 5; ++place) {
    marked.insert(IsShown(Join("ranks/", place, "/leaderMarks")));
    EXPECT_FALSE(IsShown(Join("ranks/", place, "/diamonds"))) << "the club's own";
  }
  EXPECT_THAT(marked, ElementsAre(false, true));
}

TEST_F(RankingsTest, BeginsWithTheRankingThatWasAskedFor) {
  // No tab is tapped, so the request must follow from the type given at opening.
  Open(panels::TotalRankingPanel, {kClubBoss});
  EXPECT_THAT(Sent(), Contains(HasSubstr("CG_Show_Club_Boss_Rank")));
}

// Fills in just the three fields that the test below varies. The times are small made-up numbers,
// since it is their order that counts there.
Shared<RankTaskInfo> Finisher(int32_t task, int64_t time, int32_t status = 0) {
  const auto finisher = MakeShared<RankTaskInfo>();
  finisher->taskId = task;
  finisher->finishTime = time;
  finisher->status = status;
  return finisher;
}

TEST_F(RankingsTest, ATaskKeepsItsFirstFiveInTheOrderOfTheirTimes) {
  auto finishers = MakeShared<List<Shared<RankTaskInfo>>>();
  // The list is cut to five before it is sorted: 50, 40, 10, 30 and 20 are kept and 5, the sixth
  // to come, is left out. That is why the front is 10 and not 5.
  for (const int64_t time : {50, 40, 10, 30, 20, 5}) finishers->push_back(Finisher(kFirstEmberTask, time, 1));
  finishers->push_back(Finisher(1, 1));  // of no task of this ranking
  const auto tasks = TasksOf(kEmber, finishers);
  // Stops the test when there is no second task, since tasks[1] is read below.
  ASSERT_GT(tasks.size(), 1u);
  ASSERT_THAT(tasks[0]->finishers, SizeIs(5));
  EXPECT_EQ(tasks[0]->finishers.front()->finishTime, 10);
  // The finishers of the first task carry status 1, which makes it ready to collect. The second
  // task got no finisher and so is not yet reached.
  EXPECT_EQ(tasks[0]->State(), RewardState::Collect);
  EXPECT_EQ(tasks[1]->State(), RewardState::NotYet);
}

}  // namespace
}  // namespace game::rankings

/*
 * Tests the daily trials both as plain rules, with made-up visitors, levels and counts, and as a
 * screen that is tapped through fights, sweeps and purchases. The fixture opens the panel on one
 * trial, and WinTheFirst gives a test a won difficulty without playing it. Tries are read from the
 * label or the data center. Two tests sign in again to see that the spent tries are still spent.
 */
#include "tables/rows/daily_trials.h"
#include "data/daily_trials/daily_instance_data_center.h"
#include "data/items/owned.h"
#include "data/role/role_data_center.h"
#include "enums/items.h"
#include "features/daily_trials/trial_rules.h"
#include "panels/BattleFormationPanel.h"
#include "panels/CommonRewardPanel.h"
#include "panels/DailyInstancePanel.h"
#include "panels/FbJieSuanUIpanel.h"
#include "shell/texts.h"
#include "support/fight_test.h"
#include "support/tables.h"

namespace game::daily_trials {
namespace {

using testing::Contains;
using testing::ElementsAre;

TEST(TrialRules, ATrialOpensWithItsEasiestDifficulty) {
  // The levels are out of order on purpose: the lowest, 20, stands in the second row. A rule that
  // looked at the first row alone would keep the trial closed at level 20, and this test would
  // fail.
  LoadTables({{"DailyInstanceTemplateVO", "ID,instanceType,openLv\n1,1,30\n2,1,20\n3,1,40\n"}});
  for (const auto& [level, opens] : {std::pair(19, false), std::pair(20, true)}) {
    const auto trials = TrialsFor({.level = level}, std::vector<int32_t>{1});
    // Stops here on a wrong size, because the next line reads the first element.
    ASSERT_EQ(trials.size(), 1);
    EXPECT_EQ(trials[0]->isOpen, opens) << level;
  }
}

class DailyTrialsTest : public FightTest {
 protected:
  static constexpr int32_t kForGold = 1, kEasiest = 101;  // a trial, and one of its difficulties

  DailyTrialsTest() : FightTest("veteran") { Open(panels::DailyInstancePanel, {kForGold}); }
  // Without a fight, and comes back to it.
  void WinTheFirst() {
    // The messages follow the order of a real fight: the challenge, its end for the same
    // difficulty, then a request for the new state. The panel is opened again after that, so that
    // it shows the win.
    WarDailyCGMessage::CG_WarDaily_Challenge(kEasiest);
    WarDailyEnd end;
    end.warDailyId = kEasiest;
    // The 3,750 that the sweep test expects belongs to a win with this value.
    end.warDailyValue = 50;
    WarDailyCGMessage::CG_WarDaily_End(end);
    WarDailyCGMessage::CG_WarDaily_Info();
    Settle();
    Open(panels::DailyInstancePanel, {kForGold});
    Tap("difficultyGrid/0");
  }
  static int32_t Left(int32_t type) {
    return DailyInstanceDataCenter::GetSubCustomsCountData(type)->surplusFightCount;
  }
};

TEST_F(DailyTrialsTest, AWonTrialPaysTakesATryAndLeadsBackToIt) {
  Tap("difficultyGrid/0");
  Tap("challegeBtn");
  // Read before the fight, so that the comparison below measures what the trial has paid.
  const int32_t gold = RoleDataCenter::Resources().gold;
  ConfirmTeam();
  PlayFight();
  ASSERT_TRUE(IsOpen(panels::FbJieSuanUIpanel));
  EXPECT_THAT(Texts("FbJieSuanUIpanel"), Contains(TextOf("BattleHud_TrialOver")));
  EXPECT_GT(RoleDataCenter::Resources().gold, gold);
  // Despite its name this button leads through a loading screen back to the trial's panel, not
  // straight into a fight.
  Tap("refightBtn");
  FinishLoading();
  ASSERT_TRUE(IsOpen(panels::DailyInstancePanel));
  EXPECT_THAT(Texts("titleLabel"), ElementsAre("The Stolen Takings"));
  // One of the day's two tries is left.
  EXPECT_THAT(Texts("numLabel"), ElementsAre("1/2"));

  SignInAgain();
  Open(panels::DailyInstancePanel, {kForGold});
  EXPECT_THAT(Texts("numLabel"), ElementsAre("1/2"));
}

TEST_F(DailyTrialsTest, ASweepNeedsAWonTrialAndShowsWhatItBrings) {
  EXPECT_FALSE(IsShown("saoDangBtn"));
  WinTheFirst();
  EXPECT_THAT(Texts("swept"), ElementsAre("A sweep brings 3,750, your best so far."));
  Tap("saoDangBtn");
  EXPECT_THAT(Texts("CommonRewardPanel"), Contains("3,750"));
  // The win has taken one of the two tries and the sweep the other. Without a try the way to sweep
  // with a look at the team disappears too.
  EXPECT_EQ(Left(kForGold), 0);
  EXPECT_FALSE(IsShown("sweepTeam"));

  SignInAgain();
  Open(panels::DailyInstancePanel, {kForGold});
  EXPECT_THAT(Texts("numLabel"), ElementsAre("0/2"));
}

TEST_F(DailyTrialsTest, WhatASweepBringsFollowsTheHealthOfShowmanAndBeast) {
  const auto brings = [](int32_t trial, int32_t health) {
    // Looks up one difficulty by its id, such as 305, and applies the rule to it directly, so no
    // fight is needed.
    return SweepReward(*DailyInstanceTemplateVODataCenter::GetTemplateVO(trial, true), health);
  };
  EXPECT_EQ(brings(305, 9000), 8);
  EXPECT_EQ(brings(405, 1500), 48);
}

TEST_F(DailyTrialsTest, ASweepMayBeginWithALookAtTheTeam) {
  WinTheFirst();
  Tap("sweepTeam");
  Sent();
  ConfirmTeam();
  // Confirming the team sends the heroes and then sweeps at once. The count falls to 0 and the
  // team screen closes without a battle.
  EXPECT_THAT(Sent(), testing::IsSupersetOf({testing::StartsWith("CG_WarDaily_Hero_In"),
                                             testing::StartsWith("CG_WarDaily_Sweeps")}));
  EXPECT_EQ(Left(kForGold), 0);
  EXPECT_FALSE(IsOpen(panels::BattleFormationPanel));
  Pass(3);
  EXPECT_THAT(Texts(), testing::Contains("Rewards"));
}

TEST_F(DailyTrialsTest, OneMoreTryCostsGemsAndBecomesDearer) {
  const int32_t gems = RoleDataCenter::Resources().diamond;
  for (int bought = 0; bought < 3; ++bought) {
    Tap("buyChallegeTimesBtn");
    Tap("confirmBtn");
  }
  // The first two tries cost 20 gems each and the third 40, so 80 in all. Buying raises both
  // numbers of the label, from 2/2 to 5/5.
  EXPECT_EQ(RoleDataCenter::Resources().diamond, gems - 20 - 20 - 40);
  EXPECT_THAT(Texts("numLabel"), ElementsAre("5/5"));
}

TEST_F(DailyTrialsTest, OpenTrialsComeFirst) {
  const auto order = [](const Visitor& visitor, std::vector<int32_t> open) {
    std::vector<std::pair<int32_t, bool>> types;
    for (const auto& trial : TrialsFor(visitor, open)) types.emplace_back(trial->type, trial->isOpen);
    return types;
  };
  using Types = std::vector<std::pair<int32_t, bool>>;
  // Open trials come before closed ones, and within both groups the higher type comes first. At
  // level 15 the listed types 3 and 1 are open and lead; at level 14 they are closed as well, so
  // all five simply run from 5 down to 1.
  EXPECT_EQ(order({.level = 15}, {1, 3}), (Types{{3, true}, {1, true}, {5, false}, {4, false}, {2, false}}));
  EXPECT_EQ(order({.level = 14}, {1, 3}),
            (Types{{5, false}, {4, false}, {3, false}, {2, false}, {1, false}}));
}

TEST_F(DailyTrialsTest, PatronsCollectFallenStarsAndOthersHearWhoMay) {
  constexpr int32_t kStars = 5, kStardust = 103;
  Open(panels::DailyInstancePanel, {kStars});
  const int64_t stardust = OwnedCount(EItemType::NormalItem, kStardust);
  Tap("challegeBtn");
  ConfirmTeam();
  PlayFight();
  EXPECT_GT(OwnedCount(EItemType::NormalItem, kStardust), stardust);

  SignIn("veteran");
  // Replaces the role that the next sign-in loads, so the same player comes back one VIP level
  // short of what this trial asks for.
  WillAnswer("GC_Loading_Role", R"({"roleInfoBean": {"vipLv": 3}})");
  SignInAgain();
  Open(panels::DailyInstancePanel, {kStars});
  Tap("typeGrid/2");  // the first one that is closed
  EXPECT_THAT(Texts("typeGrid/2"), Contains("The Fallen Stars"));
  EXPECT_THAT(Texts(), Contains("Opens at VIP 4").Times(2)) << "on its card and in a toast";
  // Tapping a closed trial must not select it: the title still names the one that was chosen
  // before.
  EXPECT_THAT(Texts("titleLabel"), ElementsAre("The Fencing School"));

  constexpr std::string_view kRaised = R"({"roleInfoBean": {"lv": 80, "vipLv": 4}})";
  // The new level is set for later loadings of the role and also sent to the running game as an
  // update, so both agree.
  WillAnswer("GC_Loading_Role", kRaised);
  Answer("GC_Update_Role", kRaised);
  Settle();
  // Now that it is open, type 5 moves from the third place to the front, since higher types come
  // first among the open ones.
  Tap("typeGrid/0");
  EXPECT_THAT(Texts("titleLabel"), ElementsAre("The Fallen Stars"));
}

TEST_F(DailyTrialsTest, DifficultiesShowUpBeforeTheyOpen) {
  // The list shows up to two difficulties beyond the hardest open one. Level 15 opens index 0 and
  // shows three rows, and level 14 opens none, given as -1, yet shows two. At level 80 index 4 is
  // open and the list ends with its five rows.
  const struct {
    int32_t level;
    size_t shown;
    int32_t hardest;
  } kCases[] = {{14, 2, -1}, {15, 3, 0}, {25, 4, 1}, {80, 5, 4}};
  for (const auto& each : kCases) {
    const Difficulties found = DifficultiesOf(kForGold, each.level);
    EXPECT_EQ(found.rows.size(), each.shown) << each.level;
    EXPECT_EQ(found.hardestOpen, each.hardest) << each.level;
  }
}

TEST_F(DailyTrialsTest, WhatBringsFurtherTries) {
  using enum MoreTries::Answer;
  // The tries are given as those by VIP, those by card and those left to buy. If any are left,
  // they are offered. Otherwise a missing card is named first, then missing VIP tries, and with
  // both used the answer is that none are left.
  const struct {
    MoreTries tries;
    MoreTries::Answer answer;
  } kCases[] = {{{0, 0, 0}, SeeCard}, {{2, 0, 0}, SeeCard}, {{2, 0, 1}, Offer},   {{0, 1, 0}, SeeVip},
                {{0, 1, 1}, Offer},   {{2, 1, 2}, Offer},   {{2, 1, 0}, NoneLeft}};
  for (const auto& each : kCases)
    EXPECT_EQ(each.tries.Asked(), each.answer) << each.tries.byVip << each.tries.byCard << each.tries.left;
  // Two by VIP and one by card make three, of which one is left, so two have been bought and the
  // third costs 40.
  EXPECT_EQ((MoreTries{2, 1, 1}.Price()), 40);  // the third one
}

}  // namespace
}  // namespace game::daily_trials

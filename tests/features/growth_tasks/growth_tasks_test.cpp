/*
 * Plays through the growth task panel with taps and compares the outcome with the detail held by
 * the data center. Each test opens the panel first, since the detail must be there before it is
 * read. Signing in again or reopening the panel then tells lasting changes from a mere choice of
 * view.
 */
#include "features/growth_tasks/growth_tasks.h"
#include "data/growth_tasks/growth_task_data_center.h"
#include "data/items/owned.h"
#include "enums/items.h"
#include "support/game_test.h"

namespace game::growth_tasks {
namespace {

class GrowthTasksTest : public GameTest {
 protected:
  GrowthTasksTest() : GameTest("reveller") {}
  static const Detail& Shown() { return *AchieveActivityDataCenter::State().data; }
};

TEST_F(GrowthTasksTest, ATaskAChestAndAPackAreTakenOnce) {
  Open("City/GrowthTaskPanel");
  EXPECT_TRUE(MarksOf(Shown(), 1).ready);
  Tap("tasks/listView/listGrid/0/state/collect");
  Close("Global/CommonRewardPanel");
  Tap("score/chests/0/box");
  Close("Global/CommonRewardPanel");
  // Counted after the task and the chest have paid out, so that gems from them cannot hide the
  // price of the pack.
  const int64_t gems = OwnedCount(EItemType::Diamond);
  Tap("buyBtn");
  Tap("OKBtn");
  Settle();
  EXPECT_EQ(ScoreRewardsOf(Shown())[0].state, RewardState::Collected);
  EXPECT_LT(OwnedCount(EItemType::Diamond), gems);
  const auto taken = [] {
    return std::ranges::count(TasksOf(Shown(), 1), RewardState::Collected, &RewardLine::state);
  };
  const auto before = taken();
  SignInAgain();
  Open("City/GrowthTaskPanel");
  EXPECT_EQ(taken(), before);
  EXPECT_EQ(ScoreRewardsOf(Shown())[0].state, RewardState::Collected);
}

TEST_F(GrowthTasksTest, OnTheWayBackTheTasksAreAskedForAgain) {
  Open("City/GrowthTaskPanel");
  Open("City/UIBagPanel");
  Pass(6);
  Sent();
  Close("City/UIBagPanel");
  EXPECT_THAT(Sent(), testing::Contains("CG_Show_ActivityDetail activityId=466"));
}

TEST_F(GrowthTasksTest, TheNextDayCanOnlyBeLookedAt) {
  Open("City/GrowthTaskPanel");
  // The days below are chosen around this one: day 4 is one ahead and can be viewed, day 5 is two
  // ahead and is refused, day 2 is past.
  ASSERT_EQ(Shown().curDay, 3);
  EXPECT_TRUE(MarksOf(Shown(), 4).locked);
  for (const RewardLine& task : TasksOf(Shown(), 4)) EXPECT_EQ(task.state, RewardState::NotYet);
  Tap("GrowthTaskPanel/day 5");
  EXPECT_THAT(Texts(), testing::Contains("You can only look one day ahead."));
  EXPECT_TRUE(IsShown("go"));
  Tap("GrowthTaskPanel/day 2");
  // The saving is (160 - 120) / 160, a quarter.
  EXPECT_THAT(Texts("giftDiscount"), testing::ElementsAre("-25%"))
      << "120 gems for what costs 160 in the shop";
  Tap("GrowthTaskPanel/day 4");
  EXPECT_FALSE(IsShown("go"));
  Close("City/GrowthTaskPanel");
  Open("City/GrowthTaskPanel");
  EXPECT_TRUE(IsShown("go"));  // it begins with the first day again
}

}  // namespace
}  // namespace game::growth_tasks

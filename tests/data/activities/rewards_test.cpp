/*
 * Tests two rewards that server answers describe: an online reward that counts down and sends its
 * claim, and a target that is complete once its slots are filled. The fixture supplies a one-row
 * reward table and a loaded role.
 */
#include <gmock/gmock.h>

#include "data/activities/new_reach.h"
#include "data/activities/online_reward.h"
#include "protocol/activity.h"
#include "shell/texts.h"
#include "support/stores.h"
#include "support/tables.h"

namespace game {
namespace {

using testing::ElementsAre;

struct ActivityRewardsTest : testing::Test, Stores {
  ActivityRewardsTest() {
    LoadTables({{"timeRewardTemplateVO", "ID,TimeReward\n1,\"8,201|2,2,5\"\n"}});
    LoadRole();
  }

  void OfferOnlineReward(int32_t id) {
    Receive<GC_Online_TimeReward_Msg>([=](auto& answer) {
      answer.timeRewardId = id;
      answer.remainingTime = Deadline::In(90'000);
    });
  }
};

TEST_F(ActivityRewardsTest, TheOnlineRewardCountsDownAndIsClaimedOnceInAWhile) {
  using Online = OnlineRewardDataCenter;
  OfferOnlineReward(1);
  EXPECT_NEAR(Online::timeLeft(), 90'000, 5'000);
  // The first entry of the row is 8,201 without a third number, so the count is 0.
  EXPECT_EQ(std::pair(Online::State().rData->rewardId, Online::State().rData->rewardCount),
            std::pair(201, 0));
  Online::OnBtnClick();
  // The second click sends nothing. A log-out lifts this block, and the click after it sends a
  // request again.
  Online::OnBtnClick();
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Online_TimeReward"));
  LogOut();
  Online::OnBtnClick();
  EXPECT_EQ(requests.Take().size(), 1);
  // Each id replaces a running reward, and -1 then shows that no count-down is left.
  for (const int32_t id : {404, 0}) {
    OfferOnlineReward(1);
    OfferOnlineReward(id);
    EXPECT_EQ(Online::timeLeft(), -1) << id;
  }
}

TEST_F(ActivityRewardsTest, ATargetIsCompleteOnceEverySlotHoldsAReward) {
  const auto target = MakeShared<ActivityOptionalItemNData>();
  target->progress = "draw#3#$hero";
  for (const bool is_fixed : {true, false}) {
    auto& slot = *target->optionalItemLibList->emplace_back(MakeShared<OptionalItemLibNData>());
    slot.itemReward = MakeShared<RewardData>();
    // The fixed slot gets kind and count 1, the open one 0 for both, which counts as no reward
    // yet.
    slot.itemReward->rewardKind = slot.itemReward->rewardCount = is_fixed;
    if (!is_fixed) slot.itemRewardList = ListOf({MakeShared<RewardData>()});
  }
  Receive<GC_Show_UpStandardActivityDetail_Msg>(
      [&](auto& answer) { answer.activityOptionalItem = ListOf({target}); });
  const auto item = NewReachActivityControl::State().CurrentActivityData->ItemList.at(0);
  const auto open = item->GetOptionalRewardList();
  ASSERT_EQ(open.size(), 1);
  // Slots are counted from 1, and the fixed one keeps its number.
  EXPECT_EQ(open[0]->GetIndex(), 2);
  EXPECT_FALSE(item->IsSelectComplete());
  open[0]->GetReward()->rewardKind = open[0]->GetReward()->rewardCount = 1;
  EXPECT_TRUE(item->IsSelectComplete());
  // The word draw selects the pattern, 3 fills {0}, and $hero is looked up as a text of its own.
  Localization::Install("draw_Red = Draw {0} {1}\nhero = heroes");
  EXPECT_EQ(item->GetTitle(), "Draw 3 heroes");
  Localization::Clear();
}

}  // namespace
}  // namespace game

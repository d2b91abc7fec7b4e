/*
 * Checks that some kinds of idle earnings are added up to one amount each while other things stay
 * separate entries, first on the data alone and then in the panel.
 */
#include "features/reward/idle_rewards.h"

#include "enums/items.h"
#include "panels/IdleRewardPanel.h"
#include "protocol/common.h"
#include "support/game_test.h"

namespace game::reward {
namespace {

using testing::ElementsAre;

TEST(IdleRewardsTest, MoneyIsSummedAndThingsAreNot) {
  using enum EItemType;
  constexpr int32_t kStageNotes = 1001;  // which are summed like money
  const IdleRewards rewards({{Silver, 0, 100},
                             {NormalItem, 104, 1},
                             {NormalItem, kStageNotes, 2},
                             {Silver, 0, 50},
                             {NormalItem, 104, 1},
                             {NormalItem, kStageNotes, 3}});
  // Silver gives 100 + 50 = 150 and the notes 2 + 3 = 5, although other entries lie between them.
  EXPECT_THAT(rewards.sums, ElementsAre(Amount(Silver, 0, 150), Amount(NormalItem, kStageNotes, 5)));
  EXPECT_THAT(rewards.others, ElementsAre(Amount(NormalItem, 104, 1), Amount(NormalItem, 104, 1)));
}

class IdleRewardPanelTest : public GameTest {};

TEST_F(IdleRewardPanelTest, ASecondLookShowsTheSameSums) {
  const auto earned = Rewards{{EItemType::Silver, 0, 100}, {EItemType::Silver, 0, 50}}.ToRewardData();
  for (int look = 0; look < 2; ++look) {
    // Both looks pass the same list, so a panel that wrote its sums into it would show more than
    // 150 the second time.
    Open(panels::IdleRewardPanel, {earned});
    EXPECT_THAT(Texts("sums"), ElementsAre("150", "Gold"));
    Close(panels::IdleRewardPanel);
  }
}

}  // namespace
}  // namespace game::reward

#include "features/offers/hero_event.h"
#include "protocol/activity.h"
#include "support/game_test.h"

namespace game::offers {
namespace {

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
  const auto goals = GoalsOfCamp(items, 2);
  ASSERT_EQ(goals.size(), 3u);
  EXPECT_EQ(std::tuple(goals[0].id, goals[0].have, goals[0].need), std::tuple(1, 4, 6));
  EXPECT_EQ(std::tuple(goals[2].id, goals[2].have, goals[2].need), std::tuple(9, 1, 2));
  EXPECT_EQ(std::pair(goals[0].state, goals[2].state), std::pair(RewardState::Go, RewardState::NotYet));
}

}  // namespace
}  // namespace game::offers

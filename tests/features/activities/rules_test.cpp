/*
 * Checks the rules behind the activity pages as plain functions, without signing in or opening a
 * screen. ActivityOf, Item and WithItems build the data that a server's answer would fill, and the
 * functions derive from it an order, a button's state, a time or a place in a list. Much of the
 * input is packed into progress, a string of parts divided by #, whose meaning changes with the
 * kind of activity.
 */
#include "data/activities/activity_centre.h"
#include "data/activities/activity_store.h"
#include "enums/activities.h"
#include "features/activities/boxes.h"
#include "features/activities/centre_list.h"
#include "features/activities/goals.h"
#include "features/activities/packs.h"
#include "features/activities/public/pool_picker.h"
#include "features/activities/reset.h"
#include "shell/server_clock.h"
#include "support/game_test.h"

namespace game::activities {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Makes an activity as the list announces it, which is enough for sorting. Rules about entries
// need the detail that WithItems adds.
Shared<OperationActiviyData> ActivityOf(int32_t type,
                                        ActivtyTemplateType model = ActivtyTemplateType::Common) {
  const auto entry = MakeShared<ActivityList>();
  entry->type = type;
  entry->modelType = static_cast<int32_t>(model);
  return MakeShared<OperationActiviyData>(entry);
}
// An entry of an activity. What the parts of `progress` are depends on the kind of activity. In state 1 its
// reward can be claimed, in state 2 it has been.
Shared<ActivityItemBean> Item(int32_t id, std::string progress, int32_t state = 0, std::string jumpTo = "") {
  const auto item = MakeShared<ActivityItemBean>();
  item->activityItemId = id;
  item->progress = std::move(progress);
  item->rewardState = state;
  item->jumpTo = std::move(jumpTo);
  return item;
}
Shared<OperationActiviyData> WithItems(int32_t type, ActivtyTemplateType model,
                                       List<Shared<ActivityItemBean>> items) {
  const auto activity = ActivityOf(type, model);
  // Put in place first, because the entries are moved into the list inside it.
  activity->activityItemDetail = MakeShared<GC_Show_ActivityDetail_Msg>();
  *activity->activityItemDetail->activityItemBeanList = std::move(items);
  return activity;
}

// All others stand by their types.
TEST(ActivityCentre, TwoOffersHavePlacesOfTheirOwn) {
  const auto sorted = [](std::initializer_list<int32_t> types) {
    ActivityStore::Activities list;
    for (const int32_t type : types) list.push_back(ActivityOf(type));
    SortForCentre(list);
    std::vector<int32_t> order;
    for (const auto& activity : list) order.push_back(activity->activityListData->type);
    return order;
  };
  constexpr auto kWeekly = static_cast<int32_t>(ActivityType::WEEK_GIFT),
                 kDaily = static_cast<int32_t>(ActivityType::DAILY_GIFT),
                 kReset = static_cast<int32_t>(ActivityType::RECHARGE_RESET_ACTIVITY),
                 kCustom = static_cast<int32_t>(ActivityType::COUSTOMGIFTBAGACTIVITY);
  // The reset offer goes right before the weekly one, if that is there. In the next check it is
  // missing, and the reset offer comes last, even after kCustom.
  EXPECT_THAT(sorted({kCustom, kReset, kDaily, kWeekly}), ElementsAre(kReset, kWeekly, kDaily, kCustom));
  EXPECT_THAT(sorted({kCustom, kReset, kDaily}), ElementsAre(kDaily, kCustom, kReset));
  EXPECT_THAT(sorted({kCustom + 9, kCustom, 5}), ElementsAre(5, kCustom, kCustom + 9));
  EXPECT_THAT(sorted({}), IsEmpty());
}

TEST(ActivityGoals, TheButtonFollowsTheStateAndTheWayThere) {
  // The entries are given out of order and expected by id. States 1, 2 and 3 decide alone, so
  // entry 5 is missed although it names a way. In state 0 the way decides: entry 1 has none and is
  // not yet reached, entry 4 leads to its panel.
  const auto activity =
      WithItems(5, ActivtyTemplateType::Common,
                {Item(3, "a#1#1", 2), Item(1, "a#9#2"), Item(2, "a#2#2", 1),
                 Item(4, "a#9#2", 0, "City/HeroPanel"), Item(5, "a#9#2", 3, "City/HeroPanel")});
  std::vector<RewardState> states;
  for (const RewardLine& goal : GoalsOf(*activity)) states.push_back(goal.state);
  EXPECT_THAT(states, ElementsAre(RewardState::NotYet, RewardState::Collect, RewardState::Collected,
                                  RewardState::Go, RewardState::Missed));
}

TEST(ActivityGoals, TheRewardForAllFollowsTheActivityItself) {
  // The last two parts are the target and what is reached. The entry with the way "1" stands for all others.
  const auto activity = WithItems(
      static_cast<int32_t>(ActivityType::HERO_ACTIVITY), ActivtyTemplateType::CommonWithProgressBar,
      {Item(1, "a#1#x#3#3", 2), Item(2, "a#2#x#5#1"), Item(3, "a#3#x#4#4", 1), Item(9, "", 0, "1")});
  activity->activityItemDetail->globalRewardState = 1;
  const RewardLine total = GoalsOf(*activity).back();
  // Entries 1 and 3 have reached their targets (3 of 3, 4 of 4), entry 2 has not (1 of 5), and
  // entry 9 isn't counted: 2 of 3. Entry 3 counts though its reward is still to be claimed.
  EXPECT_EQ(total.id, kTotalReward);
  EXPECT_EQ(total.have, 2);
  EXPECT_EQ(total.need, 3);
  // Comes from globalRewardState alone, as 2 of 3 would not be enough.
  EXPECT_EQ(total.state, RewardState::Collect);
}

TEST(ActivityGoals, AnArenaSeasonIsSettledBeforeTheEnd) {
  // It ends on some day at this hour, and seasons are settled at 21. The answer counts from that midnight.
  const auto hours = [](int64_t time) { return time / 3'600'000; };
  const int64_t day = 1000 * 24, zone = ServerZoneMinutes() / 60;
  const auto settled = [&](int32_t ends_at) {
    // Hours are turned into the server's UTC milliseconds by taking the zone off, and the answer
    // is turned back by adding it. Without the day the result is an hour relative to midnight,
    // negative for the day before.
    return hours(SettlementBefore((day + ends_at - zone) * 3'600'000, 21)) + zone - day;
  };
  EXPECT_EQ(settled(22), 21);
  // An end at exactly 21 is too late for that day's settlement, so the one of the evening before
  // counts: 21 - 24 = -3.
  EXPECT_EQ(settled(21), -3);
  EXPECT_EQ(settled(5), -3);
}

TEST(ActivityPacks, OfAChainThePackThatIsOnSaleIsShown) {
  // "bought#limit#experience#time left". Packs in the states 1 and 4 have been on sale.
  const auto current = [](List<Shared<ActivityItemBean>> chain) { return CurrentOf(chain)->activityItemId; };
  // Pack 1 has no time left, pack 2 is sold out at 1 of 1, and pack 3 stands at 0 of 2 with time
  // left.
  EXPECT_EQ(current({Item(1, "0#1#0#0"), Item(2, "1#1#0#5000"), Item(3, "0#2#0#5000")}), 3);
  // Nothing is on sale here, so the last pack that has been is shown: 2, not 3.
  EXPECT_EQ(current({Item(1, "1#1#0#0", 1), Item(2, "1#1#0#0", 4), Item(3, "1#1#0#0", 3)}), 2);
  // None has ever been on sale. The last one is the answer, even if its progress can't be read.
  EXPECT_EQ(current({Item(1, "1#1#0#0", 3), Item(2, "unreadable", 3)}), 2);
  EXPECT_EQ(CurrentOf({}), nullptr);
}

TEST(ActivityBoxes, TheNextBoxIsShownOnceTodaysIsBought) {
  // The first is bought, the second on sale. The number is the event's day, the answer a place in the list.
  const List<Shared<ActivityItemBean>> boxes = {Item(1, "", 2), Item(2, "", 1), Item(3, ""), Item(4, "")};
  EXPECT_EQ(BoxToShow(boxes, 2), 1);
  // On day 1 its box is bought already, so the answer moves on to the next place.
  EXPECT_EQ(BoxToShow(boxes, 1), 1);
  // Day 6 lies beyond the four boxes and is held at the last place, 3.
  EXPECT_EQ(BoxToShow(boxes, 6), 3);
  // There is no next box to move on to, so the bought one stays.
  EXPECT_EQ(BoxToShow({Item(1, "", 2)}, 1), 0);
  EXPECT_EQ(BoxToShow({Item(2, "")}, 0), 0);
}

TEST(PoolPicker, BeginsWhereAChoiceIsMissing) {
  const auto reward = MakeShared<RewardData>();
  reward->rewardKind = reward->rewardCount = 1;
  // A slot without choices is fixed. One with choices is open until it has a reward, so only the
  // second of these three is incomplete.
  const PoolSlot fixed{.reward = reward}, empty{.reward = nullptr, .choices = {reward}},
      chosen{.reward = reward, .choices = {reward}};
  EXPECT_EQ(SlotToFill({fixed, chosen, empty}), 2);
  // With nothing missing the answer is the last place, also when no choice can be made there. An
  // empty list gives -1.
  EXPECT_EQ(SlotToFill({fixed, chosen}), 1);
  EXPECT_EQ(SlotToFill({fixed, fixed}), 1);
  EXPECT_EQ(SlotToFill({}), -1);
  EXPECT_TRUE(IsComplete({fixed, chosen}));
  EXPECT_FALSE(IsComplete({fixed, empty}));
}

TEST(ActivityReset, ReadsWhereThePlayerStands) {
  // "status#paid so far#gift#bought#limit#chosen gift"
  const ResetState state = ResetState::Read("2#150.5#30001#1#3#20001");
  EXPECT_EQ(state.status, ResetState::kRunning);
  EXPECT_EQ(state.money, 150.5f);
  // One of three has been bought, so two are left.
  EXPECT_EQ(std::pair(state.gift, state.Left()), std::pair(30001, 2));
  EXPECT_EQ(ResetState::Read("").status, 0);
}

}  // namespace
}  // namespace game::activities

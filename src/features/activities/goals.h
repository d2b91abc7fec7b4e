#pragma once

#include <vector>

#include "data/activities/activity_record.h"
#include "features/activities/public/reward_state.h"

// How the entries of an activity's detail are read.
namespace game::activities {

constexpr int32_t kTotalReward = 100;  // in a request, instead of an entry's id

// An entry for reaching all the others: its state is the activity's own.
bool IsTotal(const OperationActiviyData& activity, const ActivityItemBean& item);
int32_t CountReached(const List<Shared<ActivityItemBean>>& items);  // of HERO_ACTIVITY, without the total

// What the player can do about an unfinished entry: go where it leads, if it leads anywhere.
inline RewardState WayTo(std::string_view place) {
  return place.empty() ? RewardState::NotYet : RewardState::Go;
}

// The entries as lines of a list, by their ids. The list itself brings those to the top that can be claimed.
std::vector<RewardLine> GoalsOf(const OperationActiviyData& activity);

// When an arena's season is settled that ends with the activity: the last time before its end that it was so
// many o'clock on the server.
int64_t SettlementBefore(int64_t end, int32_t hour);

}  // namespace game::activities

/*
 * Turns ladder tables and the player's ladder state into prices, texts and reward lines for
 * display. Nothing is kept here: each call reads the data centers afresh, so results follow the
 * current VIP level, standing and claim states. The price of a refresh builds on the free
 * allowance, and reward lists pass each store entry through one converter that picks title and
 * state by reward type.
 */
#include "features/ladder/ladder_rules.h"

#include <algorithm>

#include "data/role/role_data_center.h"
#include "enums/items.h"
#include "shell/texts.h"
#include "tables/rows/charge.h"
#include "tables/rows/ladder.h"
#include "tables/static_data_center.h"

// What the week of ladder matches costs, promises and counts.
namespace game::ladder {
namespace {

using Ladder = LadderDataCenter;
using Line = LadderMatchRewardData;

std::string NameOf(Ptr<const LadderDanTemplateVO> dan) { return dan ? TextOf(dan->ladderNameID) : ""; }

// Needs `localData` to be set. A rank row covers the places after the previous row's limit: with
// `lastCondition` 10 and `rewardConditions` 20 it spans 11 to 20.
RewardLine LineOf(const Line& reward) {
  const RankRewardTemplateVO& row = *reward.localData;
  const Rewards rewards(row.rewards());
  if (row.rewardType == Line::kRank)
    return RewardLine::ForPlaces(reward.lastCondition + 1, row.rewardConditions, rewards);
  const bool is_honour = row.rewardType == Line::kHonour;
  // `rewardConditions` is a medal count in honour rows, so a dan is looked up only for the other
  // types.
  const auto dan =
      is_honour ? nullptr : LadderDanTemplateVODataCenter::GetTemplateVO(row.rewardConditions, true);
  const bool is_shown = row.rewardType == Line::kDan;  // there is nothing to claim
  return {.id = row.ladderRewardID,
          .title = is_honour ? TextOf("Ladder_Medals", row.rewardConditions) : NameOf(dan),
          .rewards = rewards,
          .state = is_shown ? RewardState::Shown
                            : RewardLine::StateOf(reward.getState == Line::kClaimable,
                                                  reward.getState == Line::kClosed)};
}

}  // namespace

int32_t FreeRefreshes(int32_t used) {
  const auto vip = StaticDataCenter::GetVipPrivilegeTemplateVOByVipLv(RoleDataCenter::Info().vipLv);
  return (vip ? vip->ladderResetNub : 0) - used;
}

// The first paid refresh has `free` 0 and reads row 1; with `free` at -2 it reads row 3. A number
// without a row costs what the row with the highest `num` costs, and an empty table gives 0.
Cost RefreshCost(int32_t used) {
  const int32_t free = FreeRefreshes(used);
  if (free > 0) return {EItemType::Diamond, 0, 0};
  const auto rows = LadderDanChangeTemplateVODataCenter::All();
  const int32_t next_paid = 1 - free;
  const auto price = LadderDanChangeTemplateVODataCenter::GetTemplateVO(next_paid, false);
  const auto dearest = std::ranges::max_element(rows, {}, &LadderDanChangeTemplateVO::num);
  return {EItemType::Diamond, 0, price ? price->cost : dearest == rows.end() ? 0 : dearest->cost};
}

std::string DanName(int32_t points) { return NameOf(Ladder::GetDanVO(points)); }

std::string OwnStanding() {
  const auto info = Ladder::GetLadderMatchInfo();
  // An empty dan name is what marks a player who has not joined.
  const std::string dan = NameOf(Ladder::GetMyDanVO());
  if (dan.empty()) return TextOf("Labber_Not_Join_Competition");
  return info && info->ranking > 0 ? Format("{0} ({1})", dan, TextOf("LadderMatch_Rank", info->ranking))
                                   : dan;
}

std::vector<RewardLine> RewardsOf(Line::Type type) {
  std::vector<RewardLine> lines;
  for (const auto& reward : Ladder::GetLadderMatchRewardListByType(type)) {
    lines.push_back(LineOf(*reward));
    lines.back().entry = reward;
  }
  return lines;
}

// Rewards of several rows for the same dan are appended, not merged, so an item can occur twice.
// An unknown dan gives an empty list.
Rewards RewardsOfDan(int32_t dan) {
  Rewards rewards;
  for (const auto& reward : Ladder::GetLadderMatchRewardListByType(Line::kDan)) {
    if (reward->localData->rewardConditions != dan) continue;
    const Rewards more(reward->localData->rewards());
    rewards.insert(rewards.end(), more.begin(), more.end());
  }
  return rewards;
}

}  // namespace game::ladder

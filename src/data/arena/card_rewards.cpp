/*
 * Finds the first row of the card table whose score range holds the points, both ends included,
 * and rolls an amount for each of its cards, except empty slots and whatever equals the prize.
 */
#include "data/arena/card_rewards.h"

#include "data/items/item_helpers.h"
#include "tables/rows/arena.h"

namespace game {

std::vector<Shared<RewardData>> makeRewardsFromArenaCardReward(int32_t integral, const RewardData& won,
                                                               Random& chance) {
  std::vector<Shared<RewardData>> rewards;
  for (const ArenaCardRewardTemplateVO& row : ArenaCardRewardTemplateVODataCenter::All()) {
    if (integral < row.scoreLevelMin || integral > row.scoreLevelMax) continue;
    for (const auto& card : row.cards()) {
      if (card.rewardType < 1 || (card.rewardType == won.rewardKind && card.rewardId == won.rewardId))
        continue;
      const int32_t count = chance.Int(card.rewardNumMin, card.rewardNumMax + 1);
      rewards.push_back(MUtils::MakeRewardData(card.rewardType, card.rewardId, count));
    }
    // One row is enough: if ranges touch at 100, that score takes cards from the earlier row only.
    break;
  }
  return rewards;
}

}  // namespace game

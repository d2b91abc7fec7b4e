/*
 * Turns reward texts and server answers into lists of kind, id and count, and such lists into the
 * records that reward cells take. Counts are 64-bit inside a list and are cut to 32 bits only when
 * the records are made.
 */
#include "data/items/rewards.h"

#include <algorithm>
#include <limits>

#include "core/split.h"
#include "engine/text.h"
#include "protocol/common.h"

namespace game {
namespace {

// Empty pieces are kept so that "1,,5,7" counts as four and fails. Dropped, it would pass as 1, 5,
// 7.
std::optional<Amount> ParseAmount(std::string_view entry, char within) {
  const auto pieces = Split(entry, within, EmptyPieces::Kept);
  if (pieces.size() != 3) return std::nullopt;
  const auto kind = ParseNumber<int32_t>(pieces[0]), id = ParseNumber<int32_t>(pieces[1]);
  const auto count = ParseNumber<int64_t>(pieces[2]);
  if (!kind || !id || !count) return std::nullopt;
  return Amount(*kind, *id, *count);
}

}  // namespace

Shared<RewardData> MakeRewardData(const Amount& amount) {
  auto reward = MakeShared<RewardData>();
  reward->rewardKind = static_cast<int32_t>(amount.kind);
  reward->rewardId = amount.id;
  // A count of 3,000,000,000 becomes 2,147,483,647; a bare cast would turn it negative.
  reward->rewardCount =
      static_cast<int32_t>(std::min<int64_t>(amount.count, std::numeric_limits<int32_t>::max()));
  return reward;
}

Rewards::Rewards(const Shared<List<Shared<RewardData>>>& answer) {
  if (!answer) return;
  for (const auto& reward : *answer) emplace_back(reward->rewardKind, reward->rewardId, reward->rewardCount);
}

Rewards Rewards::Parse(std::string_view text, char between, char within) {
  Rewards rewards;
  // Empty entries are dropped, so a closing separator as in "1,2,3;" is not logged as a bad entry.
  for (const std::string_view entry : Split(text, between, EmptyPieces::Dropped)) {
    if (const auto amount = ParseAmount(entry, within)) {
      rewards.push_back(*amount);
    } else {
      LogError("\"", entry, "\" is no kind, id and count");
    }
  }
  return rewards;
}

Rewards Rewards::Merged() const {
  Rewards merged;
  for (const Amount& next : *this) {
    const auto same = std::ranges::find_if(
        merged, [&](const Amount& other) { return other.kind == next.kind && other.id == next.id; });
    if (same == merged.end()) {
      // The builtin stores the wrapped sum even when it reports an overflow, so the count must
      // then be overwritten with the maximum.
      merged.push_back(next);
    } else if (__builtin_add_overflow(same->count, next.count, &same->count)) {
      same->count = std::numeric_limits<int64_t>::max();
    }
  }
  return merged;
}

Shared<List<Shared<RewardData>>> Rewards::ToRewardData() const {
  auto list = MakeShared<List<Shared<RewardData>>>();
  for (const Amount& amount : *this) list->push_back(MakeRewardData(amount));
  return list;
}

}  // namespace game

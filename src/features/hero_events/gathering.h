#pragma once

#include <array>
#include <span>
#include <string_view>
#include <vector>

#include "data/items/item_entry.h"
#include "protocol/activity.h"

namespace game {
enum class EItemType : int32_t;
}

// The event in which heroes, artifacts, costumes and items are handed in for a hero.
namespace game::hero_events {

constexpr EItemType kAnyHero{-1};  // of the camp `rewardId` (0 for any) and the star `quality`

struct GatheringEntry : Record {
  enum State { kOpen = 0, kTaken = 2 };

  explicit GatheringEntry(const ExchangeHeroItemBean& sent);
  bool IsTaken() const { return state == kTaken; }

  int32_t id = 0, state = 0, camp = 0;
  Shared<List<Shared<RewardData>>> gains, costs;
};

// The server numbers the kinds of costs in its own way.
Shared<RewardData> CostOf(const RewardData& sent);
bool IsHandedIn(const RewardData& cost);  // chosen by the player, one by one

// The choices for the costs of an entry, by their place; the last lists stay empty.
using Choices = std::array<std::vector<Shared<ItemInfo>>, 4>;
const Choices& Chosen();
bool Holds(std::span<const Shared<ItemInfo>> choice, const ItemInfo& candidate);
void DropLostChoices();                                 // of what the player no longer has or can give
int64_t CountOf(const RewardData& cost, size_t place);  // chosen or owned
bool IsTrainedChosen();                                 // a hero or an artifact with levels of its own

// What the player could hand in for a cost.
std::vector<Shared<ItemInfo>> CandidatesFor(const RewardData& cost);
// The key of the text that says why the candidate can't join `working`, the choice for the cost at `place`.
// The second text is the line-up that needs the hero.
struct Refusal {
  std::string_view key, function = {};
  bool operator==(const Refusal&) const = default;
};
Refusal WhyNot(const ItemInfo& candidate, std::span<const Shared<ItemInfo>> working, size_t place,
               const RewardData& cost);

bool IsGatheringOpen();  // with a toast if it is not

}  // namespace game::hero_events

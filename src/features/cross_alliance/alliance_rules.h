#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "data/cross_alliance/cross_alliance_data_center.h"

// The alliance war: clubs of several servers fight for territories. Each has forts, which players hold with
// teams of their own; a fort yields supplies and boxes to its holder. Messages call a territory a manor.
namespace game::cross_alliance {

using War = CrossAllianceDataCenter;

enum class FortOwner { Nobody, Player, Club, Enemy };
FortOwner OwnerOf(const CrossMineFortData& fort);
inline bool HasShield(const CrossMineFortData& fort) { return fort.stickState == 1; }

// What low morale and a raised shield make of the defenders' power.
struct DefencePower {
  int64_t power = 0;
  int64_t change = 0;  // a share of `whole`; below 0 they are weakened
};
DefencePower PowerOf(int64_t power, int64_t lowered, int64_t raised, int64_t whole);
DefencePower PowerOf(const CrossMineFortData& fort);

// How many of a list's forts stand on each page. Those beyond the last page are not shown.
std::vector<size_t> DealToPages(size_t forts, std::span<const int32_t> capacities);
size_t PageOf(size_t fort, std::span<const size_t> pages);  // the first one for a fort that is not shown

constexpr int32_t kCentral = 0;  // the type of the territories that open later than the others
constexpr int32_t kWholeTerritory = 0, kOneFort = 1, kOnePage = 3;  // what a request wants to know
constexpr int32_t kDefence = 1;  // the type of a report of a fight for one of the player's forts

// What a fight has moved from one player to the other; nothing if the fort was not lost.
struct Loot {
  bool taken = false;  // by the player
  int64_t supplies = 0;
  int64_t boxes = 0;
  std::string Text() const;
};
std::optional<Loot> LootOf(const CrossMineReportData& report);

// How many orders may be exchanged for morale.
int64_t OrdersForMorale(int64_t held, int32_t morale, int32_t most, int32_t each);

std::string ClubTag(std::string_view abbreviation, std::string_view name, int32_t server);

}  // namespace game::cross_alliance

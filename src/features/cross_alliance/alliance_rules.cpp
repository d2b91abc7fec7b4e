/*
 * Derives what the alliance war's panels show from the data of forts and reports: ownership, the
 * defenders' adjusted power, pages, loot and the orders worth exchanging. Most functions work on
 * their arguments alone, while those that take a fort also consult the shared War state.
 * DealToPages produces the counts that PageOf expects.
 */
#include "features/cross_alliance/alliance_rules.h"

#include <algorithm>

#include "data/lists.h"
#include "data/mirror.h"
#include "data/role/server_label.h"
#include "engine/ui/markup.h"
#include "enums/items.h"
#include "shell/format_number.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

namespace game::cross_alliance {

FortOwner OwnerOf(const CrossMineFortData& fort) {
  if (fort.uniqueHumanId == 0) return FortOwner::Nobody;
  // Comes before the club's test, so a fort of the player's own is Player whatever isMyClub says.
  if (War::IsSelf(fort.uniqueHumanId)) return FortOwner::Player;
  return fort.isMyClub == 1 ? FortOwner::Club : FortOwner::Enemy;
}

DefencePower PowerOf(int64_t power, int64_t lowered, int64_t raised, int64_t whole) {
  const int64_t change = raised - lowered;
  if (whole <= 0) return {power, 0};
  // With power 1050, whole 1000, lowered 200 and raised 0, the share is 800 and the result 1 * 800
  // + 50 * 800 / 1000 = 840, with a change of -200.
  const int64_t share = std::max<int64_t>(whole + change, 0);
  // power * share / whole, without an overflow on the way.
  return {power / whole * share + power % whole * share / whole, change};
}

DefencePower PowerOf(const CrossMineFortData& fort) {
  return PowerOf(fort.fightPower, War::FightLowerPercent(fort.morale),
                 HasShield(fort) ? War::State().fortShieldData.GetShieldMorale() : 0,
                 StaticDataCenter::GetConstVO()->chance);
}

std::vector<size_t> DealToPages(size_t forts, std::span<const int32_t> capacities) {
  std::vector<size_t> pages;
  for (const int32_t capacity : capacities) {
    // A negative capacity becomes 0 before the cast, which would make it huge. Pages that get
    // nothing are left out: 5 forts over capacities 3, 0 and 4 give 3 and 2.
    const size_t taken = std::min(forts, static_cast<size_t>(std::max(capacity, 0)));
    if (taken > 0) pages.push_back(taken);
    forts -= taken;
  }
  return pages;
}

size_t PageOf(size_t fort, std::span<const size_t> pages) {
  for (size_t page = 0; page < pages.size(); ++page) {
    if (fort < pages[page]) return page;
    // From here on the index counts from the next page's start: with pages 3 and 2, fort 4 becomes
    // 1 and is found on page 1.
    fort -= pages[page];
  }
  return 0;
}

std::string Loot::Text() const {
  const char* sign = taken ? "+" : "-";
  const std::string of_supplies = Join(sign, MUtils::FormatNumber(supplies)), of_boxes = Join(sign, boxes);
  if (supplies == 0) return boxes == 0 ? "" : TextOf("Alliance_LootBoxes", of_boxes);
  return boxes == 0 ? TextOf("Alliance_LootSupplies", of_supplies)
                    : TextOf("Alliance_Loot", of_supplies, of_boxes);
}

std::optional<Loot> LootOf(const CrossMineReportData& report) {
  const bool attacked = report.reportType != kDefence;
  const bool holds_it_now = report.isHold == 1;
  // An attacker who now holds the fort has taken it, and a defender who doesn't has lost it.
  if (attacked != holds_it_now) return {};  // the fort has not changed hands
  const auto supplies = FirstWhere(ItemsOf(report.lootRewardList), [](const auto& reward) {
    return EItemType{reward->rewardKind} == EItemType::CrossAllianceRes;
  });
  return Loot{attacked, supplies ? supplies->rewardCount : 0, report.lootBoxNum};
}

int64_t OrdersForMorale(int64_t held, int32_t morale, int32_t most, int32_t each) {
  // Rounds up, so the last order may overshoot: from 90 to 100 with 4 each, (10 + 3) / 4 gives 3.
  // Morale above the top gives 0. The clamp needs held to be 0 or more.
  return each <= 0 ? 0 : std::clamp<int64_t>((int64_t{most} - morale + each - 1) / each, 0, held);
}

std::string ClubTag(std::string_view abbreviation, std::string_view name, int32_t server) {
  return EscapeMarkup(
      Join(War::GetClubAbbreviation(abbreviation, name), " ", MUtils::ServerIdFormatString(server)));
}

}  // namespace game::cross_alliance

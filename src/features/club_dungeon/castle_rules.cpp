/*
 * Holds the rules of the dungeon apart from its screens: which step follows news of the battle,
 * how long until its hours change, and how a team of distinct heroes keeps its order.
 */
#include "features/club_dungeon/castle_rules.h"

#include <algorithm>

#include "core/durations.h"
#include "protocol/common.h"

namespace game::club_dungeon {

CastleStep StepAfter(CastleStep step, bool is_fighting, bool has_lent) {
  using enum CastleStep;
  if (is_fighting) return Fighting;
  // A step such as Lending outlives fresh news, so an open list is not closed under the player.
  // Only Unknown and a battle that has ended are worked out anew.
  if (step != Unknown && step != Fighting) return step;
  return has_lent ? Waiting : MayLend;
}

int64_t BattleHours::UntilChange(int64_t second) const {
  if (second < begin) return begin - second;
  // After the end it counts to tomorrow: with begin 72000 and end 79000, second 80000 gives 72000
  // + 86400 - 80000 = 78400.
  return second < end ? end - second : begin + kDay / 1000 - second;
}

LentTeam::LentTeam(const Placements& saved) {
  Placements sorted = saved;
  std::ranges::stable_sort(sorted, {}, [](const auto& place) { return place->coordId; });
  for (const auto& place : sorted) Add(place->key);
}

bool LentTeam::Has(int64_t member) const { return std::ranges::count(members_, member) > 0; }

bool LentTeam::Add(int64_t member) {
  // A full team refuses even a hero it already has.
  if (members_.size() >= kPlaces) return false;
  if (!Has(member)) members_.push_back(member);
  return true;
}

void LentTeam::Remove(int64_t member) { std::erase(members_, member); }

void LentTeam::Fill(const std::vector<int64_t>& strongest) {
  const std::vector<int64_t> before = std::exchange(members_, {});
  for (size_t i = 0; i < std::min(strongest.size(), kPlaces); ++i) Add(strongest[i]);
  // Team A B C D E filled with D F G becomes D F G E: D and E stood beyond the third place, and D
  // is not added twice.
  for (size_t i = strongest.size(); i < before.size(); ++i) Add(before[i]);
}

LentTeam::Placements LentTeam::ToPlacements() const {
  Placements places;
  for (const int64_t member : members_) {
    HeroXYInfo& place = *places.emplace_back(MakeShared<HeroXYInfo>());
    place.key = member;
    place.coordId = static_cast<int32_t>(places.size());
  }
  return places;
}

}  // namespace game::club_dungeon

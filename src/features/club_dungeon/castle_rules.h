#pragma once

#include <cstdint>
#include <vector>

#include "data/lists.h"
#include "engine/base/shared.h"

namespace game {
struct HeroXYInfo;
}

namespace game::club_dungeon {

// What the player can do in a castle.
enum class CastleStep {
  Unknown,
  MayLend,    // he has lent no hero yet
  Lending,    // he chooses one
  Arranging,  // an officer moves heroes from castle to castle
  Waiting,    // for the battle
  Fighting
};
// After news of the battle and of the player's own hero.
CastleStep StepAfter(CastleStep step, bool is_fighting, bool has_lent);

// The daily battle begins and ends at these times of the day, in seconds.
struct BattleHours {
  int64_t begin = 0, end = 0;

  bool Contains(int64_t second) const { return second >= begin && second < end; }
  int64_t UntilChange(int64_t second) const;  // to the next of the two
};

// The lent heroes that fight a castle's boss in turn, by the members who lend them.
class LentTeam {
 public:
  static constexpr size_t kPlaces = 8;
  using Placements = List<Shared<HeroXYInfo>>;

  LentTeam() = default;
  explicit LentTeam(const Placements& saved);

  const std::vector<int64_t>& Members() const { return members_; }
  bool Has(int64_t member) const;
  bool Add(int64_t member);  // false if all places are taken
  void Remove(int64_t member);
  void Clear() { members_.clear(); }
  // The strongest; those that the player has chosen beyond them stay.
  void Fill(const std::vector<int64_t>& strongest);

  Placements ToPlacements() const;  // numbered from 1 without gaps
  bool operator==(const LentTeam&) const = default;

 private:
  std::vector<int64_t> members_;
};

}  // namespace game::club_dungeon

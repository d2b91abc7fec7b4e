#pragma once

#include <cstdint>
#include <span>
#include <string_view>

namespace game {

struct HeroData;

// What may happen to a hero of the player, mildest first.
enum class HeroUse {
  Replaced,  // somebody else takes over his place, also in teams
  Weakened,  // he loses his levels
  UsedUp,    // he leaves for good: as material, retired, or handed in
};

// The key of the text that says why the hero has to stay as he is: locked, lent, away, or in a team that
// defends. Empty if nothing speaks against it. Whatever spends heroes asks this, both when it lists them and
// when the player confirms, and so does the server. Those of other teams may go, once `TellLosses` has told.
std::string_view WhyHeroStays(const HeroData& hero, HeroUse use = HeroUse::UsedUp);

// The same for all of them together, who may also be the last of a team that must not be empty.
std::string_view WhyHeroesStay(std::span<const int64_t> keys);

// Whether the hero has his level from elsewhere, as long as he lies in the crystal. It can't be raised then.
bool HasLentLevel(int64_t heroKey);

// Whether nobody would miss the hero: he stands in no team at all, and has no level lent. Dots and automatic
// choices take only such.
bool IsSpare(const HeroData& hero);

}  // namespace game

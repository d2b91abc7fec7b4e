#pragma once

#include <optional>
#include <span>

#include "data/heroes/hero_data.h"
#include "enums/items.h"
#include "protocol/heronew.h"
#include "tables/rows/heroes_growth.h"

namespace game::heroes {

// What the player has chosen for the places that take any hero of a quality.
using AwakenChoices = List<Shared<RewardItemData>>;

// A material is the id of a given hero, or the number of a quality of which any hero will do.
constexpr int32_t kFirstNamedMaterial = 100;
constexpr bool TakesAnyHero(int32_t material) { return material < kFirstNamedMaterial; }
constexpr bool IsFragmentKind(int32_t kind) {
  return EItemType{kind} == EItemType::HeroDebris || EItemType{kind} == EItemType::HeroDebrisNotSingle;
}
int32_t FragmentKindOf(const HeroFragmentTemplateVO& row);

// The heroes that an awakening names, and that the chooser therefore refuses.
Shared<List<int32_t>> NamedHeroes(const GrowupAwakenVO& row);

// What pays for one given hero: its fragments if there are enough, else the hero. Null if the player has
// neither.
Shared<RewardItemData> PaymentFor(int32_t heroId, bool mayUseFragments);
Shared<AwakenConsumeBase> ConsumeRecordOf(const RewardItemData& payment);

// Adds the entry to the choices or takes it out. Returns the key of the text that says why not, or nothing.
std::string_view ToggleAwakenChoice(AwakenChoices& chosen, const RewardItemData& entry, size_t needed,
                                    std::span<const int32_t> forbidden);
bool IsChosen(const AwakenChoices& chosen, const RewardItemData& entry);
Shared<RewardItemData> MakeEntry(int32_t kind, int32_t id, int32_t count = 1);

}  // namespace game::heroes

#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "data/bag/bag_entries.h"
#include "data/bag/fragments.h"
#include "data/items/cost.h"

namespace game::bag {

// What the bag tells about an entry, and what can be done with it. Entries are items, equipment, materials
// and the fragments ("debris" in messages) of which heroes, artifacts and skins are composed.
struct EntryDetail {
  std::string name = {}, about = {};
  bool usable = false, sellable = false;
  bool has_buttons = true;
  bool of_hero = false, of_skin = false;  // has a card of its hero, of its skin
  Cost fragments = {};                    // that one whole takes
};
std::optional<EntryDetail> DetailOf(const Record& entry);  // none without its row

// What a tap on "Use" does.
enum class Use {
  Nothing,
  One,
  Several,  // the player chooses how many
  Panel,
  ChosenGift,
  Synthesis,
  // Refusals.
  LevelTooLow,
  HornForbidden,  // the player may not speak to the whole server
  FunctionClosed,
  TooFewToSynthesise
};
constexpr bool IsRefusal(Use use) { return use >= Use::LevelTooLow; }
Use UseOf(const FragmentCount& fragments);

// What the use of an item depends on.
struct UseConditions {
  int32_t role_level = 1;
  bool may_use_horn = true;
  bool function_open = true;
  bool chosen_gift = false;
  int64_t stack = 1, owned = 1;
};
Use UseOf(const ItemTemplateVO& item, const UseConditions& now);

void SendUse(const ItemDataInfo& item, int32_t count);
bool Compose(const Record& fragments, int32_t count);  // false if there is no room for a hero

}  // namespace game::bag

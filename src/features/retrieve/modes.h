#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "data/items/item_entry.h"
#include "shell/amount.h"

// What the pages of the retrieve screen offer, refuse and cost. The screen gives back what the player has put
// into heroes and gear.
namespace game::retrieve {

// Pages of the screen, by the first argument of its opening.
enum class RetrieveType : int32_t {
  RT_Reset,        // a hero returns to his first level
  RT_Retrieve,     // heroes are given up for what they are worth
  RT_Rebirth,      // a legendary hero begins anew
  SplitEquipment,  // equipment is given up
  RenewEquipment,  // a piece returns to how it was found, as with those below
  RenewOrnament,
  RenewHero,
};
constexpr int32_t kPages = 7;

// As the server numbers them.
enum class ERetrieveType : int32_t { Split, Rebron };
enum class ERetrieveItemType : int32_t { Hero = 1, Equip, Ornament };

using Entry = Shared<ItemInfo>;
using Entries = std::vector<Entry>;

// A page of the screen: its texts, what can be chosen there, and what happens to it.
struct Page {
  std::string_view title, hint, help, action;
  std::string_view question = {};  // above the preview of what comes back; none without one
  std::string_view none = {};      // in place of an empty list
  std::string_view choose_first = {}, nothing_to_fill = {};
  int32_t limit = 1;  // how many may be chosen at once
  ERetrieveType operation = ERetrieveType::Rebron;
  ERetrieveItemType things = ERetrieveItemType::Hero;
  Entries (*candidates)() = nullptr;  // of all camps, in the order of the list
  // The key of the text that says why the thing is needed elsewhere; empty if it may go.
  std::string_view (*obstacle)(const ItemInfo& entry) = nullptr;
  // Whether the automatic choice may take it; null without one.
  bool (*fills)(const ItemInfo& entry) = nullptr;
  int32_t (*diamonds)(const ItemInfo& entry) = nullptr;

  bool HoldsHeroes() const { return things == ERetrieveItemType::Hero; }
};
const Page& PageOf(RetrieveType type);

// Why the entry can't join the chosen ones, as a finished text; empty if it can. Of the listed heroes, one
// always stays.
std::string WhyNot(RetrieveType type, const ItemInfo& entry, std::span<const Entry> chosen,
                   std::span<const Entry> listed);
// An obstacle in a word for the thing's card; empty if the card shows it anyway.
std::string WordFor(std::string_view obstacle);
// As many as the page takes, from the front of what it offers; of heroes, those who are missed least.
Entries ChooseForPlayer(RetrieveType type, const Entries& candidates);

// Whether the player still has the thing as the entry shows it.
bool IsAsShown(const ItemInfo& entry);

std::string LevelText(const ItemInfo& entry);  // empty at level 0

// Only equipment of a high quality is split after a further tick.
bool NeedsTick(std::span<const Entry> chosen);

}  // namespace game::retrieve

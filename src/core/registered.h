#pragma once

#include <initializer_list>
#include <span>
#include <vector>

namespace game {

// The entries of a list that stands below those who fill it: each topic names its own beside its code, and
// the list's owner goes through them all. Entries that are named together keep their order; beyond that there
// is none.
//
//   const Registered<Holding> kSoulHolding{{EItemType::flag, kAsGoods | kAsCell, CountSouls}};
//
//   for (const Holding& holding : Registered<Holding>::All()) ...
template <class Entry>
class Registered {
 public:
  Registered(std::initializer_list<Entry> entries) { List().insert(List().end(), entries); }
  static std::span<const Entry> All() { return List(); }

 private:
  static std::vector<Entry>& List() {
    static std::vector<Entry> list;
    return list;
  }
};

}  // namespace game

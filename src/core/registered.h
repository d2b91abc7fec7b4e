#pragma once

#include <algorithm>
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
//   Registered<RoleFollower>::Call(&RoleFollower::loaded);
template <class Entry>
class Registered {
 public:
  Registered(std::initializer_list<Entry> entries) { List().insert(List().end(), entries); }
  static std::span<const Entry> All() { return List(); }

  // Calls this member of each entry that has it.
  template <class... Parameters, class... Arguments>
  static void Call(void (*Entry::*member)(Parameters...), const Arguments&... arguments) {
    for (const Entry& entry : List()) {
      if (entry.*member) (entry.*member)(arguments...);
    }
  }
  // Whether it says so for any entry that has it.
  template <class... Parameters, class... Arguments>
  static bool Any(bool (*Entry::*member)(Parameters...), const Arguments&... arguments) {
    return std::ranges::any_of(
        List(), [&](const Entry& entry) { return entry.*member && (entry.*member)(arguments...); });
  }
  // The sum of what it tells for each entry that has it.
  template <class Number, class... Parameters, class... Arguments>
  static Number Sum(Number (*Entry::*member)(Parameters...), const Arguments&... arguments) {
    Number sum = 0;
    for (const Entry& entry : List()) {
      if (entry.*member) sum += (entry.*member)(arguments...);
    }
    return sum;
  }

 private:
  static std::vector<Entry>& List() {
    static std::vector<Entry> list;
    return list;
  }
};

}  // namespace game

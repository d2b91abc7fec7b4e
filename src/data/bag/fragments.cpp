/*
 * Asks the registered kinds in turn, and the first that recognises the entry gives the count.
 */
#include "data/bag/fragments.h"

namespace game {

std::optional<FragmentCount> FragmentsOf(const Record& entry) {
  for (const FragmentKind& kind : Registered<FragmentKind>::All()) {
    if (const auto count = kind.count(entry)) return count;
  }
  return std::nullopt;
}

}  // namespace game

#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>

#include "core/registered.h"
#include "engine/base/shared.h"

namespace game {

// How many fragments a stack holds, and how many make the whole thing.
struct FragmentCount {
  int64_t owned = 0, needed = 0;

  int64_t Wholes() const { return needed > 0 ? owned / needed : 0; }
  bool IsEnough() const { return Wholes() > 0; }
};

// Things of which the player collects fragments, as their topic tells:
//
//   const Registered<FragmentKind> kSkinFragments{{CountInSkinStack, CanComposeSkin}};
struct FragmentKind {
  std::optional<FragmentCount> (*count)(const Record& entry);  // none for another entry, or without its row
  bool (*can_compose)();                                       // whether some stack is enough
};

std::optional<FragmentCount> FragmentsOf(const Record& entry);  // none for what is no stack of fragments
// Whether one of these stacks is enough.
template <class Stacks>
bool AnyEnough(const Stacks& stacks) {
  return std::ranges::any_of(stacks, [](const auto& stack) {
    const auto fragments = FragmentsOf(*stack);
    return fragments && fragments->IsEnough();
  });
}

}  // namespace game

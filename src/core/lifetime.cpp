#include "core/lifetime.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace game {
namespace {

using LivingValues = std::vector<std::pair<void*, void (*)(void*)>>;

LivingValues& ValuesOf(Lifetime lifetime) {
  static LivingValues values[2];
  return values[static_cast<int>(lifetime)];
}

// One at a time, since a destructor may use another value and so make it again.
void ResetValues(Lifetime lifetime) {
  LivingValues& values = ValuesOf(lifetime);
  while (!values.empty()) {
    const auto [holder, reset] = values.back();
    values.pop_back();
    reset(holder);
  }
}

}  // namespace

void detail::ResetWith(Lifetime lifetime, void* holder, void (*reset)(void*)) {
  LivingValues& values = ValuesOf(lifetime);
  const std::pair value(holder, reset);
  if (std::find(values.begin(), values.end(), value) == values.end()) values.push_back(value);
}

void ResetPerBattle() { ResetValues(Lifetime::Battle); }

void ResetPerLogin() {
  ResetPerBattle();
  ResetValues(Lifetime::Login);
}

}  // namespace game

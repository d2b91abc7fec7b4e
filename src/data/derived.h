#pragma once

#include <algorithm>
#include <cstdint>
#include <utility>

namespace game {

// Marks a state of some data. All versions come from one rising counter, so the newest of several changes
// whenever one of them does, and data made anew for a login never repeats an older version.
class Version {
 public:
  void Bump() { value_ = ++last_; }
  uint64_t Value() const { return value_; }

 private:
  // Outlives the login: it must never repeat.
  static inline uint64_t last_ = 0;
  uint64_t value_ = ++last_;
};

// A view of other data, computed when it is read and one of its sources has changed:
//
//   return state.strongest.Get([&] { return Strongest(state.heroes); }, state.heroes.version());
template <class T>
class Derived {
 public:
  template <class Compute, class... Versions>
  const T& Get(Compute compute, const Versions&... sources) const {
    const uint64_t newest = std::max({sources.Value()...});
    if (computed_at_ != newest) {
      value_ = compute();
      computed_at_ = newest;
    }
    return value_;
  }

 private:
  mutable T value_{};
  mutable uint64_t computed_at_ = 0;
};

}  // namespace game

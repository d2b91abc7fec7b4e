#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

#include "engine/base/error.h"

namespace game {

// So many of one thing: `kind` is an EItemType, `id` the thing within that kind.
struct Reward {
  int32_t kind = 0, id = 0, count = 0;
  bool operator==(const Reward&) const = default;
};

// A bonus: which property, how its value counts, and the value.
struct Attribute {
  int32_t pro = 0, type = 0, value = 0;
  bool operator==(const Attribute&) const = default;
};

// The numbered columns of a row as one list, without the entries that count as none.
template <class T, size_t most>
class Entries {
 public:
  void Add(const T& entry) { entries_[size_++] = entry; }

  const T* begin() const { return entries_.data(); }
  const T* end() const { return entries_.data() + size_; }
  size_t size() const { return size_; }
  bool empty() const { return size_ == 0; }
  const T& operator[](size_t index) const {
    if (index >= size_) throw GameError(Join("entry ", index, " of ", size_));
    return entries_[index];
  }

 private:
  std::array<T, most> entries_{};
  size_t size_ = 0;
};

}  // namespace game

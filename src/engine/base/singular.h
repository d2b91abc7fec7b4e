#pragma once

#include <typeinfo>
#include <utility>

#include "engine/base/shared.h"

namespace game {

// Base of a service of which there is one that everybody reaches as T::Current(): the newest. The program
// makes it once; a test makes its own, and the older one is back when that ends.
template <class T>
class Singular {
 public:
  Singular(const Singular&) = delete;
  Singular& operator=(const Singular&) = delete;

  static T& Current() {
    if (!current_) ThrowNone(typeid(T));
    return *static_cast<T*>(current_);
  }
  static bool Exists() { return current_ != nullptr; }

 protected:
  Singular() : older_(std::exchange(current_, this)) {}
  // They may end in any order.
  ~Singular() {
    Singular** link = &current_;
    while (*link != this) link = &(*link)->older_;
    *link = older_;
  }

 private:
  static inline Singular* current_ = nullptr;
  Singular* older_;
};

}  // namespace game

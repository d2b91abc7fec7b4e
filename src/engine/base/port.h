#pragma once

#include <string>
#include <typeinfo>
#include <vector>

#include "engine/base/singular.h"

namespace game {

// The names of the ports that the program calls and nobody has plugged.
std::vector<std::string> UnpluggedPorts();

namespace detail {
bool ListPort(const std::type_info& type, bool (*plugged)());
}

// Base of an interface by which a lower folder reaches a higher one. T's own methods are the harmless
// defaults; an object of a derived class is plugged for as long as it lives, and the newest one counts.
template <class T>
class Port : public Singular<T> {
 public:
  virtual ~Port() = default;

  static T& Get() {
    static_cast<void>(listed_);
    if (Singular<T>::Exists()) return Singular<T>::Current();
    static T defaults;
    return defaults;
  }
  static bool Plugged() { return Singular<T>::Exists() && typeid(Singular<T>::Current()) != typeid(T); }

 private:
  static inline const bool listed_ = detail::ListPort(typeid(T), &Plugged);
};

}  // namespace game

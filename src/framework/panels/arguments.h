#pragma once

#include <utility>

#include "engine/base/value.h"

namespace game {

// The argument at this place; `otherwise` if it is missing or of another type.
template <class T>
T ArgumentAt(const Args& args, size_t index, T otherwise = T()) {
  return index < args.size() ? args[index].Or(std::move(otherwise)) : otherwise;
}

}  // namespace game

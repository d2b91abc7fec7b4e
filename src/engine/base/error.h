#pragma once

#include <stdexcept>
#include <string_view>

#include "engine/base/log.h"

namespace game {

// What use of a missing object, a bad index, key, cast or number throws. Every callback boundary catches it,
// so it ends one message or one callback, never the program.
class GameError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// Logs the exception that is being handled, naming where it was stopped.
void LogCurrentException(std::string_view where);

// The callback boundary: runs `call`; an exception is logged and returns false.
template <class Call>
bool Guarded(std::string_view where, Call&& call) {
  try {
    call();
    return true;
  } catch (...) {
    LogCurrentException(where);
    return false;
  }
}

}  // namespace game

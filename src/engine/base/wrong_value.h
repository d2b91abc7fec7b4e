#pragma once

#include "engine/base/error.h"

namespace game {

// A value that a screen or a call was given is missing or of another kind, as from a link without one.
class WrongValue : public GameError {
 public:
  using GameError::GameError;
};

}  // namespace game

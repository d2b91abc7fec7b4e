#pragma once

#include "shell/amount.h"

namespace game {

// While it lives, no window tells of this thing alone: it is bought to be used at once, which shows more.
class UsedAtOnce {
 public:
  explicit UsedAtOnce(const Amount& thing);
  ~UsedAtOnce();
  UsedAtOnce(const UsedAtOnce&) = delete;
  UsedAtOnce& operator=(const UsedAtOnce&) = delete;
};

}  // namespace game

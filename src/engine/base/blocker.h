#pragma once

#include "engine/base/shared.h"

namespace game {

// Something that stands still while anybody holds a token of it.
class Blocker {
 public:
  using Token = Shared<Record>;
  [[nodiscard]] Token Hold() const { return held_; }
  bool Held() const { return held_->Owners() > 1; }

 private:
  Token held_ = MakeShared<Record>();
};

}  // namespace game

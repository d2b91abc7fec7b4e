#pragma once

#include "engine/base/shared.h"
#include "engine/base/signal.h"

namespace game {

// A callback among the values that a panel opens with. Scripts give a function.
struct CallbackArgument : Record {
  CallbackArgument() = default;
  explicit CallbackArgument(Callback<> call) : call_(std::move(call)) {}
  virtual void Call() const { call_(); }

 private:
  Callback<> call_;
};

}  // namespace game

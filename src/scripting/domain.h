#pragma once

#include <chrono>
#include <functional>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "engine/base/callback_argument.h"
#include "engine/base/singular.h"
#include "engine/base/value.h"

struct lua_State;
struct lua_Debug;

namespace game::scripting {

class ScriptDomain;

// A table or function of a script, held by native code. Once its domain is gone, calls do nothing.
class ScriptValue : public CallbackArgument {
 public:
  ScriptValue(ScriptDomain& domain, int reference);
  ~ScriptValue() override;

  Value Call(const Args& args) const;
  void Call() const override { Call({}); }
  // Calls a method of this object. No value if its class has none of that name.
  std::optional<Value> CallMember(std::string_view name, const Args& args = {}) const;
  void Push(lua_State* lua) const;

 private:
  Ref<ScriptDomain> domain_;
  int reference_;
};

// One sandboxed Lua state with the game's bindings. Scripts reach no file, process or network of their own.
// A script's error, endless loop or hunger for memory is thrown to the native caller as GameError.
class ScriptDomain : public Object, public Singular<ScriptDomain> {
 public:
  static constexpr size_t kMaxMemory = 32 << 20;
  static constexpr int kMaxInstructions = 20'000'000;  // of one outermost call
  static constexpr std::chrono::seconds kMaxTime{2};   // likewise; for loops around slow functions

  ScriptDomain();
  ~ScriptDomain() override;

  void Run(std::string_view name, std::string_view source);
  // No value if the class or the function is missing, or takes another number of arguments.
  std::optional<Value> CallStatic(std::string_view className, std::string_view methodName, const Args& args);
  // Takes back, newest first, what a script has changed in the game.
  void OnDispose(std::function<void()> undo) { undo_.push_back(std::move(undo)); }

  static ScriptDomain& Of(lua_State* lua);
  // Runs the body of a native function. It works without the memory limit, so that no Lua error unwinds
  // through game code; what it throws becomes a script error.
  static int RunNative(lua_State* lua, int (*body)(lua_State*));
  template <int (*body)(lua_State*)>
  static int Native(lua_State* lua) {
    return RunNative(lua, body);
  }

 private:
  friend class ScriptValue;
  static void* Allocate(void* domain, void* block, size_t old_size, size_t size);
  static void CountInstructions(lua_State* lua, lua_Debug*);
  // Calls the function on the stack with the `pushed` values above it and then `args`.
  Value CallPushed(int pushed, const Args& args);

  lua_State* lua_ = nullptr;
  size_t memory_ = 0;
  int instructions_left_ = kMaxInstructions;
  std::optional<std::chrono::nanoseconds> deadline_;  // of the thread's processor time
  int depth_ = 0;
  bool in_script_ = false;
  std::vector<std::function<void()>> undo_;
};

}  // namespace game::scripting

/*
 * Runs Lua for the game inside limits on memory, instructions and processor time. Native calls
 * enter through ScriptValue or CallStatic and meet in CallPushed, which converts arguments, starts
 * the budget and turns a Lua error into GameError. The way back, from a script into native code,
 * goes through RunNative, which turns a C++ exception into a Lua error. Allocate and
 * CountInstructions enforce the limits, using the counters that CallPushed resets for an outermost
 * call.
 */
#include "scripting/domain.h"

#include <lauxlib.h>
#include <lua.h>
#include <lualib.h>

#include <cstdlib>
#include <ctime>

#include "scripting/lua_values.h"
#include "scripting/prelude.h"

namespace game::scripting {
namespace {

// The hook runs once per this many instructions, so a budget of 20,000,000 lasts for 20,000 hook
// calls.
constexpr int kHookStep = 1000;
constexpr char kTooLong[] = "the script runs too long";
constexpr int kMaxInheritance = 32;

constexpr luaL_Reg kLibraries[] = {{LUA_GNAME, luaopen_base},        {LUA_TABLIBNAME, luaopen_table},
                                   {LUA_STRLIBNAME, luaopen_string}, {LUA_MATHLIBNAME, luaopen_math},
                                   {LUA_UTF8LIBNAME, luaopen_utf8},  {LUA_COLIBNAME, luaopen_coroutine}};

// Of this thread: a busy device or a program that was suspended is no fault of the script.
std::chrono::nanoseconds ProcessorTime() {
  timespec used = {};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &used);
  return std::chrono::seconds(used.tv_sec) + std::chrono::nanoseconds(used.tv_nsec);
}

// Restores the height of the Lua stack on every way out, a thrown GameError included. Create it
// before pushing anything, since what lies above the mark is dropped.
class StackMark {
 public:
  explicit StackMark(lua_State* lua) : lua_(lua), top_(lua_gettop(lua)) { Reserve(lua, 8); }
  ~StackMark() { lua_settop(lua_, top_); }

 private:
  lua_State* lua_;
  int top_;
};

// Pushes the function `name` of the class on the stack, or of one above it. Runs no script.
bool PushInherited(lua_State* lua, std::string_view name) {
  // Each round replaces the class on the stack with its `super`. The depth limit ends a chain that
  // leads back to itself. On failure a value stays on the stack, which the caller's StackMark
  // removes.
  for (int depth = 0; depth < kMaxInheritance && lua_istable(lua, -1); ++depth) {
    if (PushRawField(lua, -1, name) == LUA_TFUNCTION) return true;
    lua_pop(lua, 1);
    PushRawField(lua, -1, "super");
    lua_remove(lua, -2);
  }
  return false;
}

bool TakesArguments(lua_State* lua, size_t count) {
  lua_Debug info;
  // lua_getinfo with ">" pops the function, so a copy is given to it.
  lua_pushvalue(lua, -1);
  lua_getinfo(lua, ">u", &info);
  // A function (a, b) takes exactly 2 arguments, while (a, ...) takes 1 or more.
  return info.isvararg ? count >= info.nparams : count == info.nparams;
}

}  // namespace

ScriptValue::ScriptValue(ScriptDomain& domain, int reference) : domain_(&domain), reference_(reference) {}

ScriptValue::~ScriptValue() {
  // The registry entry keeps the Lua value from being collected. If the domain went first, its
  // registry went with it and there is nothing to release.
  if (domain_) luaL_unref(domain_->lua_, LUA_REGISTRYINDEX, reference_);
}

void ScriptValue::Push(lua_State* lua) const {
  // A reference is just an index into the registry of its own state, so in another domain it would
  // name some unrelated value.
  if (domain_ != &ScriptDomain::Of(lua)) return lua_pushnil(lua);
  lua_rawgeti(lua, LUA_REGISTRYINDEX, reference_);
}

Value ScriptValue::Call(const Args& args) const {
  if (!domain_) return {};
  const StackMark mark(domain_->lua_);
  Push(domain_->lua_);
  return domain_->CallPushed(0, args);
}

std::optional<Value> ScriptValue::CallMember(std::string_view name, const Args& args) const {
  if (!domain_) return std::nullopt;
  lua_State* lua = domain_->lua_;
  const StackMark mark(lua);
  Push(lua);
  // The search starts at the metatable, which serves as the class; a function stored in the object
  // itself is not found.
  if (!lua_getmetatable(lua, -1) || !PushInherited(lua, name)) return std::nullopt;
  // The object goes in once more above the function, as its `self`.
  Push(lua);
  return domain_->CallPushed(1, args);
}

ScriptDomain::ScriptDomain() {
  lua_ = lua_newstate(Allocate, this);
  *static_cast<ScriptDomain**>(lua_getextraspace(lua_)) = this;
  // Coroutines inherit this hook from the thread that creates them, so their instructions are
  // counted too.
  lua_sethook(lua_, CountInstructions, LUA_MASKCOUNT, kHookStep);
  for (const luaL_Reg& library : kLibraries) luaL_requiref(lua_, library.name, library.func, 1);
  lua_settop(lua_, 0);
  OpenBindings(lua_);
  for (const auto& [name, source] : kPrelude) Run(name, source);
}

ScriptDomain::~ScriptDomain() {
  // The undo steps run while the Lua state is still open, and a failing one does not stop the
  // rest.
  for (; !undo_.empty(); undo_.pop_back()) Guarded("ending the scripts", undo_.back());
  Forget();
  lua_close(lua_);
}

ScriptDomain& ScriptDomain::Of(lua_State* lua) {
  // Lua copies the main thread's extra space into each new coroutine, so the domain is found from
  // any of its threads.
  return **static_cast<ScriptDomain**>(lua_getextraspace(lua));
}

void* ScriptDomain::Allocate(void* domain, void* block, size_t old_size, size_t size) {
  auto& self = *static_cast<ScriptDomain*>(domain);
  // A coroutine that ends before its first hook would run uncounted, so it pays for one step in advance.
  if (!block && old_size == LUA_TTHREAD && self.in_script_) {
    if (self.instructions_left_ <= 0) return nullptr;
    self.instructions_left_ -= kHookStep;
  }
  if (!block) old_size = 0;  // it holds the kind of the new object
  // Only growth during a script is refused. Testing size > old_size first also keeps the unsigned
  // subtraction from wrapping.
  if (self.in_script_ && size > old_size && self.memory_ + size - old_size > kMaxMemory) return nullptr;
  if (size == 0) {
    std::free(block);
    self.memory_ -= old_size;
    return nullptr;
  }
  void* moved = std::realloc(block, size);
  // For a shrinking block the difference wraps, but the sum still comes out right: from 100 to 40
  // bytes, memory_ drops by 60.
  if (moved) self.memory_ += size - old_size;
  return moved;
}

void ScriptDomain::CountInstructions(lua_State* lua, lua_Debug*) {
  ScriptDomain& self = Of(lua);
  int& left = self.instructions_left_;
  const auto used = ProcessorTime();
  // The clock starts at the first hook, so a call of fewer than 1000 instructions may end without
  // reading it.
  if (!self.deadline_) self.deadline_ = used + kMaxTime;
  // Passing the deadline empties the instruction budget as well, so one counter tells whether the
  // script must stop. The next outermost call refills it, and its first hook sets the step back to
  // 1000.
  left = left > 0 && used < *self.deadline_ ? left - lua_gethookcount(lua) : 0;
  // Once it is spent every instruction fails, so that no pcall can go on with the loop.
  lua_sethook(lua, CountInstructions, LUA_MASKCOUNT, left > 0 ? kHookStep : 1);
  if (left <= 0) luaL_error(lua, kTooLong);
}

int ScriptDomain::RunNative(lua_State* lua, int (*body)(lua_State*)) {
  ScriptDomain& self = Of(lua);
  const bool was_in_script = std::exchange(self.in_script_, false);
  int results = -1;
  try {
    results = body(lua);
  } catch (const std::exception& error) {
    // The stack is emptied so that just the message remains, prefixed with the place in the script
    // that made the call.
    lua_settop(lua, 0);
    luaL_where(lua, 1);
    lua_pushstring(lua, error.what());
    lua_concat(lua, 2);
  }
  self.in_script_ = was_in_script;
  // lua_error does not return, so it is raised after the catch block has ended and the exception
  // has been destroyed.
  return results < 0 ? lua_error(lua) : results;
}

Value ScriptDomain::CallPushed(int pushed, const Args& args) {
  Reserve(lua_, args.size());
  for (const Value& argument : args) PushValue(lua_, argument);
  // A script called from native code that a script called shares the outer budget; otherwise such
  // nesting could renew it without end.
  if (depth_++ == 0) {
    instructions_left_ = kMaxInstructions;
    deadline_.reset();
  }
  const bool was_in_script = std::exchange(in_script_, true);
  const int status = lua_pcall(lua_, pushed + static_cast<int>(args.size()), 1, 0);
  in_script_ = was_in_script;
  --depth_;
  if (status == LUA_OK) return ToValue(lua_, -1);
  const std::string text = lua_type(lua_, -1) == LUA_TSTRING ? lua_tostring(lua_, -1) : "a script failed";
  if (status == LUA_ERRMEM) lua_gc(lua_, LUA_GCCOLLECT);
  // Allocate also refuses a new coroutine when the instructions are spent. Lua reports that as
  // lack of memory, so the real cause is put back here.
  throw GameError(status == LUA_ERRMEM && instructions_left_ <= 0 ? kTooLong : text);
}

void ScriptDomain::Run(std::string_view name, std::string_view source) {
  const StackMark mark(lua_);
  // The mode "t" accepts source text and rejects precompiled chunks; the "@" makes Lua show the
  // name as a file name in messages.
  if (luaL_loadbufferx(lua_, source.data(), source.size(), Join('@', name).c_str(), "t") != LUA_OK)
    throw GameError(lua_tostring(lua_, -1));
  CallPushed(0, {});
}

std::optional<Value> ScriptDomain::CallStatic(std::string_view className, std::string_view methodName,
                                              const Args& args) {
  const StackMark mark(lua_);
  lua_pushglobaltable(lua_);
  PushRawField(lua_, -1, className);
  // A missing class arrives here as nil, which PushInherited answers with false.
  if (!PushInherited(lua_, methodName) || !TakesArguments(lua_, args.size())) return std::nullopt;
  return CallPushed(0, args);
}

}  // namespace game::scripting

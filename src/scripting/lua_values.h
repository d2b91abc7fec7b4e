#pragma once

#include <string_view>

#include "engine/base/value.h"

struct lua_State;

// How values cross the border. Numbers, texts and lists are copied; objects and records are shared; functions
// and tables that are no plain lists become a ScriptValue.
namespace game::scripting {

void PushValue(lua_State* lua, const Value& value);
Value ToValue(lua_State* lua, int index);

// Returns the type of what it pushed: nil if there is no table at `index`. Runs no metamethod.
int PushRawField(lua_State* lua, int index, std::string_view name);
void Reserve(lua_State* lua, size_t slots);  // on the stack

// Makes the native classes and functions known to a new state.
void OpenBindings(lua_State* lua);

}  // namespace game::scripting

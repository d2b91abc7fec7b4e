/*
 * Carries values and calls between Lua and the game. A script call enters through CallBinding or
 * CallRegistered, which convert the arguments, run the native function and push its result;
 * members of a game object are reached through the metamethods of the one userdata type. A carrier
 * and its script table stand for each other: ConvertTable turns the table into the native object,
 * and PushValue turns that back into the table. OpenBindings must run on a state before any
 * userdata is pushed, as it creates the metatable.
 */
#include "scripting/lua_values.h"

#include <lauxlib.h>
#include <lua.h>

#include <utility>

#include "scripting/binding.h"
#include "scripting/carrier.h"
#include "scripting/members.h"

namespace game::scripting {
namespace {

constexpr char kNative[] = "native";  // the metatable of every userdata, which holds one Value
constexpr int kMaxNesting = 16;

void PushNative(lua_State* lua, const Value& value) {
  // The metatable is set last, because from then on the collector runs Collect, which needs a
  // finished Value.
  new (lua_newuserdatauv(lua, sizeof(Value), 0)) Value(value);
  luaL_setmetatable(lua, kNative);
}

const Value& NativeAt(lua_State* lua, int index) {
  const auto* value = static_cast<const Value*>(luaL_testudata(lua, index, kNative));
  if (!value) throw GameError("no object of the game");
  return *value;
}

std::string_view TextAt(lua_State* lua, int index) {
  // lua_tolstring would turn a number into a text in place, so numbers are refused before it.
  if (lua_type(lua, index) != LUA_TSTRING) throw GameError("members are named by texts");
  size_t size = 0;
  const char* text = lua_tolstring(lua, index, &size);
  return {text, size};
}

Value Held(lua_State* lua, int index) {
  // luaL_ref pops what it stores, so it gets a copy and the caller's stack keeps its shape. The
  // registry reference keeps the table or function from being collected.
  lua_pushvalue(lua, index);
  return MakeShared<ScriptValue>(ScriptDomain::Of(lua), luaL_ref(lua, LUA_REGISTRYINDEX));
}

// A list may hold one list or text many times, so its copy can be far larger than the scripts' memory.
struct CopyBudget {
  void Spend(size_t bytes) {
    // Compared before subtracting, because left is unsigned and would wrap round to a huge budget.
    if (bytes > left) throw GameError("the list is too large");
    left -= bytes;
  }
  size_t left = ScriptDomain::kMaxMemory;
};

Value Convert(lua_State* lua, int index, int depth, CopyBudget& budget);

// A table without a class whose keys are 1 to n.
bool IsPlainList(lua_State* lua, int index) {
  if (lua_getmetatable(lua, index)) {
    lua_pop(lua, 1);
    return false;
  }
  lua_Unsigned keys = 0;
  // {7, 8, x = 9} has three keys but length 2 and is no plain list, while an empty table is one.
  // The index must be absolute, since lua_next works with a key on top of the stack.
  for (lua_pushnil(lua); lua_next(lua, index); lua_pop(lua, 1)) ++keys;
  return keys == lua_rawlen(lua, index);
}

Value ConvertTable(lua_State* lua, int index, int depth, CopyBudget& budget) {
  // The outermost list has depth 0, so 17 levels pass and the next throws. This also stops the
  // copying of a list that contains itself.
  if (depth > kMaxNesting) throw GameError("lists are nested too deeply");
  Reserve(lua, 4);
  // A script object with a native part is that part for the game.
  const Value base = PushRawField(lua, index, "base") == LUA_TUSERDATA ? NativeAt(lua, -1) : Value();
  lua_pop(lua, 1);
  if (!base.IsNone()) return base;
  if (!IsPlainList(lua, index)) return Held(lua, index);
  // Paid before the list is allocated, so a size beyond the budget never takes the memory.
  budget.Spend(lua_rawlen(lua, index) * sizeof(Value));
  const auto list = MakeShared<List<Value>>(lua_rawlen(lua, index));
  for (size_t i = 0; i < list->size(); ++i) {
    lua_rawgeti(lua, index, static_cast<lua_Integer>(i) + 1);
    (*list)[i] = Convert(lua, lua_gettop(lua), depth + 1, budget);
    lua_pop(lua, 1);
  }
  return list;
}

Value Convert(lua_State* lua, int index, int depth, CopyBudget& budget) {
  switch (lua_type(lua, index)) {
    case LUA_TNONE:
    case LUA_TNIL: return {};
    case LUA_TBOOLEAN: return lua_toboolean(lua, index) != 0;
    case LUA_TNUMBER: {
      if (!lua_isinteger(lua, index)) return lua_tonumber(lua, index);
      const int64_t number = lua_tointeger(lua, index);
      // 5 becomes an int32_t and 3,000,000,000 an int64_t. 5.0 is a float in Lua and has already
      // left as a double.
      return std::in_range<int32_t>(number) ? Value(static_cast<int32_t>(number)) : Value(number);
    }
    // Paid for at every occurrence: a list that holds one text of 1,000 bytes 50 times spends
    // 50,000 bytes on it.
    case LUA_TSTRING: budget.Spend(lua_rawlen(lua, index)); return TextAt(lua, index);
    case LUA_TUSERDATA: return NativeAt(lua, index);
    case LUA_TTABLE: return ConvertTable(lua, index, depth, budget);
    default: return Held(lua, index);
  }
}

Args ArgumentsFrom(lua_State* lua, int first) {
  Args args;
  CopyBudget budget;
  for (int i = first, last = lua_gettop(lua); i <= last; ++i) args.push_back(Convert(lua, i, 0, budget));
  return args;
}

int CallBinding(lua_State* lua) {
  const auto& binding = *static_cast<const Binding*>(lua_touserdata(lua, lua_upvalueindex(1)));
  PushValue(lua, binding.call(ArgumentsFrom(lua, 1)));
  return 1;
}

void PushBinding(lua_State* lua, const Binding& binding) {
  // Lua holds only the address, so a Binding has to outlive the state.
  lua_pushlightuserdata(lua, const_cast<Binding*>(&binding));
  lua_pushcclosure(lua, ScriptDomain::Native<CallBinding>, 1);
}

int CallRegistered(lua_State* lua) {
  PushValue(lua, CallByName(ToValue(lua, 1), TextAt(lua, lua_upvalueindex(1)), ArgumentsFrom(lua, 2)));
  return 1;
}

int Index(lua_State* lua) {
  const Value& self = NativeAt(lua, 1);
  const std::string_view name = TextAt(lua, 2);
  // Bound methods win over registered ones, and both over getters and fields of the same name.
  if (const Binding* method = FindBoundMethod(self, name)) {
    PushBinding(lua, *method);
  } else if (HasRegisteredMethod(self, name)) {
    // Takes the name, which lies on top of the stack as the second argument, as the upvalue that
    // CallRegistered reads. Nothing may be pushed before this line.
    lua_pushcclosure(lua, ScriptDomain::Native<CallRegistered>, 1);
  } else {
    PushValue(lua, GetMember(self, name));
  }
  return 1;
}

int NewIndex(lua_State* lua) {
  const std::string_view name = TextAt(lua, 2);
  if (!SetMember(NativeAt(lua, 1), name, ToValue(lua, 3)))
    throw GameError(Join("no field ", name, " to set"));
  return 0;
}

int Equal(lua_State* lua) {
  // Each PushNative makes a new userdata, so two of them can stand for one object; what they hold
  // is compared.
  lua_pushboolean(lua, NativeAt(lua, 1) == NativeAt(lua, 2));
  return 1;
}

int Describe(lua_State* lua) {
  PushValue(lua, NativeAt(lua, 1).Text());
  return 1;
}

int Collect(lua_State* lua) {
  *static_cast<Value*>(lua_touserdata(lua, 1)) = {};
  return 0;
}

// Makes a script object and a carrier each other's part.
int Bind(lua_State* lua) {
  const Value native = ToValue(lua, 2);
  auto* carrier = dynamic_cast<Carrier*>(native.As<Ref<Object>>().Get());
  if (!lua_istable(lua, 1) || !carrier) throw GameError("no script object, or nothing to carry it");
  lua_pushliteral(lua, "base");
  // PushNative and not PushValue, which would push the script object of a carrier that already has
  // one.
  PushNative(lua, native);
  lua_rawset(lua, 1);
  carrier->Bind(Held(lua, 1).As<Shared<ScriptValue>>());
  return 0;
}

constexpr luaL_Reg kMetamethods[] = {
    {"__index", ScriptDomain::Native<Index>}, {"__newindex", ScriptDomain::Native<NewIndex>},
    {"__eq", ScriptDomain::Native<Equal>},    {"__tostring", ScriptDomain::Native<Describe>},
    {"__gc", ScriptDomain::Native<Collect>},  {nullptr, nullptr}};

void PushRecord(lua_State* lua, const Shared<Record>& record) {
  if (const auto* held = dynamic_cast<const ScriptValue*>(record.Get())) return held->Push(lua);
  const auto* list = dynamic_cast<const List<Value>*>(record.Get());
  if (!list) return PushNative(lua, record);
  Reserve(lua, 4);
  lua_createtable(lua, static_cast<int>(list->size()), 0);
  lua_Integer place = 0;
  for (const Value& item : *list) {
    PushValue(lua, item);
    lua_rawseti(lua, -2, ++place);
  }
}

}  // namespace

void Reserve(lua_State* lua, size_t slots) {
  if (!lua_checkstack(lua, static_cast<int>(slots) + 4)) throw GameError("the script's stack is full");
}

int PushRawField(lua_State* lua, int index, std::string_view name) {
  // Pushes a nil all the same, so the caller pops one slot in either case.
  if (!lua_istable(lua, index)) {
    lua_pushnil(lua);
    return LUA_TNIL;
  }
  // A negative index would point elsewhere once the name is pushed.
  index = lua_absindex(lua, index);
  lua_pushlstring(lua, name.data(), name.size());
  return lua_rawget(lua, index);
}

Value ToValue(lua_State* lua, int index) {
  CopyBudget budget;
  return Convert(lua, lua_absindex(lua, index), 0, budget);
}

void PushValue(lua_State* lua, const Value& value) {
  if (value.Is<int32_t>()) return lua_pushinteger(lua, value.As<int32_t>());
  if (value.IsNone()) return lua_pushnil(lua);
  if (value.Is<bool>()) return lua_pushboolean(lua, value.As<bool>());
  if (value.Is<int64_t>()) return lua_pushinteger(lua, value.As<int64_t>());
  if (value.Is<float>()) return lua_pushnumber(lua, value.As<float>());
  if (value.Is<double>()) return lua_pushnumber(lua, value.As<double>());
  // The enumeration's type is lost here; AsParameter puts it back when the number goes to a
  // registered method.
  if (value.Is<EnumValue>()) return lua_pushinteger(lua, value.As<EnumValue>().number);
  if (value.Is<std::string_view>()) {
    const auto text = value.As<std::string_view>();
    lua_pushlstring(lua, text.data(), text.size());
  } else if (value.Is<Shared<Record>>()) {
    PushRecord(lua, value.As<Shared<Record>>());
  } else if (const Shared<ScriptValue> object = ScriptObjectOf(value)) {
    object->Push(lua);
  } else {
    PushNative(lua, value);
  }
}

void OpenBindings(lua_State* lua) {
  luaL_newmetatable(lua, kNative);
  luaL_setfuncs(lua, kMetamethods, 0);
  // getmetatable then gives scripts false instead of the table with the metamethods.
  lua_pushboolean(lua, false);
  lua_setfield(lua, -2, "__metatable");
  lua_pushglobaltable(lua);
  for (const BoundModule* module : BoundModule::All()) {
    luaL_getsubtable(lua, -1, module->name);
    for (const Binding& function : module->functions) {
      PushBinding(lua, function);
      lua_setfield(lua, -2, function.name);
    }
    lua_pop(lua, 1);
  }
  luaL_getsubtable(lua, -1, "Host");
  // Bind works on the script's own table, so it is no Binding, which would get converted arguments
  // only.
  lua_pushcfunction(lua, ScriptDomain::Native<Bind>);
  lua_setfield(lua, -2, "Bind");
  lua_settop(lua, 0);
}

}  // namespace game::scripting

#pragma once

#include <string_view>

#include "scripting/binding.h"

// The members of a native value by name: what is bound, a component's fields and methods, a message's fields
// and a row's columns. A destroyed object throws GameError.
namespace game::scripting {

const Binding* FindBoundMethod(const Value& self, std::string_view name);
bool HasRegisteredMethod(const Value& self, std::string_view name);
Value CallByName(const Value& self, std::string_view name, Args args);

Value GetMember(const Value& self, std::string_view name);  // null if there is none
bool SetMember(const Value& self, std::string_view name, const Value& value);

}  // namespace game::scripting

#pragma once

#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

// A method of a component with its arguments, such as what a button does. Templates write "path:Method" or
// "path:Method(3, \"text\")"; most buttons reach their code only this way.
struct Action {
  Ref<Component> target;
  std::string method;
  Args args;

  // Nothing happens once the target is gone. `more` follows the stored arguments.
  void Run(const Args& more = {}) const;
  bool operator==(const Action&) const = default;
};

template <>
inline constexpr bool kHeldByValue<Action> = true;
template <>
inline constexpr bool kHoldsActions<Action> = true;
template <>
inline constexpr bool kHoldsActions<std::vector<Action>> = true;

// As a value an action is the list of its target, method and arguments.
template <>
struct Stored<Action> {
  static void Set(Action& member, const Value& value);
  static Value Get(const Action& member);
  static void Copy(Action& to, const Action& from);
};

}  // namespace game

#pragma once

#include <optional>
#include <string_view>

#include "engine/base/port.h"
#include "engine/base/value.h"

namespace game {

class Table;

// A script package. What it defines takes the place of the built-in entry of that name.
class ScriptPort : public Port<ScriptPort> {
 public:
  // No value if the package lacks the class or the method.
  virtual std::optional<Value> Call(std::string_view /*className*/, std::string_view /*methodName*/,
                                    const Args&) {
    return std::nullopt;
  }
};

// Decisions that a script package may take over, called by class and method name.
class ILRContext {
 public:
  // Without such an entry, or without a result, T's default. A result of another type throws GameError.
  template <class T = Value>
  static T CallStaticFunc(std::string_view className, std::string_view methodName, const Args& args = {}) {
    Value result = Call(className, methodName, args);
    if constexpr (std::is_same_v<T, Value>) {
      return result;
    } else {
      // Scripts have one kind of integer, and small ones arrive as int32.
      if constexpr (std::is_same_v<T, int64_t>) {
        if (result.Is<int32_t>()) return result.As<int32_t>();
      }
      return result.IsNone() ? T() : result.As<T>();
    }
  }
  // Passes the package by, for a script that extends an entry.
  static Value CallBuiltIn(std::string_view className, std::string_view methodName, const Args& args);

 private:
  static Value Call(std::string_view className, std::string_view methodName, const Args& args);
};

// Registers a built-in entry, beside its code:
//   const ScriptEntry kEntry("ILRShopUtil", "GetCostOwnNum", [](const Args& args) -> Value { ... });
class ScriptEntry {
 public:
  ScriptEntry(std::string_view className, std::string_view methodName, Value (*entry)(const Args&));
};

// A table row as an argument of an entry.
struct RowArgument : Record {
  template <class Row>
  explicit RowArgument(const Row& row) : table(Row::table), row(&row) {}

  RowArgument(const Table& table, const void* row) : table(table), row(row) {}

  template <class Row>
  const Row& As() const {
    if (&table != &Row::table) ThrowBadCast(typeid(RowArgument), typeid(Row));
    return *static_cast<const Row*>(row);
  }

  const Table& table;
  const void* row;
};

}  // namespace game

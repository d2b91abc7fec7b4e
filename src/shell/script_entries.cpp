/*
 * Finds functions by "Class.Method", asking the script package first and the built-in entries
 * second.
 */
#include "shell/script_entries.h"

#include <map>
#include <string>

namespace game {
namespace {

auto& BuiltInEntries() {
  // Created at first use, because entries in other source files register during static
  // initialisation, whose order across files is not fixed.
  static std::map<std::string, Value (*)(const Args&)> entries;
  return entries;
}

}  // namespace

ScriptEntry::ScriptEntry(std::string_view className, std::string_view methodName,
                         Value (*entry)(const Args&)) {
  const auto [place, is_new] = BuiltInEntries().emplace(Join(className, '.', methodName), entry);
  if (!is_new) throw GameError(Join("a second built-in entry ", place->first));
}

Value ILRContext::CallBuiltIn(std::string_view className, std::string_view methodName, const Args& args) {
  const auto found = BuiltInEntries().find(Join(className, '.', methodName));
  return found == BuiltInEntries().end() ? Value() : found->second(args);
}

Value ILRContext::Call(std::string_view className, std::string_view methodName, const Args& args) {
  if (className.empty()) LogWarning("the given classname is null");
  // An answer that holds an empty Value still counts, so a package can silence a built-in entry.
  if (auto result = ScriptPort::Get().Call(className, methodName, args)) return *std::move(result);
  return CallBuiltIn(className, methodName, args);
}

}  // namespace game

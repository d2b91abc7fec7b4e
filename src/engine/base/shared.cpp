/*
 * Makes readable class names from type information and puts them into the errors for null and
 * wrongly cast pointers.
 */
#include "engine/base/shared.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

#include "engine/base/type_name.h"

namespace game {

std::string TypeName(const std::type_info& type) {
  int status = 0;
  // The demangler allocates with malloc, so free must release the name.
  std::unique_ptr<char, decltype(&std::free)> name(
      abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), &std::free);
  std::string text = status == 0 ? name.get() : type.name();
  return text.starts_with("game::") ? text.substr(6) : text;
}

std::string ShortTypeName(const std::type_info& type) {
  const std::string name = TypeName(type);
  // Template arguments are left out of the search: "ui::List<ui::Item>" gives "List<ui::Item>".
  const size_t space = name.rfind("::", name.find('<'));
  return space == name.npos ? name : name.substr(space + 2);
}

void ThrowNone(const std::type_info& type) { throw GameError(Join("no ", TypeName(type), " here")); }

void ThrowBadCast(const std::type_info& from, const std::type_info& to) {
  throw GameError(Join(TypeName(from), " is no ", TypeName(to)));
}

}  // namespace game

#pragma once

#include <string>
#include <typeinfo>

namespace game {

// The readable name of a class, without the project's namespace.
std::string TypeName(const std::type_info& type);
// Without any namespace or class around it, as layouts write it.
std::string ShortTypeName(const std::type_info& type);

}  // namespace game

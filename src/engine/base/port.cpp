/*
 * Keeps a list of port types with their checks, and asks the checks only when UnpluggedPorts() is
 * called.
 */
#include "engine/base/port.h"

#include "engine/base/type_name.h"

namespace game {
namespace {

auto& ListedPorts() {
  // Built on first use, as ports register during static initialization, in no fixed order.
  static std::vector<std::pair<const std::type_info*, bool (*)()>> ports;
  return ports;
}

}  // namespace

bool detail::ListPort(const std::type_info& type, bool (*plugged)()) {
  ListedPorts().emplace_back(&type, plugged);
  return true;
}

std::vector<std::string> UnpluggedPorts() {
  std::vector<std::string> names;
  for (const auto& [type, plugged] : ListedPorts()) {
    if (!plugged()) names.push_back(TypeName(*type));
  }
  return names;
}

}  // namespace game

/*
 * Keeps one table from panel id to component class, which Add fills and the lookups read.
 */
#include "ui/framework/panels/panel_class.h"

#include <map>

namespace game {
namespace {

std::map<std::string, const ClassInfo*, std::less<>>& Classes() {
  // Made at the first call and never deleted, so static objects of other files can register
  // whatever the order they are built in.
  static auto* classes = new std::map<std::string, const ClassInfo*, std::less<>>();
  return *classes;
}

}  // namespace

void PanelClasses::Add(std::string_view id, const ClassInfo& type) {
  // emplace doesn't overwrite: the first class of an id stays.
  const auto [place, is_new] = Classes().emplace(id, &type);
  if (!is_new) LogError("panel ", id, " already has the class ", place->second->Name());
}

const ClassInfo* PanelClasses::Find(std::string_view id) {
  const auto found = Classes().find(id);
  return found == Classes().end() ? nullptr : found->second;
}

std::vector<std::string> PanelClasses::Ids() {
  std::vector<std::string> ids;
  for (const auto& [id, type] : Classes()) ids.push_back(id);
  return ids;
}

}  // namespace game

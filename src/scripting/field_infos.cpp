/*
 * Stores named entries on components and lets scripts look them up by name. Names and entries lie
 * in parallel lists, matched by index, and one name may occur several times. Values and Nodes
 * share the same search, and the bindings offer both to scripts.
 */
#include "scripting/field_infos.h"

#include "engine/scene/node.h"
#include "scripting/binding.h"

namespace game::scripting {
namespace {

// For the names a, b, a and the entries 1, 2, 3, asking for "a" gives 1 and 3.
template <class T>
std::vector<T> EntriesNamed(const std::string& name, const std::vector<std::string>& names,
                            const std::vector<T>& entries) {
  std::vector<T> found;
  // The lists may differ in length; a name without an entry, or an entry without a name, is passed
  // over.
  for (size_t i = 0; i < std::min(names.size(), entries.size()); ++i) {
    if (names[i] == name) found.push_back(entries[i]);
  }
  return found;
}

// The names are given explicitly, and these are the ones by which the classes are registered.
const ComponentClass<UIPropertyData> kPropertyDataClass("UIPropertyData");
const ComponentClass<UIFieldInfos> kFieldInfosClass("UIFieldInfos");

const BoundClass kBoundEntries(
    IsA<NamedEntries>,
    {{"FindStringArray", [](NamedEntries& entries, std::string name) { return entries.Values(name); }},
     {"FindGameObjectArray", [](NamedEntries& entries, std::string name) { return entries.Nodes(name); }}});
const BoundClass kBoundFieldInfos(IsA<UIFieldInfos>, {},
                                  {{"param", [](UIFieldInfos& infos) { return infos.param; }}},
                                  {{"param", [](UIFieldInfos& infos, Value param) { infos.param = param; }}});

}  // namespace

std::vector<std::string> NamedEntries::Values(const std::string& name) const {
  return EntriesNamed<std::string>(name, names_, values_);
}

std::vector<Ref<Node>> NamedEntries::Nodes(const std::string& name) const {
  std::vector<Ref<Node>> nodes = EntriesNamed<Ref<Node>>(name, node_names_, nodes_);
  // Empty references are dropped after the search, because removing them from the stored list
  // would shift the indices that pair nodes with names.
  std::erase(nodes, nullptr);
  return nodes;
}

}  // namespace game::scripting

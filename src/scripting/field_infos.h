#pragma once

#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game::scripting {

// Values and nodes that a layout hands to a script by name. Entries pair up by position; a name that stands
// several times makes a list:
//
//   {"type": "UIFieldInfos", "names": ["gap"], "values": ["12"], "nodeNames": ["title"], "nodes":
//   ["head/title"]}
class NamedEntries : public Component {
 public:
  std::vector<std::string> Values(const std::string& name) const;
  std::vector<Ref<Node>> Nodes(const std::string& name) const;  // without the destroyed ones

 private:
  Field<std::string> class_name_{"className"};
  Field<std::vector<std::string>> names_{"names"};
  Field<std::vector<std::string>> values_{"values"};
  Field<std::vector<std::string>> node_names_{"nodeNames"};
  Field<std::vector<Ref<Node>>> nodes_{"nodes"};
};

class UIPropertyData : public NamedEntries {};

// Also binds a script's UI component to its node, and runs its routines.
class UIFieldInfos : public NamedEntries {
 public:
  Value param;
};

}  // namespace game::scripting

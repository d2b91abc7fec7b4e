#pragma once

#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

// Values and nodes that a layout hands to a script by name; docs/scripts.md shows how. Names and entries pair
// up by position. The look-ups are in the scripts' prelude.
class NamedEntries : public Component {
 public:
  Field<std::string> className{"className"};
  Field<std::vector<std::string>> names{"names"};
  Field<std::vector<std::string>> values{"values"};
  Field<std::vector<std::string>> nodeNames{"nodeNames"};
  Field<std::vector<Ref<Node>>> nodes{"nodes"};
};

// Plain grid cells below it are shown by the scripts.
class UIPropertyData : public NamedEntries {};

// Its names come with their types. It also binds a script's UI component to its node, and runs its routines.
class UIFieldInfos : public NamedEntries {
 public:
  Value param;
};

}  // namespace game

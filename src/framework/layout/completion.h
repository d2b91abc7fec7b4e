#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/node.h"

namespace game {

// What a class declares and its layout lacks: fields without a target, and handlers that nothing calls.
struct Missing {
  struct Field {
    std::string name;
    const ClassInfo* type;
  };
  std::vector<Field> fields;
  std::vector<std::string> handlers;
  bool Empty() const { return fields.empty() && handlers.empty(); }
};
// Binds what stands below the component under the right name, and logs what is left.
Missing FindMissing(Component& component);

// What there is to read, and what there is to press.
std::pair<Missing, Missing> SplitButtons(const Missing& missing);

// Adds what is missing below `into`, downwards from its upper left corner: a line for a text, an area for a
// list, at last a captioned button for each handler. Returns the height that it took.
float AddMissing(Component& component, const Missing& missing, Node& into, float width);

// How a field of some class looks where nobody has drawn it. Widgets that need more than a line register one,
// beside their code:
//   static const FieldPiece kGrid(ClassOf<UISuperGrid>(), 300, MakeGrid);
struct FieldPiece {
  struct Row {
    Node& node;  // as wide and high as the piece shall be
    float width, height;
    const std::string& field;
    const ClassInfo& type;
  };
  // Adds a component of the row's type on a node with the field's name.
  using Make = Component& (*)(const Row& row);
  FieldPiece(const ClassInfo& type, float height, Make make);
  // What works on the widget beside it looks like that one alone, and is as high by default.
  FieldPiece(const ClassInfo& type, const ClassInfo& widget, float height = 0);

  const ClassInfo& type;
  float height = 0;  // 0 takes no place
  Make make = nullptr;
  const ClassInfo* widget = nullptr;
};

// "Take all" for "OnTakeAllClick", "Hero info" for "UIHeroInfoPanel".
std::string Caption(std::string_view name);

}  // namespace game

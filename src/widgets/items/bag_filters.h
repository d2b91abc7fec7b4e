#pragma once

#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

// Filters of which none needs to be on. The piece is `BagFilters`.
class UIBagBottomTabCtr : public Component {
 public:
  Field<std::vector<Ref<Node>>> bottomTabs{"bottomTabs"};  // the marks of those that are on
  Field<bool> AllCheckOff{"AllCheckOff", true};            // off: a second tap leaves the filter on
  // A method of a node that is called with the filter's place from 1 on, or 0 for none.
  Field<Node> handleObject{"handleObject"};
  Field<std::string> handleFunction{"handleFunction"};

  void ShowBottom(bool show);  // with no filter on
  void OnCellClicked(int32_t index);
  int32_t currentTab() const { return current_; }

 private:
  void Select(int32_t index);
  int32_t current_ = 0;
};

}  // namespace game

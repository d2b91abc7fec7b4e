#pragma once

#include <string>
#include <vector>

#include "engine/ui/scroll_view.h"
#include "widgets/grid/super_grid.h"

namespace game {

// A scroll view that goes to cells of the grid inside it, and selects them.
class UIScrollViewEx : public UIScrollView {
 public:
  void MoveToFirst(bool withAnim);
  void MoveToEnd(bool withAnim);
  // Brings a cell to the middle, as far as the ends allow. Counted among the cells that there are.
  void SelectItem(int selectindex, Vec3 offset = {}, bool withAnim = false);
  // Where the content has to stand so that something in it is in sight.
  Vec2 GetInViewMovement(const UIWidget& child) const;

 private:
  UISuperGrid* Grid(std::string_view wanted_for);
  void MoveTo(Vec2 target, bool withAnim);
  void MoveToCell(size_t place, bool withAnim);
  void Mark(int dataIndex);
};

// Its upright bar shows a content of a height that the owner knows, though only a part of it has cells.
class UILoopScrollViewBar : public UIScrollView {
 public:
  Field<float> BoundsY{"BoundsY", 0};
  void UpdateScrollbars() override;

 private:
  std::optional<float> boundsMax_;  // the upper end of the content
};

// Makes an endless strip of the widgets that the layout beside it has put in a line: whoever leaves one end
// comes back at the other.
class LoopScrollView : public Component {
 public:
  Field<std::string> perfix{"perfix"};
  void SetItems(const std::vector<Ref<Node>>& items);
  void OnLateUpdate() override;

 private:
  std::vector<Ref<UIWidget>> itemList_;
};

}  // namespace game

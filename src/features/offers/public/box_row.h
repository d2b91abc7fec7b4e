#pragma once

#include <string>
#include <vector>

#include "widgets/grid/super_grid.h"
#include "widgets/items/reward_list.h"

namespace game::offers {

// A box as it stands in a row: open once it was collected, with a dot while it can be.
struct BoxLook {
  std::string caption;
  RewardState state = RewardState::NotYet;
  std::string condition = {};  // in short, such as "$5"
};

// Boxes side by side, of which one is selected. It is as wide as they are. The piece is `BoxRow`.
//
//   boxes->onSelect = {this, &RebatePanel::OnBox};
//   boxes->Show(looks, 2);
class BoxRow : public Component {
 public:
  // Selects `first`, the one to begin with, and again once that is another one. Otherwise the player's choice
  // stays.
  void Show(const std::vector<BoxLook>& boxes, int32_t first);
  int32_t Selected() const { return grid->selectedIndex(); }

  Field<std::vector<std::string>> pictures{"pictures"};  // of the closed boxes; the last one serves the rest
  Callback<int32_t> onSelect;                            // a tap, also on the selected one

  void OnEnable() override { first_ = kNone; }

 private:
  static constexpr int32_t kNone = -2;  // unlike -1, which callers may give for no box

  void OnBox(UISuperGridItemCtrl& box);

  Field<UISuperGrid> grid{"boxGrid"};
  Field<UISuperGridItemCtrl> sample{"box"};
  int32_t first_ = kNone;
};

}  // namespace game::offers

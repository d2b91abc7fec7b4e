#pragma once

#include <deque>
#include <vector>

#include "widgets/grid/super_grid_item.h"

namespace game {

// Lies on a grid that was filled anew while a finger was down on one of its cells, or while a tap there
// waited for the server. It is no click if the cell has got another item meanwhile: nobody wants to sell the
// next thing. A tap that has waited follows its item. Entries that are made anew with each list can't be told
// apart, except for players, and count as the same.
class PressedItem : public Component {
 public:
  using Cells = std::vector<Ref<UISuperGridItemCtrl>>;
  using Items = std::deque<UISuperGridItemInfo>;

  static void Note(Node& grid, const Cells& cells, const Items& items);
  static void Compare(Node& grid, const Cells& cells, const Items& items);  // once the cells are filled

 private:
  struct Held {
    Ref<UISuperGridItemCtrl> cell;
    Shared<Record> item;
    bool is_late;  // the tap has waited
  };
  std::vector<Held> held_;
  std::vector<Shared<Record>> list_;
};

}  // namespace game

#pragma once

#include "engine/ui/label.h"
#include "engine/ui/sprite.h"

namespace game {

// An item as a cell shows it.
struct ItemLook {
  std::string picture;  // such as "items/ring"
  std::string quality = "white";
  std::string name{};
  int64_t count = 0;   // 0 is not written
  std::string note{};  // a word on the frame, such as "First"
};

// A made-up item of the sample player, who has no table rows. Screens use UIIconCtrl.
class ItemCell : public Component {
 public:
  void Show(const ItemLook& item);

 private:
  Field<UISprite> frame{"frame"};
  Field<UISprite> picture{"picture"};
  Field<UILabel> caption{"caption"};
  Field<UILabel> count{"count"};
  Field<UISprite> note{"note"};
  Field<UILabel> noteText{"noteText"};
};

}  // namespace game

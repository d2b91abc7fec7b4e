#pragma once

#include "framework/panels/screen_part.h"

namespace game::bag {

// What another feature shows on a tab of the bag, such as the soul gear. Its piece stands in the bag's layout
// as the `attachedPage` of the tab, which appears with it.
class BagPage : public ScreenPart {
 public:
  virtual bool IsEmpty() const = 0;  // the player has nothing of the kind
};

}  // namespace game::bag

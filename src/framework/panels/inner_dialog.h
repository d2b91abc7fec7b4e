#pragma once

#include "engine/scene/component.h"
#include "engine/scene/node.h"

namespace game {

// A dialog or an unfolded menu that belongs to a screen, which shows and hides it. The dialog's piece is
// `InnerDialog`.
class InnerDialog : public Component {
 public:
  // Leaves the topmost one that is open in the panel. False if there is none.
  static bool LeaveOpen(const Node& panel);

 private:
  // By its first button, one at its foot if there are any. In a menu that is what lies beside it. One that
  // has none ends by itself.
  void Leave() const;
};

}  // namespace game

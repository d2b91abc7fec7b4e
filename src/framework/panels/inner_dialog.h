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
  static bool IsAnyOpen(const Node& panel);

  // Unfolds the dialog, or folds it before it is hidden. One that something else takes the place of, such as
  // what the player has agreed to, is switched off at once.
  void Show(bool shown) const;
  bool IsOpen() const { return Running(); }  // not while it folds

  // Presses the button that closes it: the first one at its foot, or else the first of all. In a menu that is
  // the area around it. A dialog without buttons stays, since it ends by itself.
  void Leave() const;
};

}  // namespace game

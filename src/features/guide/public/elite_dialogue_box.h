#pragma once

#include "engine/base/signal.h"

namespace game {
struct DialogueTemplateVO;
}

namespace game::guide {

// The screen of the elite copies shows some lines itself; it fills this ScreenSlot while it is in sight.
class EliteDialogueBox {
 public:
  virtual ~EliteDialogueBox() = default;
  virtual void ShowDialogue(const DialogueTemplateVO& line, Callback<> tapped) = 0;
  virtual void HideDialogue() = 0;
};

}  // namespace game::guide

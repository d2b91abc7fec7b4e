#pragma once

#include "engine/base/ref.h"
#include "engine/task.h"

namespace game {

// A question that waits for its answer. It owns the callbacks of the dialog that asks it, which closes once
// the question is in vain.
struct Question : Object {
  KXTaskProducer<bool> choice;

  bool IsInVain() const { return choice->Deserted(); }  // the screen that asked has closed
};

}  // namespace game

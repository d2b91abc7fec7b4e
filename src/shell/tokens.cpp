#include "shell/tokens.h"

#include "engine/pointer.h"
#include "engine/scene/world.h"

namespace game {

PauseToken PauseGame() { return World::Current().pauses.Hold(); }

BlockToken BlockTouches() {
  return PointerEvents::Exists() ? PointerEvents::Current().ignoreAll.Hold() : nullptr;
}

}  // namespace game

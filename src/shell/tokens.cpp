#include "shell/tokens.h"

#include "engine/pointer.h"
#include "engine/scene/world.h"
#include "shell/game_state.h"

namespace game {

PauseToken PauseGame() { return World::Current().pauses.Hold(); }
PauseToken PauseFight() { return GameStateManager::Instance().IsInBattle() ? PauseGame() : nullptr; }

BlockToken BlockTouches() {
  return PointerEvents::Exists() ? PointerEvents::Current().ignoreAll.Hold() : nullptr;
}

}  // namespace game

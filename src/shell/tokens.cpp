/*
 * Hands out tokens that hold a blocker for as long as they live. Where the pointer events or the
 * renderer do not exist yet, the caller gets null and nothing is held.
 */
#include "shell/tokens.h"

#include "engine/draw/renderer.h"
#include "engine/pointer.h"
#include "engine/scene/world.h"
#include "shell/game_state.h"

namespace game {
namespace {

// Never destroyed, so a token that is let go while the program ends still finds its blocker.
Blocker& Stays() {
  static auto* stays = new Blocker;
  return *stays;
}

}  // namespace

PauseToken PauseGame() { return World::Current().pauses.Hold(); }
// Asks only at the call: a null token does not pause a fight that begins later.
PauseToken PauseFight() { return GameStateManager::Instance().IsInBattle() ? PauseGame() : nullptr; }

BlockToken BlockTouches() {
  return PointerEvents::Exists() ? PointerEvents::Current().ignoreAll.Hold() : nullptr;
}

PictureToken KeepPicture() { return Renderer::Exists() ? Renderer::Current().picture.Hold() : nullptr; }

StayToken StaySignedIn() { return Stays().Hold(); }
bool MustStaySignedIn() { return Stays().Held(); }

}  // namespace game

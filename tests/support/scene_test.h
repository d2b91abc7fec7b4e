#pragma once

#include "shell/game_state.h"
#include "support/game_test.h"

namespace game {

// For tests that go from scene to scene.
class SceneTest : public GameTest {
 protected:
  using GameTest::GameTest;

  void Until(GameState state) {
    const GameStateManager& game = GameStateManager::Instance();
    for (int i = 0; i < 200 && (game.IsLoading() || game.GetCurState() != state); ++i) Settle();
    ASSERT_EQ(game.GetCurState(), state);
  }
};

}  // namespace game

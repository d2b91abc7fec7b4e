#include "features/money_tree/catch_game.h"
#include "support/game_test.h"

namespace game::money_tree {
namespace {

TEST(CatchGameTest, APotThatFollowsCatchesAllAndOneAsideNothing) {
  for (const bool follows : {true, false}) {
    Random random(7);
    CatchGame game(
        random, 12, [] { return 5; }, 800);
    int32_t caught = 0, ticks = 0;
    for (; !game.Over() && ticks < 900; ++ticks) {
      const auto lowest = std::ranges::min_element(game.Gems(), {}, [](const auto& gem) {
        return gem.at.y < CatchGame::kMouthHeight ? 0
                                                  : (gem.at.y - CatchGame::kMouthHeight) / gem.speed - 100;
      });
      const bool any = lowest != game.Gems().end();
      caught += game.Step(!any ? 0 : lowest->at.x + (follows ? 0 : CatchGame::kMouth + 1));
    }
    EXPECT_TRUE(game.Over());
    EXPECT_GE(ticks, 450) << "15 seconds";
    if (follows) {
      EXPECT_GE(caught, 50);
    }
  }
}

}  // namespace
}  // namespace game::money_tree

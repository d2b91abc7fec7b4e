#pragma once

#include <gmock/gmock.h>

#include "support/running_game.h"

namespace game {

// The fixture of every feature's tests; docs/testing.md shows one. An error that is logged and not taken
// fails the test.
class GameTest : public testing::Test, public RunningGame {
 protected:
  explicit GameTest(std::string_view player = "keeper") { SignIn(player); }
  ~GameTest() override { EXPECT_THAT(TakeErrors(), testing::IsEmpty()); }
};

}  // namespace game

/*
 * Runs the shooting game without a screen, in fixed ticks and from given seeds. The tests start a
 * game, step it and read its state; PlayTo also empties the event queue on the way. Besides whole
 * games, they check the figures of each level and how long a monster lives.
 */
#include "features/advert_game/shooting.h"

#include <gmock/gmock.h>

namespace game::advert_game {
namespace {

constexpr float kTick = 1.0f / 30;

// Until the event, or for two minutes.
bool PlayTo(Shooting& game, Shooting::Happened what) {
  // 3600 ticks of 1/30 second make 120 seconds. Events that follow the wanted one in the same
  // batch are dropped.
  for (int tick = 0; tick < 3600; ++tick) {
    game.Step(kTick);
    for (const Shooting::Event& event : game.TakeEvents()) {
      if (event.what == what) return true;
    }
  }
  return false;
}

TEST(ShootingTest, EveryGameIsWonInThreeRoundsWithAtLeastOneLevelUp) {
  for (uint64_t seed = 1; seed <= 50; ++seed) {
    Random random(seed);
    Shooting game(random);
    game.Start();
    for (int32_t round = 1; round <= Shooting::kRounds; ++round) {
      ASSERT_EQ(game.Round(), round);
      game.NextRound();  // too early
      ASSERT_EQ(game.Round(), round);
      ASSERT_TRUE(PlayTo(game, Shooting::Happened::RoundOver));
      if (round < Shooting::kRounds) {
        EXPECT_GE(game.Pieces()[0], Shooting::kPieces);
      }
      game.NextRound();
      for (int i = 0; i < 25; ++i) game.Step(kTick);
    }
    EXPECT_FALSE(game.Runs());
    EXPECT_GE(game.Level(), 3);
    int wins = 0;
    // Asking once more after the last round must not win the game a second time.
    game.NextRound();
    for (const Shooting::Event& event : game.TakeEvents()) wins += event.what == Shooting::Happened::Won;
    EXPECT_LE(wins, 1);
    // Starts at 1, because hero 0 is the one whose pieces were completed above.
    for (size_t hero = 1; hero < Shooting::kHeroes; ++hero) EXPECT_LT(game.Pieces()[hero], Shooting::kPieces);
  }
}

TEST(ShootingTest, ALevelMakesTheFanWiderAndFaster) {
  const struct {
    int32_t level, bullets;
    float seconds;
  } kCases[] = {{1, 1, 1}, {2, 3, 0.7f}, {3, 5, 0.45f}, {4, 7, 0.2f}, {5, 9, 0.1f}, {6, 11, 0.1f}};
  for (const auto& each : kCases) {
    EXPECT_EQ(Shooting::BulletsOf(each.level), each.bullets);
    EXPECT_NEAR(Shooting::VolleySeconds(each.level), each.seconds, 1e-5f) << each.level;
  }
}

TEST(ShootingTest, AMonsterThatNobodyShootsDiesAfterSevenSeconds) {
  Random random(1);
  Shooting game(random);
  game.Start();
  while (game.Monsters().empty()) game.Step(kTick);
  const uint32_t first = game.Monsters().front().id;
  float seconds = 0;
  while (game.Monsters().front().id == first && seconds < 10) {
    game.Step(kTick);
    seconds += kTick;
  }
  // The 0.1 above seven seconds leaves room for three ticks.
  EXPECT_LE(seconds, 7.1f);
  EXPECT_EQ(game.MonstersLeft(), 7);
  EXPECT_FALSE(game.LevelUp());
}

}  // namespace
}  // namespace game::advert_game

/*
 * Checks values that return to their start when a battle or a login ends; a login's end also ends
 * the battle.
 */
#include "core/lifetime.h"

#include <gtest/gtest.h>

#include <string>

namespace game {
namespace {

PerLogin<std::string> player_name;
PerLogin<int> chosen_hero{[] { return -1; }};
PerBattle<int> kills;

TEST(Lifetime, ABattleEndsAloneAndALoginEndsBoth) {
  *player_name = "Ada";
  *chosen_hero = 4;
  *kills = 3;
  ResetPerBattle();
  EXPECT_EQ(*kills, 0);
  EXPECT_EQ(*player_name, "Ada");

  *kills = 5;
  ResetPerLogin();
  EXPECT_EQ(*kills, 0);
  EXPECT_EQ(*chosen_hero, -1);
  EXPECT_TRUE(player_name->empty());
}

TEST(Lifetime, WhatADestructorWritesDoesNotReachTheNextLogin) {
  struct Farewell {
    ~Farewell() { *player_name = "left over"; }
  };
  static PerLogin<Farewell> farewell;
  ResetPerLogin();
  *farewell;
  *player_name = "Ada";
  // This reset destroys the Farewell, whose destructor writes to player_name. The name must end up
  // empty whichever of the two is cleared first.
  ResetPerLogin();
  EXPECT_EQ(*player_name, "");
}

}  // namespace
}  // namespace game

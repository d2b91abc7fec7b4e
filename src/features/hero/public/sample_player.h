#pragma once

#include <vector>

#include "engine/base/singular.h"
#include "features/hero/public/hero_card.h"

namespace game {

// Who plays until a server tells better. The same seed gives the same player.
struct SamplePlayer : Singular<SamplePlayer> {
  explicit SamplePlayer(int heroes = 10000, uint64_t seed = 1);
  // Without a player, one that has no heroes.
  static SamplePlayer& Get();

  struct Purse {
    int64_t gold = 128400;
    int64_t gems = 2460;
    int64_t books = 38;
  } purse;
  std::vector<Shared<HeroCard>> heroes;

  // One level more, if there is enough for it.
  enum class Upgrade { Done, Highest, LacksGold, LacksBooks };
  Upgrade Try(HeroCard& hero);
};

}  // namespace game

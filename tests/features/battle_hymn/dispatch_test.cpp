/*
 * Checks how a Dispatch matches workers to star conditions, a total and a limit of places. The
 * tests add, remove or fill, then compare readiness, the conditions met and the keys by place.
 */
#include "features/battle_hymn/dispatch.h"

#include <gmock/gmock.h>

namespace game::battle_hymn {
namespace {

using testing::ElementsAre;

std::vector<int64_t> Keys(const Dispatch& team) {
  std::vector<int64_t> keys;
  for (const Worker& hero : team.heroes()) keys.push_back(hero.key);
  return keys;
}

// Rooms ask for heroes of so many stars, for a total, and for no more heroes than places. A worker is a key
// and his stars.
TEST(Dispatch, WhoComesFirstDoesNotDecideWhoMeetsACondition) {
  for (const bool strongest_first : {true, false}) {
    // Eight stars would do for either condition but six for the 5 alone, so the 8 has to count for
    // the 7 in both orders.
    Dispatch team({5, 7}, 0, 3);
    team.Add(strongest_first ? Worker{1, 8} : Worker{2, 6});
    EXPECT_FALSE(team.IsReady());
    team.Add(strongest_first ? Worker{2, 6} : Worker{1, 8});
    EXPECT_TRUE(team.IsReady());
    team.Remove(2);
    EXPECT_THAT(team.met(), ElementsAre(false, true));
  }
}

TEST(Dispatch, AllStarsCountForTheTotalAndPlacesAreLimited) {
  Dispatch team({}, 10, 2);
  EXPECT_TRUE(team.Add({1, 5}));
  EXPECT_FALSE(team.IsReady());
  EXPECT_TRUE(team.Add({2, 5}));
  EXPECT_TRUE(team.IsReady());
  EXPECT_FALSE(team.Add({3, 5}));
  team.Remove(1);
  EXPECT_TRUE(team.Add({3, 4}));
  // The newcomer takes the freed first place, and 4 + 5 = 9 stars miss the total of 10.
  EXPECT_THAT(Keys(team), ElementsAre(3, 2));
  EXPECT_FALSE(team.IsReady());
}

TEST(Dispatch, AFillTakesExactHeroesFirstAndChangesNothingIfItFails) {
  const Worker free[] = {{1, 6}, {2, 5}, {3, 4}};
  // The exact 5 and 4 make 9 stars, the 6 brings them to 15, and the place left over has key 0.
  Dispatch team({5, 4}, 15, 4);
  EXPECT_TRUE(team.Fill(free));
  EXPECT_THAT(Keys(team), ElementsAre(2, 3, 1, 0));

  Dispatch hard({7}, 0, 3);
  hard.Add({9, 8});
  EXPECT_FALSE(hard.Fill(free));
  EXPECT_THAT(Keys(hard), ElementsAre(9, 0, 0));
  EXPECT_TRUE(hard.IsReady());
}

}  // namespace
}  // namespace game::battle_hymn

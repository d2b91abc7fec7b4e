/*
 * Checks the plain logic behind rankings, rewards and tournament brackets, with no nodes or
 * frames. Records of different types are read into one PlayerLook by the names of their fields,
 * and what a record lacks stays at its default. The other tests compare small functions with
 * hand-made cases.
 */
#include <gmock/gmock.h>

#include "protocol/boss.h"
#include "protocol/contest.h"
#include "protocol/cross_arena.h"
#include "protocol/read_fields.h"
#include "widgets/items/reward_list.h"
#include "widgets/players/bracket.h"
#include "widgets/players/player_tag.h"

namespace game {
namespace {

TEST(PlayerLookTest, ReadsAnyRecordOfAPlayer) {
  CrossArenaRankInfo own;  // most of its fields are its base's
  own.name = "Wren";
  own.lv = 42;
  // Too large for 32 bits, so it shows whether the power is narrowed on its way.
  own.fightPower = 5'000'000'000;
  own.clubFlag = "NW";
  const PlayerLook look = PlayerLook::Of(own);
  EXPECT_EQ(look.name, "Wren");
  EXPECT_EQ(look.level, 42);
  EXPECT_EQ(look.power, 5'000'000'000);
  EXPECT_EQ(look.clubFlag, "NW");

  BossClubRank club;  // has a name of another name, and no face
  club.clubName = "Night Watch";
  club.rank = -3;
  EXPECT_EQ(PlayerLook::Of(club).name, "Night Watch");
  EXPECT_EQ(PlayerLook::Of(club).image, 0);
  // The names are tried in turn: there is no ranking, so rank counts. A field that holds text
  // gives 0.
  EXPECT_EQ(ReadNumber(club, {"ranking", "rank"}), -3);
  EXPECT_EQ(ReadNumber(club, {"clubName"}), 0);
}

TEST(RewardLineTest, KnowsItsState) {
  EXPECT_EQ(RewardLine::StateOf(false, false), RewardState::NotYet);
  EXPECT_EQ(RewardLine::StateOf(true, false), RewardState::Collect);
  EXPECT_EQ(RewardLine::StateOf(true, true), RewardState::Collected);
}

TEST(RewardBarTest, ReachesEachChestWithWhatItNeeds) {
  const std::vector<RewardLine> boxes = {{.need = 10}, {.need = 100}};
  // Each of the two chests takes half of the bar, whatever it needs. With 55, the first half is
  // full and (55 - 10) / (100 - 10) fills half of the second, which makes 0.75. Values outside are
  // held to 0 and 1.
  const std::pair<int64_t, float> cases[] = {{-1, 0},     {0, 0},   {5, 0.25f}, {10, 0.5f},
                                             {55, 0.75f}, {100, 1}, {999, 1}};
  for (const auto& [have, fill] : cases) EXPECT_FLOAT_EQ(RewardBar::Fill(have, boxes), fill) << have;
  EXPECT_EQ(RewardBar::Fill(7, {}), 0);
}

TEST(BracketTest, AWinnersWayEndsWhereSomebodyElseWins) {
  using enum BracketMatch::Winner;
  using Path = BracketMatch::Path;
  // Each call makes a new object, so the same player in two matches can be recognised only by
  // roleKey.
  const auto player = [](int64_t key) {
    const auto role = MakeShared<ContestRoleInfo>();
    role->roleKey = key;
    return role;
  };
  const auto match = [&](int64_t one, int64_t other, BracketMatch::Winner winner) {
    return BracketMatch{.players = {player(one), player(other)}, .winner = winner};
  };
  const BracketMatch won_by_two = match(1, 2, Second);
  EXPECT_EQ(match(1, 2, Open).PathTo(match(2, 3, First)), Path::Open);
  EXPECT_EQ(won_by_two.PathTo({}), Path::GoesOn) << "nobody has beaten him yet";
  EXPECT_EQ(won_by_two.PathTo(match(2, 3, First)), Path::GoesOn);
  // Player 2 won the first match, but the second is won by player 3, so the way ends.
  EXPECT_EQ(won_by_two.PathTo(match(2, 3, Second)), Path::Ended);
}

}  // namespace
}  // namespace game

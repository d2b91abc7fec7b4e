/*
 * Feeds the damage tally and the buff column by hand, without a scene, and since both keep state
 * from call to call, the order of the hits and updates is part of what is checked.
 */
#include "features/replay_hud/buff_column.h"
#include "features/replay_hud/damage_counters.h"
#include "tables/rows/skills.h"

#include <gmock/gmock.h>

namespace game::replay_hud {
namespace {

using replay::Place;
using replay::Side;
using testing::ElementsAre;

SkillBuffTemplateVO Buff(int32_t id, int32_t icon, int32_t rounds) {
  SkillBuffTemplateVO row;
  row.buffId = id;
  row.iconId = icon;
  row.startTime = rounds;
  return row;
}

std::vector<int32_t> RoundsOf(const BuffColumn& column) {
  std::vector<int32_t> rounds;
  for (const BuffColumn::Entry& entry : column.Entries()) rounds.push_back(entry.hidden ? -1 : entry.rounds);
  return rounds;
}

TEST(DamageTallyTest, SumsUpOneHeroAndCountsTheHitsOfEachRound) {
  const Place first{Side::Left, 0}, second{Side::Left, 1};
  // The sum runs on over rounds, 100 + 50 + 10 = 160, while the hits start again; a new dealer
  // resets both, so the first hero comes back with 5.
  const struct {
    Place dealer;
    int32_t round;
    int64_t damage, sum;
    int32_t hits;
  } kHits[] = {{first, 3, 100, 100, 1},
               {first, 3, -50, 150, 2},
               {first, 4, 10, 160, 1},
               {second, 4, 7, 7, 1},
               {first, 4, 5, 5, 1}};
  DamageTally tally;
  for (const auto& hit : kHits) {
    tally.Add(hit.damage, hit.round, hit.dealer);
    EXPECT_EQ(tally.Damage(), hit.sum);
    EXPECT_EQ(tally.Hits(), hit.hits);
  }
}

TEST(BuffColumnTest, CountsTheRoundsOfEachBuff) {
  BuffColumn column;
  column.Add(Buff(1, 0, 3), 0);  // nothing to show
  column.Add(Buff(2, 5, 21), 0);
  // A count above 0 goes before the row's own 2, while 0 falls back on it.
  column.Add(Buff(3, 5, 2), 4);
  column.Add(Buff(3, 5, 2), 0);
  EXPECT_THAT(RoundsOf(column), ElementsAre(21, 4, 2));
  EXPECT_FALSE(column.Entries()[0].HasNumber());
  // An update to 0 takes one round off; an update to 1 sets both entries of buff 3.
  column.Update(2, 0);
  column.Update(3, 1);
  EXPECT_THAT(RoundsOf(column), ElementsAre(20, 1, 1));
  EXPECT_TRUE(column.Entries()[0].HasNumber());
  column.Update(3, 0);
  EXPECT_FALSE(column.Entries()[1].HasNumber());
  // Only one of the two entries goes.
  column.Remove(3);
  column.Remove(9);
  EXPECT_THAT(RoundsOf(column), ElementsAre(20, 0));
}

TEST(BuffColumnTest, AFullColumnShowsTheLastFive) {
  BuffColumn column;
  // The two oldest are hidden, not dropped.
  for (int32_t id = 1; id <= 7; ++id) column.Add(Buff(id, 5, id), 0);
  EXPECT_THAT(RoundsOf(column), ElementsAre(-1, -1, 3, 4, 5, 6, 7));
}

}  // namespace
}  // namespace game::replay_hud

/*
 * Checks the ranking lists of a spending event: where the player stands, which ranks share a
 * prize, and which tab and values a score opens. The first two tests send server answers and read
 * the shared state, while the last calls the tier rules directly on a message it fills itself.
 */
#include "data/event_rankings/gold_list_ranking.h"
#include "data_types/GoldListRanking_Consume_Metropolitan.h"
#include "support/events_test.h"

namespace game {
namespace {

using NumberPairs = std::vector<std::pair<int32_t, int32_t>>;

using GoldListTest = EventsTest;

TEST_F(GoldListTest, AListFindsThePlayerAndUnknownOnesChangeNothing) {
  constexpr auto kList = GoldListRankingStageType::TYPE_CONSUME_METROPOLITAN;
  constexpr int64_t kPlayer = 1, kOther = 5;
  const GoldListState& lists = GoldListRankingDataCenter::State();
  // Types 9 and 0 come after the valid one and carry other ranks, so a store that took them in
  // would lose the values checked below.
  for (const int32_t type : {static_cast<int32_t>(kList), 9, 0}) {
    Receive<GC_Show_Caton_Data_Msg>([=](auto& answer) {
      answer.type = type;
      answer.myRank = type;
      for (const int64_t uid : {kOther, kOther, kPlayer}) Append(answer.list).uid = uid;
    });
  }
  EXPECT_EQ(lists.rankPos, 2) << "counted from 0";
  EXPECT_EQ(lists.myRank, static_cast<int32_t>(kList));
  EXPECT_EQ(lists.metropolitanConsumeList.back()->rank, 3);
  EXPECT_EQ(lists.consumeStage, kList);
  EXPECT_TRUE(TakePublished(EmDataType::GoldListRanking_Consume_Metropolitan));
}

TEST_F(GoldListTest, EachBandOfPrizesEndsWhereTheNextBegins) {
  const GoldListState& lists = GoldListRankingDataCenter::State();
  Receive<GC_Show_Caton_Award_Msg>([](auto& answer) {
    for (const int32_t rank : {11, 1, 4}) Append(answer.list).rank = rank;
  });
  NumberPairs bands;
  for (const auto& band : lists.awardList) bands.emplace_back(band->min, band->max);
  // Sorted by first rank, a band ends one before the next: 1 to 3, then 4 to 10. The last has no
  // end, written -1.
  EXPECT_EQ(bands, (NumberPairs{{1, 3}, {4, 10}, {11, -1}}));
}

TEST(GoldListTiers, AScoreOpensTheTabOfItsTierAndShowsNothingOfHigherOnes) {
  GC_Show_Caton_Data_Msg tiers;
  tiers.palace = 300;
  tiers.metropolitan = 200;
  tiers.provincial = 100;
  struct {
    int32_t value, tab;
    // Thresholds are inclusive: 200 reaches the second tier, 199 does not. Below 100 the tab falls
    // back to 0, though lists 3, 4 and 5 stay hidden.
    std::vector<int32_t> shown;  // lists
  } const cases[] = {{300, 0, {1, 3, 4, 5, 6}}, {200, 1, {1, 4, 5, 6}}, {199, 2, {1, 5, 6}}, {99, 0, {1, 6}}};
  for (const auto& each : cases) {
    tiers.value = each.value;
    EXPECT_EQ(GoldListRankingDataCenter::QueryStage(tiers), each.tab) << each.value;
    std::vector<int32_t> shown;
    for (const int32_t list : {1, 3, 4, 5, 6}) {
      tiers.type = list;
      if (GoldListRankingDataCenter::ShowsValues(tiers)) shown.push_back(list);
    }
    EXPECT_EQ(shown, each.shown) << each.value;
  }
}

}  // namespace
}  // namespace game

#include "data/event_rankings/gold_list_ranking.h"
#include "support/events_test.h"

namespace game {
namespace {

using IdsAndStates = std::vector<std::pair<int32_t, int32_t>>;

using GoldListTest = EventsTest;

TEST_F(GoldListTest, AGoldListFindsThePlayerAndItsBandsTouch) {
  const GoldListState& lists = GoldListRankingDataCenter::State();
  for (const int32_t type : {7, 9, 0}) {
    Receive<GC_Show_Caton_Data_Msg>([=](auto& answer) {
      answer.type = type;
      answer.myRank = type;
      for (const int64_t uid : {1, 5, 1}) Append(answer.list).uid = uid;
    });
  }
  EXPECT_EQ(std::tuple(lists.rankPos, lists.myRank, lists.metropolitanConsumeList.back()->rank),
            std::tuple(2, 7, 3));
  EXPECT_EQ(lists.consumeStage, GoldListRankingStageType::TYPE_CONSUME_METROPOLITAN);
  EXPECT_TRUE(TakePublished(EmDataType::GoldListRanking_Consume_Metropolitan));

  Receive<GC_Show_Caton_Award_Msg>([](auto& answer) {
    for (const int32_t rank : {11, 1, 4}) Append(answer.list).rank = rank;
  });
  IdsAndStates bands;
  for (const auto& band : lists.awardList) bands.emplace_back(band->min, band->max);
  EXPECT_EQ(bands, (IdsAndStates{{1, 3}, {4, 10}, {11, -1}}));

  GC_Show_Caton_Data_Msg tiers;
  tiers.palace = 300;
  tiers.metropolitan = 200;
  tiers.provincial = 100;
  for (const auto& [value, tab] : IdsAndStates{{300, 0}, {200, 1}, {199, 2}, {99, 0}}) {
    tiers.value = value;
    EXPECT_EQ(GoldListRankingDataCenter::QueryStage(tiers), tab) << value;
  }
}

}  // namespace
}  // namespace game

/*
 * Plays the server's part for the labyrinth: each test sends messages that set up or change a run,
 * then asks the data center what the player may reach, collect or buy. Board builds the run, and
 * most other messages only alter what it left behind, so it comes first in those tests. Cells are
 * addressed by column and row, never by the order in which they were sent.
 */
#include "data/heroes/hero_queries.h"
#include "data/labyrinth/elite_transcript_data_center.h"
#include "data/shop/shop_data_center.h"
#include "data_types/EliteTranscriptMoveUpdate.h"
#include "support/mode_test.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct LabyrinthMapTest : ModeTest {
  using Map = EliteTranscriptDataCenter;
  using Cells = std::vector<GridIndexVector2>;
  static constexpr int32_t kFight = 1, kCollection = 2, kUnknown = 99;

  LabyrinthMapTest() {
    // Events 1 and 2 have rows and 99 has none. The stock that Board sends holds one of item 5,
    // while the collection row asks for three.
    Tables({{"lampEventConfigureTemplateVO", "id,eventType\n1,1\n2,8\n"},
            {"lampConsTemplateVO", "id,collectItem\n1,\"8,5,3|8,6,1\"\n"},
            {"lampShopTemplateVO", "id,itemID,originalPrice,discount,purchaseNum\n1,1001,30,8000,3\n"}});
  }

  // One layer of these events, column by column; a negative one is done. The marker stands on the first cell.
  void Board(const std::vector<std::vector<int32_t>>& columns) {
    Receive<GC_Show_Lamp_Info_Msg>([&](auto& msg) {
      RewardData& stock = Add(msg.surplusRewardList);
      stock.rewardKind = 8;
      stock.rewardId = 5;
      stock.rewardCount = 1;
      LampLayerBean& layer = Add(msg.lampLayerList);
      for (const auto& events : columns) {
        LampLatticeColBean& column = Add(layer.latticeList);
        column.col = static_cast<int32_t>(layer.latticeList->size()) - 1;
        // The rows are sent from last to first, so a lookup that trusted the order of arrival
        // would find the wrong cell.
        for (auto row = std::ssize(events); row-- > 0;) {
          LampLatticeBean& cell = Add(column.latticeList);
          cell.col = column.col;
          cell.row = static_cast<int32_t>(row);
          cell.eventId = std::abs(events[row]);
          cell.eventStatus = events[row] < 0;
        }
      }
    });
  }
  static Shared<GridData> At(int32_t column, int32_t row) {
    return Map::EliteTranscriptDatas()->CellAt(0, {column, row});
  }
};

TEST_F(LabyrinthMapTest, CellsTouchTheirNeighboursInAHigherOrLowerColumn) {
  Board({{-1, 1, -1}, {1, 1, 1, 1}, {1, 1, 1}, {1, 1, 1}});
  // The columns have 3, 4, 3 and 3 cells. Towards a higher column, row r touches r and r + 1, so
  // {0, 0} leads to rows 0 and 1. Towards a lower one it touches r - 1 and r, as far as they
  // exist: {1, 3} leads only to row 2. Columns of equal height and the last column give no value
  // at all, which differs from an empty list.
  const std::pair<GridIndexVector2, std::optional<Cells>> cases[] = {{{0, 0}, Cells{{1, 0}, {1, 1}}},
                                                                     {{1, 0}, Cells{{2, 0}}},
                                                                     {{1, 3}, Cells{{2, 2}}},
                                                                     {{2, 1}, {}},
                                                                     {{3, 0}, {}}};
  for (const auto& [from, next] : cases) EXPECT_EQ(Map::CalculateNextMeetGrid(0, from.x, from.y), next);
  // The marker is on {0, 0}, whose neighbours are rows 0 and 1 of the next column, so row 2 is out
  // of reach.
  EXPECT_TRUE(Map::IsHereOrNext(*At(1, 1)));
  EXPECT_FALSE(Map::IsHereOrNext(*At(1, 2)));
  // The open cell beside the marker's counts as passed, but the marker's own cell does not.
  EXPECT_TRUE(Map::WasPassed(*At(0, 1)));
  EXPECT_FALSE(Map::WasPassed(*At(0, 0)));
  EXPECT_TRUE(Map::IsLastOfRun(*At(3, 2)));
  EXPECT_FALSE(Map::IsLastOfRun(*At(2, 2)));
}

TEST_F(LabyrinthMapTest, ACellWithoutAnEventRowShiftsNoOther) {
  Board({{kFight, kFight}, {kUnknown, kCollection, kFight}});
  // The cell with the unknown event still takes up row 0. Were it dropped, the column would have
  // two cells instead of three and the neighbours would come out differently.
  EXPECT_EQ(Map::CalculateNextMeetGrid(0, 0, 1), (Cells{{1, 1}, {1, 2}}));
  EXPECT_TRUE(Map::IsLastGridForLayer(*At(1, 2)));

  // Held by reference across the next message, so the list has to be updated in place for the last
  // check to see the change.
  const auto& stock = *Map::EliteTranscriptDatas()->allLayerDatas->surplusRewardList;
  EXPECT_FALSE(Map::IsCanCollectReward(stock));
  Receive<GC_Finish_Lattice_Info_Msg>([](auto& msg) {
    // Finishes the cell in column 1, row 1 with status 1. The reward of 2 joins the 1 in stock,
    // which makes the 3 that the row asks for.
    msg.eventStatus = msg.posInfo->col = msg.posInfo->row = 1;
    RewardData& found = Add(msg.lampTypeInfo->rewardDataList);
    found.rewardId = 5;
    found.rewardCount = 2;
  });
  EXPECT_EQ(At(1, 1)->status, 1);
  EXPECT_EQ(At(1, 2)->status, 0);
  EXPECT_TRUE(Map::IsCanCollectReward(stock));
}

TEST_F(LabyrinthMapTest, AMoveTellsWhetherTheLayerOrNothingChanged) {
  // The two flags published after the run say whether the layer changed and whether nothing
  // changed.
  const auto& moves = Published(EmDataType::EliteTranscriptMoveUpdate);
  const auto move = [&](int32_t layer, int32_t column) {
    Receive<GC_Goto_Next_Lattice_Msg>([&](auto& msg) {
      msg.mySelfPosInfo->layer = layer;
      msg.mySelfPosInfo->col = column;
    });
    // Gives the published data time to reach its subscribers before the test looks at it.
    Frames(3);
  };
  move(0, 1);
  EXPECT_THAT(moves, IsEmpty()) << "there is no run yet";
  Board({{1}, {1, 1}});
  // The marker already stands on the first cell, so this move is published as one that changed
  // nothing.
  move(0, 0);
  move(0, 1);
  EXPECT_EQ(Map::GetCurGridData(), At(1, 0));
  EXPECT_EQ(At(0, 0)->status, GridData::kDone) << "a cell that was left has been dealt with";
  move(1, 1);
  const Value run = Map::EliteTranscriptDatas();
  EXPECT_THAT(moves, ElementsAre(Args{run, false, true}, Args{run, false, false}, Args{run, true, false}));
}

TEST_F(LabyrinthMapTest, TheRunsHeroesAreFoundByTheirKeys) {
  // Starts a run without cells; the hero then comes with the run's own answer, and the general
  // lookup by key must find it there too.
  Board({});
  Receive<GC_Get_Layer_Function_Info_Msg>([](auto& msg) {
    constexpr int32_t kHeroes = 2;  // what the answer is about
    msg.funtionId = kHeroes;
    msg.heroDetailedList->push_back(Hero(500, 20));
  });
  EXPECT_TRUE(HeroQueries::GetHeroDataByHeroKey(500));
}

TEST_F(LabyrinthMapTest, AnOfferCarriesItsOwnShopRowAndIsNeverOversold) {
  const auto bought = MakeShared<LampCountBean>();
  bought->templateId = 1;
  bought->count = 5;
  // Five were bought of an offer limited to 3, so 0 are left and not -2. The blank second entry
  // matches no shop row and gives no offer.
  const auto offers = Map::InitShopDatas({bought, MakeShared<LampCountBean>()});
  ASSERT_EQ(offers.size(), 1u);
  EXPECT_EQ(offers[0]->num, 0);
  // The discount is in ten-thousandths: 30 * 8000 / 10000 = 24.
  EXPECT_EQ(offers[0]->GetPrice(1), 24) << "a fifth less";
}

TEST_F(LabyrinthMapTest, TheEndEffectPlaysOnceARun) {
  Board({});
  Map::EndEffectPlayed();
  EXPECT_TRUE(Map::WasEndEffectPlayed());
  // Another start time tells the new run from the old one and clears the mark.
  Receive<GC_Show_Lamp_Info_Msg>([](auto& msg) { msg.startTime = 7; });
  EXPECT_FALSE(Map::WasEndEffectPlayed());
}

TEST_F(LabyrinthMapTest, AColumnIsCentredOnItsAnchor) {
  // Cells of 100 by 40 with gaps of 20 and 10, for column 2 with 3 cells and the anchor at 5, 10.
  // The x is 5 + 2 * (100 + 20) = 245. The rows are 40 + 10 = 50 apart and run downwards around
  // the anchor's 10.
  EXPECT_THAT(Map::ObtainPoints(100, 40, 3, 2, 5, 10, 20, 10),
              ElementsAre(Vec2{245, 60}, Vec2{245, 10}, Vec2{245, -40}));
}

}  // namespace
}  // namespace game

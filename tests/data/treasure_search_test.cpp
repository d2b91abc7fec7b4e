/*
 * Checks the treasure search: which grids of the map can be reached from another, how two
 * different shop answers turn into the same kind of offer, and how the end of the tasks is told.
 * Tests load the table they need, send an answer and call the static store. Map positions are
 * converted to zero-based row and column for the store and back for comparison. The shops are read
 * through the lists that the store fills from the answers.
 */
#include "data/treasure_search/search_treasure.h"

#include "data/items/owned.h"
#include "data/shop/shop_data_center.h"
#include "enums/items.h"
#include "shell/screen_slot.h"
#include "support/events_test.h"
#include "tables/rows/shop.h"

namespace game {
namespace {

using Treasure = SearchTreasureActivityDataCenter;
using SearchTreasureTest = EventsTest;

TEST_F(SearchTreasureTest, AGridReachesItsNeighboursInALongerOrShorterRow) {
  // Event 40 is the only one with a row, so event 9 shows what happens to a grid without one.
  LoadTables({{"treasureSecrEventTypeTemplateVO", "id,eventType,eventTex\n40,3,77\n"}});
  Receive<GC_Show_Secret_Map_Msg>([](auto& answer) {
    // This gives rows of one, two, two and one grids, then a gap at row 5 and a single grid in row
    // 6.
    for (const int32_t pos : {101, 201, 202, 301, 302, 401, 601}) {
      SecretMapData& cell = Append(answer.secretMapList);
      cell.posId = pos;
      cell.eventId = pos == 101 ? 9 : 40;
    }
  });
  const auto& rows = Treasure::Data().mapAllDatas.mapDataDic;
  // Without a row the event number itself becomes the type and the id stays 0. With one, the type
  // is 3 and eventTex arrives as text.
  EXPECT_EQ(std::pair(rows.at(0)[0]->gridType, rows.at(0)[0]->gridId), std::pair(9, 0));
  EXPECT_EQ(std::tuple(rows.at(1)[1]->gridType, rows.at(1)[1]->parameter2), std::tuple(3, "77"));

  // A position is a hundred times the row, and the place in it. Rows 2 and 3 are equally long; 5 is missing.
  const std::pair<int32_t, std::vector<int32_t>> cases[] = {{101, {201, 202}}, {201, {}}, {301, {401}},
                                                            {302, {401}},      {401, {}}, {501, {}}};
  // From the short row 1, grid 101 reaches both 201 and 202; from the longer row 3, 301 and 302
  // both lead to 401. Nothing is reached between equal rows or across the gap, and 501 is not on
  // the map at all.
  for (const auto& [pos, expected] : cases) {
    const auto [row, column] = Treasure::PosToGridIndexVector2(pos);
    std::vector<int32_t> reached;
    for (const auto grid : Treasure::CalculateNextMeetGrid(row, column))
      reached.push_back(Treasure::GridIndexVector2ToPos(grid));
    EXPECT_EQ(reached, expected) << pos;
  }
}

TEST_F(SearchTreasureTest, BothShopsBecomeCommonOffers) {
  LoadTables({{"treasureShopTemplateVO",
               "id,itemPosition,itemOrder,shopType,payShop,discount\n1,1,1,2,10,0\n2,1,2,2,20,8\n3,1,3,2,30,"
               "0\n4,2,1,2,5,0\n"}});
  Receive<GC_Show_Help_Mall_Msg>([](auto& answer) {
    // Good 99 has no row and is dropped, while rows 1 and 3 are not named in the answer and so are
    // not offered.
    for (const int32_t id : {2, 99, 4}) {
      HelpMallData& good = Append(answer.helpMallList);
      good.goodId = id;
      good.isFinish = id == 4;
    }
  });
  Receive<GC_Show_Brave_Mall_Msg>([](auto& answer) {
    answer.cashNum = 120;
    BraveMallData& good = Append(answer.braveMallList);
    good.goodId = 6;
    good.limitCount = 5;
    good.buyCount = 2;
    good.price = 40;
  });
  using Line = std::array<int32_t, 5>;
  // A line holds the id, how many are left, the cost type, the price and whether it is discounted.
  const auto lines_of = [](const Treasure::Offers& offers) {
    std::vector<Line> lines;
    for (const auto& offer : offers)
      lines.push_back(
          {offer->id, offer->num, offer->GetCostType(), offer->tmpl->price, offer->mallInfo->isDiscount});
    return lines;
  };
  // Good 4 is finished and has none left. The discount of 8 in row 2 becomes a plain 1.
  EXPECT_EQ(lines_of(Treasure::InitGiftShopData(Treasure::Data().giftShopItemDatas)),
            (std::vector<Line>{{2, 2, 2, 20, 1}, {4, 0, 2, 5, 0}}));
  // No table is loaded for this shop: the price comes from the answer, and 5 - 2 = 3 are left.
  EXPECT_EQ(lines_of(Treasure::InitExchangeShopData(Treasure::Data().exchangeShopItemDatas)),
            (std::vector<Line>{{6, 3, 61, 40, 0}}));
  // The cash of the answer is stored as an owned amount of the score item.
  EXPECT_EQ(OwnedAs(OwnedView::Goods, EItemType::SearchTreasureScore, 0), 120);
}

TEST_F(SearchTreasureTest, TheEndOfTheTasksIsShownAndConfirmedToThePanel) {
  // Notes that the panel was told, which happens only once the notice is confirmed.
  struct Screen : SearchTreasureScreen {
    void endTaskTimer() override { ended = true; }
    bool ended = false;
  } screen;
  // The slot is declared after the screen, so it is destroyed before the screen it refers to.
  const auto slot = ScreenSlot<SearchTreasureScreen>::Fill(screen);
  // The tasks end one tick from now, and count as ended at exactly that time.
  Receive<GC_Show_Treasure_Msg>([](auto& answer) { answer.buyTime = kNow + 1; });
  EXPECT_FALSE(Treasure::TellsThatTasksEnded());
  Pass(1);
  EXPECT_TRUE(Treasure::TellsThatTasksEnded());
  // An assertion, since the next line reads the first notice and must not run without one.
  ASSERT_EQ(messages.notices.size(), 1u);
  messages.notices.front().ok();
  EXPECT_TRUE(screen.ended);
}

}  // namespace
}  // namespace game

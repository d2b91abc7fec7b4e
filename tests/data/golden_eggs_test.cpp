/*
 * Sends the golden eggs' messages and checks the prices, the prizes and the time left that the
 * data centre derives from them. The tables come first, then the list and the refreshed prizes,
 * and after that the broken eggs, whose number decides the cost of further hits.
 */
#include "data/golden_eggs/golden_data_center.h"
#include "data/items/rewards.h"
#include "enums/items.h"
#include "support/events_test.h"

namespace game {
namespace {

using GoldenEggsTest = EventsTest;

TEST_F(GoldenEggsTest, EggsCostMoreWithEachHit) {
  using Eggs = GoldenDataCenter;
  LoadTables({{"ruriConsTemplateVO", "id,freeNum,refresh,consume\n1,3,50,\"7,1\"\n"},
              {"ruriConsumeTemplateVO", "id,consumeNum\n1,1\n2,2\n8,9\n9,99\n"},
              {"ItemTemplateVO", "itmeID,nameID\n7,Hammer\n"}});
  // With so many of the eight eggs broken: what the next hit and all further ones cost in hammers, the price
  // of new eggs, and whether a great prize is left.
  const auto hit = [&](int32_t broken) {
    // Seats differ from ids: egg 1 lies on seat 2, which is why the second entry of the egg list
    // is the broken one below.
    Receive<GC_Egg_Frenzy_Msg>([=](auto& answer) {
      for (int32_t id = 1; id <= broken; ++id) {
        EggBean& egg = Append(answer.eggList);
        egg.id = id;
        egg.seat = id * 2;
      }
    });
    return std::tuple(Eggs::GetCurHammerCost(), Eggs::GetAllBrokenHammerCost(), Eggs::GetRefreshCost(),
                      Eggs::HasSplendid());
  };
  Receive<GC_Show_Egg_Data_Msg>([](auto& answer) { Append(answer.list); });
  Receive<GC_Refresh_Egg_Data_Msg>([](auto& answer) {
    // One refresh used out of freeNum 3 leaves 2.
    answer.refresh = 1;
    answer.lastTime = Deadline::In(8000);
    Append(answer.awardList);
    EggBean& prize = Append(answer.awardList);
    prize.id = 2;
    prize.isImportant = 1;
    prize.awardItem = MakeRewardData({EItemType::NormalItem, 7, 4});
  });
  EXPECT_EQ(std::pair(Eggs::State().freeRefreshesLeft, Eggs::State().canGetSuperItemList.size()),
            std::pair(2, size_t{1}));
  // The second hit costs 2, and all further ones 2 + 9 = 11. Row 9 with its 99 is left out, as
  // there are eight eggs.
  EXPECT_EQ(hit(1), std::tuple(2, 11, 50, true));
  EXPECT_EQ(Eggs::GetGoldenEggList()[0]->state, GoldenInfo::kWhole);
  EXPECT_EQ(Eggs::GetGoldenEggList()[1]->state, GoldenInfo::kBroken);
  // No row 3 exists, so the next hit costs -1, while row 8 still adds its 9. Egg 2 held the great
  // prize, so none is left.
  EXPECT_EQ(hit(2), std::tuple(-1, 9, 50, false));
  EXPECT_EQ(hit(8), std::tuple(-1, 0, 0, false));
  const auto lines = Eggs::GetCanGetThisTime();
  ASSERT_EQ(lines.size(), 1u) << "a prize of no known kind has no line";
  EXPECT_THAT(lines[0]->content, testing::EndsWith(" ×4"));
  Pass(6000);
  EXPECT_EQ(Eggs::State().end.Left(), 2000);
}

}  // namespace
}  // namespace game

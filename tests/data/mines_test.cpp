/*
 * Checks the mines: countdowns that start when a page arrives, the bytes of an operation request,
 * the question asked before a revenge, the comparison of strengths and the publishing of logs. The
 * fixture's small tables link a map to its page and a mine to its two reward times. Page sends an
 * own mine, and Pass then moves the clock to test what is left.
 */
#include "data/mine_raids/grab_mine_data_center.h"
#include "data/mines/mineral_data_center.h"
#include "data/pvp/fight.h"
#include "data_types/GrabMyMail.h"
#include "data_types/GrabOtherMail.h"
#include "enums/modes.h"
#include "support/arenas_test.h"

namespace game {
namespace {

using testing::ElementsAre;

struct MinesTest : ArenasTest {
  using Mines = MineralDataCenter;

  MinesTest() {
    Tables({{"MineralMapTemplateVO", "ID,mapID\n7,3\n"},
            {"MineralTemplateVO", "ID,mineralRewardId,accessoryMineralIRewardId\n1,1,2\n"},
            {"MineralRewardItemTemplateVO", "id,rewardTime\n1,5000\n2,9000\n"},
            {"MineralBuffTemplateVO", "ID,buffType\n1,2\n2,3\n"}});
  }
  void Page(int32_t map, int32_t own_mine) {
    Receive<GC_MineralMap_Init_Msg>([=](auto& page) {
      page.MineralMapBeanList->ID = map;
      MineralBean& own = *page.MyMineralBean;
      own.ID = own_mine;
      own.templateId = 1;
      own.getOutTime = Deadline::In(8000);
      own.occupyTime = 1000;
      // Buff 9 has no row, and the ids are out of order, so a lookup can't rely on the position in
      // the list.
      for (const int32_t id : {9, 1, 2}) {
        auto& buff = Add(own.buffList);
        buff.ID = id;
        buff.endTime = Deadline::In(id * 2000);
        Add(own.MineralApplyBean).roleId = id;
      }
    });
  }
};

TEST_F(MinesTest, APageCountsDownFromItsArrival) {
  Page(7, 4);
  EXPECT_FALSE(Mines::State().newMineralGet);
  Pass(3000);
  // An answer about a single mine comes in between and must not disturb the own mine's times.
  Receive<GC_Requset_Mineral_Data_Msg>([](auto& answer) { answer.MyMineralBean->templateId = 1; });
  const auto mine = Mines::State().myMineral;
  EXPECT_EQ(Mines::LeftTimeToOff().Left(), 5000);
  // One coin takes 5000 and had run for 1000 on arrival, so after 3000 more 1000 is left. The
  // other takes 9000 and starts at 0, which leaves 6000.
  EXPECT_EQ(Mines::GetNextCoinTime(mine, true).Left(), 1000);
  EXPECT_EQ(Mines::GetNextCoinTime(mine, false).Left(), 6000);
  // Buff 2, of type 3, ends at 4000, and 3000 have passed.
  EXPECT_EQ(Mines::GetProtectLeftTime().Left(), 1000);
  Pass(9000);
  EXPECT_TRUE(Mines::LeftTimeToOff().Passed());

  Page(99, 0);  // a map without a row
  EXPECT_TRUE(Mines::TakeNewMine(*Mines::State().myMineral));
  EXPECT_FALSE(Mines::TakeNewMine(*Mines::State().myMineral)) << "it is celebrated once";
  // Map 99 has no row, so the page stays at the 3 that map 7 gave.
  EXPECT_EQ(Mines::State().curPage, 3);
  // The mine ID 0 means no mine, so the 8000 that Page sent along don't count.
  EXPECT_TRUE(Mines::LeftTimeToOff().Passed());
}

TEST_F(MinesTest, OperationsTravelInOneRequest) {
  Page(7, 4);
  // Integers take four bytes, high byte first, and a string follows its length, so the player goes
  // out as 0, 0, 0, 1, '1'.
  Mines::Accept(3, 1);
  // Page 3, no mine, the player "1", the operation 6, and no team.
  EXPECT_THAT(requests.last_body,
              ElementsAre(0, 0, 0, 3, 0, 0, 0, 0, 0, 0, 0, 1, '1', 0, 0, 0, 6, 0, 0, 0, 0, 0, 0));
  PrepareFight({.pvpType = EmPVPType::CrossArena});  // which would keep the mine's fight for itself
  Mines::Seize(3, 5, true);
  EXPECT_EQ(CurrentFight().pvpType, EmPVPType::None);
}

TEST_F(MinesTest, RevengeOnAMineThatChangedHandsAsksFirst) {
  Mines::Revenge(8);
  // The same revenge gets both answers: holder 8 opens the panel at once, while holder 9 opens it
  // only after the notice is confirmed.
  for (const int64_t holder : {8, 9}) {
    Receive<GC_Requset_Mineral_Data_Msg>(
        [=](auto& answer) { answer.MyMineralBean->mainMineralMaster->roleId = holder; });
    EXPECT_EQ(WasOpened("City/MineralInfoPanel"), holder == 8);
  }
  messages.notices.at(0).ok();
  EXPECT_TRUE(WasOpened("City/MineralInfoPanel"));
}

TEST_F(MinesTest, OpponentsAreColouredByTheirLead) {
  // 2500 stands for 25 percent of the own strength, and the limit itself is still similar: 125 and
  // 75 against 100 are, 126 and 74 are not. The last case must neither overflow nor divide by
  // zero.
  Constants().nameColorHarder = Constants().nameColorLoser = 2500;
  const std::tuple<int64_t, int64_t, Mines::Strength> cases[] = {
      {100, 100, Mines::kSimilar}, {125, 100, Mines::kSimilar}, {126, 100, Mines::kStronger},
      {75, 100, Mines::kSimilar},  {74, 100, Mines::kWeaker},   {INT64_MAX, 0, Mines::kStronger}};
  for (const auto& [opponent, own, strength] : cases)
    EXPECT_EQ(Mines::CompareStrength(opponent, own), strength) << opponent;
}

TEST_F(MinesTest, TheOwnLogAndTheOthersArePublishedApart) {
  for (const int32_t type : {0, 1, 2}) {
    Receive<GC_Mine_MyLog_Msg>([=](auto& answer) { answer.type = type; });
    EXPECT_EQ(WasPublished(EmDataType::GrabMyMail), type == 1);
    EXPECT_EQ(WasPublished(EmDataType::GrabOtherMail), type != 1);
  }
}

}  // namespace
}  // namespace game

/*
 * Checks when a slot machine event counts as over and how the cost of a draw is booked. The
 * fixture loads a small VIP table, and Event plays a server answer that carries a status, a count
 * of draws and a deadline five seconds ahead.
 */
#include "data/betting/betting_logic.h"
#include "enums/functions.h"
#include "support/arenas_test.h"

namespace game {
namespace {

using testing::ElementsAre;

// The two events of the slot machine.
constexpr auto kMammon = static_cast<int32_t>(EmFunctionID::Betting);
constexpr auto kDiamondClone = static_cast<int32_t>(EmFunctionID::DiamondClone);

struct BettingTest : ArenasTest {
  BettingTest() { Tables({{"VipPrivilegeTemplateVO", "ID,vipLv,mammon\n1,0,2\n2,1,2\n3,2,4\n"}}); }
  template <class Answer>
  void Event(int32_t status, int32_t draws) {
    Receive<Answer>([=](Answer& event) {
      event.status = status;
      event.surpluscount = draws;
      event.surplustime = Deadline::In(5000);
    });
  }
};

TEST_F(BettingTest, TheButtonShowsForTheRunningEventWhileDrawsCanBeHad) {
  Event<GC_Get_DiamondClonInfo_Msg>(1, 0);
  Event<GC_Get_MammonInfo_Msg>(0, 3);
  EXPECT_TRUE(BettingLogic::IsBettingOver(kMammon));
  EXPECT_FALSE(BettingLogic::IsBettingOver(kDiamondClone));
  // No draws are left in this event, and level 2 is the last row of the table, so no higher level
  // remains that could grant more.
  RoleDataCenter::Info().vipLv = 2;
  EXPECT_TRUE(BettingLogic::IsBettingOver(kDiamondClone));

  Event<GC_Get_MammonInfo_Msg>(1, 3);
  EXPECT_FALSE(BettingLogic::IsBettingOver(kMammon));
  Pass(5000);
  EXPECT_TRUE(BettingLogic::IsBettingOver(kMammon));
}

TEST_F(BettingTest, ARefusedDrawGivesItsCostBack) {
  auto& diamonds = RoleDataCenter::Resources().diamond = 100;
  Event<GC_Get_DiamondClonInfo_Msg>(1, 3);
  BettingLogic::Draw(30);
  // The first draw is still unanswered, so this one neither sends a request nor costs anything:
  // 100 - 30 = 70.
  BettingLogic::Draw(30);
  EXPECT_THAT(requests.Take(), ElementsAre("CG_DiamondClon_Betting"));
  EXPECT_EQ(diamonds, 70);
  RefuseLastRequest();
  EXPECT_EQ(diamonds, 100);

  BettingLogic::Draw(30);
  // The server's own figure replaces the advance deduction. Adding the 30 back after it would show
  // 100, which the server never reported.
  Receive<GC_Update_RoleRes_Msg>([](auto& answer) { answer.roleResBean->diamond = 70; });
  RefuseLastRequest();
  EXPECT_EQ(RoleDataCenter::Resources().diamond, 70) << "the server has not taken the cost";
}

}  // namespace
}  // namespace game

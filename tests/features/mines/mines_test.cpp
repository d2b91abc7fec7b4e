#include "data/role/role_data_center.h"
#include "features/mines/mine_rules.h"
#include "panels/MineralClearCDPanel.h"
#include "panels/MineralInfoPanel.h"
#include "panels/MineralPanel.h"
#include "support/duel_test.h"

namespace game::mines {
namespace {

using namespace testing;
using Mines = MineralDataCenter;

class MinesTest : public DuelTest {
 protected:
  MinesTest() : DuelTest("veteran") { Open(UIPanelDefine::MineralPanel); }

  // Opens the first mine of the page that somebody holds, or that nobody does.
  void OpenMine(bool held) {
    const auto& mines = *Mines::State().mapData->MineralList;
    const auto mine = std::ranges::find(mines, held, [](const auto& one) { return IsHeld(*one); });
    ASSERT_NE(mine, mines.end());
    Tap(Join("ground/", mine - mines.begin()));
  }
  static bool HoldsMine() { return IsOwn(Mines::State().myMineral->mainMineralMaster); }
};

TEST_F(MinesTest, AFreeMineIsTakenAndTheNextOneHasToWait) {
  OpenMine(false);
  Tap("seize");
  EXPECT_TRUE(HoldsMine());
  Close(UIPanelDefine::MineralInfoPanel);
  OpenMine(true);
  Tap("seize");
  ASSERT_TRUE(IsOpen(UIPanelDefine::MineralClearCDPanel));
  const int32_t gems = RoleDataCenter::Resources().diamond;
  Tap("sure");
  EXPECT_EQ(RoleDataCenter::Resources().diamond, gems - 20);
  EXPECT_FALSE(IsOpen(UIPanelDefine::MineralClearCDPanel));
  FightWithTeam();
  ASSERT_TRUE(IsOpen(UIPanelDefine::MineralPanel));
  SignInAgain();
  Open(UIPanelDefine::MineralPanel);
  EXPECT_TRUE(HoldsMine());
}

TEST(MineRulesTest, AMonthOfTheMinesIsAnHour) {
  constexpr int64_t kHour = 3'600'000;
  const std::tuple<int64_t, int64_t, int64_t> cases[] = {{1, 0, 1}, {12, 1, 12}, {24, 2, 12}, {25, 2, 1}};
  for (const auto& [hours, year, month] : cases) {
    EXPECT_EQ(DateOf(hours * kHour + 5), (WorldDate{year, month})) << hours;
  }
}

}  // namespace
}  // namespace game::mines

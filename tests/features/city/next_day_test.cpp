#include "data/role/role_data_center.h"
#include "panels/FirstChargePanel.h"
#include "shell/game_state.h"
#include "support/game_test.h"
#include "support/noon.h"

namespace game::city {
namespace {

class NextDayTest : public GameTest {
 protected:
  void ComeBackToTheCityAfter(int hours) {
    ComeBackAfter(hours);
    GameStateManager::Instance().Start(SceneStart::City);
    Settle();
  }
};

TEST_F(NextDayTest, ANightAwayFillsTheCampAndOneTapCollectsIt) {
  constexpr std::string_view kBubble = "mill/hangUpBubble", kDot = "mill/GUAJI_COPY/dot";
  ComeBackToTheCityAfter(13);
  EXPECT_TRUE(IsShown(kDot));
  const int64_t gold = RoleDataCenter::Resources().gold;
  Tap(kBubble);
  EXPECT_GT(RoleDataCenter::Resources().gold, gold);

  for (const auto& [hours, is_lit, is_full] :
       {std::tuple(1, false, false), {2, true, false}, {13, true, true}}) {
    ComeBackToTheCityAfter(hours);
    EXPECT_EQ(IsShown(kDot), is_lit) << hours;
    EXPECT_EQ(IsShown(kBubble), is_full) << hours;
  }
}

}  // namespace
}  // namespace game::city

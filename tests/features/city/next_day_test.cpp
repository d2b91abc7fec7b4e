/*
 * Checks what the camp shows after time away and what a tap on its bubble does, when the server
 * refuses and when it answers as usual. Each return starts the city again before looking.
 */
#include "data/role/role_data_center.h"
#include "panels/FirstChargePanel.h"
#include "shell/game_state.h"
#include "support/game_test.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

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
  Serve(Serving::Refusing);
  Tap(kBubble);
  EXPECT_TRUE(IsShown(kDot));
  Serve(Serving::Usual);
  Tap(kBubble);
  EXPECT_GT(RoleDataCenter::Resources().gold, gold);
  EXPECT_FALSE(IsShown(kDot));
  EXPECT_FALSE(IsShown(kBubble));

  // Nothing is collected between rows, so they run from few hours to many: at 1 neither sign
  // shows, at 2 the dot alone, at 13 both.
  for (const auto& [hours, is_lit, is_full] :
       {std::tuple(1, false, false), {2, true, false}, {13, true, true}}) {
    ComeBackToTheCityAfter(hours);
    EXPECT_EQ(IsShown(kDot), is_lit) << hours;
    EXPECT_EQ(IsShown(kBubble), is_full) << hours;
  }
}

TEST_F(NextDayTest, ACampWithoutATeamOffersNothing) {
  GameStateManager::Instance().Start(SceneStart::City);
  Settle();
  Answer("GC_On_Hook_Info", R"({"waveId": 0})");
  // The cast keeps the fraction: an idleTime of 2500 gives 3.5, where whole division would give 3.
  Pass(static_cast<double>(StaticDataCenter::GetConstVO()->idleTime) / 1000 + 1);
  EXPECT_FALSE(IsShown("mill/hangUpBubble"));
}

}  // namespace
}  // namespace game::city

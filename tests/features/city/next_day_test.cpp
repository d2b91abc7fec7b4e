#include "core/deadline.h"
#include "data/role/role_data_center.h"
#include "panels/FirstChargePanel.h"
#include "shell/format_time.h"
#include "shell/game_state.h"
#include "support/game_test.h"

namespace game::city {
namespace {

class NextDayTest : public GameTest {
 protected:
  void ComeBackToTheCityAfter(int hours) {
    ComeBackAfter(hours);
    GameStateManager::Instance().StartCityScene();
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

TEST_F(NextDayTest, AnOfferThatWasSeenIsToldOfAgainOnTheNextDay) {
  constexpr std::string_view kDot = "firstPurchase/FirstRechargeCanGet/dot";
  // Tomorrow at noon, so that an hour later is the same day.
  const LocalTime now = ServerDateTime(ServerNow());
  const auto noon = std::chrono::floor<std::chrono::days>(now) + std::chrono::hours(36);
  ComeBackToTheCityAfter(static_cast<int>(std::chrono::ceil<std::chrono::hours>(noon - now).count()));
  EXPECT_TRUE(IsShown(kDot));
  Tap("firstPurchase");
  Close(panels::FirstChargePanel);
  EXPECT_FALSE(IsShown(kDot));
  ComeBackToTheCityAfter(1);
  EXPECT_FALSE(IsShown(kDot));
  ComeBackToTheCityAfter(24);
  EXPECT_TRUE(IsShown(kDot));
}

}  // namespace
}  // namespace game::city

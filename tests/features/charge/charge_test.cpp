#include "data/role/role_data_center.h"
#include "panels/RechrgeResultPanel.h"
#include "panels/VanTorPanel.h"
#include "shell/download_manager.h"
#include "support/game_test.h"

namespace game {
namespace {

using testing::Contains;
using testing::HasSubstr;

class ChargeTest : public GameTest {};

TEST_F(ChargeTest, ADirectChargeRaisesTheDiamonds) {
  const int32_t before = RoleDataCenter::Resources().diamond;
  Open(UIPanelDefine::VanTorPanel);
  EXPECT_THAT(Texts(), Contains("$9.99"));
  Tap("buy");
  EXPECT_THAT(Sent(), Contains("CG_Charge_Direct chargeId=4"));
  EXPECT_EQ(RoleDataCenter::Resources().diamond, before + 680);
  SignInAgain();
  EXPECT_EQ(RoleDataCenter::Resources().diamond, before + 680);
}

// Of an edition that leaves it to the player to say so.
TEST_F(ChargeTest, AnOrderThatThePlayerHasPaidIsDeliveredOnce) {
  const int32_t before = RoleDataCenter::Resources().diamond;
  DownloadManager::Instance().directlyRecharge = false;
  Open(UIPanelDefine::VanTorPanel);
  Tap("buy");
  Tap("OKBtn");  // the plain edition has no store
  for (int time = 0; time < 2; ++time) {
    Open(UIPanelDefine::RechrgeResultPanel);
    Tap("paid");
    Pass(1);
  }
  EXPECT_EQ(RoleDataCenter::Resources().diamond, before + 680);
}

}  // namespace
}  // namespace game

#include "framework/prefs/player_prefer_entries.h"

#include <gmock/gmock.h>

#include <limits>

#include "engine/app_events.h"
#include "engine/preferences.h"
#include "support/temp_folder.h"

namespace game {
namespace {

using Entries = PlayerPreferEntries;

class PreferTest : public testing::Test {
 protected:
  TempFolder folder;
  AppEvents events;
  Preferences store{folder.Path(), events};
  PreferRole role;
};

TEST_F(PreferTest, KeepsEachRolesEntriesUnderItsOwnKeys) {
  role.Set(7, 901);  // its server and its key, which stand in most names of entries
  Entries::MineralHelp.Set(1);
  Entries::ScanWave.Set(12, true);
  Entries::NewReachRedPoint.Set(492, 5);
  Entries::BattleGameSpeed.Set("PVE", 1.5f);
  Entries::ApplyFriendTextID.Set(int64_t{33}, 4);
  Entries::AgreeUserPortocal.Set(1);
  EXPECT_EQ(store.GetInt("MineralHelp7901"), 1);
  EXPECT_EQ(store.GetInt("ScanWave790112"), 1);
  EXPECT_EQ(store.GetInt("NewReachRedPoint4927901"), 5);
  EXPECT_EQ(store.GetFloat("BattleSpeedPVE7901"), 1.5f);
  EXPECT_EQ(store.GetInt("ApplyFriendTextID733"), 4);
  EXPECT_EQ(store.GetInt("NURVO_CHINA_QVNS_USER_PROTOCAL"), 1);
  EXPECT_EQ(Entries::hasEnteredClub.Key(), "HasEnteredClub7901");

  role.Set(7, 902);
  EXPECT_EQ(Entries::MineralHelp.Get(), 0);
  EXPECT_FALSE(Entries::ScanWave.Get(12));
  EXPECT_EQ(Entries::ApplyFriendTextID.Get(int64_t{33}), 4);
  EXPECT_EQ(Entries::AgreeUserPortocal.Get(), 1);
  Entries::ApplyFriendTextID.Delete(int64_t{33});
  EXPECT_EQ(Entries::ApplyFriendTextID.Get(int64_t{33}), 0);
}

TEST_F(PreferTest, WithoutARoleThereAreOnlyDefaults) {
  Entries::MineralHelp.Set(1);
  Entries::SetString("GMGIFTPOP", "x");
  EXPECT_EQ(Entries::MineralHelp.Get(), 0);
  EXPECT_EQ(Entries::NewbieUpThreeDaysNoPop.Get(), "0");
  role.Set(1, 2);
  EXPECT_EQ(Entries::GetString("GMGIFTPOP", "none"), "none");
}

TEST_F(PreferTest, BooleansAndTimesStandOddValues) {
  role.Set(1, 2);
  EXPECT_TRUE(Entries::GetBool("x", true));
  Entries::SetInt("x", -1);
  EXPECT_TRUE(Entries::GetBool("x", true));
  Entries::SetInt("x", 2);
  EXPECT_FALSE(Entries::GetBool("x", true));

  EXPECT_EQ(Entries::OnlineRewardTimeLeft.Get(), -1);
  Entries::setOnlineRewardTimeLeft(5);
  EXPECT_EQ(Entries::OnlineRewardTimeLeft.Get(), 5000);
  Entries::setOnlineRewardTimeLeft(3000000);
  EXPECT_EQ(Entries::OnlineRewardTimeLeft.Get(), std::numeric_limits<int32_t>::max());
}

}  // namespace
}  // namespace game

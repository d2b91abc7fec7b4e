/*
 * Checks the world boss: its red dot is lit only while it is awake, fights are left and the rest
 * between fights is over, and the store asks the server again when the boss is due to come or go.
 * Tests send an update with deadlines counted from now, let time pass and look at the dot or the
 * recorded requests.
 */
#include "core/durations.h"
#include "data/world_boss/world_boss_data_center.h"
#include "enums/red_points.h"
#include "support/mode_test.h"

namespace game {
namespace {

using WorldBossTest = ModeTest;

TEST_F(WorldBossTest, TheWorldBossLightsItsDot) {
  struct Case {
    int32_t awake, fights;
    int64_t rest;
  };
  // The dark cases each break one condition. A lit case stands at both ends, so the dot has to go
  // out and come back.
  for (const auto& [awake, fights, rest] : {Case{1, 2, 0}, {1, 0, 0}, {0, 2, 0}, {1, 2, kHour}, {1, 2, 0}}) {
    Receive<GC_WorldBoss_Update_Msg>([&](auto& msg) {
      msg.type = awake;
      msg.canFightTimes = fights;
      msg.canFightCd = Deadline::In(rest);
    });
    EXPECT_EQ(IsDotLit(EmRedPointType::WorldBossCanFight), awake && fights > 0 && rest == 0)
        << awake << fights << rest;
  }
  // This message brings the count alone; the boss is still awake from the last case above.
  for (const int32_t fights : {1, 0}) {
    Receive<GC_WorldBoss_FightTimes_Msg>([&](auto& msg) { msg.canFightTimes = fights; });
    EXPECT_EQ(IsDotLit(EmRedPointType::WorldBossCanFight), fights > 0);
  }
}

TEST_F(WorldBossTest, TheStoreAsksWhenTheBossComesAndGoes) {
  // First the coming is due at 6000, then the going. The waits stop at 5500 and 6500, on either
  // side of it.
  for (const auto& [refresh, end] : {std::pair(6000, 60'000), {0, 6000}}) {
    Receive<GC_WorldBoss_Update_Msg>([&](auto& msg) {
      msg.worldBossRefreshTime = Deadline::In(refresh);
      msg.worldBossActivityEndTime = Deadline::In(end);
    });
    // Takes away whatever the update itself has asked for.
    requests.Take();
    Pass(5500);
    EXPECT_THAT(requests.Take(), testing::IsEmpty());
    Pass(1000);
    EXPECT_THAT(requests.Take(), testing::ElementsAre("CG_WorldBoss_Operate"));
  }
  // Its times are zero, so no timer may be left from the round before.
  Receive<GC_WorldBoss_Update_Msg>();
  Pass(10'000);
  EXPECT_THAT(requests.Take(), testing::IsEmpty()) << "while none is announced";
}

TEST_F(WorldBossTest, ItsDotEndsWithTheLogin) {
  Receive<GC_WorldBoss_Update_Msg>([](auto& msg) { msg.type = msg.canFightTimes = 1; });
  EXPECT_TRUE(IsDotLit(EmRedPointType::WorldBossCanFight));
  LogOut();
  EXPECT_FALSE(IsDotLit(EmRedPointType::WorldBossCanFight));
}

}  // namespace
}  // namespace game

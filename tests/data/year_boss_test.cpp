/*
 * Checks the year boss: its hours in the server's time zone, its falling life, the number of
 * fights left, the daily question about costs and the lines it speaks. Tests set the server's
 * clock or load tables, send the boss data and then ask the static store. The boss data has to
 * come first, since a purchase before it is ignored.
 */
#include "data/system/server_day.h"
#include "data/year_boss/hit_plannner_data_center.h"
#include "support/events_test.h"

namespace game {
namespace {

using testing::UnorderedElementsAre;

using YearBossTest = EventsTest;

TEST_F(YearBossTest, TheYearBossKeepsTheServersHours) {
  using Boss = HitPlannnerDataCenter;
  constexpr int64_t kHour = 3'600'000;
  Receive<GC_Buy_Fight_Boss_Msg>([](auto& answer) { answer.buNum = 9; });
  EXPECT_EQ(Boss::GetCanFightCount(), 0);
  SetServerZoneMinutes(8 * 60);
  SetServerNow(25 * kHour);  // 09:00 there
  // The hours are those of the server's zone, so the boss begins an hour from now.
  Receive<GC_Show_Year_World_Boss_Data_Msg>([](auto& answer) {
    answer.beginHour = 10;
    answer.endHour = 12;
    answer.nowTime = ServerNow();
  });
  EXPECT_EQ(Boss::GetCanFightCount(), 3);
  // The waits add up to 09:00, 10:10, 11:10 and 12:10. Life is full before the start and stays at
  // its last value after the end, while the countdown does not move.
  for (const auto& [wait, life] :
       {std::pair(int64_t{0}, 1.f), {kHour + 600'000, 0.9f}, {kHour, 0.751f}, {kHour, 0.75f}}) {
    Pass(wait);
    EXPECT_NEAR(Boss::GetCurBossHp(1), life, 1e-5);
    EXPECT_EQ(Boss::GetCountDownMilliseconds(false), 3 * kHour);
  }
  // Three fights and two bought make five; six fought would give -1, which is shown as 0.
  Receive<GC_Buy_Fight_Boss_Msg>([](auto& answer) {
    answer.buNum = 2;
    answer.fightNum = 6;
  });
  EXPECT_EQ(Boss::GetCanFightCount(), 0);

  // The stored day silences the question for that day only.
  preferences.SetString("hitPlannnerBuyFightNoticPrefs", Format("{0:yyyyMMdd}", LocalTime(ServerDay())));
  EXPECT_FALSE(Boss::AsksBeforeFightCost());
  Pass(24 * kHour);
  EXPECT_TRUE(Boss::AsksBeforeFightCost());
}

TEST_F(YearBossTest, TauntsGoRoundEvenWithALineWithoutWeight) {
  using Boss = HitPlannnerDataCenter;
  // Library 4 has two lines with very unequal weights and one with none; library 5 has only a line
  // with none.
  LoadTables({{"anniversaryBossTemplateVO", "ID,speakLibraryID\n1,1\n"},
              {"anniversarSpeakdeployTemplateVO", "ID,speakLibrary1,speakLibrary2\n1,4,5\n"},
              {"anniversarySpeakTemplateVO",
               "ID,speakLibrary,speakID,chance\n1,4,a,90\n2,4,mute,0\n3,4,b,1\n4,5,mute,0\n"}});
  Receive<GC_Show_Year_World_Boss_Data_Msg>([](auto& answer) { answer.bossId = 1; });
  Boss::InitSpeakData();
  const auto taunt = [] { return Boss::GetPopTip(EmHitPlannnerPopType::TAKEDAMAGE); };
  // Despite 90 to 1, each pair has both lines: one is not repeated until the other has been
  // spoken.
  for (int round = 0; round < 3; ++round)
    EXPECT_THAT((Texts{taunt(), taunt()}), UnorderedElementsAre("a", "b"));
  EXPECT_EQ(Boss::GetPopTip(EmHitPlannnerPopType::DODGE), "");
}

}  // namespace
}  // namespace game

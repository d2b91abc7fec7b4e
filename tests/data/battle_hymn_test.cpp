/*
 * Plays through the levels of the hymn and its on-hook rooms by sending the server's messages and
 * reading the state they leave. Reaching a level decides which chapters are listed and which rooms
 * are open; room messages then carry deadlines that Pass moves towards. The order of steps
 * matters: a deadline counts from the moment its message is made, and a test of rooms that depends
 * on progress calls Reach first.
 */
#include "tables/rows/battle_hymn.h"
#include "data/battle_hymn/lost_battle_hymn_data_center.h"
#include "data/battle_hymn/on_hook_rooms.h"
#include "data/pvp/fight.h"
#include "enums/battle.h"
#include "enums/red_points.h"
#include "support/mode_test.h"

namespace game {
namespace {

using testing::ElementsAre;

struct HymnTest : ModeTest {
  using Hymn = LostBattleHymnDataCenter;
  using Rooms = VuvazavOnHookDataCenter;

  HymnTest() {
    // Levels 1 and 2 form the first chapter, 3 and 4 the second, and -1 marks the end. Rooms 1 to
    // 4 belong to the first two levels, 5 and 6 to the later ones. Only days 1 and 7 have a bonus.
    Tables({{"elegyPassagesTemplateVO", "ID\n1\n2\n"},
            {"elegyOutpostTemplateVO",
             "ID,passagesID,nextOutpost,houseNum\n1,1,2,0\n2,1,3,1\n3,2,4,3\n4,2,-1,3\n"},
            {"elegyAutoHouseTemplateVO", "ID,outpostID,houseName\n1,1,Mill\n2,1,\n3,2,\n4,2,\n5,3,\n6,4,\n"},
            {"elegyAutoWeekTemplateVO", "ID,mainSpeedUp\n1,500\n7,1250\n"}});
  }

  void Reach(int32_t level) {
    Receive<GC_Request_Elegy_Msg>([&](auto& msg) { msg.nowPassId = level; });
  }
  // The level's reward waits at state 1, and has been taken at 2.
  void Win(int32_t level, int32_t next, int32_t state = 1) {
    Receive<GC_Update_Elegy_Msg>([&](auto& msg) {
      msg.nowPassId = next;
      msg.elegyHistoryBean->passId = level;
      msg.elegyHistoryBean->state = state;
    });
  }
  // One sign for each level of the listed chapters: + for won, * for the one to fight next and .
  // for one still closed. The state is used as an index into the three signs, so it must stay
  // within 0 to 2.
  static std::string Progress() {
    std::string marks;
    for (const auto& chapter : Hymn::State().AllChapterData) {
      for (const auto& level : chapter->levelList) marks += "+*."[static_cast<size_t>(level->state)];
    }
    return marks;
  }
};

TEST_F(HymnTest, WinsOpenChaptersAndTheLastLevelEndsWithItsOwnRecord) {
  Reach(2);
  // The second chapter is not listed yet; winning level 2 adds its two levels.
  EXPECT_EQ(Progress(), "+*");
  Win(2, 3);
  EXPECT_EQ(Progress(), "++*.");
  EXPECT_TRUE(Hymn::State().OpenNewChapter);
  EXPECT_TRUE(Hymn::ChapterDataHaveReward(*Hymn::GetChapterDataByChapterID(1)));
  // Level 4 lies in the chapter that is already open, so the flag for a new chapter falls. State 2
  // says that the reward was taken.
  Win(2, 4, 2);
  EXPECT_FALSE(Hymn::State().OpenNewChapter);
  EXPECT_FALSE(Hymn::ChapterDataHaveReward(*Hymn::GetChapterDataByChapterID(1)));
  EXPECT_FALSE(Hymn::AreAllWon());
  // No level follows, so the current level stays 4 as it was before. Only the record of level 4
  // itself tells that it is won.
  Win(4, 4);
  EXPECT_EQ(Progress(), "++++");
  EXPECT_TRUE(Hymn::AreAllWon());
  EXPECT_EQ(Hymn::GetLevelDataByLevelID(4)->levelRewardData->passId, 4);
}

TEST_F(HymnTest, ARefusedFightLeavesNoMarkForTheNextOne) {
  // The fight is marked before the server answers, so a refusal has to clear both the type and the
  // level.
  Hymn::Fight(2);
  EXPECT_EQ(CurrentFight().type, BattleType::LOSTBATTLEHYMN);
  EXPECT_EQ(Hymn::State().foughtLevel, 2);
  RefuseLastRequest();
  EXPECT_EQ(CurrentFight().type, BattleType::NONE);
  EXPECT_EQ(Hymn::State().foughtLevel, 0);
}

TEST_F(HymnTest, BusyRoomsComeFirstThenTheNewestThenTheNearest) {
  Localization::Install("elegyAutoTipsClient9 = to the {0}\n");
  const auto order = [] {
    std::vector<int32_t> ids;
    for (const auto& room : Rooms::SortAllRoom()) ids.push_back(room->roomTemplateData->ID);
    return ids;
  };
  Reach(3);
  // Level 3 is still to be won, so the rooms of levels 1 and 2 are open and the last of them is 4.
  // Room 2 comes without an end time and is done at once.
  Receive<GC_Elegy_Auto_Init_Msg>([](auto& msg) { Add(msg.elegyAutoBeanList).houseId = 2; });
  EXPECT_EQ(Rooms::State().CurrentOpenRoomID, 4);
  EXPECT_EQ(Rooms::GetRoomDataByID(2)->State(), RoomState::Done);
  Receive<GC_Elegy_Auto_Start_Msg>([&](auto& msg) {
    msg.elegyAutoBean->houseId = 1;
    msg.elegyAutoBean->startTime = 50;
    msg.elegyAutoBean->cdTime = Deadline::In(50);
  });
  // Busy rooms 2 and 1 lead, then the free ones from the newest, 4 and 3, then the closed ones
  // from the nearest, 5 and 6.
  EXPECT_THAT(order(), ElementsAre(2, 1, 4, 3, 5, 6));
  // The count is limited by houseNum of the current level and not by the open rooms: 3 less the 2
  // busy ones. Emptying room 2 makes it 2.
  EXPECT_EQ(Rooms::CountFreeRooms(), 1);

  Receive<GC_Elegy_Auto_Receieve_Reward_Msg>([](auto& msg) { msg.type = msg.houseId = 2; });
  EXPECT_THAT(order(), ElementsAre(1, 4, 3, 2, 5, 6));
  EXPECT_EQ(Rooms::CountFreeRooms(), 2);
  EXPECT_THAT(messages.Take(), ElementsAre("tip to the Mill"));
}

TEST_F(HymnTest, ABusyRoomIsReadyOnceItsTimeHasPassed) {
  Receive<GC_Elegy_Auto_Init_Msg>([](auto& msg) {
    ElegyAutoBean& busy = Add(msg.elegyAutoBeanList);
    busy.houseId = 1;
    busy.cdTime = Deadline::In(5000);
  });
  Pass(2000);
  // Building the rooms again must not restart the time: of 5000 milliseconds, 2000 have passed and
  // 3000 remain.
  Rooms::BuildAllRooms();
  const auto room = Rooms::GetRoomDataByID(1);
  EXPECT_EQ(room->State(), RoomState::Working);
  EXPECT_EQ(room->End().Left(), 3000);
  // The room fetched earlier turns to done without another message or rebuild, since its state
  // follows the clock.
  Pass(3000);
  EXPECT_EQ(room->State(), RoomState::Done);
}

TEST_F(HymnTest, TodaysBonusIsThatOfTheGamesDay) {
  Localization::Install("elegyAutoTips3 = weekday {0}\nelegyAutoTips4 = weekend {0}\n");
  // Five hours into Monday the day's row is 1, and its 500 is shown as 5. One hour less falls into
  // the day before, row 7, where 1250 gives 12.5.
  SetServerNow(kMonday + 5 * kHour);
  EXPECT_EQ(Rooms::DescribeTodaysBonus(), "weekday 5");
  SetServerZoneMinutes(-60);  // where it is still Sunday
  EXPECT_EQ(Rooms::DescribeTodaysBonus(), "weekend 12.5");
  // Two days later the day has no row, and the bonus is 0.
  SetServerNow(kMonday + 54 * kHour);
  EXPECT_EQ(Rooms::DescribeTodaysBonus(), "0");
}

TEST_F(HymnTest, AReadyRoomLightsItsDot) {
  Receive<GC_Elegy_Auto_Red_Cd_Msg>([](auto& msg) { msg.cdTime = Deadline::In(2000); });
  Pass(1500);
  EXPECT_FALSE(IsDotLit(EmRedPointType::VuvazavOnHook));
  Pass(1000);
  EXPECT_TRUE(IsDotLit(EmRedPointType::VuvazavOnHook));
}

TEST_F(HymnTest, ARoomWhoseHeroesWereCalledBackLightsNone) {
  Receive<GC_Elegy_Auto_Red_Cd_Msg>([](auto& msg) { msg.cdTime = Deadline::In(2000); });
  // This message has no end time and must cancel the timer of the first, which would otherwise
  // light the dot after 2000 milliseconds.
  Receive<GC_Elegy_Auto_Red_Cd_Msg>();
  Pass(3000);
  EXPECT_FALSE(IsDotLit(EmRedPointType::VuvazavOnHook));
}

TEST_F(HymnTest, NoTimerReachesTheNextRole) {
  Receive<GC_Elegy_Auto_Red_Cd_Msg>([](auto& msg) { msg.cdTime = Deadline::In(1000); });
  // The timer is still running at the logout. If it survived, it would light the dot for role 2
  // after half of the time passed below.
  LogOut();
  LoadRole(2);
  Pass(2000);
  EXPECT_FALSE(IsDotLit(EmRedPointType::VuvazavOnHook));
}

}  // namespace
}  // namespace game

/*
 * Tests the battle hymn and its rooms, the thief hunt, the world boss, the tavern and the treasure
 * modes with tables of a few rows and hand-made server answers. A helper in the fixture sends the
 * usual answer, another often condenses the resulting state into a short string or list, and the
 * test compares that. Many cases are about time: a Deadline is sent, Pass moves the clock, and red
 * dots have to follow without another answer. State stays between messages, so their order
 * matters, and the last test checks that a log out clears it.
 */
#include <set>

#include "data/battle_hymn/lost_battle_hymn_data_center.h"
#include "data/battle_hymn/on_hook_rooms.h"
#include "data/mystery_land/mystery_land_data_center.h"
#include "data/pvp/fight.h"
#include "data/role/role_screens.h"
#include "data/tavern/tavern_quest_data_center.h"
#include "data/thief_hunt/wipe_out_thief_data_center.h"
#include "data/treasure_hunt/treasure_data_center.h"
#include "data/world_boss/world_boss_data_center.h"
#include "shell/game_state.h"
#include "shell/screen_slot.h"
#include "support/mode_test.h"
#include "tables/rows/lost_battle_hymn.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct HymnTest : ModeTest {
  using Hymn = LostBattleHymnDataCenter;
  using Rooms = VuvazavOnHookDataCenter;

  HymnTest() {
    Tables({{"elegyPassagesTemplateVO", "ID\n1\n2\n"},
            {"elegyOutpostTemplateVO",
             "ID,passagesID,nextOutpost,houseNum\n1,1,2,0\n2,1,3,1\n3,2,4,3\n4,2,-1,3\n"},
            {"elegyAutoHouseTemplateVO", "ID,outpostID,houseName\n1,1,Mill\n2,1,\n3,2,\n4,2,\n5,3,\n6,4,\n"},
            {"elegyAutoWeekTemplateVO", "ID,mainSpeedUp\n1,500\n7,1250\n"}});
  }

  void Reach(int32_t level) {
    Receive<GC_Request_Elegy_Msg>([&](auto& msg) { msg.nowPassId = level; });
  }
  void Win(int32_t level, int32_t next, int32_t state = 1) {
    Receive<GC_Update_Elegy_Msg>([&](auto& msg) {
      msg.nowPassId = next;
      msg.elegyHistoryBean->passId = level;
      msg.elegyHistoryBean->state = state;
    });
  }
  // One mark per level: + for won, * for the current one, a dot for the rest. Chapters that are
  // not open yet aren't in the list and add no marks.
  static std::string Progress() {
    std::string marks;
    for (const auto& chapter : Hymn::State().AllChapterData) {
      for (const auto& level : chapter->levelList)
        marks += level->IsWinLevel ? '+' : level->IsCurrentLevel ? '*' : '.';
    }
    return marks;
  }
};

TEST_F(HymnTest, WinsOpenChaptersAndTheLastLevelEndsWithItsOwnRecord) {
  Reach(2);
  EXPECT_EQ(Progress(), "+*");
  // Level 2 is the last of chapter 1, so its win brings the two levels of chapter 2 into the list.
  Win(2, 3);
  EXPECT_EQ(Progress(), "++*.");
  EXPECT_TRUE(Hymn::State().OpenNewChapter);
  EXPECT_TRUE(Hymn::ChapterDataHaveReward(*Hymn::GetChapterDataByChapterID(1)));
  // State 2 marks the reward as taken, so the chapter has none left, and moving on to level 4
  // stays within the open chapter.
  Win(2, 4, 2);
  EXPECT_FALSE(Hymn::State().OpenNewChapter);
  EXPECT_FALSE(Hymn::ChapterDataHaveReward(*Hymn::GetChapterDataByChapterID(1)));
  EXPECT_FALSE(Hymn::State().CompleteAllLevel);
  // The last level has no successor, so the answer names level 4 as the current one as well; only
  // its own record shows that it is won.
  Win(4, 4);
  EXPECT_EQ(Progress(), "++++");
  EXPECT_TRUE(Hymn::State().CompleteAllLevel);
  EXPECT_EQ(Hymn::GetLevelDataByLevelID(4)->levelRewardData->passId, 4);
}

TEST_F(HymnTest, ARefusedFightLeavesNoMarkForTheNextOne) {
  Hymn::Fight(2);
  EXPECT_EQ(CurrentFight().type, BattleType::LOSTBATTLEHYMN);
  EXPECT_EQ(Hymn::State().CacheCurrentLevelID, 2);
  // A refusal has to undo both the prepared fight and the remembered level, or the next fight
  // would start with them.
  RefuseLastRequest();
  EXPECT_EQ(CurrentFight().type, BattleType::NONE);
  EXPECT_EQ(Hymn::State().CacheCurrentLevelID, 0);
}

TEST_F(HymnTest, BusyRoomsComeFirstThenTheNewestThenTheNearest) {
  ZururUzurezivoriz::Install("elegyAutoTipsClient9 = to the {0}\n");
  const auto order = [] {
    std::vector<int32_t> ids;
    for (const auto& room : Rooms::SortAllRoom()) ids.push_back(room->roomTemplateData->ID);
    return ids;
  };
  Reach(3);
  // Room 2 comes without an end time, so it is already finished and its reward can be taken.
  Receive<GC_Elegy_Auto_Init_Msg>([](auto& msg) { Add(msg.elegyAutoBeanList).houseId = 2; });
  // Levels 1 and 2 are won, and the rooms 1 to 4 belong to them.
  EXPECT_EQ(Rooms::State().CurrentOpenRoomID, 4);
  EXPECT_TRUE(Rooms::GetRoomDataByID(2)->CanReward);
  // The second round repeats the start of room 1 with the speed-up used. It must update the room
  // and not add another.
  for (const int32_t speed_up : {0, 1}) {
    Receive<GC_Elegy_Auto_Start_Msg>([&](auto& msg) {
      msg.elegyAutoBean->houseId = 1;
      msg.elegyAutoBean->startTime = 50;
      msg.elegyAutoBean->cdTime = Deadline::In(50);
      msg.elegyAutoBean->useItemType = speed_up;
    });
    EXPECT_EQ(Rooms::GetRoomDataByID(1)->CanSpeedUp, speed_up == 0);
  }
  // Rooms 2 and 1 are in use, 4 and 3 are open with the newest first, and 5 and 6 are locked with
  // the nearest first.
  EXPECT_THAT(order(), ElementsAre(2, 1, 4, 3, 5, 6));
  // Level 3 allows 3 rooms at a time, and 2 are in use. Once room 2 is emptied below, 2 places are
  // free.
  EXPECT_EQ(Rooms::State().CanOnHookRoomNum, 1);

  Receive<GC_Elegy_Auto_Receieve_Reward_Msg>([](auto& msg) { msg.type = msg.houseId = 2; });
  EXPECT_THAT(order(), ElementsAre(1, 4, 3, 2, 5, 6));
  EXPECT_EQ(Rooms::State().CanOnHookRoomNum, 2);
  EXPECT_THAT(messages.Take(), ElementsAre("tip to the Mill", "tip to the Mill"));
}

TEST_F(HymnTest, ABusyRoomIsReadyOnceItsTimeHasPassed) {
  Receive<GC_Elegy_Auto_Init_Msg>([](auto& msg) {
    ElegyAutoBean& busy = Add(msg.elegyAutoBeanList);
    busy.houseId = 1;
    busy.cdTime = Deadline::In(5000);
  });
  Pass(2000);
  // Fetching the rooms again must not restart the countdown: 5000 less 2000 leaves 3000.
  Rooms::GetAllRoomData();
  const auto room = Rooms::GetRoomDataByID(1);
  EXPECT_TRUE(room->IsOnHooking);
  EXPECT_EQ(room->End().Left(), 3000);
  Pass(3000);
  // The room's flags are brought up to date here, after the time has run out.
  room->RefreshData();
  EXPECT_TRUE(room->CanReward);
}

TEST_F(HymnTest, TodaysBonusFollowsTheServersWeekday) {
  ZururUzurezivoriz::Install("elegyAutoTips3 = weekday {0}\nelegyAutoTips4 = weekend {0}\n");
  float bonus = 0;
  // The table holds hundredths of a percent, so 500 reads as 5 and 1250 as 12.5.
  EXPECT_EQ(Rooms::GetTodayOutput(bonus), "weekday 5");
  // An hour less turns Monday midnight into Sunday, which uses row 7.
  SetServerZoneMinutes(-60);
  EXPECT_EQ(Rooms::GetTodayOutput(bonus), "weekend 12.5");
  // With the shifted zone this is late on Tuesday, a day without a row, so the bonus of the call
  // before has to be reset to 0.
  SetServerNow(kMonday + 48 * kHour);
  EXPECT_EQ(Rooms::GetTodayOutput(bonus), "0");
  EXPECT_EQ(bonus, 0);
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
  // An answer without a time cancels the running timer, so nothing lights after its 2000 have
  // passed.
  Receive<GC_Elegy_Auto_Red_Cd_Msg>();
  Pass(3000);
  EXPECT_FALSE(IsDotLit(EmRedPointType::VuvazavOnHook));
}

struct BossesTest : ModeTest {
  using Hunt = WipeOutThierDataCenter;

  BossesTest() {
    Tables({{"TumblingTeamTemplateVO", "id\n1\n2\n"},
            {"TumblingBossTemplateVO", "id\n1\n2\n3\n4\n"},
            {"TumblingShopTemplateVO", "ID,shopType,sort\n1,1,5\n2,2,5\n"}});
    Receive<GC_Show_Tumbling_Activity_ILR_Msg>([](auto& msg) {
      msg.teamId = 1;
      msg.bossNum = 3;
      msg.lastBossHp = 1000;
      msg.beginTime = kMonday;
      // The 1 beyond 48 hours begins a third day, which the day count relies on.
      msg.endTime = kMonday + 48 * kHour + 1;
      ActivityItemBean& pool = Add(msg.activityItemList);
      for (const int32_t id : {11, 12}) Add(pool.itemRewardList).rewardId = id;
    });
  }

  // Reports a fight against one boss and returns a mark for each of the ids 1 to 4, + for
  // eliminated. The activity has 3 bosses, so 4 checks an id beyond the last.
  std::string Eliminated(int32_t current, int64_t total_hp, int64_t damage) {
    Receive<GC_Show_Tumbling_Boss_ILR_Msg>([&](auto& msg) {
      msg.damage = damage;
      TumblingTeamData& team = Add(msg.tumblingTeamDataList);
      team.teamId = 1;
      TumblingBossData& boss = Add(team.tumblingBossDataList);
      boss.bossId = current;
      boss.totalBossHP = total_hp;
    });
    std::string marks;
    for (int32_t id = 1; id <= 4; ++id) marks += Hunt::GetBossWhetherToEliminate(id) ? '+' : '.';
    return marks;
  }
};

TEST_F(BossesTest, ABossFallsWhenTheNextIsFoughtAndTheLastByDamage) {
  EXPECT_FALSE(Hunt::GetBossWhetherToEliminate(1));
  // Damage above the boss's total does not fell boss 1, because only the last boss is judged by
  // damage.
  EXPECT_EQ(Eliminated(1, 500, 5000), "....");
  EXPECT_FALSE(Hunt::JudgeEliminateFirstBoss());
  // Fighting boss 3 means that 1 and 2 have fallen. Boss 3 itself needs damage of at least
  // lastBossHp, so 999 is too little and 1000 is enough.
  EXPECT_EQ(Eliminated(3, -1, 999), "++..");
  EXPECT_EQ(Eliminated(3, -1, 1000), "+++.");
  EXPECT_TRUE(Hunt::JudgeEliminateFirstBoss());
  // The index counts from zero, so boss 3 has the index 2.
  EXPECT_EQ(Hunt::GetTeamDataByTeamID(1)->GetCurrentBossIndex(), 2);
  EXPECT_FALSE(Hunt::GetTeamDataByTeamID(2)->GetCurrentFightBoss()) << "the server did not name this team";
}

TEST_F(BossesTest, TheHuntsTimesRunOnWhileItsScreensAreClosed) {
  Receive<GC_Tumbling_Draw_ILR_Msg>([](auto& msg) { msg.freeLuckyDrawTime = Deadline::In(5000); });
  Receive<GC_Tumbling_SettlementStatus_Msg>([](auto& msg) { msg.settlementCountDown = Deadline::In(7000); });
  Pass(5000);
  EXPECT_TRUE(Hunt::State().FreeDrawCountOfDown.Passed());
  EXPECT_EQ(Hunt::State().SettlementEndTime.Left(), 2000);
}

TEST_F(BossesTest, DaysThatHaveBegunCount) {
  EXPECT_EQ(Hunt::GetActivityTotalDay(), 3);
  EXPECT_EQ(Hunt::GetActivityCurrentDay(), 0);
  SetServerNow(kMonday + 24 * kHour);
  EXPECT_EQ(Hunt::GetActivityCurrentDay(), 1);
}

TEST_F(BossesTest, WithoutATeamOnlyTheTeamIsStored) {
  Receive<GC_Show_Tumbling_Activity_ILR_Msg>();
  EXPECT_EQ(Hunt::State().MyTeamID, 0);
  // The empty answer carries a boss number of 0, which must not overwrite the 3 from before.
  EXPECT_EQ(Hunt::State().CurrentActivityBossNum, 3);
}

TEST_F(BossesTest, APoolsChoiceCountsFromOne) {
  EXPECT_FALSE(Hunt::CanLottery());
  const auto pool = Hunt::State().AwardDataList.at(0);
  // The pool has two rewards, so "2" picks the second, 12. An empty text, 0, a letter and a number
  // past the end pick none. The valid choice comes last because CanLottery below depends on it.
  for (const auto& [choice, reward] : {std::pair("", 0), {"0", 0}, {"x", 0}, {"3", 0}, {"2", 12}}) {
    pool->itemBean->param = choice;
    EXPECT_EQ(pool->GetSelectAward() ? pool->GetSelectAward()->rewardData->rewardId : 0, reward) << choice;
  }
  EXPECT_TRUE(Hunt::CanLottery());
}

TEST_F(BossesTest, TheShopsAnswerReachesTheOffersShown) {
  Hunt::GetShopData();
  const auto offer = Hunt::GetShopDataByBossID(2).at(0);
  // The limit is the row's sort column.
  EXPECT_EQ(offer->GetLimitCount(), 5);
  Receive<GC_Tumbling_Shop_Show_ILR_Msg>([](auto& msg) {
    TumblingShopData& bought = Add(msg.tumblingShopList);
    bought.shopId = 2;
    bought.buyCount = 5;
  });
  // The offer was fetched before the answer, so the purchase has to reach this same object.
  EXPECT_TRUE(offer->IsSellOut());
}

TEST_F(BossesTest, OnlyActionsThatSucceedAskForTheBossAgain) {
  const auto& errors = Published(EmDataType::WipeOutThierErrorCode);
  for (const int32_t refusal : {-2194, -1002}) {
    Receive<GC_Tumbling_Item_ILR_Msg>([&](auto& msg) {
      msg.feedback = refusal;
      msg.itemId = 3;
    });
  }
  Receive<GC_Tumbling_Draw_ILR_Msg>([](auto& msg) { msg.feedback = -1002; });
  Frames(3);
  // Three refusals lead to one tip and one published code between them, and to no request.
  EXPECT_THAT(messages.Take(), ElementsAre("tip TumblingTips82"));
  EXPECT_THAT(errors, ElementsAre(Args{-1002}));
  EXPECT_THAT(requests.Take(), IsEmpty());

  Receive<GC_Tumbling_Item_ILR_Msg>();
  Receive<GC_Tumbling_Draw_ILR_Msg>();
  Receive<GC_Tumbling_Fight_ILR_Msg>();
  // The empty answers have the feedback 0, which counts as success, so each of the three asks for
  // the boss once.
  EXPECT_EQ(requests.Take(), Names(3, "CG_Show_Tumbling_Boss_ILR"));
}

TEST_F(BossesTest, TheWorldBossLightsItsDotAndBringsItsButtonOnce) {
  struct City : MainCityScreen {
    void RefreshTopBtn(EmFunctionID) override { ++refreshes; }
    int refreshes = 0;
  } city;
  // Being declared after city, this is destroyed before it, so the slot is not left holding a
  // screen that is gone.
  const auto open = ScreenSlot<MainCityScreen>::Fill(city);
  for (const int32_t fights : {2, 0}) {
    Receive<GC_WorldBoss_Update_Msg>([&](auto& msg) { msg.canFightTimes = fights; });
    EXPECT_EQ(IsDotLit(EmRedPointType::WorldBossCanFight), fights > 0);
  }
  // Two updates refresh the buttons once in total, while the dot follows both.
  EXPECT_EQ(city.refreshes, 1);
  for (const int32_t fights : {1, 0}) {
    Receive<GC_WorldBoss_FightTimes_Msg>([&](auto& msg) { msg.canFightTimes = fights; });
    EXPECT_EQ(IsDotLit(EmRedPointType::WorldBossCanFight), fights > 0);
  }
}

struct TavernTest : ModeTest {
  using Tavern = TavernQuestDataCenter;

  TavernTest() { Tables({{"TavernQuestTemplateVO", "ID,questStar\n1,2\n2,3\n3,3\n4,5\n"}}); }

  void Quests(std::vector<std::pair<int32_t, int32_t>> states) {
    Receive<GC_Tavern_Info_Msg>([&](auto& msg) {
      for (const auto& [id, state] : states) {
        TavernQuestBean& quest = Add(msg.TavernQuestBeanList);
        quest.id = quest.questID = id;
        quest.state = state;
      }
    });
  }
  static std::vector<int64_t> Listed(int32_t filter) {
    std::vector<int64_t> ids;
    for (const auto& quest : Tavern::GetTavernQuestData(filter)) ids.push_back(quest->id);
    return ids;
  }
};

TEST_F(TavernTest, LaterAnswersAreMergedAndFiltersKeepTheOrder) {
  // The first answer is taken as it is, so even quest 4 with its delete state is listed.
  Quests({{1, Tavern::TQS_Ready}, {4, Tavern::TQS_Delete}, {2, Tavern::TQS_Start}});
  EXPECT_THAT(Listed(Tavern::TQFT_None), ElementsAre(1, 4, 2));
  Quests({{3, Tavern::TQS_Ready}, {4, Tavern::TQS_Delete}, {1, Tavern::TQS_Complete}});
  // The second answer removes 4, changes 1 in its place and adds 3 at the end.
  EXPECT_THAT(Listed(Tavern::TQFT_None), ElementsAre(1, 2, 3));
  EXPECT_EQ(Tavern::State().newAddQuestID, 3);
  // Quest 1 has two stars but is completed, and the star filters leave completed quests out.
  EXPECT_THAT(Listed(Tavern::TQFT_Star2), IsEmpty());
  EXPECT_THAT(Listed(Tavern::TQFT_Star3), ElementsAre(2, 3));
  EXPECT_THAT(Listed(Tavern::TQFT_Completed), ElementsAre(1));
  // Quest 2 has already started and still passes this filter.
  EXPECT_THAT(Listed(Tavern::TQFT_Ready), ElementsAre(2, 3));
}

TEST_F(TavernTest, TheInvitationLightsOnceADay) {
  Quests({{1, Tavern::TQS_Ready}, {2, Tavern::TQS_Complete}});
  EXPECT_TRUE(IsDotLit(EmRedPointType::TavernQuestHasCompleted));
  EXPECT_TRUE(IsDotLit(EmRedPointType::TavernQuestCanTavern));
  ClearDot(EmRedPointType::TavernQuestCanTavern);
  Quests({{2, Tavern::TQS_Delete}});
  EXPECT_FALSE(IsDotLit(EmRedPointType::TavernQuestHasCompleted));
  // Quest 1 is still ready, but the invitation was cleared today and stays dark until another
  // day's answer.
  EXPECT_FALSE(IsDotLit(EmRedPointType::TavernQuestCanTavern));
  SetServerNow(kMonday + 48 * kHour);
  Quests({});
  EXPECT_TRUE(IsDotLit(EmRedPointType::TavernQuestCanTavern));
}

TEST_F(TavernTest, AValueOutsideItsRangeHasNoSprite) {
  EXPECT_EQ(Tavern::GetJobSp(13), "BZ_TY_aid");
  // 7 lies between valid jobs and has no sprite, so the range alone doesn't decide.
  EXPECT_EQ(Tavern::GetStarSp(100000), "herokind15");
  for (const std::string_view none : {Tavern::GetJobSp(-1), Tavern::GetJobSp(7), Tavern::GetQuestLevelStar(0),
                                      Tavern::GetQuestLevelStar(8), Tavern::GetStarSp(15000)})
    EXPECT_EQ(none, "");
}

struct TreasureTest : ModeTest {
  using Treasure = TreasureDataCenter;
  using Land = MysteryLandDataCenter;
  struct Kind {
    int32_t id, left;
    int64_t cool_down;
  };

  TreasureTest() {
    Tables({{"LotteryTemplateVO", "ID,freeType\n1,1\n2,2\n3,0\n"},
            {"luckyValueTemplateVO", "ID,luckyValuelow,luckyValueup,describe\n1,0,9000,\n2,2500,5000,warm\n"},
            {"MysteryLandPathTemplateVO", "pointID,nextPointId,eventBoxId\n1,2,\"1,2\"\n2,0,1\n"},
            {"MysteryLandEventTemplateVO", "eventId,eventType\n11,1\n12,1\n21,2\n31,3\n"}});
  }

  void Overview(std::vector<Kind> kinds) {
    Receive<GC_Show_Lottery_Msg>([&](auto& msg) {
      for (const Kind& kind : kinds) {
        LotteryInfo& info = Add(msg.lotteryList);
        info.id = kind.id;
        info.leftTimes = kind.left;
        info.freeCdTime = Deadline::In(kind.cool_down);
      }
    });
  }
  static bool IsFree() { return IsDotLit(EmRedPointType::TreasureHaveFree); }
};

TEST_F(TreasureTest, TheDotShowsADrawThatIsFreeNow) {
  const std::pair<Kind, bool> cases[] = {
      {{1, 1, 0}, true}, {{1, 0, 0}, false}, {{2, 0, 0}, true}, {{2, 5, 900}, false}, {{3, 1, 0}, false}};
  for (const auto& [kind, lit] : cases) {
    Overview({kind});
    EXPECT_EQ(IsFree(), lit) << kind.id << " " << kind.left;
  }
}

TEST_F(TreasureTest, ADrawDoesNotDelayTheDotOfAnotherKind) {
  Overview({{1, 1, 0}, {2, 0, 10000}});
  Pass(7000);
  // The draw uses up the free time of kind 1 and must leave the countdown of kind 2 alone. That
  // ends at 10000, so the dot is dark at 9500 and lit at 10500.
  Receive<GC_Lottery_Msg>([](auto& msg) { msg.id = 1; });
  Pass(2500);
  EXPECT_FALSE(IsFree());
  Pass(1000);
  EXPECT_TRUE(IsFree());
}

TEST_F(TreasureTest, LuckIsSummedWithoutAnOverviewAndDescribedByItsBand) {
  Receive<GC_Lottery_Msg>([](auto& msg) {
    for (const int32_t critical : {0, 2}) {
      LotteryLuckInfo& gain = Add(msg.lotteryLuckList);
      gain.luck = 10;
      gain.criticalStrike = critical;
    }
  });
  EXPECT_EQ(Treasure::State().totalLuckValue, 20);
  // Gains with a critical strike are counted, not their values, so the 2 counts once.
  EXPECT_EQ(Treasure::State().totalLuckCritCount, 1);
  // Luck is compared in ten-thousandths, so 0.25 and 0.5 are the two ends of the band from 2500 to
  // 5000, and both belong to it. The wider first band has no text and must not hide the second.
  for (const auto& [luck, tip] : {std::pair(0.2f, ""), {0.25f, "warm"}, {0.5f, "warm"}, {0.6f, ""}})
    EXPECT_EQ(Treasure::GetCurrentTreasureTips(luck), tip);
}

TEST_F(TreasureTest, OnlyTheOverviewAfterARefreshMovesTheSlider) {
  const auto& moves = Published(EmDataType::TREASURE_UPDATESLIDER);
  Receive<GC_Ref_Prop_Msg>();
  for (int overviews = 0; overviews < 2; ++overviews) {
    Overview({});
    // Frames run within the loop, so the first overview's publication is out before the second
    // arrives.
    Frames(3);
  }
  EXPECT_EQ(moves.size(), 1u);
}

TEST_F(TreasureTest, AJourneyEndsOnTheLastPointAndAResetStartsAnew) {
  Receive<GC_Select_Hero_Msg>([](auto& msg) { msg.heroKey = 7; });
  EXPECT_EQ(Land::State().data->heroKey, 0) << "there is no board to change yet";
  Receive<GC_Show_Treasure_Data_Msg>();
  Receive<GC_Select_Hero_Msg>([](auto& msg) { msg.heroKey = 7; });
  EXPECT_FALSE(Land::IsEnd());
  // Point 2 has 0 as its next point, which makes it the end of the path.
  Receive<GC_Play_Blocking_Msg>([](auto& msg) { msg.point = msg.dice = msg.moldeId = 2; });
  EXPECT_TRUE(Land::IsEnd());
  Receive<GC_Reset_Treasure_Msg>();
  const auto& board = *Land::State().data;
  // The reset goes back to point 1 and drops the hero and moldeId, but the dice stay at 2.
  EXPECT_EQ(std::tuple(board.point, board.heroKey, board.moldeId, board.dice), std::tuple(1, 0, 0, 2));
}

TEST_F(TreasureTest, OnlyAPointWithSeveralEventTypesHasIncidents) {
  const auto incidents = [](int32_t of, bool is_point) {
    std::set<int32_t> seen;
    // With so few possible results, a thousand draws make it practically certain that each turns
    // up.
    for (int draw = 0; draw < 1000; ++draw) seen.insert(Land::GetRandomEventId(of, is_point));
    return seen;
  };
  EXPECT_THAT(incidents(1, false), ElementsAre(11, 12));
  // Point 1 holds the types 1 and 2, so their events can come up, and so can 0 for no incident.
  // Event 31 has type 3 and stays out.
  EXPECT_THAT(incidents(1, true), ElementsAre(0, 11, 12, 21));
  EXPECT_THAT(incidents(2, true), ElementsAre(0));
}

TEST_F(TreasureTest, NoTimerOrPrizeReachesTheNextRole) {
  Overview({{2, 0, 1000}});
  Receive<GC_Elegy_Auto_Red_Cd_Msg>([](auto& msg) { msg.cdTime = Deadline::In(1000); });
  Receive<GC_Get_Luck_Prop_Id_Msg>();
  Receive<GC_WorldBoss_Update_Msg>([](auto& msg) { msg.canFightTimes = 1; });
  LogOut();
  LoadRole(2);
  // This passes both deadlines of 1000, so a timer that survived the log out would light its dot
  // for the second role.
  Pass(2000);
  for (const auto dot :
       {EmRedPointType::TreasureHaveFree, EmRedPointType::VuvazavOnHook, EmRedPointType::WorldBossCanFight})
    EXPECT_FALSE(IsDotLit(dot));
  EXPECT_THAT(Treasure::State().receiveLuckyItemList, IsEmpty());
}

}  // namespace
}  // namespace game

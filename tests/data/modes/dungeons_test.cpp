/*
 * Plays server answers into the grid map, the daily, team and highest dungeons and the elite copy,
 * and checks what their shared state makes of them. The three fixtures first install tables of a
 * few rows; ids without a row, such as 99, 404 or hero 11, test that unknown entries are skipped.
 * A test then sends messages with Receive and reads the result through the mode's static
 * functions. Published events are read only after Frames has run, and most grid map tests need
 * Board first, because a move without a run is ignored.
 */
#include "data/campaign/war_end.h"
#include "data/daily_trials/daily_instance_data_center.h"
#include "data/expedition/elite_copy_manager.h"
#include "data/formation/common_formation.h"
#include "data/labyrinth/elite_transcript_data_center.h"
#include "data/shop/shop_data_center.h"
#include "data/team_fights/team_fighting_data_center.h"
#include "data/war_highest/warhighest_data_center.h"
#include "protocol/mall.h"
#include "protocol/newguide.h"
#include "protocol/redpoint.h"
#include "protocol/war.h"
#include "shell/game_state.h"
#include "support/mode_test.h"
#include "tables/rows/clubs.h"
#include "tables/rows/competition.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct GridMapTest : ModeTest {
  using Map = EliteTranscriptDataCenter;
  using Cells = std::vector<GridIndexVector2>;
  // These are event ids, not event types. 1 and 2 have rows in the event table, 99 has none.
  static constexpr int32_t kFight = 1, kCollection = 2, kUnknown = 99;

  GridMapTest() {
    Tables({{"lampEventConfigureTemplateVO", "id,eventType\n1,1\n2,8\n"},
            {"lampConsTemplateVO", "id,collectItem\n1,\"8,5,3|8,6,1\"\n"},
            {"lampShopTemplateVO", "id,itemID,price,discount,purchaseNum\n1,1001,30,8000,3\n"}});
  }

  // One layer of these events, column by column; a negative one is done. The marker stands on the first cell.
  void Board(const std::vector<std::vector<int32_t>>& columns) {
    Receive<GC_Show_Lamp_Info_Msg>([&](auto& msg) {
      RewardData& stock = Add(msg.surplusRewardList);
      stock.rewardKind = 8;
      stock.rewardId = 5;
      stock.rewardCount = 1;
      LampLayerBean& layer = Add(msg.lampLayerList);
      for (const auto& events : columns) {
        LampLatticeColBean& column = Add(layer.latticeList);
        column.col = static_cast<int32_t>(layer.latticeList->size()) - 1;
        // Rows are sent from the last to the first, so the map has to place cells by their row
        // number and not by their order of arrival.
        for (auto row = std::ssize(events); row-- > 0;) {
          LampLatticeBean& cell = Add(column.latticeList);
          cell.col = column.col;
          cell.row = static_cast<int32_t>(row);
          cell.eventId = std::abs(events[row]);
          // The sign only carries the done flag; the id itself is sent without it, so -1 is event
          // 1, done.
          cell.eventStatus = events[row] < 0;
        }
      }
    });
  }
  static Shared<GridData> At(int32_t column, int32_t row) {
    return Map::EliteTranscriptDatas()->CellAt(0, {column, row});
  }
};

TEST_F(GridMapTest, CellsTouchTheirNeighboursInAHigherOrLowerColumn) {
  Board({{-1, 1, -1}, {1, 1, 1, 1}, {1, 1, 1}, {1, 1, 1}});
  // Neighbours depend on the heights 3, 4, 3 and 3. Towards a higher column a cell touches its own
  // row and the next, so (0, 0) reaches rows 0 and 1. Towards a lower one it touches the row
  // before and its own, as far as they exist, so (1, 0) keeps row 0 and (1, 3) row 2. Columns of
  // equal height don't touch, and the last has nothing after it.
  const std::pair<GridIndexVector2, std::optional<Cells>> cases[] = {{{0, 0}, Cells{{1, 0}, {1, 1}}},
                                                                     {{1, 0}, Cells{{2, 0}}},
                                                                     {{1, 3}, Cells{{2, 2}}},
                                                                     {{2, 1}, {}},
                                                                     {{3, 0}, {}}};
  for (const auto& [from, next] : cases) EXPECT_EQ(Map::CalculateNextMeetGrid(0, from.x, from.y), next);
  // Of the done cells (0, 0) and (0, 2) only the second adds its neighbours, since the marker
  // stands on the first.
  EXPECT_EQ(Map::State().unLockPathDic[0], (Cells{{1, 2}, {1, 3}})) << "not from the marker's own cell";
  EXPECT_TRUE(Map::isCurGridNextGrid(*At(1, 1)));
  EXPECT_FALSE(Map::isCurGridNextGrid(*At(1, 2)));
  // Cell (0, 1) isn't done, yet it counts as passed, because the marker stands elsewhere in its
  // column.
  EXPECT_TRUE(Map::IsHascome(*At(0, 1)));
  EXPECT_FALSE(Map::IsHascome(*At(0, 0)));
  EXPECT_TRUE(Map::IsLastOneGrid(*At(3, 2)));
  EXPECT_FALSE(Map::IsLastOneGrid(*At(2, 2)));
}

TEST_F(GridMapTest, ACellWithoutAnEventRowShiftsNoOther) {
  Board({{kFight, kFight}, {kUnknown, kCollection, kFight}});
  // The unknown cell still takes up row 0, so column 1 keeps its height of 3 and the fight keeps
  // row 2.
  EXPECT_EQ(Map::CalculateNextMeetGrid(0, 0, 1), (Cells{{1, 1}, {1, 2}}));
  EXPECT_TRUE(Map::IsLastGridForLayer(*At(1, 2)));

  const auto& stock = *Map::EliteTranscriptDatas()->allLayerDatas->surplusRewardList;
  // The stock holds 1 of the 3 needed of item 5. The 2 found below complete it, and that is enough
  // although item 6 is still missing.
  EXPECT_FALSE(Map::IsCanCollectReward(stock));
  Receive<GC_Finish_Lattice_Info_Msg>([](auto& msg) {
    msg.eventStatus = msg.posInfo->col = msg.posInfo->row = 1;
    RewardData& found = Add(msg.lampTypeInfo->rewardDataList);
    found.rewardId = 5;
    found.rewardCount = 2;
  });
  EXPECT_EQ(At(1, 1)->status, 1);
  EXPECT_EQ(At(1, 2)->status, 0);
  EXPECT_TRUE(Map::IsCanCollectReward(stock));
}

TEST_F(GridMapTest, AMoveTellsWhetherTheLayerOrNothingChanged) {
  const auto& moves = Published(EmDataType::EliteTranscriptMoveUpdate);
  const auto move = [&](int32_t layer, int32_t column) {
    Receive<GC_Goto_Next_Lattice_Msg>([&](auto& msg) {
      msg.mySelfPosInfo->layer = layer;
      msg.mySelfPosInfo->col = column;
    });
    // Publications are delivered as frames run, so the moves can be compared only after this.
    Frames(3);
  };
  move(0, 1);
  EXPECT_THAT(moves, IsEmpty()) << "there is no run yet";
  Board({{1}, {1, 1}});
  move(0, 0);
  move(0, 1);
  EXPECT_EQ(Map::GetCurGridData(), At(1, 0));
  EXPECT_EQ(At(0, 0)->status, GridData::kDone) << "a cell that was left has been dealt with";
  move(1, 1);
  const Value run = Map::EliteTranscriptDatas();
  // The first flag says that the layer changed, the second that nothing did. The marker already
  // stood on (0, 0), then it went to the next column, then to another layer.
  EXPECT_THAT(moves, ElementsAre(Args{run, false, true}, Args{run, false, false}, Args{run, true, false}));
}

TEST_F(GridMapTest, TheRunsHeroesAreFoundByTheirKeys) {
  Board({});
  Receive<GC_Get_Layer_Function_Info_Msg>([](auto& msg) {
    msg.funtionId = 2;
    msg.heroDetailedList->push_back(Hero(500, 20));
  });
  EXPECT_TRUE(Heroes::GetHeroDataByHeroKey(500));
}

TEST_F(GridMapTest, AnOfferCarriesItsOwnShopRowAndIsNeverOversold) {
  const auto bought = MakeShared<LampCountBean>();
  bought->templateId = 1;
  bought->count = 5;
  // The row allows 3 purchases, and 5 were bought, so 0 are left and not -2. The empty second
  // entry has no row and makes no offer.
  const auto offers = Map::InitShopDatas({bought, MakeShared<LampCountBean>()});
  ASSERT_EQ(offers.size(), 1u);
  EXPECT_EQ(offers[0]->num, 0);
  EXPECT_EQ(offers[0]->tmpl->price, 30);
  EXPECT_EQ(offers[0]->mallInfo->isDiscount, 1);
}

TEST_F(GridMapTest, TheEndEffectPlaysOnceARun) {
  Board({});
  Map::SaveIsPlayEndEffect();
  EXPECT_TRUE(Map::GetIsPlayEndEffect());
  // Another start time means another run, so the saved mark no longer applies.
  Receive<GC_Show_Lamp_Info_Msg>([](auto& msg) { msg.startTime = 7; });
  EXPECT_FALSE(Map::GetIsPlayEndEffect());
}

TEST_F(GridMapTest, AColumnIsCentredOnItsAnchor) {
  // Three points lie 50 apart, the height 40 plus a gap of 10. The middle one sits at the anchor's
  // 10, which gives 60, 10 and -40.
  EXPECT_THAT(Map::ObtainPoints(100, 40, 3, 2, 5, 10, 20, 10),
              ElementsAre(Vec2{245, 60}, Vec2{245, 10}, Vec2{245, -40}));
}

struct DungeonTest : ModeTest {
  using Daily = DailyInstanceDataCenter;
  using Team = TeamFightingDataCenter;
  using Highest = WarhighestDataCenter;

  DungeonTest() {
    Tables({{"DailyInstanceTemplateVO", "ID,instanceType,openWeek\n1,10,\"1, 2\"\n2,20,\"7,1\"\n"},
            {"VipPrivilegeTemplateVO", "ID,dailyInstance,buyDailyInstance\n1,2,3\n"},
            {"TeamFightingTemplateVO", "id,teamType,openWeek\n1,4,\"1,3\"\n2,4,1\n3,5,\"2,\"\n"},
            {"WarhighestHeroIDTemplateVO", "ID,heroID1,heroID2,heroID3\n1,20,11,10\n"},
            {"GuideHeroTemplateVO", "heroID,lv,tier\n10,30,2\n20,40,3\n"},
            {"HeroSkillTemplateVO", "heroID\n10\n20\n"}});
  }
};

TEST_F(DungeonTest, TodaysInstanceChangesAtFiveOnTheServersClockFace) {
  SetServerZoneMinutes(8 * 60);
  // The day turns at five, so just before it Monday still counts as Sunday, day 7, which gives 20.
  // From five on both rows name day 1, and the first wins with 10. A day later the entry " 2" with
  // its blank is expected not to match, so nothing is open.
  const std::pair<int64_t, int32_t> cases[] = {{5 * kHour - 1, 20}, {5 * kHour, 10}, {29 * kHour, 0}};
  for (const auto& [since_monday, type] : cases) {
    SetServerNow(kMonday - 8 * kHour + since_monday);
    EXPECT_EQ(Daily::GetCurrentInstanceType(), type);
  }
}

TEST_F(DungeonTest, TheDaysChallengesIncludeThoseBought) {
  EXPECT_EQ(Daily::DailyInstanceAllTimes(10), 2);
  // The privilege row grants 2 challenges and 3 purchases. With 1 purchase left, 2 were made, so 2
  // + 2 gives 4. The second answer replaces the first.
  for (const int32_t left : {3, 1}) {
    Receive<GC_WarDaily_ChallengeTimes_Msg>([&](auto& msg) {
      msg.SubCustoms->customsId = 10;
      msg.SubCustoms->surplusBuyCount = left;
    });
  }
  EXPECT_EQ(Daily::DailyInstanceAllTimes(10), 4);
}

TEST_F(DungeonTest, TheDailyTeamIsSentWithThePostsThatTheServerKnows) {
  Daily::LoadXYHeroFromPlayerprefs(10, true);
  // Without a saved team there is nothing to send.
  EXPECT_THAT(requests.Take(), IsEmpty());
  ReceiveHeroes({Hero(7, 10), Hero(9, 20)});
  CommonFormation::SaveFormation(CommonFormation::DailyInstanceTag, std::vector<int64_t>{7, 9});
  Receive<GC_WarDaily_Show_Hero_Msg>([](auto& msg) {
    HeroXYInfo& post = Add(msg.HeroXYInfoList);
    post.key = 9;
    post.coordId = 4;
  });
  Daily::LoadXYHeroFromPlayerprefs(10, true);
  WireReader request(requests.last_body);
  EXPECT_EQ(request.Read<int32_t>(), 10);
  // The reader only moves forward, so the type has to be read before this count and the count
  // before the records.
  std::vector<std::pair<int64_t, int32_t>> posts(static_cast<size_t>(request.Read<int32_t>()));
  for (auto& sent : posts) {
    HeroXYInfo post;
    ReadRecord(request, HeroXYInfo::kType, post);
    sent = {post.key, post.coordId};
  }
  // Hero 7 is unknown to the server's posts and goes out with the post 0.
  EXPECT_THAT(posts, ElementsAre(std::pair(7, 0), std::pair(9, 4)));
}

TEST_F(DungeonTest, TeamTypesOpenOnTheirWeekdaysAndABlankIsSunday) {
  EXPECT_EQ(Team::GetTeamMainList().size(), 2u);
  EXPECT_EQ(Team::GetTeamCurLevelList(4).size(), 2u);
  // The days count from Monday. Tuesday belongs to the second type, Thursday to neither, which
  // falls back to 0, and Sunday to the second again, because the blank after the comma in "2,"
  // stands for it.
  for (const auto& [days, index] : {std::pair(0, 0), {1, 1}, {3, 0}, {6, 1}}) {
    SetServerNow(kMonday + days * 24 * kHour);
    EXPECT_EQ(Team::GetTeamMainListOpenIndex(), index) << days;
  }
}

TEST_F(DungeonTest, ATeamPoolsTheHeroesOfItsCurrentMembers) {
  // The second answer replaces the members of the first, so key 1 is gone. Key 12 is left out of
  // the list for its template 404.
  for (const int64_t first_key : {1, 11}) {
    Receive<GC_Show_Team_Data_Msg>([&](auto& msg) {
      *Add(msg.memberList).heroList = {Hero(first_key, 10), Hero(first_key + 1, 404)};
      *Add(msg.memberList).heroList = {Hero(first_key + 2, 20)};
    });
  }
  EXPECT_FALSE(Team::GetHeroServerDataByKey(1));
  std::vector<int64_t> keys;
  for (const auto& hero : Team::GetCurLevelHeroTowerList()) keys.push_back(hero.xyKey);
  EXPECT_THAT(keys, ElementsAre(11, 13));
}

TEST_F(DungeonTest, ARefusedBanCanBeAskedForAgain) {
  Team::RequestBanOnMatch();
  Team::RequestBanOnMatch();
  EXPECT_EQ(requests.Take().size(), 1u);
  // A pending ban blocks the second call above; the refusal has to lift that block, or the player
  // could not ask again.
  RefuseLastRequest();
  Team::RequestBanOnMatch();
  EXPECT_EQ(requests.Take().size(), 1u);
}

TEST_F(DungeonTest, TheServersDotsTellTheDrawsOnceTeamFightingIsOpen) {
  const auto draws = [&] {
    Receive<GC_Red_Point_Msg>([](auto& msg) {
      RedPointInfo& dot = Add(msg.redPointsList);
      dot.type = 26;
      dot.param1 = 3;
    });
    return Team::State().CurDrawCount;
  };
  // Dots that arrive before function 120 is open are not kept, so the server has to send them
  // again afterwards.
  EXPECT_EQ(draws(), 0);
  Receive<GC_Load_OpenFunction_Msg>([](auto& msg) { Add(msg.openFunctionList).openFunctionId = 120; });
  EXPECT_EQ(draws(), 3);
}

TEST_F(DungeonTest, TheWeeksLevelsReplacePlaceholdersThatCannotBeEntered) {
  EXPECT_EQ(Highest::GetCurweekend().size(), 7u);
  EXPECT_FALSE(Highest::GetWarhighestLevelDataByIndex(1));
  Receive<GC_WarHighest_Enter_Msg>([](auto& msg) {
    WarhighestBean& level = Add(msg.warhighestList);
    level.levelId = 5;
    level.heroId = 1;
  });
  EXPECT_EQ(Highest::GetCurweekend().size(), 1u);
  // The level's heroId 1 picks the table row with the heroes 20, 11 and 10.
  EXPECT_EQ(Highest::GetHerolist(5)->size(), 2u) << "hero 11 has no rows";
  EXPECT_EQ(Highest::GetHeroBean(10, 5)->lv, 30);
  EXPECT_FALSE(Highest::GetHeroBean(10, 6));
}

TEST_F(DungeonTest, AWaveUpdateReachesEveryLevelThatHoldsTheWave) {
  for (const int32_t level : {1, 2}) {
    Receive<GC_WarHighest_Wave_Msg>([&](auto& msg) {
      msg.levelId = level;
      Add(msg.warhighestWaveList).waveId = 70;
    });
  }
  Receive<GC_WarHighest_Wave_Update_Msg>([](auto& msg) {
    // Wave 71 is in neither level and must not be added; wave 70 is updated in both.
    for (const int32_t id : {70, 71}) {
      WarhighestWaveBean& wave = Add(msg.warhighestWave);
      wave.waveId = wave.score = id;
    }
  });
  for (const int32_t level : {1, 2}) {
    EXPECT_THAT(*Highest::GetCurLevelWaveInfo(level),
                ElementsAre(testing::Truly([](const auto& wave) { return wave->score == 70; })));
  }
}

TEST_F(DungeonTest, AResultGoesToTheModeThatIsPlayed) {
  GameStateManager& game = GameStateManager::Instance();
  // The game state outlives the test, so it is put back at the end.
  const GameState before = game.GetCurState();
  game.SetCurState(GameState::GS_WARHIGHEST_PVE);
  Receive<GC_War_End_Msg>();
  // Both modes get the same empty answer. This one turns it into 3 stars, the team mode shows 0.
  EXPECT_EQ(Highest::State().warEndmsg->star, 3);
  EXPECT_FALSE(Team::State().warEndMsg);
  game.SetCurState(GameState::GS_TEAMFIGHTING_PVE);
  Receive<GC_War_End_Msg>();
  EXPECT_EQ(Team::State().warEndMsg->star, 0);
  game.SetCurState(before);
}

struct EliteCopyTest : ModeTest {
  using Copy = EliteCopyManager;
  using enum EnumEliteCopyCardType;

  EliteCopyTest() {
    Tables({{"ChallengeEventTemplateVO", "EventID,EventType,EventParameter\n4,1,10\n5,1,20\n"},
            {"ChallengeBattleTemplateVO", "ID,MonsterNum,BossNum,hpRatio,hpRatioB\n1,1,1,120,300\n"},
            {"PlayerExpTemplateVO", "lv,pvpPlayer\n0,2\n"}});
    layer->checkpointId = 1;
    *layer->specialId = {4, 5};
    *layer->boxId = {1, 2};
    *layer->checkpointBoxBean = {Card(1, SpecialEvent), Card(2, SpecialEvent), Card(3, EliteMonster)};
    Copy::SetInfoDataInfo(layer);
  }

  static Shared<CheckpointBoxBean> Card(int32_t id, EnumEliteCopyCardType kind, int32_t defeated = 0) {
    auto card = MakeShared<CheckpointBoxBean>();
    card->boxId = id;
    card->status = static_cast<int32_t>(kind);
    card->isKill = defeated;
    return card;
  }

  Shared<GC_Elisitcopy_Info_Msg> layer = MakeShared<GC_Elisitcopy_Info_Msg>();
};

TEST_F(EliteCopyTest, NewEventsEndThoseOfTheOtherCards) {
  // Events 4 and 5 have the same type with the values 10 and 20, and 20 is the one in force.
  EXPECT_EQ(Copy::GetEliteSpecialEvent(EnumEliteCopySpecialEvent::EndPointHpMinus), 20);
  EXPECT_EQ(Copy::GetSpecialMoneySort(), 1);
  // Event 4 now belongs to card 1 alone. Card 2 is no longer named, so its event ends and its
  // isKill becomes 3.
  Copy::SetEliteSpecialEvent(MakeShared<List<int32_t>>(std::vector{4}),
                             MakeShared<List<int32_t>>(std::vector{1}));
  EXPECT_EQ(Copy::GetEliteSpecialEvent(EnumEliteCopySpecialEvent::EndPointHpMinus), 10);
  EXPECT_EQ(Copy::GetSpecialMoneySort(), 0);
  EXPECT_EQ(Copy::GetCheckPointBoxBean(1)->isKill, 0);
  EXPECT_EQ(Copy::GetCheckPointBoxBean(2)->isKill, 3);
}

TEST_F(EliteCopyTest, ALayerIsFinishedWithAllTheFightsOfItsRow) {
  Copy::SetEliteCopyRedPoint();
  EXPECT_TRUE(IsDotLit(EmRedPointType::EliteInstanceHasPhysical));
  Copy::UpdateInfo(Card(3, EliteMonster, 1));
  EXPECT_FALSE(Copy::IsFinishAllBattle());
  // The row asks for one monster and one boss. Card 4 was not among the layer's cards, yet its
  // defeat counts as the second fight.
  Copy::UpdateInfo(Card(4, Boss, 1));
  EXPECT_TRUE(Copy::IsFinishAllBattle());
  // The dot is worked out only in this call, so it has to be made again after the fights.
  Copy::SetEliteCopyRedPoint();
  EXPECT_FALSE(IsDotLit(EmRedPointType::EliteInstanceHasPhysical));

  // A boss takes hpRatioB, an elite monster hpRatio, and a card without a fight stays at 100.
  for (const auto& [kind, ratio] : {std::pair(Boss, 300), {EliteMonster, 120}, {Box, 100}}) {
    Copy::SetBattleData(1, 3, kind);
    EXPECT_EQ(Copy::GetCurryHpRatio(), ratio);
  }
}

TEST_F(EliteCopyTest, WithoutASavedTeamTheStrongestHeroesFight) {
  ReceiveHeroes({Hero(1, 10, 1, 50), Hero(2, 20, 1, 900), Hero(3, 30, 1, 300)});
  // The row for level 0 allows 2 heroes, so the powers 900 and 300 win over 50. A saved team is
  // returned as it is, even with 3.
  EXPECT_THAT(Copy::GetEliteCopyFormationHeroData(), ElementsAre(2, 3));
  CommonFormation::SaveFormation(CommonFormation::EliteCopyFormationTarget, std::vector<int64_t>{1, 2, 3});
  EXPECT_THAT(Copy::GetEliteCopyFormationHeroData(), ElementsAre(1, 2, 3));
}

}  // namespace
}  // namespace game

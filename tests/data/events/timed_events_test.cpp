/*
 * Checks the stores behind timed events, among them wish ladders, a dice board, eggs, a money tree
 * and a yearly boss. Tests that need table rows load them before the first message, then hand in
 * server answers and read the shared state or the figures derived from it. Deadlines and hours are
 * tested by letting the clock pass. As the state is static and would carry over to the next
 * player, the last test makes sure that a logout empties it.
 */
#include "data/event_rankings/gold_list_ranking.h"
#include "data/events/events_test.h"
#include "data/festival_board/zillionaire_data_center.h"
#include "data/golden_eggs/golden_data_center.h"
#include "data/happy_go/happy_go.h"
#include "data/items/item_helpers.h"
#include "data/items/rewards.h"
#include "data/money_tree/money_tree_data_center.h"
#include "data/offers/great_feedback.h"
#include "data/system/system_data_center.h"
#include "data/wishes/wish_events.h"
#include "data/year_boss/hit_plannner_data_center.h"
#include "shell/screen_slot.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;
using TimedEventsTest = EventsTest;
using IdsAndStates = std::vector<std::pair<int32_t, int32_t>>;

TEST_F(TimedEventsTest, AWishLadderIsOrderedAndItsRangesAreHalfOpen) {
  using Well = WishingWellDataCenter;
  LoadTables({{"treviJackpotTemplateVO", "id,TargetNum,showType2,showNum2\n1,10,0,0\n2,30,1,5\n3,60,0,0\n"}});
  const auto send = [&](int32_t type, int64_t wishes, const IdsAndStates& steps) {
    Receive<GC_Show_TreviInfo_List_Msg>([&](auto& answer) {
      std::tie(answer.type, answer.personalTreviNum, answer.globalTreviNum) =
          std::tuple(type, wishes, wishes);
      for (const auto& step : steps) {
        TreviRewardBean& sent = Append(answer.treviRewardBean);
        std::tie(sent.treviRewardId, sent.status) = step;
      }
    });
  };
  EXPECT_FALSE(Well::GetPersonCurrentProgressData());
  EXPECT_EQ(Well::GetShowItemIndex(), -1);
  // The steps are sent out of order and sorted by id. With targets 10, 30 and 60, exactly 10
  // wishes already belong to the second step, which spans 30 - 10 = 20. Its single reward is the
  // second pair of its row, the first pair being absent.
  send(1, 10, {{3, 0}, {1, 1}, {2, 0}});
  const auto step = Well::GetPersonCurrentProgressData();
  EXPECT_EQ(std::tuple(step->RewardId(), step->GetTargetProgressNum(), step->rewardList->size()),
            std::tuple(2, 20, 1u));
  EXPECT_EQ(Well::GetShowItemIndex(), 1);

  // At 59 the last step still runs toward 60. At 60 its range has ended: no target is left, but
  // the data stays available and is marked as the last.
  send(2, 59, {{1, 2}, {2, 2}, {3, 0}});
  EXPECT_EQ(Well::GetAllServerWishCurrentTargetNum(), 60);
  send(3, 60, {});
  EXPECT_EQ(Well::GetAllServerWishCurrentTargetNum(), 0);
  EXPECT_TRUE(Well::GetAllServerCurrentProgressData()->IsLastProgress);

  send(1, 99, {{1, 1}, {2, 1}, {3, 2}});
  EXPECT_TRUE(Well::GetPersonWishTargetReached() && Well::GetPersonLastAwardIsGet());
  EXPECT_EQ(Well::GetShowItemIndex(), 1);
  send(1, 99, {{1, 2}, {8, 2}});
  EXPECT_EQ(Well::GetShowItemIndex(), 1);
  EXPECT_EQ(Well::GetPersonCurrentProgressData()->GetTargetProgressNum(), 0) << "a step without a row";
}

TEST_F(TimedEventsTest, AFestivalClaimChangesOneStepOfItsOwnLadder) {
  using Christmas = ChristmasWishDataCenter;
  const auto one_step = [](auto& answer) { Append(answer.christmaRewardList).rewardId = 1; };
  const auto claim = [](int32_t type, int32_t id) {
    return [=](auto& answer) {
      std::tie(answer.type, answer.rewardId, answer.rewardState) = std::tuple(type, id, 1);
    };
  };
  Receive<GC_Show_Role_Christma_Info_Msg>(one_step);
  Receive<GC_Show_Server_Christma_Info_Msg>([&](auto& answer) {
    one_step(answer);
    for (const int32_t rank : {2, 1}) Append(answer.christmaRankList).rank = rank;
  });
  Receive<GC_Show_Role_ChristmaParty_Info_Msg>(one_step);
  EXPECT_EQ(Christmas::State().CrossServerWishRankList.front()->rank, 1);

  // Takes what the setup published, so that the loop sees just what the claims cause. Step 5 does
  // not exist and must publish nothing.
  TakePublished(EmDataType::ChristmasWishCrossServerUpdate);
  for (const int32_t id : {5, 1}) {
    Receive<GC_Fecth_Christma_Reward_Msg>(claim(2, id));
    EXPECT_EQ(TakePublished(EmDataType::ChristmasWishCrossServerUpdate), id == 1);
  }
  // The claim had type 2, the ladder of the whole server, so the personal one with the same step
  // id stays unfinished.
  EXPECT_TRUE(Christmas::GetLastAwardIsFinished(Christmas::State().CrossServerWishDataList));
  EXPECT_FALSE(Christmas::GetLastAwardIsFinished(Christmas::State().PersonWishDataList));
  Receive<GC_Fecth_ChristmaParty_Reward_Msg>(claim(1, 1));
  EXPECT_TRUE(SpringFestivalDataCenter::GetPersonWishTargetReached());
  // State 1 means reached. The Christmas ladder above counts that as finished, while this one asks
  // for more.
  EXPECT_FALSE(SpringFestivalDataCenter::GetPersonLastAwardIsGet()) << "here it has to be claimed";
}

TEST_F(TimedEventsTest, AThrowIsHeldForTheBoardAndLeavesTheCountDownAlone) {
  using Board = ZillionaireDataCenter;
  const ZillionaireState& board = Board::State();
  const auto operate = [&](int32_t type, int32_t value, int32_t event, std::vector<int32_t> path) {
    Receive<GC_ChessPlay_Operate_Msg>([&](auto& answer) {
      std::tie(answer.type, answer.value, answer.extendValue, answer.eventId) =
          std::tuple(type, value, 9, event);
      for (const int32_t id : path) Append(answer.CrossChessGrildList).grildId = id;
    });
  };
  Receive<GC_ChessPlay_Msg>([](auto& answer) {
    std::tie(answer.endTime, answer.eventId, answer.allocateGriddleCount) =
        std::tuple(Deadline::In(60'000), 6, 2);
  });
  // The answer names event 6, but it is not held for the board to play.
  EXPECT_EQ(board.CacheEventID, 0) << "a return to the start has acted already";
  EXPECT_EQ(TakeDot("Zillionaire"), 0);

  Pass(10'000);
  // The first kind of throw leaves 1 in value and 9 in extendValue for the other dice. Both are
  // held in the cache while the shown count stays 2, so the screen can finish its move first. The
  // countdown keeps running from the first answer and is not restarted.
  operate(2, 1, 1, {2, 3});
  EXPECT_EQ(board.ZillionaireCountdown.Left(), 50'000);
  EXPECT_EQ(std::tuple(board.AnyDiceNum, board.CacheAnyDiceNum, board.CacheNormalDiceNum),
            std::tuple(2, 1, 9));
  EXPECT_EQ(Board::GetMoveDestinationGrid()->grildId, 3);
  operate(7, 6, 0, {});  // a notice leaves the throw what it was
  Board::CommitThrow();
  // Committing this throw moves its own count alone. The 9 held for the normal dice is not shown,
  // and the event remains to be played.
  EXPECT_EQ(std::tuple(board.AnyDiceNum, board.NormalDiceNum, board.CacheEventID), std::tuple(1, 0, 1));
  operate(1, 4, 5, {});
  // The new event becomes the current one without pushing out the one still held. With an empty
  // path there is neither a forward move nor a destination.
  EXPECT_EQ(std::tuple(board.CacheEventID, board.CurrentEventID, board.CacheNormalDiceNum),
            std::tuple(1, 5, 4));
  EXPECT_FALSE(board.IsForward || Board::GetMoveDestinationGrid());
  Board::CommitThrow();
  EXPECT_EQ(std::tuple(board.NormalDiceNum, board.CacheEventID), std::tuple(4, 0));
  // Bought dice are added at once, without a commit: 4 + 5 = 9. Having normal dice is what lights
  // the dot.
  operate(3, 5, 0, {});
  EXPECT_EQ(std::tuple(board.NormalDiceNum, board.AlreadyBuyDiceNum, TakeDot("Zillionaire")),
            std::tuple(9, 5, 1));

  EXPECT_TRUE(MUtils::HasData(223, 0));
  // With the 10 seconds passed before, this makes 61 of the 60 the event had.
  Pass(51'000);
  EXPECT_FALSE(MUtils::HasData(223, 0));
}

TEST_F(TimedEventsTest, AGridsLevelStopsAtItsLastRow) {
  using Board = ZillionaireDataCenter;
  LoadTables({{"ChessLatticeTemplateVO", "id,latticeType,rewardId\n1,0,0\n2,1,7\n3,2,7\n"},
              {"ChessRewardTemplateVO", "ID,rewardId,level,item\n1,7,1,10\n2,7,4,40\n3,7,3,30\n"},
              {"ChessFractionTemplateVO", "ID,rewardId,level,integral\n1,7,1,5\n"}});
  Receive<GC_ChessPlay_Msg>([](auto& answer) {
    for (const int32_t id : {9, 3, 2, 1}) {
      ChessGrild& grid = Append(answer.ChessGrildList);
      std::tie(grid.grildId, grid.level) = std::pair(id, 1);
    }
  });
  EXPECT_EQ(Board::GetGridDataByID(9)->gridType, ZillionaireGridType::None);
  EXPECT_EQ(Board::GetGridDataByID(3)->IntegralNum, 5);
  // Level 2 is accepted, but without a row the number of items stays 10. Level 9 is brought down
  // to 3, the level of the last row as the table lists them, and not to 4, the highest.
  for (const auto& [asked, level, items] : {std::tuple(2, 2, 10), {9, 3, 30}}) {
    for (const auto& grid : Board::State().AllGridData) grid->SetLevel(asked);
    EXPECT_EQ(std::pair(Board::State().AllGridList[1]->level, Board::GetGridDataByID(2)->ItemNum),
              std::pair(level, items));
  }
  // The first entry keeps level 1 even though every grid was told to change.
  EXPECT_EQ(Board::State().AllGridList.front()->level, 1);
}

TEST_F(TimedEventsTest, EggsCostMoreWithEachHit) {
  using Eggs = GoldenDataCenter;
  LoadTables({{"ruriConsTemplateVO", "id,freeNum,refresh,consume\n1,3,50,\"7,1\"\n"},
              {"ruriConsumeTemplateVO", "id,consumeNum\n1,1\n2,2\n8,9\n9,99\n"},
              {"ItemTemplateVO", "itmeID,nameID\n7,Hammer\n"}});
  const auto hit = [&](int32_t broken) {
    Receive<GC_Egg_Frenzy_Msg>([=](auto& answer) {
      for (int32_t id = 1; id <= broken; ++id) {
        // A seat is twice the egg's id and counts from 1, so breaking the first egg marks the
        // second place of the list.
        EggBean& egg = Append(answer.eggList);
        std::tie(egg.id, egg.seat) = std::pair(id, id * 2);
      }
    });
    return std::tuple(Eggs::GetCurHammerCost(), Eggs::GetAllBrokenHammerCost(), Eggs::GetRefreshCost(),
                      Eggs::HasSplendid());
  };
  Receive<GC_Show_Egg_Data_Msg>([](auto& answer) { Append(answer.list); });
  Receive<GC_Refresh_Egg_Data_Msg>([](auto& answer) {
    std::tie(answer.refresh, answer.lastTime) = std::pair(1, Deadline::In(8000));
    Append(answer.awardList);
    EggBean& prize = Append(answer.awardList);
    std::tie(prize.id, prize.isImportant) = std::pair(2, 1);
    prize.awardItem = MakeRewardData({EItemType::NormalItem, 7, 4});
  });
  // One of three free refreshes is used, and one of the two prizes is marked important.
  EXPECT_EQ(std::pair(Eggs::State().canFreeRefreshTime, Eggs::GetSuperItemList().size()),
            std::pair(2, size_t{1}));
  // The second hit costs 2. Breaking all the rest adds the rows from 2 to 8, which is 2 + 9 = 11;
  // the 99 of row 9 lies beyond the eight eggs. Egg 2 is the important prize, so nothing splendid
  // is left after the next hit.
  EXPECT_EQ(hit(1), std::tuple(2, 11, 50, true));
  EXPECT_EQ(Eggs::GetGoldenEggList()[0]->state, GoldenInfo::kWhole);
  EXPECT_EQ(Eggs::GetGoldenEggList()[1]->state, GoldenInfo::kBroken);
  // There is no row for a third hit, hence -1, but the total still finds row 8. With all eight
  // broken, the total and the refresh cost drop to 0.
  EXPECT_EQ(hit(2), std::tuple(-1, 9, 50, false));
  EXPECT_EQ(hit(8), std::tuple(-1, 0, 0, false));
  const auto lines = Eggs::GetCanGetThisTime();
  ASSERT_EQ(lines.size(), 1u) << "a prize of no known kind has no line";
  EXPECT_THAT(lines[0]->content, testing::EndsWith(" ×4"));
  Pass(6000);
  EXPECT_EQ(Eggs::State().end.Left(), 2000);
}

TEST_F(TimedEventsTest, TheHerosHandFollowsFromTheResult) {
  using Morra = OperationHappyGoMorraDataCenter;
  using enum Morra::MorraType;
  // The hand held is the player's own. Result 1 is his win, so the hero shows the hand it beats, 2
  // is a draw with the same hand, and another value, such as 7, is a loss.
  for (const auto& [own, beaten, beating] :
       {std::tuple(ROCK, SCISSORS, PAPER), {PAPER, ROCK, SCISSORS}, {SCISSORS, PAPER, ROCK}}) {
    Morra::State().leftMorra = own;
    EXPECT_EQ(std::tuple(Morra::GetMorraTypeByResult(1), Morra::GetMorraTypeByResult(2),
                         Morra::GetMorraTypeByResult(7)),
              std::tuple(beaten, own, beating));
  }
}

TEST_F(TimedEventsTest, HappyGoKeepsTheFavourAndTellsItsOpenScreens) {
  struct Screens : HappyGoScreen, MorraScreen {
    void OnPlayResultReceivedFromSvr(const Shared<GC_HappyGo_Dice_Msg>&) override { told.push_back("dice"); }
    void StartShowMarraResult() override { told.push_back("morra"); }
    Texts told;
  } screens;
  // The returned objects are kept in variables for the length of the test, during which both slots
  // point at the local screens.
  const auto board = ScreenSlot<HappyGoScreen>::Fill(screens), morra = ScreenSlot<MorraScreen>::Fill(screens);
  EXPECT_EQ(HappyGoDataCenter::GetMaxFavorValue(), 0);
  Receive<GC_Show_HappyGo_ActivityDetail_Msg>([](auto& answer) {
    // Values are compared as numbers and what is not a number is passed over. As text, "90.5"
    // would rank above "100".
    AppendItems(answer.activityItemfavorList, {{"90.5"}, {"x"}, {"100"}, {"20"}});
  });
  EXPECT_EQ(HappyGoDataCenter::GetMaxFavorValue(), 100);

  // No panel is open yet, so this first answer reaches no screen; the one after Open does. The
  // answer about the hands opens its own panel, which StandInFor has prepared.
  Receive<GC_HappyGo_Dice_Msg>([](auto&) {});
  Open("City/OperationHappyGoPanel");
  Receive<GC_HappyGo_Dice_Msg>([](auto&) {});
  StandInFor({"City/OperationHappyGoPanel_mora"});
  Receive<GC_HappyGo_Finger_Guessing_Msg>([](auto& answer) { answer.favor = 25; });
  EXPECT_THAT(TakeOpened(), ElementsAre("City/OperationHappyGoPanel_mora"));
  EXPECT_THAT(screens.told, ElementsAre("dice", "morra"));
  EXPECT_EQ(HappyGoDataCenter::GetMyFavorValue(), 25);
}

TEST_F(TimedEventsTest, AGoldListFindsThePlayerAndItsBandsTouch) {
  const GoldListState& lists = GoldListRankingDataCenter::State();
  for (const int32_t type : {7, 9, 0}) {
    Receive<GC_Show_Caton_Data_Msg>([=](auto& answer) {
      std::tie(answer.type, answer.myRank) = std::pair(type, type);
      // The player, uid 1, is in the list twice and the later place counts: 2, counted from 0. The
      // answers of types 9 and 0 that follow alter nothing.
      for (const int64_t uid : {1, 5, 1}) Append(answer.list).uid = uid;
    });
  }
  EXPECT_EQ(std::tuple(lists.rankPos, lists.myRank, lists.metropolitanConsumeList.back()->rank),
            std::tuple(2, 7, 3));
  EXPECT_EQ(lists.consumeStage, GoldListRankingStageType::TYPE_CONSUME_METROPOLITAN);
  EXPECT_TRUE(TakePublished(EmDataType::GoldListRanking_Consume_Metropolitan));

  Receive<GC_Show_Caton_Award_Msg>([](auto& answer) {
    for (const int32_t rank : {11, 1, 4}) Append(answer.list).rank = rank;
  });
  IdsAndStates bands;
  for (const auto& band : lists.awardList) bands.emplace_back(band->min, band->max);
  EXPECT_EQ(bands, (IdsAndStates{{1, 3}, {4, 10}, {11, -1}}));

  GC_Show_Caton_Data_Msg tiers;
  std::tie(tiers.palace, tiers.metropolitan, tiers.provincial) = std::tuple(300, 200, 100);
  for (const auto& [value, tab] : IdsAndStates{{300, 0}, {200, 1}, {199, 2}, {99, 0}}) {
    tiers.value = value;
    EXPECT_EQ(GoldListRankingDataCenter::QueryStage(tiers), tab) << value;
  }
}

TEST_F(TimedEventsTest, FeedbackCellsOpenDayByDayAndADrawNeedsNoPanel) {
  LoadTables({{"AnniversaryTemplateVO", "ID,activityType,itemType,itemNum\n1,1,2,10\n2,2,1,100\n3,3,1,1\n"}});
  RoleDataCenter::Info().lv = 5;
  const GreatFeedbackState& feedback = GreatFeedbackDataCenter::State();
  // The server sends two draws in each case. Status 0 opens one cell more, the third. Status 1
  // leaves two. Status 2 also shows two open cells, yet the count is already 3.
  for (const auto& [status, open_cells, open_count] : {std::tuple(0, 3, 3), {1, 2, 2}, {2, 2, 3}}) {
    Receive<GC_Show_FeedBack_Data_Msg>([status = status](auto& answer) {
      std::tie(answer.drawStatus, answer.drawNum, answer.timeDay) = std::tuple(status, 2, 4);
    });
    EXPECT_EQ(std::ranges::count_if(feedback.feedbackGridBeanList, [](auto& cell) { return cell->isOpen; }),
              open_cells);
    EXPECT_EQ(feedback.gridOpenNum, open_count);
  }
  // Ten for each of 4 days, and 100 for each of 5 levels.
  EXPECT_EQ(feedback.timeAwardList.at(0)->rewardCount, 40);
  EXPECT_EQ(feedback.levelAwardList.at(0)->rewardCount, 500);

  // Type 4 brings the prizes of a draw and needs no reload, while type 1 asks for the event's data
  // again. The ids are multiplied by the type to tell the two answers apart.
  for (const auto& [type, asked] : {std::pair(4, Texts{}), {1, Texts{"CG_Show_FeedBack_Data"}}}) {
    Receive<GC_Get_FeedBack_Award_Msg>([type = type](auto& answer) {
      answer.type = type;
      for (int32_t id = 1; id <= 9; ++id) Append(answer.drawRewardList).rewardId = id * type;
    });
    EXPECT_EQ(requests.Take(), asked);
  }
  GreatFeedbackDataCenter::DrawFeedbackAward();
  // 28 is 7 * 4, so the last cell holds the seventh prize of the draw, and the answer of type 1,
  // with ids 1 to 9, has not replaced it.
  EXPECT_EQ(feedback.feedbackGridBeanList.back()->rewardData->rewardId, 28);
}

TEST_F(TimedEventsTest, TheMoneyTreeDealsItsDeckAndRoundsHalvesToEven) {
  using Tree = MoneyTreeDataCenter;
  LoadTables({{"MoneyTreeTemplateVO",
               "ID,freeTimes,paytimes,dropmax,dropDiamond1,dropNum1,dropNum2,dropDiamond3,dropNum3\n"
               "2,5000,10000,70,10,1,4,50,2\n"}});
  Receive<GC_Show_GoldTree_Msg>(
      [](auto& answer) { std::tie(answer.treeLv, answer.isTreasureBowl) = std::pair(2, 2); });
  // One drop of 10 and two of 50 make three. The 4 in dropNum2 has no diamonds beside it and does
  // not count.
  EXPECT_EQ(std::pair(Tree::State().totalDropCount, Tree::State().isBuyPot), std::pair(3, false));
  std::vector<int32_t> dealt(3);
  // Drops come in no fixed order, so the test compares the whole deck; once it is used up, 0
  // follows.
  std::ranges::generate(dealt, Tree::GetCurDropDiamondNum);
  EXPECT_THAT(dealt, UnorderedElementsAre(10, 50, 50));
  EXPECT_EQ(Tree::GetCurDropDiamondNum(), 0);
  // Unpaid play keeps half: 2.5 becomes 2 and 3.5 becomes 4. Paid play keeps all, but 99 is cut to
  // the row's maximum of 70.
  for (const auto& [caught, paid, gold] : {std::tuple(5, false, 2), {7, false, 4}, {99, true, 70}}) {
    Tree::SetCurReceiveGold(caught);
    Tree::State().isDouble = paid;
    EXPECT_EQ(Tree::GetPlayOverGoldNum(), gold);
  }
  Tree::State().treeLv = 0;
  EXPECT_EQ(Tree::GetPlayOverGoldNum(), 0);
}

TEST_F(TimedEventsTest, TheYearBossKeepsTheServersHours) {
  using Boss = HitPlannnerDataCenter;
  constexpr int64_t kHour = 3'600'000;
  // A purchase that arrives before the boss's own data gives no fights.
  Receive<GC_Buy_Fight_Boss_Msg>([](auto& answer) { answer.buNum = 9; });
  EXPECT_EQ(Boss::GetCanFightCount(), 0);
  SetServerZoneMinutes(8 * 60);
  SetServerNow(25 * kHour);  // 09:00 there
  Receive<GC_Show_Year_World_Boss_Data_Msg>([](auto& answer) {
    std::tie(answer.beginHour, answer.endHour, answer.nowTime) = std::tuple(10, 12, ServerNow());
  });
  EXPECT_EQ(Boss::GetCanFightCount(), 3);
  // The server's clock reads 09:00, 10:10, 11:10 and 12:10, with the fight open from 10 to 12. The
  // boss is whole before it, loses life as it goes on, and rests at three quarters afterwards. The
  // countdown stays at the 3 hours from 09:00 to 12:00 and does not run with the clock.
  for (const auto& [wait, life] :
       {std::pair(int64_t{0}, 1.f), {kHour + 600'000, 0.9f}, {kHour, 0.751f}, {kHour, 0.75f}}) {
    Pass(wait);
    EXPECT_NEAR(Boss::GetCurBossHp(1), life, 1e-5);
    EXPECT_EQ(Boss::GetCountDownMilliseconds(false), 3 * kHour);
  }
  Receive<GC_Buy_Fight_Boss_Msg>(
      [](auto& answer) { std::tie(answer.buNum, answer.fightNum) = std::pair(2, 6); });
  // Three fights and two bought are fewer than the six fought, and the count stops at 0 instead of
  // going negative.
  EXPECT_EQ(Boss::GetCanFightCount(), 0);

  // The notice is remembered by the server's date, so it stays away for the rest of that day and
  // returns a day later.
  preferences.SetString("hitPlannnerBuyFightNoticPrefs",
                        Format("{0:yyyyMMdd}", SystemDataCenter::GetServerDateTime()));
  EXPECT_FALSE(Boss::noticBuyFightCost());
  Pass(24 * kHour);
  EXPECT_TRUE(Boss::noticBuyFightCost());
}

TEST_F(TimedEventsTest, TauntsGoRoundEvenWithALineWithoutWeight) {
  using Boss = HitPlannnerDataCenter;
  LoadTables({{"anniversaryBossTemplateVO", "ID,speakLibraryID\n1,1\n"},
              {"anniversarSpeakdeployTemplateVO", "ID,speakLibrary1,speakLibrary2\n1,4,5\n"},
              {"anniversarySpeakTemplateVO",
               "ID,speakLibrary,speakID,chance\n1,4,a,90\n2,4,mute,0\n3,4,b,1\n4,5,mute,0\n"}});
  Receive<GC_Show_Year_World_Boss_Data_Msg>([](auto& answer) { answer.bossId = 1; });
  Boss::InitSpeakData();
  const auto taunt = [] { return Boss::GetPopTip(EmHitPlannnerPopType::TAKEDAMAGE); };
  // Both weighted lines come once before either repeats, so even 90 against 1 yields one of each
  // per round. The weightless line is not drawn and must not hold up the round.
  for (int round = 0; round < 3; ++round)
    EXPECT_THAT((Texts{taunt(), taunt()}), UnorderedElementsAre("a", "b"));
  EXPECT_EQ(Boss::GetPopTip(EmHitPlannnerPopType::DODGE), "");
}

TEST_F(TimedEventsTest, NothingOfAnEventOutlivesTheLogin) {
  const auto held = [] {
    return std::vector<size_t>{SpringFestivalDataCenter::State().PersonWishDataList.size(),
                               ChristmasWishDataCenter::State().PersonWishDataList.size(),
                               GoldenDataCenter::State().rewardCacheList.size(),
                               GoldListRankingDataCenter::State().awardList.size(),
                               ZillionaireDataCenter::State().AllGridData.size(),
                               HappyGoDataCenter::GetHappyGoDetail() != nullptr};
  };
  Receive<GC_Show_Role_ChristmaParty_Info_Msg>([](auto& answer) { Append(answer.christmaRewardList); });
  Receive<GC_Show_Role_Christma_Info_Msg>([](auto& answer) { Append(answer.christmaRewardList); });
  Receive<GC_Sys_Reward_Msg>([](auto& notice) { notice.type = 18, Append(notice.rewardList); });
  Receive<GC_Show_Caton_Award_Msg>([](auto& answer) { Append(answer.list); });
  Receive<GC_ChessPlay_Msg>([](auto& answer) { Append(answer.ChessGrildList); });
  Receive<GC_Show_HappyGo_ActivityDetail_Msg>([](auto&) {});
  // Each store has to hold something first; otherwise the zeros after the logout would prove
  // nothing.
  EXPECT_THAT(held(), testing::Each(1));
  LogOut();
  EXPECT_THAT(held(), testing::Each(0));
}

}  // namespace
}  // namespace game

/*
 * Covers what clubs do together: castles with lent heroes, the boss and its warehouse, the dice
 * game and the war between clubs. Each fixture wraps its server answers in small helpers, and the
 * tests read the static stores after playing them. Much depends on the order of arrival, because
 * answers may come before the data they refer to, for another club, or twice. The player's club id
 * in the role data decides which answers are accepted.
 */
#include "data/club/club_battle_data_center.h"
#include "data/club/club_boss_data_center.h"
#include "data/club/club_data_center.h"
#include "data/club/club_screens.h"
#include "data/club/club_shake_dice_data_center.h"
#include "data/club/club_stores.h"
#include "data/club/club_war_data_center.h"
#include "shell/screen_slot.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Enter lists the castles, Lend delivers a hero with all his details, and Move changes only his
// castle and whether he has passed. In reads a castle's heroes in the order of the store.
struct ClubDungeonTest : ClubStores {
  using Dungeon = ClubBattleDataCenter;
  void Enter(std::vector<int32_t> ids) {
    Receive<GC_Club_Enter_Battle_Msg>([&](auto& answer) {
      for (const int32_t id : ids) Add(answer.clubCastleInfoList).castleId = id;
    });
  }
  void Lend(int64_t key, int32_t castle, int64_t power) {
    Receive<GC_Club_Help_Hero_Msg>([=](auto& answer) {
      auto& hero = *answer.clubHeroHelpInfo;
      std::tie(hero.rolekey, hero.castleId, hero.heroDetailed->fightPower) = std::tuple(key, castle, power);
    });
  }
  void Move(int64_t key, int32_t castle, int32_t passed = 0) {
    Receive<GC_Club_Help_Hero_Update_Msg>([=](auto& answer) {
      auto& change = Add(answer.clubHeroHelpChangeList);
      std::tie(change.rolekey, change.castleId, change.isComplete) = std::tuple(key, castle, passed);
    });
  }
  static std::vector<int64_t> In(int32_t castle) {
    return Column(Dungeon::GetCastleHeroList(castle), &ClubHeroHelpInfo::rolekey);
  }
};

TEST_F(ClubDungeonTest, CastlesFormARingByTheLastDigitOfTheirIds) {
  Enter({1011, 1012, 1015, -1011, 1014});
  // Neither 1015 nor the negative id counts, which leaves 1011, 1012 and 1014.
  EXPECT_EQ(Dungeon::State().castleCount, 3);
  // The ring skips the missing third castle and closes from 1014 to 1011 in both directions. An id
  // that is not in it leads to the first castle.
  for (const auto& [from, back, to] :
       {std::tuple(1012, false, 1014), {1011, true, 1014}, {1014, false, 1011}, {-9, false, 1011}}) {
    EXPECT_EQ(Dungeon::GetNextCastle(from, back), to) << from;
  }
}

TEST_F(ClubDungeonTest, CastleListsFollowEveryChangeOfAHero) {
  Lend(2, 1011, 500);
  Lend(3, 1011, 800);
  Lend(4, 1011, 500);
  // The strongest hero comes first, and equal power keeps the order of arrival.
  EXPECT_THAT(In(1011), ElementsAre(3, 2, 4));
  // A hero who is lent again replaces his entry and is sorted anew, so he drops from first to
  // last.
  Lend(3, 1011, 100);
  EXPECT_THAT(In(1011), ElementsAre(2, 4, 3));
  Move(4, 1012, Dungeon::BATTLE_PASSED);  // before anybody has asked for that castle
  Lend(5, 1012, 500);
  Move(2, 1012);
  EXPECT_EQ(Dungeon::GetHeroPassNumber(1012), 1);
  // All three have a power of 500, so they stand in the order in which they reached this castle,
  // whether by a move or by being lent.
  EXPECT_THAT(In(1012), ElementsAre(4, 5, 2));
  EXPECT_THAT(In(1011), ElementsAre(3));
}

TEST_F(ClubDungeonTest, AMemberKnownOnlyByKeyStandsLastAndHisHeroIsAskedForOnce) {
  // The count arrives before the hero himself is known. It has to be kept until his details come,
  // as the last check shows.
  Receive<GC_Club_Battle_InspireList_Msg>([](auto& answer) {
    auto& entry = Add(answer.clubHeroInspireInfoList);
    std::tie(entry.rolekey, entry.inspireCount) = std::pair(9, 3);
  });
  Move(9, 1011);
  Lend(2, 1011, 1);
  // Hero 2 has a power of only 1 and still stands before the member whose hero is unknown. Reading
  // the list is also what may ask for that hero, and it must not do so again on a later read.
  EXPECT_THAT(In(1011), ElementsAre(2, 9));
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Club_Get_Help_Hero"));
  Lend(9, 1011, 50);
  EXPECT_THAT(In(1011), ElementsAre(9, 2));
  EXPECT_EQ(Dungeon::GetHeroInfo(9)->insprieCount, 3);
}

TEST_F(ClubDungeonTest, ThePlayersCastleIsThatOfHisHeroUntilItIsTakenOut) {
  Enter({1011});
  Lend(kOwnKey, 1011, 10);
  // kNoCastle stands for the castle of the player's own hero, here 1011.
  EXPECT_THAT(In(kNoCastle), ElementsAre(kOwnKey));
  Dungeon::SavePvpHerosInList({MakeShared<HeroXYInfo>()});
  // Saves the list that the store itself handed out. If the store emptied its list before copying,
  // nothing would be left.
  Dungeon::SavePvpHerosInList(*Dungeon::GetPvpHerosInList());
  EXPECT_EQ(Dungeon::GetPvpHerosInList()->size(), 1u);
  Receive<GC_Club_Help_Hero_Delete_Msg>([](auto& answer) { answer.rolekey = kOwnKey; });
  EXPECT_FALSE(Dungeon::IsMyHeroHelped());
  EXPECT_THAT(In(1011), IsEmpty());
}

TEST_F(ClubDungeonTest, TheFirstStatusIsStoredSilently) {
  // The payload "-" means that nothing was published. The second status 1 is published although it
  // equals the first, so it is the first answer that is special and not a lack of change.
  for (const auto& [status, payload] :
       {std::pair<int32_t, std::string>(1, "-"), {1, Value(false).Text()}, {2, Value(true).Text()}}) {
    const auto receive = [&, status = status] { Dungeon::ReceiveBattleStatus(status); };
    EXPECT_EQ(PublishedBy(EmDataType::CLUB_BATTLE_STATUS, receive), payload);
  }
  EXPECT_TRUE(Dungeon::IsFighting());
}

TEST_F(ClubDungeonTest, TheClubsIdTravelsAsItsLow32BitsAndNothingIsAskedWithoutOne) {
  Receive<GC_Update_Club_Info_Msg>([](auto& answer) { answer.clubInfo->id = kClubId; });
  // The answer for club 5 is dropped, since only the low half of the player's own club id matches.
  for (const auto& [club, payload] : {std::pair(kShortClubId, "1011"), {5, "-"}}) {
    const auto receive = [&, club = club] {
      Receive<GC_Club_Pvp_Rank_Msg>(
          [=](auto& answer) { std::tie(answer.clubId, answer.castleId) = std::pair(club, 1011); });
    };
    EXPECT_EQ(PublishedBy(EmDataType::CLUB_BATTLE_PVP_RANK, receive), payload);
  }
  Dungeon::RequestBattleStatus();
  EXPECT_THAT(LastRequest<int32_t>(), ElementsAre(kShortClubId));
  // Without a club the request to enter is not sent, so the earlier status request remains the
  // only one.
  RoleDataCenter::Info().clubId = 0;
  Dungeon::RequestEnterBattle();
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Club_Battle_Status"));
}

struct ClubBossTest : ClubStores {
  using Boss = ClubBossDataCenter;
  void Stock(std::vector<std::pair<int64_t, int32_t>> items) {
    Receive<GC_ClubBoss_Show_BagInfo_List_Msg>([&](auto& answer) {
      for (const auto& values : items) {
        auto& item = Add(answer.showClubBossBagList);
        std::tie(item.key, item.count) = values;
      }
    });
  }
  void Distributed(int64_t key) {
    Receive<GC_ClubBoss_Send_Item_Msg>([=](auto& answer) { answer.key = key; });
  }
  // Writes each entry as its key, an x and its count, in the order of the warehouse.
  static Names Warehouse() {
    Names entries;
    for (const auto& entry : Boss::wareHouseList())
      entries.push_back(Join(entry->Key(), 'x', entry->bossItem->count));
    return entries;
  }
};

TEST_F(ClubBossTest, TheWarehouseMergesAnswersOfOneClubOnly) {
  Stock({{2, 1}, {3, 1}});
  Stock({{1, 4}, {2, 5}});
  // The second answer updates item 2 in place, leaves item 3 alone and appends item 1. An answer
  // is therefore an addition and not the whole stock.
  EXPECT_THAT(Warehouse(), ElementsAre("2x5", "3x1", "1x4"));
  RoleDataCenter::Info().clubId = 5;
  // The role now belongs to another club, so the old entries are dropped before this answer is
  // stored.
  Stock({{7, 1}});
  EXPECT_THAT(Warehouse(), ElementsAre("7x1"));
}

TEST_F(ClubBossTest, EachDistributionTakesTheCountOfItsOwnRequest) {
  Stock({{1, 9}, {2, 3}});
  Boss::SendItem(1, 8, 5);
  // The refused request takes its count of 8 with it. Otherwise the next distribution of item 1
  // would subtract the wrong number.
  RefuseLastRequest();
  Boss::SendItem(1, 2, 5);
  Boss::SendItem(2, 3, 5);
  Distributed(1);
  // A changed shared count must not disturb the second distribution, which takes the 3 of its own
  // request.
  Boss::State().CurSellCount = -1;  // as after the first toast
  Distributed(2);
  Distributed(1);  // that nobody asked for
  // Item 1 keeps 9 - 2 = 7. Item 2 falls to 3 - 3 = 0 and disappears, and the repeated answer for
  // item 1 subtracts nothing.
  EXPECT_THAT(Warehouse(), ElementsAre("1x7"));
}

TEST_F(ClubBossTest, BoughtFightsDependOnTheVipLevelAndNeedTheBossList) {
  // No table is loaded yet, which gives 0 instead of a failure.
  EXPECT_EQ(Boss::CanBuyCountByVipLv(1), 0);
  Tables({{"ArmyBossBuyTemplateVO", "ID,vip,buyNum\n1,0,1\n2,5,3\n3,5,2\n4,10,4\n"}});
  // Level 5 has two rows and takes the 3. Level 12 lies above the last row and uses that one,
  // while 7 falls between two rows and gets nothing.
  for (const auto& [vip, count] : {std::pair(5, 3), {12, 4}, {7, 0}})
    EXPECT_EQ(Boss::CanBuyCountByVipLv(vip), count);
  // There is no boss data to add the fight to, so this answer has no effect. The one after the
  // data raises 2 to 3.
  Receive<GC_ClubBoss_Buy_BattleCount_Msg>();
  Receive<GC_Get_Club_BossInfo_Msg>([](auto& answer) { answer.surplustimes = 2; });
  Receive<GC_ClubBoss_Buy_BattleCount_Msg>();
  EXPECT_EQ(Boss::State().clubBossInfo->surplustimes, 3);
}

TEST_F(ClubBossTest, BarsCompareWithTheLastLeaderAndAreEmptyWithoutOne) {
  EXPECT_EQ(Boss::ShareOfFirstHurt(5), 0);
  Receive<GC_Get_Club_BossRanking_Msg>([](auto& answer) { Add(answer.roleList).hurt = 20; });
  // A ranking without entries does not replace the leader's 20, so the share is 5 / 20 = 0.25.
  Receive<GC_Get_Club_BossRanking_Msg>();
  EXPECT_EQ(Boss::ShareOfFirstHurt(5), 0.25f);
}

// The fixture is the dice screen itself. The store calls its methods, and each call is written
// down in told, with the previous and the current count where they matter.
struct ClubDiceTest : ClubStores, ClubDiceScreen {
  void ShowShakeResultBegin(bool isChange, bool) override { Note(isChange ? "change" : "throw"); }
  void ShowShakeResultEnd() override { Note("end"); }
  bool IsInSight() override { return in_sight; }
  void ResetPreShakeDiceCount() override { told.push_back("reset"); }
  void ShowRankPanelInfo(const List<Shared<ClubDiceRankBean>>&) override { told.push_back("clubs"); }
  void RefreshRankGrid(const List<Shared<ClubDiceRoleBean>>&) override { told.push_back("members"); }
  void Note(std::string_view step) {
    const auto& dice = ClubShakeDiceDataCenter::State();
    told.push_back(Join(step, ' ', dice.preShakeDiceCount, '>', dice.shakeDiceData->imageCount));
  }
  template <class Answer>
  void Images(int32_t count) {
    Receive<Answer>([=](auto& answer) { answer.imageCount = count; });
  }

  Names told;
  bool in_sight = true;
  // Declared last and so destroyed first, before the members that the screen's methods write to.
  Shared<Record> filling = ScreenSlot<ClubDiceScreen>::Fill(*this);
};

TEST_F(ClubDiceTest, TheScreenSeesThePreviousCountOnAThrowButNotOnTheSettlement) {
  // The screen hears nothing of these first two answers, because the game has not been entered
  // yet.
  Images<GC_Club_Start_Dice_Msg>(9);
  Images<GC_Club_Accounts_Dice_Msg>(9);
  Images<GC_Club_Enter_Dice_Msg>(2);
  Images<GC_Club_Start_Dice_Msg>(5);
  Images<GC_Club_Change_Dice_Msg>(6);
  // By the time the screen hears of the settlement, the previous count is already 0 as well,
  // unlike after a throw or a change.
  Images<GC_Club_Accounts_Dice_Msg>(0);
  Receive<GC_Club_Dice_Rank_Msg>();
  // Out of sight, the screen is told nothing of the answer that follows.
  in_sight = false;
  Receive<GC_Club_Show_Image_Msg>();
  EXPECT_THAT(told, ElementsAre("throw 2>5", "change 5>6", "end 0>0", "reset", "clubs"));
}

struct ClubWarTest : ClubStores {
  using War = ClubWarDataCenter;
  // Plays a round in status 2 that ends in 60 seconds. A winner other than 0 marks it as decided,
  // and the kills are left unsorted on purpose of the order check.
  void Pairing(std::vector<int32_t> clubs, int32_t winner = 0) {
    Receive<GC_Show_Club_Fight_Info_Msg>([&](auto& answer) {
      std::tie(answer.clubFightStatus, answer.roundStatus, answer.clubId, answer.time) =
          std::tuple(2, 2, winner, Deadline::In(60'000));
      for (const int32_t id : clubs) Add(answer.groupClubInfo).clubId = id;
      for (const int32_t kills : {3, 9, 5}) Add(answer.killHeroCount).killHeroCount = kills;
    });
  }
  void MembersOf(int32_t club) {
    Receive<GC_Club_Fight_Member_Info_Msg>([=](auto& answer) { Add(answer.ClubMemberInfo).clubId = club; });
  }
};

TEST_F(ClubWarTest, TheOwnClubStandsFirstAndGetsItsMembers) {
  // Members that arrive before any pairing belong to no known match and are not kept.
  MembersOf(5);
  EXPECT_FALSE(War::GetMemberInfo(0, false));
  Pairing({5, kShortClubId});
  EXPECT_TRUE(War::IsMyClubInMatch());
  EXPECT_THAT(Column(*War::State().clubWarData->killHeroCount, &KillHeroInfo::killHeroCount),
              ElementsAre(9, 5, 3));
  War::RequireMemberList();
  EXPECT_EQ(requests.Take().size(), 2u);
  // The answers come in the opposite order to the clubs in the store, so they have to be matched
  // by club id and not by position.
  for (const int32_t club : {5, kShortClubId}) MembersOf(club);
  EXPECT_EQ(War::GetMemberInfo(0, true)->clubId, kShortClubId);
  EXPECT_EQ(War::GetMemberInfo(0, false)->clubId, 5);
}

TEST_F(ClubWarTest, AStageEndsOnTheServersClockOrWithAWinner) {
  EXPECT_FALSE(War::IsOpened());
  Pairing({5});
  SetServerNow(50'000);
  // The stage was announced at 10'000 and ends at 70'000, which leaves 20'000.
  EXPECT_EQ(War::StageEnd().Left(), 20'000);
  EXPECT_TRUE(War::IsFighting());
  // The deadline still lies ahead, but a winner ends the fight at once.
  Pairing({5}, 5);
  EXPECT_FALSE(War::IsFighting());
}

TEST_F(ClubWarTest, ACityIsKeptOnceWithItsLatestFightFirst) {
  for (const int64_t uid : {1, 2, 1}) {
    Receive<GC_Club_Fight_City_Info_Msg>([=](auto& answer) {
      answer.uid = uid;
      for (const int64_t time : {10, 30, 20}) Add(answer.fightInfo).time = time;
    });
  }
  // The second answer for city 1 replaces the first without moving it. Its fights are replaced
  // too, so there are three and not six.
  EXPECT_THAT(Column(War::State().cityInfoList, &GC_Club_Fight_City_Info_Msg::uid), ElementsAre(1, 2));
  EXPECT_THAT(Column(*War::GetCityInfo(1)->fightInfo, &FightInfo::time), ElementsAre(30, 20, 10));
}

TEST_F(ClubWarTest, DebugDataIsNotReplacedByTheServers) {
  ClubWarDebugTool::State().isInDebugMode = true;
  War::CreateDebugData();
  Pairing({5});
  // The pairing names a single club, so two clubs mean that the debug data has stayed.
  EXPECT_EQ(War::State().clubWarData->groupClubInfo->size(), 2u);
  EXPECT_EQ(War::GetMemberInfo(14, false)->Name, "敌敌人 14");
}

}  // namespace
}  // namespace game

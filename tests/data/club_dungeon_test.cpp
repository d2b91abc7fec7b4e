/*
 * Covers the castles of a club battle and the heroes that members lend to them. Answers that lend,
 * move or delete a hero go through the fixture's helpers, and the tests then read back the order
 * of each castle's list, the requests sent on the way and the payloads published. Several tests
 * deliver messages in an awkward order, because a move or an inspiration may arrive before the
 * hero it concerns.
 */
#include "data/club/club_battle_data_center.h"
#include "data/club/club_data_center.h"
#include "data_types/CLUB_BATTLE_PVP_RANK.h"
#include "data_types/CLUB_BATTLE_STATUS.h"
#include "support/club_stores.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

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
      hero.rolekey = key;
      hero.castleId = castle;
      hero.heroDetailed->fightPower = power;
    });
  }
  void Move(int64_t key, int32_t castle, int32_t passed = 0) {
    Receive<GC_Club_Help_Hero_Update_Msg>([=](auto& answer) {
      auto& change = Add(answer.clubHeroHelpChangeList);
      change.rolekey = key;
      change.castleId = castle;
      change.isComplete = passed;
    });
  }
  static std::vector<int64_t> In(int32_t castle) {
    return Column(Dungeon::GetCastleHeroList(castle), &ClubHeroHelpInfo::rolekey);
  }
};

TEST_F(ClubDungeonTest, CastlesFormARingByTheLastDigitOfTheirIds) {
  // Neither 1015 nor the negative id counts, which leaves the ring 1011, 1012, 1014. With 1013
  // absent, 1012 leads on to 1014, both ends wrap round, and the unknown -9 leads to 1011.
  Enter({1011, 1012, 1015, -1011, 1014});
  EXPECT_EQ(Dungeon::State().castleCount, 3);
  for (const auto& [from, back, to] :
       {std::tuple(1012, false, 1014), {1011, true, 1014}, {1014, false, 1011}, {-9, false, 1011}}) {
    EXPECT_EQ(Dungeon::GetNextCastle(from, back), to) << from;
  }
}

TEST_F(ClubDungeonTest, CastleListsFollowEveryChangeOfAHero) {
  Lend(2, 1011, 500);
  Lend(3, 1011, 800);
  Lend(4, 1011, 500);
  // The strongest hero stands first, and heroes of equal power keep the order in which they came.
  EXPECT_THAT(In(1011), ElementsAre(3, 2, 4));
  // Lending a known hero again replaces his entry and sorts him anew, so 3 drops from first to
  // last.
  Lend(3, 1011, 100);
  EXPECT_THAT(In(1011), ElementsAre(2, 4, 3));
  Move(4, 1012, Dungeon::BATTLE_PASSED);  // before anybody has asked for that castle
  Lend(5, 1012, 500);
  Move(2, 1012);
  EXPECT_EQ(Dungeon::GetHeroPassNumber(1012), 1);
  // All three have a power of 500. Sorting ties by key would give 2, 4, 5, but the order of
  // joining the castle is what counts.
  EXPECT_THAT(In(1012), ElementsAre(4, 5, 2));
  EXPECT_THAT(In(1011), ElementsAre(3));
}

TEST_F(ClubDungeonTest, AMemberKnownOnlyByKeyStandsLastAndHisHeroIsAskedForOnce) {
  // The inspiration arrives before the hero himself and has to be kept until his data comes, as
  // the last check shows.
  Receive<GC_Club_Battle_InspireList_Msg>([](auto& answer) {
    auto& entry = Add(answer.clubHeroInspireInfoList);
    entry.rolekey = 9;
    entry.inspireCount = 3;
  });
  Move(9, 1011);
  Lend(2, 1011, 1);
  EXPECT_THAT(In(1011), ElementsAre(2, 9));
  // The move and the reading of the list both meet the unknown hero 9, yet just one request goes
  // out.
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Club_Get_Help_Hero"));
  Lend(9, 1011, 50);
  EXPECT_THAT(In(1011), ElementsAre(9, 2));
  EXPECT_EQ(Dungeon::GetHeroInfo(9)->insprieCount, 3);
}

TEST_F(ClubDungeonTest, ThePlayersCastleIsThatOfHisHeroUntilItIsTakenOut) {
  Enter({1011});
  Lend(kOwnKey, 1011, 10);
  // Asking for kNoCastle gives the list of the castle where the player's own hero stands, here
  // 1011.
  EXPECT_THAT(In(kNoCastle), ElementsAre(kOwnKey));
  Dungeon::SavePvpHerosInList({MakeShared<HeroXYInfo>()});
  // Saves the stored list into itself. Clearing the target before copying would lose the entry.
  Dungeon::SavePvpHerosInList(*Dungeon::GetPvpHerosInList());
  EXPECT_EQ(Dungeon::GetPvpHerosInList()->size(), 1u);
  Receive<GC_Club_Help_Hero_Delete_Msg>([](auto& answer) { answer.rolekey = kOwnKey; });
  EXPECT_FALSE(Dungeon::IsMyHeroHelped());
  EXPECT_THAT(In(1011), IsEmpty());
}

TEST_F(ClubDungeonTest, TheFirstStatusIsStoredSilently) {
  // A payload of "-" means that nothing was published. The first status 1 is only stored, while
  // the same status received again is published as false.
  for (const auto& [status, payload] :
       {std::pair<int32_t, std::string>(1, "-"), {1, Value(false).Text()}, {2, Value(true).Text()}}) {
    const auto receive = [&, status = status] { Dungeon::ReceiveBattleStatus(status); };
    EXPECT_EQ(PublishedBy(EmDataType::CLUB_BATTLE_STATUS, receive), payload);
  }
  EXPECT_TRUE(Dungeon::IsFighting());
}

TEST_F(ClubDungeonTest, TheClubsIdTravelsAsItsLow32BitsAndNothingIsAskedWithoutOne) {
  Receive<GC_Update_Club_Info_Msg>([](auto& answer) { answer.clubInfo->id = kClubId; });
  // The rank answer names the club by the shortened id, so it must match the full id cut to 32
  // bits. An answer for club 5 publishes nothing.
  for (const auto& [club, payload] : {std::pair(kShortClubId, "1011"), {5, "-"}}) {
    const auto receive = [&, club = club] {
      Receive<GC_Club_Pvp_Rank_Msg>([=](auto& answer) {
        answer.clubId = club;
        answer.castleId = 1011;
      });
    };
    EXPECT_EQ(PublishedBy(EmDataType::CLUB_BATTLE_PVP_RANK, receive), payload);
  }
  Dungeon::RequestBattleStatus();
  EXPECT_THAT(LastRequest<int32_t>(), ElementsAre(kShortClubId));
  RoleDataCenter::Info().clubId = 0;
  // With a club id of 0 this sends nothing, so the status request above stays the only one.
  Dungeon::RequestEnterBattle();
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Club_Battle_Status"));
}

}  // namespace
}  // namespace game

/*
 * Drives the club war store with pairing, member and city answers and checks how it orders and
 * keeps them. A pairing names the clubs of a match and sets the stage with its end, and member
 * lists have a place only once their club is paired, so tests send the pairing first unless they
 * check that very rule.
 */
#include "data/club/club_war_data_center.h"
#include "support/club_stores.h"

namespace game {
namespace {

using testing::ElementsAre;

struct ClubWarTest : ClubStores {
  using War = ClubWarDataCenter;
  void Pairing(std::vector<int32_t> clubs, int32_t winner = 0) {
    Receive<GC_Show_Club_Fight_Info_Msg>([&](auto& answer) {
      answer.clubFightStatus = static_cast<int32_t>(EmClubWarStatus::Opened);
      answer.roundStatus = static_cast<int32_t>(EmClubWarRoundStatus::Fighting);
      answer.clubId = winner;
      answer.time = Deadline::In(60'000);
      for (const int32_t id : clubs) Add(answer.groupClubInfo).clubId = id;
      for (const int32_t kills : {3, 9, 5}) Add(answer.killHeroCount).killHeroCount = kills;
    });
  }
  void MembersOf(int32_t club) {
    Receive<GC_Club_Fight_Member_Info_Msg>([=](auto& answer) { Add(answer.ClubMemberInfo).clubId = club; });
  }
};

TEST_F(ClubWarTest, TheOwnClubStandsFirstAndGetsItsMembers) {
  // Without a pairing this list belongs to neither side, so the lookup finds nothing.
  MembersOf(5);
  EXPECT_FALSE(War::GetMemberInfo(0, /*findInMyClub=*/false));
  // The own club is sent second on purpose; members are later found by side, not by their place in
  // the answer.
  Pairing({5, kShortClubId});
  EXPECT_TRUE(War::IsMyClubInMatch());
  EXPECT_THAT(Column(*War::State().clubWarData->killHeroCount, &KillHeroInfo::killHeroCount),
              ElementsAre(9, 5, 3));
  War::RequireMemberList();
  // One request goes out for each of the two clubs.
  EXPECT_EQ(requests.Take().size(), 2u);
  for (const int32_t club : {5, kShortClubId}) MembersOf(club);
  EXPECT_EQ(War::GetMemberInfo(0, /*findInMyClub=*/true)->clubId, kShortClubId);
  EXPECT_EQ(War::GetMemberInfo(0, /*findInMyClub=*/false)->clubId, 5);
}

TEST_F(ClubWarTest, AStageEndsOnTheServersClockOrWithAWinner) {
  EXPECT_FALSE(War::IsOpened());
  Pairing({5});
  SetServerNow(50'000);
  // The end is a fixed point on the server's clock, so moving that clock leaves 20'000 of the
  // 60'000 given.
  EXPECT_EQ(War::StageEnd().Left(), 20'000);
  EXPECT_TRUE(War::IsFighting());
  // The round status still says Fighting; the winner alone ends the fight.
  Pairing({5}, 5);
  EXPECT_FALSE(War::IsFighting());
}

TEST_F(ClubWarTest, ACityIsKeptOnceWithItsLatestFightFirst) {
  // The second answer for city 1 replaces the first in its place instead of adding a third entry.
  for (const int64_t uid : {1, 2, 1}) {
    Receive<GC_Club_Fight_City_Info_Msg>([=](auto& answer) {
      answer.uid = uid;
      for (const int64_t time : {10, 30, 20}) Add(answer.fightInfo).time = time;
    });
  }
  EXPECT_THAT(Column(War::State().cityInfoList, &GC_Club_Fight_City_Info_Msg::uid), ElementsAre(1, 2));
  EXPECT_THAT(Column(*War::GetCityInfo(1)->fightInfo, &FightInfo::time), ElementsAre(30, 20, 10));
}

TEST_F(ClubWarTest, DebugDataIsNotReplacedByTheServers) {
  ClubWarDebugTool::State().isInDebugMode = true;
  War::CreateDebugData();
  // Taking this pairing over would leave one club instead of the two of the debug data.
  Pairing({5});
  EXPECT_EQ(War::State().clubWarData->groupClubInfo->size(), 2u);
  EXPECT_EQ(War::GetMemberInfo(14, /*findInMyClub=*/false)->Name, "敌敌人 14");
}

}  // namespace
}  // namespace game

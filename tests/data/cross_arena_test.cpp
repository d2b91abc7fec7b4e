/*
 * Checks an arena in which a player fields three teams: the phases of its season, the search for
 * an opponent, the grounds of a match, its reports and the team editor. The fixture feeds in
 * tables and server messages, and the tests read back the arena's shared state, the requests sent,
 * the tips, the published data and the count of replays. The tests move the clock and end the
 * requests themselves, so a refusal, silence and a late answer can each be placed exactly.
 */
#include "data/activities/activity_record.h"
#include "data/cross_arena/cross_arena_data_center.h"
#include "data/dots/dots.h"
#include "data/formation/common_formation.h"
#include "data/heroes/hero_queries.h"
#include "data/items/item_entry.h"
#include "data/pvp/pvp_data_center.h"
#include "data/role/functions.h"
#include "data_types/CrossArenaSetCurTeamIndex.h"
#include "data_types/CrossArenaSetMatchStatus.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "enums/modes.h"
#include "enums/red_points.h"
#include "protocol/activity.h"
#include "protocol/newguide.h"
#include "protocol/redpoint.h"
#include "support/arenas_test.h"

namespace game {
namespace {

using testing::ElementsAre;

// A refusal with this code keeps the search alive and a new request follows a second later,
// whereas the -1 used below ends it.
constexpr int32_t kNoOpponentYet = -2091;

struct CrossArenaTest : ArenasTest {
  using Arena = CrossArenaDataCenter;

  // Cycles of 300 ms: teams are made for the first 100, and fight in the other 200.
  CrossArenaTest() {
    // The tests set no code, and the first row applies: two heroes to a team. The 100 at which the
    // second row begins is what the locked third place shows.
    Tables({{"CrossArenaConsTemplateVO", "id,value\n2,200\n3,100\n"},
            {"CrossArenaCodeTemplateVO",
             "id,codeLower,codeTop,heroNumber\n1,0,99,2\n2,100,499,3\n3,500,999,8\n"}});
  }
  void OpenSeason() {
    Receive<GC_Load_OpenFunction_Msg>([](auto& answer) {
      Add(answer.openFunctionList).openFunctionId = static_cast<int32_t>(EmFunctionID::CrossArena);
    });
    Receive<GC_Show_Activity_Msg>([](auto& answer) {
      auto& season = Add(answer.activityList);
      season.type = season.activityType = static_cast<int32_t>(ActivityType::CrossArenaSeason);
      season.operType = 1;
      season.param = "1000";
      season.endTime = 2000;
    });
  }
  void Ground(int32_t won) {
    Receive<GC_PVP_Battle_Msg>([=](auto& ground) { ground.iswin = won; });
  }
  void Refuse(int32_t feedback) {
    // Copied before the message is handled, so that the refusal ends the request that was open on
    // entry even if last_ended is replaced meanwhile.
    const RequestEnded ended = requests.last_ended;
    Receive<GC_Matching_Fight_Msg>([=](auto& answer) { answer.feedback = feedback; });
    ended({RequestEnd::Refused, feedback});
  }
  static Shared<HeroData> Own(int64_t key) { return HeroQueries::GetHeroDataByHeroKey(key); }
  static std::vector<int64_t> Placed(size_t formation) {
    HeroList heroes = Arena::State().allFormationDatas->allFormations[formation].heroList;
    std::erase(heroes, nullptr);
    return KeysOf(heroes);
  }
};

TEST_F(CrossArenaTest, TheSeasonRunsInCyclesThatMustFitIntoIt) {
  using enum ActivityStatus;
  EXPECT_EQ(Arena::GetActivityStatus(), FUN_UNOPEN);
  OpenSeason();
  // Whole cycles start at 1000, 1300 and 1600. One from 1900 would last until 2200, beyond the
  // season's end at 2000, so 1950 is already END although 1900 is reported as the start. At the
  // inner bounds, 1100 still belongs to the making of teams and 1101 to the fight.
  const std::tuple<int64_t, ActivityStatus, int64_t> cases[] = {
      {999, END, 1000},       {1000, PREPARE, 1000}, {1100, PREPARE, 1000}, {1101, FIGHTING, 1000},
      {1299, FIGHTING, 1000}, {1300, PREPARE, 1300}, {1950, END, 1900}};
  for (const auto& [now, phase, start] : cases) {
    SetServerNow(now);
    EXPECT_EQ(Arena::GetActivityStatus(), phase) << now;
    EXPECT_EQ(Arena::State().startTime, start) << now;
    EXPECT_EQ(MUtils::HasData(EmFunctionID::CrossArena), phase == FIGHTING) << now;
    Receive<GC_Red_Point_Msg>();
    EXPECT_EQ(IsDotLit(EmRedPointType::CrossArenaFirstLogin), phase == FIGHTING) << now;
  }
}

TEST_F(CrossArenaTest, AMatchIsDecidedByTwoEqualGroundsOrTheThird) {
  const std::pair<std::vector<int32_t>, bool> matches[] = {
      {{1, 1}, true}, {{0, 0}, false}, {{1, 0, 1}, true}, {{0, 1, 0}, false}};
  for (const auto& [grounds, won] : matches) {
    scenes.replays = 0;
    Arena::StartMatching();
    Receive<GC_Matching_Fight_Msg>();
    for (const int32_t ground : grounds) {
      // Asked before each ground arrives: a single win settles nothing, and after 1, 0 the third
      // ground has to be awaited.
      EXPECT_FALSE(WasPublished(EmDataType::CrossArenaSetMatchStatus));
      Ground(ground);
    }
    EXPECT_TRUE(WasPublished(EmDataType::CrossArenaSetMatchStatus));
    EXPECT_EQ(Arena::ResultNow().is_won, won);
    EXPECT_EQ(scenes.replays, 0);
    // The grounds were held back until now. Going on until SwitchGround returns false gives two
    // replays for 1, 1 and three for 1, 0, 1.
    Arena::StartFight();
    while (Arena::SwitchGround()) continue;
    EXPECT_EQ(scenes.replays, std::ssize(grounds));
  }
}

TEST_F(CrossArenaTest, AReportIsReplayedAtOnceWithItsOwnResult) {
  PrepareFight({.pvpType = EmPVPType::CrossArena, .report = "7", .isWon = true});
  // The ground says lost, yet the result stays 1, as isWon was given with the report. No
  // StartFight is needed here.
  Ground(0);
  EXPECT_EQ(scenes.replays, 1);
  EXPECT_EQ(PvpDataCenter::State().result, 1);
}

TEST_F(CrossArenaTest, MatchingIsRenewedUntilItIsCancelledRefusedOrLost) {
  const auto& statuses = Published(EmDataType::CrossArenaSetMatchStatus);
  Arena::StartMatching();
  Refuse(kNoOpponentYet);
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Matching_Fight"));
  Pass(1000);
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Matching_Fight"));
  EXPECT_EQ(PvpDataCenter::pvpType(), EmPVPType::CrossArena);
  // The flag does not recall the open request. It takes effect once the refusal is back: no
  // renewal follows and no status is published.
  Arena::State().IsMatchCancelled = true;
  Refuse(kNoOpponentYet);
  Pass(1000);
  EXPECT_THAT(requests.Take(), ElementsAre());
  EXPECT_FALSE(WasPublished(EmDataType::CrossArenaSetMatchStatus));

  // A refusal with another code and a request left unanswered both end the search, with one
  // CancelMatch apiece.
  Arena::StartMatching();
  Refuse(-1);
  Deliver();
  Arena::StartMatching();
  requests.last_ended({RequestEnd::Unanswered});
  Deliver();
  ASSERT_EQ(statuses.size(), 2u);
  for (const Args& status : statuses) EXPECT_EQ(status.at(0).As<MatchStatus>(), MatchStatus::CancelMatch);
  EXPECT_EQ(PvpDataCenter::pvpType(), EmPVPType::None);
}

TEST_F(CrossArenaTest, ASearchBesideAnUnansweredOneAsksNothing) {
  Arena::StartMatching();
  Arena::State().IsMatchCancelled = true;
  Arena::StartMatching();
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Matching_Fight"));
  Ground(1);
  Ground(1);
  EXPECT_TRUE(WasPublished(EmDataType::CrossArenaSetMatchStatus)) << "its match is shown instead";
}

TEST_F(CrossArenaTest, AMatchThatComesAfterAnotherFightWasBegunIsDropped) {
  Arena::StartMatching();
  const RequestEnded search = requests.last_ended;
  Arena::CancelMatching();
  const RequestEnded other = BeginFight({.pvpType = EmPVPType::Arena});
  Receive<GC_Matching_Fight_Msg>();
  // These two grounds would decide a match if the search still counted. They are dropped with it,
  // and the ground that comes after the search has ended goes to the other fight.
  Ground(1);
  Ground(1);
  search({RequestEnd::Done});
  EXPECT_FALSE(WasPublished(EmDataType::CrossArenaSetMatchStatus));
  EXPECT_EQ(scenes.replays, 0);
  Ground(1);
  EXPECT_EQ(scenes.replays, 1) << "the other fight";
  Arena::StartMatching();
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Matching_Fight", "CG_Matching_Fight"));
}

TEST_F(CrossArenaTest, HeroesMoveBetweenTeamsThatKeepOne) {
  CommonFormation::Receive(CommonFormation::ConvertTag(CommonFormation::CrossArenaFightFormationTag_1),
                           std::vector<int64_t>{1, 2});
  CommonFormation::Receive(CommonFormation::ConvertTag(CommonFormation::CrossArenaFightFormationTag_2),
                           std::vector<int64_t>{3});
  Arena::LoadFormations(ArenaFormationType::FIGHT, /*isCheck=*/false);
  // Each hero's team and place, and where he is to go.
  Arena::MoveHero(1, 0, 2, 0);
  // Hero 3 is alone in team 1, so the move above is refused, and so is trading team 0 for the
  // empty team 2.
  EXPECT_FALSE(Arena::ExchangeFormations(0, 2));
  EXPECT_THAT(messages.Take(), ElementsAre("tip crossArena105", "tip crossArena105"));
  // Heroes 3 and 2 trade places, which empties neither team. The teams are then 1, 3 and 2, and
  // the exchange turns them round.
  Arena::MoveHero(1, 0, 0, 1);
  EXPECT_TRUE(Arena::ExchangeFormations(0, 1));
  EXPECT_THAT(Placed(0), ElementsAre(2));
  EXPECT_THAT(Placed(1), ElementsAre(1, 3));
}

TEST_F(CrossArenaTest, ReportsAreGroupedByMatch) {
  Receive<GC_Get_Report_Msg>([](auto& answer) {
    for (const auto& [match, time] : {std::pair(7, 300), {5, 100}, {7, 50}}) {
      auto& fight = Add(answer.rankPeportBeanList);
      fight.groupId = match;
      fight.lastBattleTime = time;
    }
  });
  std::vector<int64_t> times;
  for (const auto& match : Arena::State().fightReportData->reportList) {
    for (const auto& fight : match->reportBaseList) times.push_back(fight->lastBattleTime);
  }
  // Match 5 is listed first although it was sent second, and the two fights of match 7 stay
  // together in the order sent.
  EXPECT_THAT(times, ElementsAre(100, 300, 50));
}

TEST_F(CrossArenaTest, TheEditorKeepsToTheDansSlotsAndSavesOnlyRealTeams) {
  CommonFormation::Receive(CommonFormation::ConvertTag(CommonFormation::CrossArenaFightFormationTag_1),
                           std::vector<int64_t>{1, 2, 3});
  const auto& switched = Published(EmDataType::CrossArenaSetCurTeamIndex);
  const auto copy = Arena::LoadFormations(ArenaFormationType::FIGHT, /*isCheck=*/false);
  // Hero 3 was saved in the third place, which is locked, so he is left out and free for another
  // team.
  EXPECT_THAT(Placed(0), ElementsAre(1, 2));
  EXPECT_EQ(Arena::PackageData(nullptr, 1, false)->heroType, ItemInfo::HeroType::None);
  EXPECT_EQ(Arena::PackageData(nullptr, 2, false)->customLockTips, "100");

  // Hero 5 lands in team 1 instead, and the editor turns to it. Toggling him there would empty
  // that team, which gives the first tip; saving while team 2 has nobody gives the second.
  Arena::ToggleHero(Own(5), 0);  // full
  Deliver();
  EXPECT_EQ(switched.at(0).at(0).As<int32_t>(), 1);
  Arena::ToggleHero(Own(5), 1);  // its last hero
  Arena::SaveFormationToServer();
  EXPECT_THAT(messages.Take(), ElementsAre("tip crossArena105", "tip heroTryOut33"));
  EXPECT_FALSE(Arena::IsCanFight(*copy));

  // Hero 3 fills team 1 beside hero 5, so 4 and 6 run over into team 2.
  for (const int64_t key : {3, 4, 6}) Arena::ToggleHero(Own(key), 1);
  EXPECT_THAT(Placed(2), ElementsAre(4, 6));
  EXPECT_FALSE(Arena::IsHaveFreeFormation());
  Arena::SaveFormationToServer();
  EXPECT_THAT(requests.Take(), ElementsAre("CG_CrossArena_Battle"));
  EXPECT_FALSE(Arena::IsInCrossArenaFormation(6)) << "the server has not agreed yet";
  requests.last_ended({RequestEnd::Done});
  EXPECT_TRUE(Arena::IsInCrossArenaFormation(6));
  EXPECT_EQ(CommonFormation::GetFormation(CommonFormation::CrossArenaFightFormationTag_1).at(2),
            CommonFormation::kEmptySlot);
}

}  // namespace
}  // namespace game

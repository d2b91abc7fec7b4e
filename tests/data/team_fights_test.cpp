/*
 * Checks team fighting: which team type is open on a weekday, the heroes a team brings together,
 * the guard against repeated ban requests, and the draw count taken from red dots. The tests send
 * answers or move the clock and then read the static Team.
 */
#include "tables/rows/team_fights.h"
#include "data/team_fights/team_fighting_data_center.h"
#include "enums/functions.h"
#include "enums/red_points.h"
#include "protocol/newguide.h"
#include "protocol/redpoint.h"
#include "support/mode_test.h"

namespace game {
namespace {

using testing::ElementsAre;

struct TeamFightsTest : ModeTest {
  using Team = TeamFightingDataCenter;

  TeamFightsTest() {
    Tables({{"TeamFightingTemplateVO", "id,teamType,openWeek\n1,4,\"1,3\"\n2,4,1\n3,5,\"2,\"\n"},
            {"HeroSkillTemplateVO", "heroID\n10\n20\n"}});
  }
};

// A day begins at five.
TEST_F(TeamFightsTest, TeamTypesOpenOnTheirWeekdaysAndABlankIsSunday) {
  EXPECT_EQ(Team::GetTeamMainList().size(), 2u);
  EXPECT_EQ(Team::GetTeamCurLevelList(4).size(), 2u);
  // Hours count from Monday's midnight. 28 is Tuesday at four, which still belongs to Monday; 29
  // opens type 5. 77 is Thursday, when nothing is open and the index falls back to 0. 149 is
  // Sunday, matched by the blank after the comma in row 3.
  for (const auto& [hours, index] : {std::pair(5, 0), {28, 0}, {29, 1}, {77, 0}, {149, 1}}) {
    SetServerNow(kMonday + hours * kHour);
    EXPECT_EQ(Team::GetTeamMainListOpenIndex(), index) << hours;
  }
}

TEST_F(TeamFightsTest, ATeamPoolsTheHeroesOfItsCurrentMembers) {
  constexpr int32_t kUnknownHero = 404;
  // The second answer replaces the first, so keys 1 to 3 are gone. Key 12 belongs to a hero
  // without a row and is skipped, which leaves 11 and 13.
  for (const int64_t first_key : {1, 11}) {
    Receive<GC_Show_Team_Data_Msg>([&](auto& msg) {
      *Add(msg.memberList).heroList = {Hero(first_key, 10), Hero(first_key + 1, kUnknownHero)};
      *Add(msg.memberList).heroList = {Hero(first_key + 2, 20)};
    });
  }
  EXPECT_FALSE(Team::GetHeroServerDataByKey(1));
  std::vector<int64_t> keys;
  for (const auto& hero : Team::GetCurLevelHeroTowerList()) keys.push_back(hero.xyKey);
  EXPECT_THAT(keys, ElementsAre(11, 13));
}

TEST_F(TeamFightsTest, ARefusedBanCanBeAskedForAgain) {
  Team::RequestBanOnMatch();
  // While the first request is unanswered a second is held back; the refusal below lifts that.
  Team::RequestBanOnMatch();
  EXPECT_EQ(requests.Take().size(), 1u);
  RefuseLastRequest();
  Team::RequestBanOnMatch();
  EXPECT_EQ(requests.Take().size(), 1u);
}

TEST_F(TeamFightsTest, TheServersDotsTellTheDrawsOnceTeamFightingIsOpen) {
  const auto draws = [&] {
    Receive<GC_Red_Point_Msg>([](auto& msg) {
      RedPointInfo& dot = Add(msg.redPointsList);
      dot.type = static_cast<int32_t>(EmRedPointType::TeamFightingReward);
      dot.param1 = 3;
    });
    return Team::State().CurDrawCount;
  };
  // While the function is closed the 3 draws are ignored, and the same message has to come again
  // after the opening to count.
  EXPECT_EQ(draws(), 0);
  Receive<GC_Load_OpenFunction_Msg>([](auto& msg) {
    Add(msg.openFunctionList).openFunctionId = static_cast<int32_t>(EmFunctionID::TeamFighting);
  });
  EXPECT_EQ(draws(), 3);
}

}  // namespace
}  // namespace game

/*
 * Follows a competition from sign-up to the finals through the answers of the server. A status
 * answer sets the phase, its countdown and the round, and from these come the polling, the texts
 * and the first page of the panel. Other tests cover bets, whose mark lasts only as long as their
 * delivery, and the player's own line-up in the latest match. Published values reach subscribers
 * in Deliver, so a test must call it before looking at what they saw.
 */
#include "data/competition/competition_data_center.h"
#include "data_types/Competition_BetStatus.h"
#include "data_types/Competition_Status.h"
#include "protocol/arena.h"
#include "shell/texts.h"
#include "support/arenas_test.h"

namespace game {
namespace {

using testing::ElementsAre;

using enum EmCompetitionStatus;

struct CompetitionTest : ArenasTest {
  using Competition = CompetitionDataCenter;

  // With the milliseconds that are left of it, and the round that is fought.
  void Status(EmCompetitionStatus status, int64_t left, int32_t round = 0) {
    Receive<GC_Get_ContestStatus_Msg>([=](auto& answer) {
      answer.status = static_cast<int32_t>(status);
      answer.countdown = Deadline::In(left);
      answer.round = round;
    });
  }
  // Type 1 is a bet of gold, 2 one of diamonds.
  void Bet(int32_t type, int32_t count) {
    Receive<GC_Contest_Betting_Msg>([=](auto& answer) {
      answer.betting->bettingUid = 9;
      answer.betting->bettype = type;
      answer.betting->bettingCount = count;
    });
  }
};

TEST_F(CompetitionTest, TheStatusIsPolledQuietlyAfterItsCountDownUntilTheLogOut) {
  // Takes the place of the server and records needWait of each package; false means that the poll
  // does not make the player wait.
  struct : Server {
    void SendPackage(int16_t, ByteView, bool needWait, RequestEnded) override { signs.push_back(needWait); }
    std::vector<bool> signs;
  } polls;
  for (const int64_t left : {60'000, 0, -5000}) {
    Status(CONTEST_STATUS_SIGNUP, left);
    // A running countdown is polled 3000 after its end, so 60'000 gives 63'000; one that is
    // already over is polled after 5000. The two passes below stop 500 before and 500 after that
    // moment.
    const int64_t wait = left > 0 ? left + 3000 : 5000;
    Pass(wait - 500);
    EXPECT_THAT(polls.signs, ElementsAre());
    Pass(1000);
    EXPECT_THAT(std::exchange(polls.signs, {}), ElementsAre(false));
  }
  Status(CONTEST_STATUS_SIGNUP, 0);
  LogOut();
  // Longer than the 5000 after which the poll would have come, so the silence shows that the log
  // out cancelled it.
  Pass(6000);
  EXPECT_THAT(polls.signs, ElementsAre());
}

TEST_F(CompetitionTest, ClosingTheScreenLeavesOtherSubscribers) {
  const auto& city = Published(EmDataType::Competition_Status);
  Status(CONTEST_STATUS_SIGNUP, 1000);
  Deliver();
  // Removes the marks of the screen only. The subscriber taken above must still get the second
  // status, which makes two deliveries.
  Competition::RemoveDataMarks();
  EXPECT_FALSE(WasPublished(EmDataType::Competition_Status));
  Status(CONTEST_STATUS_SIGNUP_END, 1000);
  Deliver();
  EXPECT_EQ(city.size(), 2u);
}

TEST_F(CompetitionTest, ABetIsMarkedUntilItsSubscribersHaveSeenIt) {
  Receive<GC_Get_MainContestInfo_Msg>();
  // Delivered before anybody subscribes below, so this bet does not show up in the list of what
  // was seen.
  Bet(1, 10);
  Deliver();
  std::vector<bool> seen;
  context.data.RequestData(
      EmDataType::Competition_BetStatus, [&](const Args&) { seen.push_back(Competition::BetRoleSuccess()); },
      false, false);
  for (const int32_t type : {1, 2}) {
    Bet(type, 30 * type);
    Deliver();
    EXPECT_FALSE(Competition::BetRoleSuccess());
  }
  EXPECT_THAT(seen, ElementsAre(true, true));
  // Each answer carries the new total of its kind and replaces the old one: gold is 30 and not 10
  // + 30.
  const auto [gold, diamonds] = Competition::GetMyBetOnOneRole(9);
  EXPECT_EQ(std::pair(gold, diamonds), std::pair(30, 60));
}

TEST_F(CompetitionTest, TheMainRecordOpensThePanelOnlyForTheRequestThatWantedIt) {
  // Comes before any main record and must pass without a message.
  Receive<GC_ContestSignup_Msg>();
  EXPECT_THAT(messages.Take(), ElementsAre());
  Competition::RequestPanel();
  // One request opens the panel once. The second answer only refreshes the data, so it cannot
  // reopen a panel the player has closed.
  for (const bool opens : {true, false}) {
    Receive<GC_Get_MainContestInfo_Msg>();
    EXPECT_EQ(WasOpened("Competition/CompetitionPanel"), opens);
  }
  Receive<GC_ContestSignup_Msg>();
  for (const auto& [status, own_matches] : {std::pair(CONTEST_STATUS_AUDITION_START_BATTLE, true),
                                            {CONTEST_STATUS_BETTING_BUFF, false},
                                            {CONTEST_STATUS_BEGIN_SETTLEMENT, false}}) {
    Status(status, 1000);
    EXPECT_EQ(Competition::OpensOnOwnMatches(), own_matches) << static_cast<int32_t>(status);
  }
}

TEST_F(CompetitionTest, PhasesAndBlessingsHaveTheirTexts) {
  Tables({{"CompetitionBuffTemplateVO", "ID,libraryId,buffId\n1,1,1250\n2,2,50\n"}});
  // A text that is not installed comes back as its key, which is why most expectations below are
  // keys.
  Localization::Install(
      "Competition_state_audition = A\nCompetition_state_roundx = {0}\nCompetition_Buff_Des = {0}{1}");
  const std::tuple<EmCompetitionStatus, int32_t, std::string> cases[] = {
      {CONTEST_STATUS_SIGNUP, 0, "CommonLabel_none"},
      {CONTEST_STATUS_SIGNUP_END, 1, "Competition_state_audition_End"},
      {CONTEST_STATUS_AUDITION_END_BATTLE, 3, "A3"},
      {CONTEST_STATUS_BETTING_BUFF, 1, "CommonLabel_none"},
      {CONTEST_STATUS_ELIMINATE_START_BATTLE, 2, "Competition_knockoutBattle_half"},
      {CONTEST_STATUS_ELIMINATE_END, 4, "Competition_knockoutBattle_finals"},
      {CONTEST_STATUS_ELIMINATE_END_BATTLE, 5, ""}};
  for (const auto& [status, round, text] : cases) {
    Status(status, 1000, round);
    EXPECT_EQ(Competition::GetCurFightstateDes(), text) << static_cast<int32_t>(status);
  }
  EXPECT_EQ(Competition::GetFightStateDes(2, 4), "");
  // The table value is divided by 100 and shown with two decimals and a sign: 1250 becomes +12.50
  // and 50 becomes -0.50.
  EXPECT_EQ(Competition::GetBuffTips(1) + Competition::GetBuffTips(2), "+12.50-0.50");
  Localization::Clear();
}

TEST_F(CompetitionTest, ThePlayersOwnSideIsFoundInTheLatestMatch) {
  Receive<GC_Get_SelfScheduleInfo_Msg>([](auto& schedule) {
    Add(schedule.battleInfoList).winuid = 1;
    const auto players = Add(schedule.battleInfoList).contestRoleList;
    // The player stands second in the match, and each hero key is the role times 100, so 100
    // proves that the right side was picked; 700 would be the opponent's.
    for (const int64_t role : {7, 1}) {
      auto& player = Add(players);
      player.roleKey = role;
      Add(player.heroInfoList).key = role * 100;
    }
  });
  EXPECT_EQ(Competition::GetSumOfRoundNum(), 1);
  const auto line_up = Competition::GetMyCurArenaHeroOn();
  ASSERT_EQ(line_up.size(), 1u);
  EXPECT_EQ(std::pair(line_up[0]->heroKey, line_up[0]->index), std::pair(int64_t{100}, 1));
  // An index past the end is cut to the last match, which is 1 for two matches.
  Competition::SetCurShowbattleInfoIndex(5);
  EXPECT_EQ(Competition::CurShowbattleInfoIndex(), 1);
}

}  // namespace
}  // namespace game

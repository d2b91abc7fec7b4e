/*
 * Checks the rules of the championship as plain functions: a test hands in a stage, a number or a
 * record filled by hand and compares the answer with a table of cases. The tables often stand on
 * both sides of a border, so a limit that moves shows up as one failing row. Only the knockout
 * tests share a fixture. It collects their matches in one Knockout, whose round, state and fight
 * are plain fields that keep their last value until a test sets them again.
 */
#include <gtest/gtest.h>

#include "enums/modes.h"
#include "features/all_star/duels.h"
#include "features/all_star/entrance.h"
#include "features/all_star/guess.h"
#include "features/all_star/honours.h"
#include "features/all_star/knockout.h"
#include "features/all_star/own_team.h"
#include "features/all_star/popularity.h"
#include "features/all_star/rounds.h"
#include "features/all_star/scores.h"
#include "features/all_star/stakes.h"
#include "features/all_star/steps.h"
#include "protocol/allstar.h"
#include "tables/rules/shares.h"

namespace game::all_star {
namespace {

using enum EmCrossServAllStarStatus_UI;

// The stages of the championship between servers, as Stage{n}: 1 before it, 2 and 3 the qualifying and its
// result, 4 the battle for scores, 5 the draw, 6 and 7 the groups, 8 and 9 the final, 10 after it.

TEST(WorldChampionship, EachSectionLeadsSomewhereInItsTime) {
  // The flag in third place decides at stage 4: Scorebattle leads to the _Battle panel when it is
  // true and to the _Rank panel when it is false. Prebattle has no panel left by then and answers
  // with a tip.
  const std::tuple<Section, int32_t, bool, std::string_view> cases[] = {
      {CSASSUI_Prebattle, 1, false, "csaClickTips35"},
      {CSASSUI_Prebattle, 2, false, "CrossServerAllStar/CrossServerAllStarQualifyingPanel"},
      {CSASSUI_Prebattle, 3, false, "CrossServerAllStar/CrossServerAllStarPreheatingEndPanel"},
      {CSASSUI_Prebattle, 4, true, "csaClickTips35"},
      {CSASSUI_Scorebattle, 2, true, "csaClickTips35"},
      {CSASSUI_Scorebattle, 3, true, "CrossServerAllStar/CrossServAllStarScorebattle_Rank"},
      {CSASSUI_Scorebattle, 4, true, "CrossServerAllStar/CrossServAllStarScorebattle_Battle"},
      {CSASSUI_Scorebattle, 4, false, "CrossServerAllStar/CrossServAllStarScorebattle_Rank"},
      {CSASSUI_Teambattle, 5, true, "csaClickTips14"},
      {CSASSUI_Teambattle, 6, true, "CrossServerAllStar/CrossServerAllStarGroupPhasePanel"},
      {CSASSUI_Champoinbattle, 7, true, "csaClickTips35"},
      {CSASSUI_Champoinbattle, 10, true, "CrossServerAllStar/CrossServerAllStarChampionshipsMatchPanel"}};
  for (const auto& [section, stage, in_scores, expected] : cases) {
    const SectionDoor door = DoorOf(section, Stage{stage}, in_scores);
    // An empty refusal means that the door leads to its panel. The refusal is looked at first, so
    // one column can hold both kinds of answer, and a row that expects a panel fails as soon as
    // there is a refusal.
    EXPECT_EQ(door.refusal.empty() ? door.panel : door.refusal, expected) << stage;
  }
}

TEST(WorldChampionship, ATeamIsSetBeforeTheFightsOfItsSection) {
  // An empty text means that the team may be set. Values left out of a question keep their
  // defaults, so a row spells out just what matters to it: at stage 7 a 1 in fourth place is
  // accepted, and the same question with true in sixth place is refused.
  const std::pair<TeamQuestion, std::string_view> cases[] = {
      {{CSASSUI_Scorebattle, Stage{2}, true}, "interfaceId153"},
      {{CSASSUI_Scorebattle, Stage{4}, true, 3}, ""},
      {{CSASSUI_Scorebattle, Stage{4}, false}, "csaClickTips30"},
      {{CSASSUI_Teambattle, Stage{5}, true}, "interfaceId153"},
      {{CSASSUI_Teambattle, Stage{7}, true, 1}, ""},
      {{CSASSUI_Teambattle, Stage{7}, false, 2}, "csaClickTips66"},
      {{CSASSUI_Teambattle, Stage{7}, true, 1, true, true}, "csaClickTips66"},
      {{CSASSUI_Teambattle, Stage{6}, true, 1, false}, "csaTips96"},
      {{CSASSUI_Champoinbattle, Stage{10}, true}, "interfaceId152"}};
  for (const auto& [question, refusal] : cases) {
    EXPECT_EQ(TeamRefusal(question), refusal) << static_cast<int32_t>(question.stage);
  }
}

// A day includes its last second: 86400 still belongs to day 1, and 86401 begins day 2. A time
// before the start, such as -5, gives day 1 as well instead of 0 or less.
TEST(WorldChampionship, EachStageHasItsRankingOfTheCrowdsFavourites) {
  for (const auto& [seconds, day] : {std::pair(-5, 1), {0, 1}, {86400, 1}, {86401, 2}})
    EXPECT_EQ(DayOfEvent(seconds), day) << seconds;
  using enum CrowdRanking;
  // None is a regular answer that callers have to expect, here at stages 1 and 10 on either side
  // of the event.
  const std::pair<int32_t, CrowdRanking> cases[] = {
      {1, None}, {3, Qualifying}, {4, Scores}, {8, Groups}, {10, None}};
  for (const auto& [stage, ranking] : cases) EXPECT_EQ(RankingOf(Stage{stage}), ranking) << stage;
}

TEST(Duels, BothPlayersAreShownWithWhatTheRecordTellsOfThem) {
  const auto local = MakeShared<AllStarBetLog>();
  // The guest's power is spelled guesFightPower in both bet logs, without the t of the other guest
  // fields. A name put together from guest and FightPower would miss it, and the 9 expected below
  // holds DuelOf to finding it.
  local->homeName = "Ada", local->guestName = "Bo", local->guesFightPower = 9;
  local->homeHeadframeId = local->guestHeadframeId = local->homeNameColor = local->guestNameColor = 7;
  local->homeVip = local->guestVip = 3;
  const auto world = MakeShared<CrossAllStarBetLog>();
  world->homeName = "Ada", world->guestName = "Bo", world->guesFightPower = 9;
  // The picture lies in a HeadImage field here and in a head frame field in the other two records.
  // All three have to end up in headFrameId.
  world->homeHeadImage = world->guestHeadImage = 7;
  world->homeServerName = world->guestServerName = "Ember Hollow";
  const auto scores = MakeShared<CrossWarLogBean>();
  scores->name = "Ada", scores->targetName = "Bo", scores->targetFightPower = 9;
  scores->headFrameId = scores->targetHeadFrameId = 7;
  // The last two arguments tell how the field names of each side begin, which lets one function
  // serve three types of record. CrossWarLogBean has plain names for one side and target before
  // those of the other.
  for (const auto& line :
       {DuelOf(local, "home", "guest"), DuelOf(world, "home", "guest"), DuelOf(scores, "", "target")}) {
    EXPECT_EQ(line.players[0].name, "Ada");
    EXPECT_EQ(line.players[1].name, "Bo");
    EXPECT_EQ(line.players[1].power, 9);
    for (const PlayerLook& player : line.players) {
      EXPECT_EQ(player.headFrameId, 7) << player.name;
      // What a record does not tell stays at its zero value: name colours come from AllStarBetLog
      // alone, and server names below from CrossAllStarBetLog alone.
      EXPECT_EQ(player.nameColor, line.entry.Is<AllStarBetLog>() ? 7 : 0);
      EXPECT_EQ(player.vip, 0) << "not every list has room for it";
    }
    EXPECT_EQ(line.servers[1], line.entry.Is<CrossAllStarBetLog>() ? "Ember Hollow" : "");
  }
  // The 3 was in the record all along, but it comes out as 0 until the caller asks for it with
  // VipMarks::Shown.
  EXPECT_EQ(DuelOf(local, "home", "guest", VipMarks::Shown).players[1].vip, 3);
}

TEST(WorldChampionship, TheOwnScoreIsComparedWithTheStrongestContenders) {
  EXPECT_EQ(ChangeText(100, 130), "+30");
  EXPECT_EQ(ChangeText(100, 90), "-10");
  // The rate is a whole percentage: 90 of 130 is 69.2 and gives 69. A best score of 0 has to be
  // caught before the division and gives 0.
  for (const auto& [score, best, rate] : {std::tuple(90, 130, 69), {130, 130, 100}, {5, 0, 0}})
    EXPECT_EQ(ScoreRate(score, best), rate) << score;

  std::vector<Shared<CrossArenaRankBean>> players;
  for (int64_t key = 1; key <= 7; ++key) {
    players.push_back(MakeShared<CrossArenaRankBean>());
    players.back()->roleId = key;
    players.back()->fight = key * 10;
  }
  const auto keys = [&](int64_t own, size_t first) {
    std::vector<int64_t> shown;
    for (const auto& player : Contenders(players, own, first)) shown.push_back(player->roleId);
    return shown;
  };
  // The own player leads, followed by four others from the strongest down. Without player 3 that
  // order is 7, 6, 5, 4, 2, 1, so a start at index 4 gives 2 and 1 and then wraps round to 7 and
  // 6. A key that is not in the list, such as 99, leaves just the four.
  EXPECT_EQ(keys(3, 0), (std::vector<int64_t>{3, 7, 6, 5, 4}));
  EXPECT_EQ(keys(3, 4), (std::vector<int64_t>{3, 2, 1, 7, 6}));
  EXPECT_EQ(keys(99, 0), (std::vector<int64_t>{7, 6, 5, 4}));
}

TEST(Stakes, ChitsAreUsedBeforeGems) {
  // Chits pay as far as they go and gems pay the rest, so 5 with 3 chits owned is split into 3 and
  // 2. Chits beyond the stake are left alone, and a count of -1 is taken as 0, or the gems would
  // come to 6.
  for (const auto& [count, owned, chits, gems] :
       {std::tuple(5, 3, 3, 2), {5, 0, 0, 5}, {5, 7, 5, 0}, {5, -1, 0, 5}}) {
    const StakeSplit split = SplitStake(count, owned);
    EXPECT_EQ(std::pair(split.chits, split.gems), (std::pair<int64_t, int64_t>(chits, gems))) << owned;
  }
}

TEST(Stakes, TheLeastOneWinsSomething) {
  // A payout is cut to whole units, so a small stake at low odds may bring back no more than
  // itself. With a whole share of 10000, 9 at odds of 11000 gives 9.9 and is cut to 9; 10 is the
  // first stake that gains, with 11.
  for (const auto& [odds, least] : {std::pair(11000, 10), {12000, 5}, {16000, 2}, {20000, 1}, {100000, 1}}) {
    EXPECT_EQ(LeastStake(odds), least) << odds;
    EXPECT_GT(least * odds / kWholeShare, least);
  }
}

TEST(WorldChampionship, AMatchIsWonByTheMostOfItsThreeFights) {
  AllstarBattleInfo match;
  // The order of the roles matters, because wins and winner are told by position in this list: 0
  // is player 7 and 1 is player 8.
  for (const int64_t key : {7, 8}) {
    match.allStarRoleList->push_back(MakeShared<AllStarRoleInfo>());
    match.allStarRoleList->back()->roleKey = key;
  }
  // Fights are separated by = and end with # and the key of their winner. One fight makes it 1 to
  // 0 but names no winner yet. In the third row player 8 has two of three, so the winner is index
  // 1.
  const std::tuple<std::string, std::array<int32_t, 2>, std::optional<size_t>> cases[] = {
      {"", {0, 0}, {}},
      {"501#7", {1, 0}, {}},
      {"501#7=502#8=503#8", {1, 2}, 1},
      {"501#7=502#8=503#7", {2, 1}, 0}};
  for (const auto& [fights, wins, winner] : cases) {
    match.battleinfoStr = fights;
    EXPECT_EQ(WinsOf(match), wins) << fights;
    EXPECT_EQ(WinnerOf(match), winner) << fights;
  }
  // Group numbers run on, but the areas start over: 1 to 16, 17 to 24 and 25 to 28 each begin in
  // area 1 and end in area 4.
  for (const auto& [group, area] : {std::pair(1, 1), {16, 4}, {17, 1}, {24, 4}, {25, 1}, {28, 4}})
    EXPECT_EQ(AreaOf(group), area) << group;
}

TEST(WorldChampionship, TheCrowdFollowsTheBets) {
  const List<int32_t> bets = {1, 2}, none;
  // A share is taken of the sum of the bets, here 1 of 3 and 2 of 3. An empty list has neither a
  // sum to divide by nor an entry to read, and gives 0% without a decimal.
  EXPECT_EQ(SupportText(bets, 0), "33.3%");
  EXPECT_EQ(SupportText(bets, 1), "66.7%");
  EXPECT_EQ(SupportText(none, 0), "0%");
  EXPECT_EQ(FanCount(100, 0), 100);
  EXPECT_EQ(FanCount(100, 300), 111);
}

// The players of match g have the keys 10 g and 10 g + 1.
struct KnockoutTest : testing::Test {
  // A winner of 0 leaves the match open. The order of the two keys is the order of the players in
  // the match.
  Shared<AllstarBattleInfo> Add(int32_t group, int64_t first, int64_t second, int64_t winner) {
    const auto match = MakeShared<AllstarBattleInfo>();
    match->group = group;
    match->winuid = winner;
    for (const int64_t key : {first, second}) {
      match->allStarRoleList->push_back(MakeShared<AllStarRoleInfo>());
      match->allStarRoleList->back()->roleKey = key;
    }
    knockout.championGameList->push_back(match);
    return match;
  }
  Knockout knockout;
};

TEST_F(KnockoutTest, ResultsWaitForTheEndOfTheRound) {
  const auto decided = Add(1, 10, 11, 11), open = Add(3, 30, 31, 0);
  // A winner on record is not told while the round is fought: match 1 has its winuid from the
  // start, yet it counts as undecided in state 1. Match 3 has none, but it belongs to round 1 and
  // so takes no bets in round 2.
  const std::tuple<int32_t, int32_t, int32_t, bool, bool, bool> cases[] = {
      // round, its state, fight: the first is decided, the second takes bets, and is fought
      {1, 0, 0, true, true, false},
      {1, 1, 1, false, false, true},
      {2, 0, 0, true, false, false}};
  for (const auto& [round, state, fight, is_decided, takes_bets, is_fought] : cases) {
    knockout.curRound = round;
    knockout.championStatus = state;
    knockout.championBttleNum = fight;
    EXPECT_EQ(IsDecided(knockout, *decided), is_decided) << round;
    EXPECT_EQ(TakesBets(knockout, *open), takes_bets) << round;
    EXPECT_EQ(IsFighting(knockout, *open), is_fought) << round;
  }
  // These lines depend on the round 2 and state 0 that the loop leaves behind. Player 11 has won,
  // 10 has lost, and 99 is in no match and counts as out. Losing match 9 puts 11 out although his
  // earlier win stays in the list.
  EXPECT_FALSE(IsOut(knockout, 11));
  EXPECT_TRUE(IsOut(knockout, 10));
  EXPECT_TRUE(IsOut(knockout, 99));
  Add(9, 11, 30, 30);  // the next round
  EXPECT_TRUE(IsOut(knockout, 11));
}

TEST_F(KnockoutTest, ItOpensWhereThePlayerPlaysAndKnowsHisBets) {
  const auto upper = Add(1, 10, 11, 0), lower = Add(2, 20, 21, 0);
  // Group 1 lies in the upper half and group 2 in the lower one. In round 2 player 20 is still
  // found through his match of round 1. Whoever has no match gets the upper half, and round 3
  // takes 20 to the last four instead.
  const std::tuple<int32_t, int64_t, KnockoutPage> cases[] = {{1, 11, KnockoutPage::UpperHalf},
                                                              {1, 20, KnockoutPage::LowerHalf},
                                                              {2, 20, KnockoutPage::LowerHalf},
                                                              {1, 99, KnockoutPage::UpperHalf},
                                                              {3, 20, KnockoutPage::LastFour}};
  for (const auto& [round, player, page] : cases) {
    knockout.curRound = round;
    EXPECT_EQ(HomePage(knockout, player), page) << round << " " << player;
  }
  GC_AllStar_BetLog_Msg bets;
  // A settled bet no longer counts: the one on 10 is kWrong, so match 1 has none. The open one on
  // 21 counts for match 2 through its second player.
  for (const auto& [backed, result] : {std::pair(10, kWrong), {21, kOpenBet}}) {
    bets.betLogList->push_back(MakeShared<AllStarBetLog>());
    bets.betLogList->back()->betUid = backed;
    bets.betLogList->back()->resultStatus = result;
  }
  EXPECT_FALSE(HasBet(bets, *upper));
  EXPECT_TRUE(HasBet(bets, *lower));
}

TEST_F(KnockoutTest, AHalfEndsWithTheSemiFinalOfItsTwoWinners) {
  knockout.curRound = 3;
  for (const int32_t group : {1, 2, 3, 4, 5, 6, 7, 8}) Add(group, group * 10, group * 10 + 1, group * 10);
  Add(9, 10, 30, 10);
  Add(10, 20, 40, 40);
  Add(11, 50, 70, 70);
  Add(12, 60, 80, 60);
  // The semi-finals are numbered crosswise. 13 joins the winners of 10 and 12, who come from even
  // groups, and 14 those of 9 and 11, who come from odd ones. The upper half therefore ends with
  // 14 and not with 13.
  Add(13, 40, 60, 0);
  Add(14, 10, 70, 0);
  const auto group_of_last = [&](KnockoutPage page) {
    const auto rounds = RoundsOf(knockout, page);
    // A match that is not there yet keeps its place in the round but has no entry, which is told
    // as 0 here. That is the case once pop_back has taken out match 14.
    const auto& last = rounds.back().matches.front().entry;
    return last ? last.As<AllstarBattleInfo>()->group : 0;
  };
  EXPECT_EQ(group_of_last(KnockoutPage::UpperHalf), 14);
  EXPECT_EQ(group_of_last(KnockoutPage::LowerHalf), 13);
  knockout.championGameList->pop_back();
  EXPECT_EQ(group_of_last(KnockoutPage::UpperHalf), 0);
}

TEST(Bets, TheServerNamesWhoIsBackedFirst) {
  AllStarBetInfo bet;
  bet.homePowerValue = 500;
  bet.guestPowerValue = 300;
  const std::tuple<int64_t, int32_t, int32_t, int64_t> cases[] = {
      {7, kWithCoins, 0, 500}, {7, kWithToken, 1, 500}, {8, kWithToken, 2, 300}, {8, kWithCoins, 3, 300}};
  // homeUid is whoever is backed, and homePowerValue goes with him, while the 7 passed in is the
  // first player of the match. With 8 backed the 500 is his, so index 0 gets the guest's 300. The
  // ways are not parallel: coins and token are 0 and 1 for the first player, but 3 and 2 for the
  // second.
  for (const auto& [backed, kind, way, first_power] : cases) {
    bet.homeUid = backed;
    bet.betType = kind;
    EXPECT_EQ(WayOf(bet, 7), way);
    EXPECT_EQ(PowerOf(bet, 7, 0), first_power) << way;
  }
  bet.homeUid = 0;
  EXPECT_EQ(PowerOf(bet, 7, 0), 500) << "nobody is backed yet";
}

TEST(Ladder, PlacesBeyondAThousandAreNotTold) {
  EXPECT_EQ(RankText(1000), "1000");
  EXPECT_EQ(RankText(1001), "1000+");
}

}  // namespace
}  // namespace game::all_star

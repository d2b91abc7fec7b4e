/*
 * Answers questions about the matches, players and bets of the cross-server championship from the
 * stage answers already received. The group number ties it together: a round stands for a range of
 * groups, MatchesOf takes that range from the team or the champion answer, and the pages,
 * popularity lists and open bets are all built on the result. The Receive methods store what
 * arrives in the shared state and publish it. Those for bets also keep BetRoleKeyList in step with
 * BetList and then check the dots, which count these bets.
 */
#include <algorithm>

#include "data/all_star/all_star_dots.h"
#include "data/all_star/cross_all_star_data_center.h"
#include "data/has_base.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"

#include "data_types/CrossServAllStarGuessBet.h"
#include "data_types/CrossServAllStarGuessChampion.h"
#include "data_types/CrossServAllStarGuessHistory.h"
#include "data_types/CrossServAllStarScoreBattlePopularityRanking.h"
#include "data_types/CrossServAllStar_PrebattleOpponentDataUpdate.h"
#include "enums/modes.h"
#include "protocol/answers.h"
#include "shell/toast.h"

namespace game {
namespace {

using Championship = CrossServAllStarDataCenter;
using enum EmCrossServAllStarStatus;
using enum EmCrossServAllStarStatus_UI;

// The groups number the matches of the whole bracket.
struct GroupRange {
  // The default range runs from 0 to -1 and holds no group, so round 0 in the table below has no
  // matches.
  int32_t first = 0, last = -1;
  bool Holds(int32_t group) const { return first <= group && group <= last; }
};
// By round, from 1. After the fifth, which is the last, its matches stay.
constexpr GroupRange kGroupsOfRound[] = {{}, {1, 16}, {17, 24}, {25, 28}, {29, 30}, {31, 32}, {31, 32}};
// Round 5 covers groups 31 and 32 together; these two ranges take it apart into its single
// matches.
constexpr GroupRange kFinalGroup = {31, 31}, kThirdPlaceGroup = {32, 32};
constexpr int32_t kQuarterFinals = 3, kSemiFinals = 4, kFinals = 5;  // rounds
enum BetSide : int32_t { kOnHome = 1, kOnGuest = 2 };                // what a bet's `betResult` tells

// A named stage is looked up alone. With CSASS_None the preferred stages are tried in the order
// given, those later than the current one are passed over, and the first answer found is kept. If
// that record is of another type the result is null. Both lookups pass false, unlike the calls in
// the dots code that are meant to ask the server.
template <class Answer>
Shared<Answer> AnswerOfStage(Championship::Stage stage,
                             std::initializer_list<Championship::Stage> preferred) {
  Shared<Record> answer = stage == CSASS_None ? nullptr : Championship::GetDataByStatus(stage, false);
  for (const Championship::Stage other : preferred) {
    // Whoever has asked about a stage that is still to come has an empty answer.
    if (stage == CSASS_None && !answer && other <= Championship::State().crtStatus)
      answer = Championship::GetDataByStatus(other, false);
  }
  return answer.Is<Answer>() ? answer.As<Answer>() : nullptr;
}

Championship::Matches MatchesOf(GroupRange groups) {
  Shared<List<Shared<AllstarBattleInfo>>> all;
  // Groups up to 28 are in the team answer, later ones in the champion answer. So 25 to 28 reads
  // the first and 29 to 30 the second; a range across that border would find only part of its
  // matches.
  if (groups.last <= kGroupsOfRound[kQuarterFinals].last) {
    if (const auto teams = Championship::GetPlayerTeamBattle()) all = teams->teamGameList;
  } else if (const auto champions = Championship::GetPlayerChampionBattle()) {
    all = champions->championGameList;
  }
  auto matches = Where(ItemsOf(all), [&](const auto& match) { return groups.Holds(match->group); });
  std::ranges::stable_sort(matches, {}, [](const auto& match) { return match->group; });
  return matches;
}

Championship::Matches MatchesOfRound(int32_t round) { return MatchesOf(EntryAt(kGroupsOfRound, round)); }

// The round that the screens show of an answer.
int32_t ShownRound(const GC_Cross_Teambattle_msg_Msg& teams) {
  // Any other round, such as 0 or 4, is shown as the quarter-finals.
  return teams.curRound == 1 || teams.curRound == 2 ? teams.curRound : kQuarterFinals;
}
int32_t ShownRound(const GC_Cross_Championbattle_msg_Msg& champions) {
  return champions.curRound == kSemiFinals ? kSemiFinals : kFinals;
}

Championship::Matches PageOfRound(int32_t round, int32_t pages, int32_t page) {
  const Championship::Matches all = MatchesOfRound(round);
  const auto total = static_cast<int32_t>(all.size());
  // With 4 pages only 0 to 3 are valid. A page count of 0 passes this test and is dealt with by
  // the two divisions, which both avoid dividing by it.
  if (pages > 0 && (page < 0 || page >= pages)) return {};
  // With 16 matches on 4 pages, page 2 starts at index 8 and takes 4 matches, 8 to 11.
  const int32_t first = Championship::GetStartIndexByBattleNum(total, pages, page);
  int32_t count = pages > 0 ? total / pages : 0;
  // With fewer matches than pages the division gives 0, and this still shows one. The start index
  // is then 0 as well, so the copied range stays inside the list.
  if (round == kQuarterFinals && total > 0) count = std::max(count, 1);
  return {all.begin() + first, all.begin() + first + count};
}

Championship::Players PlayersOfRound(int32_t round) {
  Championship::Players players;
  for (const auto& match : MatchesOfRound(round))
    std::ranges::copy(ItemsOf(match->allStarRoleList), std::back_inserter(players));
  return players;
}

int32_t IndexOfPlayer(const Championship::Players& players, int64_t roleKey) {
  return IndexWhere(players, [&](const auto& player) { return player->roleKey == roleKey; });
}

// No value means that the answer is missing, while an empty list means that it names no players.
// GetPopularRank depends on this difference. Players of equal popularity stay in bracket order.
template <class Answer>
std::optional<Championship::Players> ByPopularity(const Shared<Answer>& answer) {
  if (!answer) return {};
  auto players = PlayersOfRound(ShownRound(*answer));
  std::ranges::stable_sort(players, std::ranges::greater(),
                           [](const auto& player) { return player->popularity; });
  return players;
}

// Bets close with the round's second battle.
template <class Answer>
int32_t OpenBets(const Shared<Answer>& answer) {
  if (!answer || answer->championBttleNum > 1) return 0;
  const auto matches = static_cast<int32_t>(Championship::GetBattleInfo(answer->curRound).size());
  // Eight matches and three bets leave five open. The test for 0 matters when bets are known but
  // the round's matches are not shown: the difference would be negative.
  return matches == 0 ? 0 : matches - Championship::GetAlreadyBetNum(answer->curRound);
}

// A betResult other than 1 or 2 names no side and gives no player.
std::optional<int64_t> PlayerBetOn(const CrossAllStarBetLog& bet) {
  if (bet.betResult == kOnHome) return bet.homeRoleKey;
  return bet.betResult == kOnGuest ? std::optional(bet.guestRoleKey) : std::nullopt;
}

Shared<List<Shared<CrossArenaRankBean>>> ScoreRanking() {
  const auto answer = AnswerOfStage<GC_Cross_Scorebattle_msg_Msg>(CSASS_Scorebattle, {});
  return answer ? answer->crossArenaRankBean : nullptr;
}

// The score lists are searched by the roleKey of RoleDataCenter, the bracket by crossServRoleKey.
// The two lookups cannot stand in for each other.
Shared<CrossArenaRankBean> OwnScoreEntry(const Shared<List<Shared<CrossArenaRankBean>>>& players) {
  return FirstWhere(ItemsOf(players),
                    [](const auto& player) { return player->roleId == RoleDataCenter::Info().roleKey; });
}

const AnswerHandlers kBracketHandlers{Championship::ReceivePrebattleOpponent, Championship::ReceiveRankData,
                                      Championship::ReceiveGuessHistoryData,
                                      Championship::ReceiveGuessBetData,
                                      Championship::ReceiveGuessChampionData};

}  // namespace

Shared<GC_Cross_Prebattle_msg_Msg> Championship::GetPlayerPerBattle(Stage status) {
  return AnswerOfStage<GC_Cross_Prebattle_msg_Msg>(status, {CSASS_Prebattle, CSASS_Prebattle_Over});
}

Shared<GC_Cross_Teambattle_msg_Msg> Championship::GetPlayerTeamBattle(Stage status) {
  return AnswerOfStage<GC_Cross_Teambattle_msg_Msg>(
      status, {CSASS_Teambattle, CSASS_Teambattle_Show, CSASS_Teambattle_Loot});
}

Shared<GC_Cross_Championbattle_msg_Msg> Championship::GetPlayerChampionBattle(Stage status) {
  // The finished stage comes first, so once it is reached its answer wins over those from the
  // battles before it.
  return AnswerOfStage<GC_Cross_Championbattle_msg_Msg>(
      status, {CSASS_Championbattle_Over, CSASS_Championbattle, CSASS_Championbattle_Show});
}

void Championship::ReceivePrebattleOpponent(const Shared<GC_Cross_AllStar_Arena_Update_Msg>& msg) {
  const auto preliminaries = GetPlayerPerBattle(CSASS_Prebattle);
  // The new opponents are written into the kept preliminaries answer, where later readers find
  // them. If this check fails, the message is dropped and nothing is published.
  if (!HasBase(preliminaries, *msg)) return;
  preliminaries->crossArenaRankBean = msg->CrossArenaRankBean;
  Publish(EmDataType::CrossServAllStar_PrebattleOpponentDataUpdate, {msg->CrossArenaRankBean});
}

// The second search counts when the list of the qualified is filled but lacks the player:
// GetScoreBattlePlayers then never looks at the score ranking.
bool Championship::SelfIsInScoreBattle() { return GetSelfScoreBattle() || OwnScoreEntry(ScoreRanking()); }
Shared<CrossArenaRankBean> Championship::GetSelfScoreBattle() {
  return OwnScoreEntry(GetScoreBattlePlayers());
}

Shared<List<Shared<CrossArenaRankBean>>> Championship::GetScoreBattlePlayers() {
  const auto qualified = GetPlayerPerBattle(CSASS_Prebattle_Over);
  const bool knows_them = qualified && !ItemsOf(qualified->crossSucRankBean).empty();  // else asked too early
  return knows_them ? qualified->crossSucRankBean : ScoreRanking();
}

// The numbers 16, 8, 4 and 2 count matches, not players: groups 1 to 16 here, down to 29 and 30
// for GetPlayer2. GetPlayer12 and GetPlayer34 each give the single match of group 31 or 32.
Championship::Matches Championship::GetPlayer16() { return MatchesOfRound(1); }
Championship::Matches Championship::GetPlayer8() { return MatchesOfRound(2); }
Championship::Matches Championship::GetPlayer4() { return MatchesOfRound(kQuarterFinals); }
Championship::Matches Championship::GetPlayer2() { return MatchesOfRound(kSemiFinals); }
Championship::Matches Championship::GetPlayer12() { return MatchesOf(kFinalGroup); }
Championship::Matches Championship::GetPlayer34() { return MatchesOf(kThirdPlaceGroup); }

Championship::Matches Championship::GetBattleInfo(int32_t curRound) {
  // The team page allows any round, the champion page only rounds from 4 on, and every other stage
  // gives an empty list. OpenBets turns that empty list into 0 open bets.
  const auto page = GetUIStatus(State().crtStatus);
  const bool shown =
      page == CSASSUI_Teambattle || (page == CSASSUI_Champoinbattle && curRound >= kSemiFinals);
  return shown ? MatchesOfRound(curRound) : Matches();
}

Championship::Bracket Championship::GetTeamBattleData(int32_t areaNum, int32_t crtArea) {
  Bracket bracket;
  const auto teams = GetPlayerTeamBattle();
  // Round 1 fills index 0, and rounds after the shown one stay empty. The loop tests teams first,
  // so without an answer ShownRound is never called.
  for (int32_t round = 1; teams && round <= ShownRound(*teams); ++round)
    bracket[round - 1] = PageOfRound(round, areaNum, crtArea);
  return bracket;
}

int32_t Championship::GetStartIndexByBattleNum(int32_t total, int32_t areaNum, int32_t crtArea) {
  // Dividing first keeps the start on a whole page: 10 matches in 4 areas make pages of 2, and
  // area 3 starts at 6. Multiplying first would give 7.
  return areaNum > 0 ? total / areaNum * crtArea : 0;
}

Championship::Bracket Championship::GetChampionBattleData() {
  const auto champions = GetPlayerChampionBattle();
  // In the semi-finals, or before there is an answer, the bracket has one column; after that the
  // final and the match for third place follow it.
  if (!champions || champions->curRound == kSemiFinals) return {GetPlayer2()};
  return {GetPlayer2(), GetPlayer12(), GetPlayer34()};
}

bool Championship::IsTeamBattleHasMe() {
  // Round 1 lists everyone who entered the bracket, so a player who has lost since still counts.
  // The semi-finals serve the champion battle below in the same way.
  return IndexOfPlayer(PlayersOfRound(1), State().crossServRoleKey) >= 0;
}

bool Championship::IsChampionBattleHasMe() {
  return IndexOfPlayer(PlayersOfRound(kSemiFinals), State().crossServRoleKey) >= 0;
}

void Championship::ReceiveRankData(const Shared<GC_Cross_AllStar_Rank_Msg>& msg) {
  State().popRankData = msg;
  Publish(EmDataType::CrossServAllStarScoreBattlePopularityRanking, {msg});
}

std::optional<Championship::Players> Championship::GetPopularRankList(Stage status) {
  if (GetUIStatus(status) == CSASSUI_Champoinbattle) return ByPopularity(GetPlayerChampionBattle());
  if (GetUIStatus(status) == CSASSUI_Teambattle) return ByPopularity(GetPlayerTeamBattle());
  // Outside the two bracket pages the server's own list is used in the order it came, and there is
  // no value until it has arrived.
  if (!State().popRankData) return {};
  return ItemsOf(State().popRankData->rankList);
}

int32_t Championship::GetPopularRank(int64_t roleKey) {
  const auto players = GetPopularRankList(State().crtStatus);
  // The first player of the list has rank 1, and -1 says that no list is known yet.
  return players ? IndexOfPlayer(*players, roleKey) + 1 : -1;
}

void Championship::ReceiveGuessHistoryData(const Shared<GC_Cross_AllStar_BetInfo_Msg>& msg) {
  State().BetList = ItemsOf(msg->betInfoList);
  // Has to be set before the dots are checked at the end, because HasOpenBets reports nothing
  // without it. The role keys likewise need the new BetList first.
  State().bets_known = true;
  RebuildBetRoleKeys();
  Publish(EmDataType::CrossServAllStarGuessHistory, {msg});
  DispatchCrossServAllStarRedPoint();
}

void Championship::ReceiveGuessBetData(const Shared<GC_Cross_AllStar_Bet_Msg>& msg) {
  Toast("csaClickTips19");
  // The bet joins the list before the dots are checked, so that GetRemainBetNum already counts it
  // and the dot can go out with the last open match.
  if (!Contains(State().BetList, msg->betInfo)) State().BetList.push_back(msg->betInfo);
  AddBetRoleKey(*msg);
  Publish(EmDataType::CrossServAllStarGuessBet, {msg});
  DispatchCrossServAllStarRedPoint();
}

void Championship::ReceiveGuessChampionData(const Shared<GC_Cross_AllStar_GuessChampion_Msg>& msg) {
  State().championMsg = msg;
  Publish(EmDataType::CrossServAllStarGuessChampion, {msg});
}

void Championship::RebuildBetRoleKeys() {
  State().BetRoleKeyList.clear();
  for (const auto& bet : State().BetList) {
    if (const auto player = PlayerBetOn(*bet)) State().BetRoleKeyList.push_back(*player);
  }
}

void Championship::AddBetRoleKey(const GC_Cross_AllStar_Bet_Msg& msg) {
  // A bet that names no side becomes 0, which the test below keeps out of the list together with
  // keys already there.
  const int64_t player = PlayerBetOn(*msg.betInfo).value_or(0);
  if (player > 0 && !Contains(State().BetRoleKeyList, player)) State().BetRoleKeyList.push_back(player);
}

int32_t Championship::GetAlreadyBetNum(int32_t round) {
  // For round 2 this counts the bets whose groupId lies between 17 and 24.
  const GroupRange groups = EntryAt(kGroupsOfRound, round);
  return static_cast<int32_t>(
      std::ranges::count_if(State().BetList, [&](const auto& bet) { return groups.Holds(bet->groupId); }));
}

int32_t Championship::GetRemainBetNum() {
  if (State().crtStatus > CSASS_Championbattle) return 0;
  const auto page = GetUIStatus(State().crtStatus);
  if (page == CSASSUI_Teambattle) return OpenBets(GetPlayerTeamBattle());
  return page == CSASSUI_Champoinbattle ? OpenBets(GetPlayerChampionBattle()) : 0;
}

}  // namespace game

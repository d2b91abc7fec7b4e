/*
 * Turns the tournament data held by CompetitionDataCenter into answers for the competition pages:
 * whether a page opens, what the current phase is called, how the bracket looks and how one match
 * stands. The functions keep nothing between calls, so an answer holds only until the status or
 * the schedule changes. PhaseText and StateOf share one table of phases, which keeps their wording
 * and count-down in step. NextLook stands apart and works from its arguments alone.
 */
#include "features/competition/competition_rules.h"

#include <algorithm>

#include "core/durations.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "engine/scene/world.h"
#include "panels/CompetitionPanel.h"
#include "protocol/pvp.h"
#include "shell/texts.h"
#include "tables/rows/competition.h"

namespace game::competition {
namespace {

using Competition = CompetitionDataCenter;
using enum EmCompetitionStatus;

struct Phase {
  EmCompetitionStatus status;
  std::string_view text;  // takes the round as {0}
  bool counts_down = true;
};
// Only the settlement row switches the count-down off; the other rows keep the default of Phase.
constexpr Phase kPhases[] = {
    {CONTEST_STATUS_SIGNUP, "Competition_battleIsReadyTOBegin"},
    {CONTEST_STATUS_SIGNUP_END, "Competition_SignUpOver"},
    {CONTEST_STATUS_AUDITION_START_BATTLE, "Competition_STATUS_AUDITION_START_BATTLE_RoundX"},
    {CONTEST_STATUS_AUDITION_END_BATTLE, "Competition_STATUS_AUDITION_END_BATTLE"},
    {CONTEST_STATUS_AUDITION_ALLBATTLE_END, "Competition_CONTEST_STATUS_AUDITION_ALLBATTLE_END"},
    {CONTEST_STATUS_BETTING_BUFF, "Competition_STATUS_BETTING_BUFF"},
    {CONTEST_STATUS_ELIMINATE_START_BATTLE, "Competition_STATUS_ELIMINATE_START_BATTLE_RoundX"},
    {CONTEST_STATUS_ELIMINATE_END_BATTLE, "Competition_STATUS_ELIMINATE_END_BATTLE"},
    {CONTEST_STATUS_ELIMINATE_END, "Competition_STATUS_CONTEST_STATUS_ELIMINATE_END"},
    {CONTEST_STATUS_BEGIN_SETTLEMENT, "Competition_STATUS_FREE", false}};

// Callers take an empty text as the sign that no row fits the status.
Phase CurrentPhase() {
  return FirstWhere(kPhases, [](const Phase& phase) { return phase.status == Competition::Status(); });
}

// Narrower than IsQuiet: the end of sign-up and the betting are quiet too, but belong to a running
// tournament.
bool IsBetweenTournaments() {
  return Competition::Status() == CONTEST_STATUS_SIGNUP ||
         Competition::Status() == CONTEST_STATUS_BEGIN_SETTLEMENT;
}

// A missing match gives empty seats, so the bracket keeps its shape before the pairs are known.
BracketMatch SeatsOf(const Shared<ContestBattleInfo>& match) {
  using enum BracketMatch::Winner;
  if (!match) return {};
  BracketMatch seats{.entry = match, .hasReplay = match->battleinfoid > 0};
  const auto& players = ItemsOf(match->contestRoleList);
  // Bounded by both lists: a lone player leaves the second seat empty, and surplus players are
  // ignored.
  for (size_t i = 0; i < std::min(players.size(), seats.players.size()); ++i) {
    seats.players[i] = players[i];
    // A winuid of 0 means undecided and must not be compared with a key. If it equals the key of
    // players[1], the winner is Second.
    if (match->winuid != 0 && players[i]->roleKey == match->winuid) seats.winner = i == 0 ? First : Second;
  }
  return seats;
}

}  // namespace

std::string_view WhyNot(Page page) {
  if (page == Page::OwnFights && !Competition::HasSignUp()) {
    return IsBetweenTournaments() ? "Competition_battleIsNotBegin_PleaseWait"
                                  : "Competition_noSignupCantSeeMyInfo";
  }
  if (page != Page::Yesterday) return {};
  // Yesterday's results open only between tournaments, and even then need a top three to show.
  if (!IsBetweenTournaments()) return "Competition_BattleIsProcessing_cantCheckYestorday";
  return Competition::Top3Yesterday().empty() ? "Competition_first_noResult" : "";
}

bool IsQuiet(EmCompetitionStatus status) {
  return status == CONTEST_STATUS_SIGNUP || status == CONTEST_STATUS_SIGNUP_END ||
         status == CONTEST_STATUS_BETTING_BUFF || status == CONTEST_STATUS_BEGIN_SETTLEMENT;
}

std::string PhaseText() {
  const std::string_view text = CurrentPhase().text;
  return text.empty() ? "" : TextOf(text, Competition::RoundNum());
}

// The data must be tested first, because mainMsg is dereferenced.
int32_t OwnBuff() { return Competition::HasDataInfo() ? Competition::State().mainMsg->buffId : 0; }

std::vector<BracketRound> KnockoutRounds(const Competition::Matches& matches) {
  constexpr int32_t kFirstMatches = 4;
  std::vector<BracketRound> rounds;
  // The sizes run 4, 2, 1 and end when 1 / 2 gives 0. The group is not reset between rounds, so
  // the rounds hold groups 1 to 4, 5 to 6, and 7.
  for (int32_t group = 1, size = kFirstMatches; size > 0; size /= 2) {
    // Taken before the round is appended, so the first one is number 1.
    const auto number = static_cast<int32_t>(rounds.size()) + 1;
    BracketRound& round = rounds.emplace_back(Competition::GetFightStateDes(Competition::kKnockout, number));
    for (int32_t i = 0; i < size; ++i, ++group)
      round.matches.push_back(
          SeatsOf(FirstWhere(matches, [=](const auto& match) { return match->group == group; })));
  }
  return rounds;
}

// The cases are tested in order: an earlier match, a current one that put the player out, then a
// current one that is open or won. The later tests rely on the earlier ones having returned.
MatchState StateOf(const ContestBattleInfo& match, bool is_current) {
  constexpr int32_t kLastAudition = 8, kFinal = 3;
  const auto schedule = Competition::State().myCurBattleInfo;
  const bool is_out = schedule && schedule->isout == 1, is_audition = match.stage == Competition::kAudition;
  if (!is_current) {
    // A past audition of round 8 reads as advanced if the player is still in; one of round 7 is
    // merely over.
    const bool advanced = is_audition && match.round == kLastAudition && !is_out;
    return {.text = TextOf(advanced ? "Competition_Audition_Advance" : "Competition_battleOVer")};
  }
  if (match.winuid != 0 && is_out)
    return {.text = TextOf(is_audition             ? "Competition_Audition_Lose"
                           : match.round == kFinal ? "Competition_Final_Lose"
                                                   : "Competition_knockout_Lose"),
            .is_out = true};
  const bool fights = Competition::Status() == CONTEST_STATUS_AUDITION_START_BATTLE ||
                      Competition::Status() == CONTEST_STATUS_ELIMINATE_START_BATTLE;
  // Only the last round of a stage counts as won through. A decided audition of round 5 shows the
  // text of the phase instead.
  const bool has_won_through = match.winuid != 0 && match.round == (is_audition ? kLastAudition : kFinal);
  const std::string_view success = is_audition ? "Competition_Audition_Advance" : "Competition_Final_Won";
  // The text is tested as well, since counts_down is true by default even where no phase was
  // found.
  return {.text = has_won_through ? TextOf(success) : PhaseText(),
          .fights = fights && match.winuid == 0,
          .counts_down = !CurrentPhase().text.empty() && CurrentPhase().counts_down};
}

bool HasReward(const ContestBattleInfo& match) {
  const auto own = FirstWhere(ItemsOf(match.contestRoleList), [](const auto& player) {
    return player->roleKey == RoleDataCenter::Info().roleKey;
  });
  // The match needs both a winner and a battle id, and the player must be among its two sides;
  // givereward of 1 rules the reward out.
  return match.winuid != 0 && match.battleinfoid != 0 && own && own->givereward != 1;
}

void Replay(int64_t report, Page page) {
  if (report <= 0) return;
  // The page travels as the panel's argument, so that the way back leads to the page the replay
  // was started from.
  PvpCGMessage::CG_PVP_Battle_Report(
      0, report, true,
      BeginFight({.back = {panels::CompetitionPanel, {static_cast<int32_t>(page)}}, .report = Join(report)}));
}

int64_t NextLook(const CompetitionConstantsTemplateVO& times, int64_t midnight, int64_t now) {
  constexpr int64_t kMinute = kHour / 60;
  constexpr int32_t kRounds = 11;  // eight auditions and the knock-out
  const int64_t turns[] = {times.signupStart, times.signupEnd, times.auditionStart,
                           times.auditionStart + int64_t{kRounds} * times.roundTime};
  // With now in the day that begins at midnight, the look for a turn of that day comes before this
  // bound.
  int64_t next = midnight + 2 * kDay;
  for (const int64_t turn : turns) {
    // The turn is cut to its whole minute and one minute is added, so 10:00:30 gives 10:01. A look
    // that is not after now moves on by a day: at exactly 10:01 the next one is tomorrow's.
    int64_t look = midnight + (turn / kMinute + 1) * kMinute;
    while (look <= now) look += kDay;
    next = std::min(next, look);
  }
  return next;
}

}  // namespace game::competition

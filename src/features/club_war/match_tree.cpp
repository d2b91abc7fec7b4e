/*
 * Turns the flat list of matches into a tree of rounds and tells how far each club got. The
 * constructor first puts every match in its place, then settles the champion, and marks the living
 * clubs last, because those marks need both the latest round and the champion. PhaseOf stands
 * apart and joins the war's two states into one.
 */
#include "features/club_war/match_tree.h"

#include <algorithm>

#include "data/club/club_war_data_center.h"
#include "engine/scene/world.h"

namespace game::club_war {
namespace {

TreePlace PlaceOf(int32_t club, const std::string& name, int32_t winner) {
  using enum EmWinLose;
  return {.clubId = club, .clubName = name, .winLose = winner < 1 ? None : winner == club ? Win : Lose};
}

}  // namespace

Phase PhaseOf(int32_t clubFightStatus, int32_t roundStatus) {
  const auto war = EmClubWarStatus(clubFightStatus);
  const auto round = EmClubWarRoundStatus(roundStatus);
  // This comes first, so a finished war is Accounting whatever its round says.
  if (war == EmClubWarStatus::Finished || round == EmClubWarRoundStatus::Accounting) return Phase::Accounting;
  if (war != EmClubWarStatus::Opened) return Phase::None;
  return round == EmClubWarRoundStatus::Preparing  ? Phase::Preparing
         : round == EmClubWarRoundStatus::Fighting ? Phase::Fighting
                                                   : Phase::None;
}

MatchTree::MatchTree(const List<Shared<MatchInfo>>& matches, bool is_finished) {
  int32_t reached = 0;
  for (const auto& match : matches) {
    // Group 3 gets places 4 and 5. A group of 0 would give -2, which the next line drops.
    const int32_t first = (match->groupId - 1) * 2;
    if (match->round < 1 || match->round > kRounds || first < 0 || first + 1 >= kMostPlaces) continue;
    auto& places = rounds_[match->round - 1];
    places[first] = PlaceOf(match->clubId1, match->clubName1, match->winClubId);
    if (match->clubId2 > 0) places[first + 1] = PlaceOf(match->clubId2, match->clubName2, match->winClubId);
    reached = std::max<int32_t>(reached, match->round);
  }
  auto& finalists = rounds_[kRounds - 1];
  // So few clubs that the last match was one of the second round.
  if (is_finished && matches.size() == 3) {
    // The winner of that second round is moved to the second place of the last round and marked as
    // won, where the code below looks for the champion.
    const auto& second = rounds_[1];
    finalists[1] = second[0].winLose == EmWinLose::Win ? second[0] : second[1];
    finalists[1].winLose = EmWinLose::Win;
    reached = kRounds;
  }
  if (!finalists[1].IsEmpty() && finalists[1].winLose != EmWinLose::None) {
    champion_ = finalists[1].winLose == EmWinLose::Win ? finalists[1] : finalists[0];
    reached = kRounds + 1;
  }
  for (TreePlace& place : rounds_[0]) {
    // Once there is a champion, reached is 4 and he alone is alive. Before that, a club is alive
    // if it has a place in the latest round.
    place.isAlive = !place.IsEmpty() &&
                    (reached > kRounds ? place.clubId == champion_.clubId : HasPlace(reached, place.clubId));
  }
}

bool MatchTree::HasPlace(int32_t round, int32_t club) const {
  return round > 0 && std::ranges::count(rounds_[round - 1], club, &TreePlace::clubId) > 0;
}

MatchTree::Line MatchTree::LineOf(int32_t round, int32_t place) const {
  const TreePlace& from = At(round, place);
  if (from.IsEmpty() || from.winLose == EmWinLose::None) return Line::Lost;
  // Whoever loses in the second round has won in the first.
  if (from.winLose == EmWinLose::Lose) return round == 2 ? Line::Won : Line::Lost;
  return HasPlace(kRounds, from.clubId) ? Line::WonToFinal : Line::Won;
}

}  // namespace game::club_war

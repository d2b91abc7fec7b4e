/*
 * Answers what the screens need to know about the knockout from the server's flat list of matches.
 * The group number of a match gives its round and its half of the bracket; the current round, the
 * championStatus and the number of fights begun tell whether it can be bet on, is being fought or
 * is decided. RoundsOf builds a page of the bracket from these answers and hides what may not be
 * known yet. Nothing is stored here, so a result is as recent as the message passed in.
 */
#include "features/all_star/knockout.h"

#include <algorithm>

#include "data/lists.h"
#include "data/mirror.h"
#include "features/all_star/guess.h"

namespace game::all_star {
namespace {

using Match = Shared<AllstarBattleInfo>;

constexpr int32_t kUndecided = 1;                   // a championStatus
// Groups 1 to 8 are round 1, 9 to 12 round 2, 13 and 14 the semi-finals, 15 the final. RoundOf
// searches this list, so it must stay in rising order.
constexpr int32_t kLastGroups[] = {8, 12, 14, 15};  // of each round; a group is a match

// A roleKey of 0 marks a place that nobody has taken yet, so two entries alone aren't enough.
bool HasBoth(const AllstarBattleInfo& match) {
  const auto& players = ItemsOf(match.allStarRoleList);
  return players.size() == 2 && players[0]->roleKey != 0 && players[1]->roleKey != 0;
}

bool Plays(const AllstarBattleInfo& match, int64_t player) {
  return std::ranges::any_of(ItemsOf(match.allStarRoleList),
                             [&](const auto& one) { return one->roleKey == player; });
}

// A missing match or one of a later round becomes an empty place. The winner is named only once
// IsDecided allows it, even if winuid is already in the message.
BracketMatch BracketMatchOf(const Knockout& knockout, const Match& match) {
  if (!match || RoundOf(match->group) > knockout.curRound) return {};
  BracketMatch shown{.entry = match, .hasReplay = !match->battleinfoStr.empty()};
  const auto& players = ItemsOf(match->allStarRoleList);
  for (size_t side = 0; side < std::min(players.size(), shown.players.size()); ++side)
    shown.players[side] = players[side];
  if (IsDecided(knockout, *match) && !players.empty()) {
    shown.winner =
        players[0]->roleKey == match->winuid ? BracketMatch::Winner::First : BracketMatch::Winner::Second;
  }
  return shown;
}

// Of the upper half the odd groups, of the lower one the even ones.
bool IsOnPage(const AllstarBattleInfo& match, KnockoutPage page) {
  // Group 9 is odd and belongs to the upper half, group 10 to the lower one. From the semi-finals
  // on the parity no longer matters.
  if (RoundOf(match.group) >= kSemiFinals) return page == KnockoutPage::LastFour;
  return page == (match.group % 2 == 1 ? KnockoutPage::UpperHalf : KnockoutPage::LowerHalf);
}

// The semi-final between the two who have come through a half.
Match LastOfHalf(const Knockout& knockout, const std::vector<BracketMatch>& quarter_finals) {
  std::vector<int64_t> winners;
  for (const BracketMatch& match : quarter_finals) {
    if (match.entry) winners.push_back(match.entry.As<AllstarBattleInfo>()->winuid);
  }
  // Both players must be winners of this half's quarter-finals, since the group number of a
  // semi-final isn't used to tell the halves apart. An open quarter-final adds a winuid of 0,
  // which can't match because HasBoth rules out empty places.
  return FirstWhere(ItemsOf(knockout.championGameList), [&](const Match& match) {
    return RoundOf(match->group) == kSemiFinals && HasBoth(*match) &&
           std::ranges::all_of(ItemsOf(match->allStarRoleList),
                               [&](const auto& player) { return Contains(winners, player->roleKey); });
  });
}

}  // namespace

int32_t RoundOf(int32_t group) {
  // Finds the first round whose last group isn't below this one: group 8 gives 1, group 9 gives 2,
  // group 15 gives 4.
  return static_cast<int32_t>(std::ranges::lower_bound(kLastGroups, group) - std::begin(kLastGroups)) + 1;
}

bool IsDecided(const Knockout& knockout, const AllstarBattleInfo& match) {
  const int32_t round = RoundOf(match.group);
  // Earlier rounds are over in any case; the current one is over when the status has left
  // kUndecided.
  const bool over =
      round < knockout.curRound || (round == knockout.curRound && knockout.championStatus != kUndecided);
  return over && match.winuid != 0;
}

Match FinalOf(const Knockout& knockout) {
  const Match final = FirstWhere(ItemsOf(knockout.championGameList),
                                 [](const Match& match) { return RoundOf(match->group) == kFinalRound; });
  return final && knockout.curRound >= kFinalRound ? final : nullptr;
}

// Bets close for the whole round with its first fight, when championBttleNum leaves 0. IsFighting
// needs a number above 0, so a match is never both.
bool TakesBets(const Knockout& knockout, const AllstarBattleInfo& match) {
  return RoundOf(match.group) == knockout.curRound && match.winuid == 0 && HasBoth(match) &&
         knockout.championBttleNum == 0;
}

bool IsFighting(const Knockout& knockout, const AllstarBattleInfo& match) {
  return RoundOf(match.group) == knockout.curRound && HasBoth(match) && knockout.championBttleNum > 0 &&
         !IsDecided(knockout, match);
}

bool HasBet(const GC_AllStar_BetLog_Msg& bets, const AllstarBattleInfo& match) {
  return std::ranges::any_of(ItemsOf(bets.betLogList), [&](const auto& bet) {
    // Settled bets are passed over, because a player backed in an earlier round may stand in this
    // match again.
    return bet->resultStatus == kOpenBet && Plays(match, bet->betUid);
  });
}

// Before the semi-finals a player who is in no match of the lower half gets the upper one, and so
// does a spectator.
KnockoutPage HomePage(const Knockout& knockout, int64_t player) {
  if (knockout.curRound >= kSemiFinals) return KnockoutPage::LastFour;
  const bool is_lower = std::ranges::any_of(ItemsOf(knockout.championGameList), [&](const Match& match) {
    return IsOnPage(*match, KnockoutPage::LowerHalf) && Plays(*match, player);
  });
  return is_lower ? KnockoutPage::LowerHalf : KnockoutPage::UpperHalf;
}

bool IsOut(const Knockout& knockout, int64_t player) {
  bool takes_part = false;
  for (const Match& match : ItemsOf(knockout.championGameList)) {
    const bool plays = Plays(*match, player);
    // One lost match decides it, whatever other matches he is in. An empty list counts as not
    // taking part, so the answer is then true.
    if (plays && match->winuid != 0 && match->winuid != player) return true;
    takes_part |= plays;
  }
  return !takes_part;
}

bool MaySetTeam(int32_t step) {
  constexpr int32_t kWarmUp = 2, kBeforeRounds[] = {3, 9, 15, 21};
  return step == kWarmUp || Contains(kBeforeRounds, step);
}

std::vector<BracketRound> RoundsOf(const Knockout& knockout, KnockoutPage page) {
  std::vector<BracketRound> rounds;
  const bool is_half = page != KnockoutPage::LastFour;
  const int32_t first = is_half ? 1 : kSemiFinals, last = is_half ? kSemiFinals - 1 : kFinalRound;
  for (int32_t round = first; round <= last; ++round) {
    BracketRound& shown = rounds.emplace_back(RoundText(round));
    for (const Match& match : ItemsOf(knockout.championGameList)) {
      if (RoundOf(match->group) == round && IsOnPage(*match, page))
        shown.matches.push_back(BracketMatchOf(knockout, match));
    }
    // A half shows 4 and then 2 matches, the last four 2 and then 1. The resize fills up with
    // empty places, so each round has its full number even before its matches exist.
    const size_t matches_of_first = is_half ? 4 : 2;
    shown.matches.resize(matches_of_first >> (round - first));  // each round has half of those before
  }
  // A half ends with the semi-final it leads to. It stays an empty place until that round, since
  // BracketMatchOf shows no later match.
  if (is_half) {
    const Match semi_final = LastOfHalf(knockout, rounds.back().matches);
    rounds.push_back({RoundText(kSemiFinals), {BracketMatchOf(knockout, semi_final)}});
  }
  return rounds;
}

}  // namespace game::all_star

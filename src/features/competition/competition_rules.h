#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/competition/competition_data_center.h"
#include "widgets/players/bracket.h"

namespace game {
struct CompetitionConstantsTemplateVO;
}

// The tournament: sign-up, eight rounds of auditions, bets on the best eight, and their knock-out.
namespace game::competition {

enum class Page : int32_t { Stage, OwnFights, Yesterday };

// Why a page stays closed, as a text key; empty if it opens.
std::string_view WhyNot(Page page);
// Nothing is fought, so the stage belongs to yesterday's best.
bool IsQuiet(EmCompetitionStatus status);
std::string PhaseText();
int32_t OwnBuff();  // 0: none has been drawn

std::vector<BracketRound> KnockoutRounds(const CompetitionDataCenter::Matches& matches);

// What is said of one of the player's matches. The current one follows the phase.
struct MatchState {
  std::string text = {};
  bool fights = false, counts_down = false, is_out = false;
};
MatchState StateOf(const ContestBattleInfo& match, bool is_current);

// For the player, who has not taken it yet.
bool HasReward(const ContestBattleInfo& match);

// Shows a match once more, and then the page again.
void Replay(int64_t report, Page page);

// The next moment at which the city asks how the tournament stands: a minute after each of the day's turns.
int64_t NextLook(const CompetitionConstantsTemplateVO& times, int64_t midnight, int64_t now);

}  // namespace game::competition

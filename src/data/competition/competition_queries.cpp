/*
 * Answers the screens' questions about the tournament from the stored state, without asking the
 * server. The phase is derived from the last status answer, and texts, the first tab and the round
 * shown follow from it. Matches, bets and line-ups are read out of the stored messages, where an
 * answer that has not come yet counts as an empty list. UpdateMyBetRoleInfo and the setter of the
 * shown match are the ones that write.
 */
#include <algorithm>
#include <tuple>

#include "core/kx_debug.h"
#include "data/competition/competition_data_center.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/pvp/strongest_hero.h"
#include "data/role/role_data_center.h"
#include "engine/base/log.h"
#include "engine/format.h"
#include "protocol/arena.h"
#include "shell/texts.h"
#include "tables/rows/competition.h"

namespace game {
namespace {

using enum EmCompetitionStatus;

// Indexed by the round of the knockout, which counts from 1; the empty entry fills place 0.
constexpr std::string_view kKnockoutRoundTexts[] = {"", "Competition_knockoutBattle_four",
                                                    "Competition_knockoutBattle_half",
                                                    "Competition_knockoutBattle_finals"};
constexpr int32_t kFinalRound = 3, kAfterFinals = 4;  // of the knockout
constexpr int32_t kRaisingBuff = 1;                   // a `libraryId`

// The list belongs to the stored schedule, so the reference must not be kept until another
// schedule replaces it.
const CompetitionDataCenter::Matches& OwnMatches() {
  const auto schedule = CompetitionDataCenter::State().myCurBattleInfo;
  return ItemsOf(schedule ? schedule->battleInfoList : nullptr);
}

bool IsOwnRole(const Shared<ContestRoleInfo>& player) {
  return player->roleKey == RoleDataCenter::Info().roleKey;
}

// A match without an opponent has one player.
Shared<ContestRoleInfo> OwnSideOf(const ContestBattleInfo& match) {
  const auto& players = ItemsOf(match.contestRoleList);
  // The match must be one of the player's own: if the first player is someone else, the last is
  // returned unchecked. With a single player, front and back are the same.
  if (players.size() == 1 || players.size() == 2)
    return IsOwnRole(players.front()) ? players.front() : players.back();
  LogError("a match of the competition has ", players.size(), " players");
  return nullptr;
}

}  // namespace

EmCompetitionStatus CompetitionDataCenter::Status() {
  return State().contestStatus ? EmCompetitionStatus{State().contestStatus->status} : NONE;
}

bool CompetitionDataCenter::OpensOnOwnMatches() {
  // Until the first status answer the status is NONE, which leads to the first tab.
  return HasSignUp() && Status() != NONE && Status() != CONTEST_STATUS_BETTING_BUFF &&
         Status() != CONTEST_STATUS_BEGIN_SETTLEMENT;
}

CompetitionDataCenter::FightState CompetitionDataCenter::GetFightstate() {
  const EmCompetitionStatus status = Status();
  // Both ranges lean on the order of the enum. Values 2 to 6 are the audition and 8 to 10 the
  // knockout; sign-up (1), betting (7), settlement (11) and NONE fall outside.
  if (CONTEST_STATUS_SIGNUP_END <= status && status <= CONTEST_STATUS_AUDITION_END) return kAudition;
  if (CONTEST_STATUS_ELIMINATE_START_BATTLE <= status && status <= CONTEST_STATUS_ELIMINATE_END)
    return kKnockout;
  return kNoFights;
}

std::string CompetitionDataCenter::GetCurFightstateDes() {
  if (GetFightstate() == kNoFights) return TextOf("CommonLabel_none");
  // The server's round may stand at 4 once the finals are over, which has no text of its own, so
  // it is shown as round 3.
  if (GetFightstate() == kKnockout)
    return GetFightStateDes(kKnockout, RoundNum() == kAfterFinals ? kFinalRound : RoundNum());
  // Only these two statuses name a round; the rest of the audition shares one text.
  const bool in_round =
      Status() == CONTEST_STATUS_AUDITION_START_BATTLE || Status() == CONTEST_STATUS_AUDITION_END_BATTLE;
  return in_round ? GetFightStateDes(kAudition, RoundNum()) : TextOf("Competition_state_audition_End");
}

std::string CompetitionDataCenter::GetFightStateDes(int32_t pstate, int32_t roundNum) {
  if (pstate == kAudition)
    return TextOf("Competition_state_audition") + TextOf("Competition_state_roundx", roundNum);
  return pstate == kNoFights ? "" : TextOf(EntryAt(kKnockoutRoundTexts, roundNum));
}

std::string CompetitionDataCenter::GetBuffTips(int32_t buffID) {
  const auto row = CompetitionBuffTemplateVODataCenter::GetTemplateVO(buffID, true);
  if (!row) return "";
  // Dividing by 100.0 keeps the fraction that the format shows: 1250 gives 12.50. A `libraryId`
  // other than 1 gives a minus.
  return TextOf("Competition_Buff_Des", row->libraryId == kRaisingBuff ? "+" : "-",
                Format("{0:F2}", row->buffId / 100.0));
}

const CompetitionDataCenter::Matches& CompetitionDataCenter::CurKnockoutResoult() {
  const auto knockout = State().curKnockoutResoultData;
  return ItemsOf(knockout ? knockout->histroyEliminateInfoList : nullptr);
}

bool CompetitionDataCenter::AmIInTop8() {
  // Before the knockout's answer the list is empty, and the result is false.
  const bool is_in = std::ranges::any_of(CurKnockoutResoult(), [](const auto& match) {
    return std::ranges::any_of(ItemsOf(match->contestRoleList), IsOwnRole);
  });
  KXDebug::LogCompetition(Join("in the best eight: ", is_in, ", matches: ", CurKnockoutResoult().size()));
  return is_in;
}

void CompetitionDataCenter::SetCurShowbattleInfoIndex(int32_t index) {
  if (!State().myCurBattleInfo) return;
  // With three matches, 7 becomes 2 and -1 becomes 0. Without a schedule the index stays as it
  // was.
  State().curShowbattleInfoIndex =
      index < 0 ? 0 : std::min(index, static_cast<int32_t>(OwnMatches().size()) - 1);
}

int32_t CompetitionDataCenter::GetSumOfRoundNum() {
  const Matches& matches = OwnMatches();
  // Only the last match can be pending, and a `winuid` of 0 marks it so: three matches with the
  // last undecided give 2.
  return matches.empty() ? 0 : static_cast<int32_t>(matches.size()) - (matches.back()->winuid == 0);
}

std::vector<Shared<ArenaEmbattleInfo>> CompetitionDataCenter::GetMyCurArenaHeroOn() {
  // The line-up is that of the newest match, whether or not it is decided.
  const auto own = OwnMatches().empty() ? nullptr : OwnSideOf(*OwnMatches().back());
  if (!own) return {};
  std::vector<Shared<ArenaEmbattleInfo>> line_up;
  for (const auto& hero : ItemsOf(own->heroInfoList)) {
    ArenaEmbattleInfo& slot = *line_up.emplace_back(MakeShared<ArenaEmbattleInfo>());
    slot.heroKey = hero->key;
    // Read after the slot was added, so places count from 1.
    slot.index = static_cast<int32_t>(line_up.size());
  }
  return line_up;
}

CompetitionDataCenter::Stakes CompetitionDataCenter::GetMyBetOnOneRole(int64_t roleUID) {
  if (!HasDataInfo()) return {};
  Stakes stakes;
  for (const auto& bet : ItemsOf(State().mainMsg->bettingList)) {
    if (bet->bettingUid != roleUID) continue;
    if (bet->bettype == kGoldBet) stakes.gold += bet->bettingCount;
    if (bet->bettype == kDiamondBet) stakes.diamonds += bet->bettingCount;
  }
  return stakes;
}

void CompetitionDataCenter::UpdateMyBetRoleInfo(const Shared<ContestBetting>& contestBetInfo) {
  if (!HasDataInfo()) return;
  auto& bets = *State().mainMsg->bettingList;
  // Role and currency must both match, which keeps gold and diamonds on one role as separate
  // records.
  const auto earlier = Where(bets, [&](const auto& bet) {
    return bet->bettingUid == contestBetInfo->bettingUid && bet->bettype == contestBetInfo->bettype;
  });
  // The answer's amount replaces the old one and is not added to it: 100 followed by an answer of
  // 300 leaves 300.
  for (const auto& bet : earlier) bet->bettingCount = contestBetInfo->bettingCount;
  if (earlier.empty()) bets.push_back(contestBetInfo);
}

int64_t CompetitionDataCenter::GetContestRoleInfoBattlePower(const ContestRoleInfo& info) {
  int64_t power = 0;
  for (const auto& hero : ItemsOf(info.heroInfoList)) power += hero->fightPower;
  return power;
}

Shared<ArenaHeroInfo> CompetitionDataCenter::GetContestArenaHeroInfo(const ContestRoleInfo& info) {
  return StrongestHeroOf(ItemsOf(info.heroInfoList));
}

int32_t CompetitionDataCenter::GetContestRoleInfoModelID(const ContestRoleInfo& info) {
  // A role key of 0 stands for no role, so it gives model 0 without a look at the heroes.
  const auto hero = info.roleKey == 0 ? nullptr : GetContestArenaHeroInfo(info);
  return hero ? hero->heroId : 0;
}

int32_t CompetitionDataCenter::CompareArenaInfoByPower(const Shared<ArenaHeroInfo>& x,
                                                       const Shared<ArenaHeroInfo>& y) {
  const auto order = [](const Shared<ArenaHeroInfo>& hero) {
    // Compares presence, then power, then key. Since false sorts before true, null comes first;
    // the key settles equal power, so two different heroes do not tie by chance of order.
    return std::tuple(hero != nullptr, hero ? hero->fightPower : 0, hero ? hero->key : 0);
  };
  return (order(x) > order(y)) - (order(x) < order(y));
}

}  // namespace game

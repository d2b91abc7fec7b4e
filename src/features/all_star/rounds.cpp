/*
 * Turns the server's answers about the championship's matches into texts, lines and bracket places
 * for the screens. Fights are parsed from a match's text, wins are counted from the fights, and a
 * winner follows from the wins, so a change to the parsing reaches scores, brackets and the
 * question of who is out. Nothing is stored here: the functions read `WorldStars` anew on each
 * call. `AskForRounds` sends for an answer, and the two pieces at the end redraw when the data
 * update is announced.
 */
#include "features/all_star/rounds.h"

#include <algorithm>
#include <cmath>

#include "core/split.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/role/server_label.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "engine/text.h"
#include "enums/modes.h"
#include "shell/texts.h"
#include "widgets/parts/show_text.h"
#include "widgets/texts/count_down_timer.h"

namespace game::all_star {
namespace {

constexpr size_t kFightsOfMatch = 3;
constexpr int32_t kFirstOfFinal = 29, kFinalMatch = 31, kThirdPlace = 32;  // groups

// What is written of a round before a fight and during it, and of what follows.
struct RoundRow {
  int32_t round;
  std::string_view waiting, fighting, next;
};
// `WordsOf` searches these rows by round; a round without a row, such as 0, gives empty texts.
constexpr RoundRow kRoundRows[] = {{1, "interfaceId40", "interfaceId41", "csaTips37"},
                                   {2, "interfaceId42", "interfaceId43", "csaTips38"},
                                   {3, "interfaceId44", "interfaceId45", "csaTips39"},
                                   {4, "interfaceId90", "interfaceId91", "WorldStar_NextFinal"},
                                   {5, "interfaceId92", "interfaceId93", "WorldStar_NextHonours"}};

// The two stages in which a section's matches are known, and then fought.
struct SectionTime {
  Stage shown, fought;
};
// A section other than that of the groups gets the stages of the final.
SectionTime TimeOf(Section section) {
  return section == Section::CSASSUI_Teambattle
             ? SectionTime{Stage::CSASS_Teambattle_Show, Stage::CSASS_Teambattle}
             : SectionTime{Stage::CSASS_Championbattle_Show, Stage::CSASS_Championbattle};
}

// Both stages answer with types of their own that share these field names, hence the template.
// Without an answer there is no state, and callers must test for that.
template <class Answer>
std::optional<RoundState> StateOf(const Shared<Answer>& answer) {
  if (!answer) return {};
  return RoundState{answer->curRound, answer->championStatus, answer->championBttleNum,
                    answer->battleCountdown, answer->crossAllStarStageBean->endTime};
}

// After it no other fight is waited for.
bool IsLastFight(const RoundState& state) {
  constexpr int32_t kLastRound = 5;
  return state.round == kLastRound && state.fight == static_cast<int32_t>(kFightsOfMatch);
}

// Gives 0 for a side that has no player in the list yet.
int64_t KeyAt(const AllstarBattleInfo& match, size_t side) {
  const auto& players = ItemsOf(match.allStarRoleList);
  return side < players.size() ? players[side]->roleKey : 0;
}

// The last two matches are played at once, and not for the same.
std::string NameOf(const AllstarBattleInfo& match) {
  if (match.group == kFinalMatch) return TextOf("interfaceId88");
  return match.group == kThirdPlace ? TextOf("interfaceId87") : "";
}

const ComponentClass<RoundClock> kRoundClockClass;
const ComponentClass<OwnBlessings> kBlessingsClass;

}  // namespace

// Entries are parted by '=' and their report and winner by '#': "71#5=72#6" gives report 71 won by
// key 5 and report 72 won by key 6. An entry without exactly two pieces is left out, and a piece
// that isn't a number counts as 0.
std::vector<MatchFight> FightsOf(const AllstarBattleInfo& match) {
  std::vector<MatchFight> fights;
  for (const std::string_view entry : Split(match.battleinfoStr, '=', EmptyPieces::Dropped)) {
    const auto parts = Split(entry, '#', EmptyPieces::Dropped);
    if (parts.size() == 2)
      fights.push_back(
          {ParseNumber<int64_t>(parts[0]).value_or(0), ParseNumber<int64_t>(parts[1]).value_or(0)});
  }
  return fights;
}

// Compares a fight's winner with the key of either side, so a fight won by neither key adds to no
// side.
std::array<int32_t, 2> WinsOf(const AllstarBattleInfo& match) {
  std::array<int32_t, 2> wins = {};
  for (const MatchFight& fight : FightsOf(match)) {
    for (size_t side = 0; side < wins.size(); ++side) wins[side] += fight.winner == KeyAt(match, side);
  }
  return wins;
}

// Waits for three parsed fights even when it stands two to none, because the third is still
// fought. After them the wins can be 2 to 1, which gives side 0, or 1 to 2, which gives side 1.
std::optional<size_t> WinnerOf(const AllstarBattleInfo& match) {
  if (FightsOf(match).size() < kFightsOfMatch) return {};
  const auto wins = WinsOf(match);
  return wins[0] > wins[1] ? 0 : 1;
}

EmBattleResultStatus ReportKindOf(const AllstarBattleInfo& match) {
  return match.group < kFirstOfFinal ? EmBattleResultStatus::CROSS_ALLSTAR_GROUP_SUCC
                                     : EmBattleResultStatus::CROSS_ALLSTAR_CHA_SUCC;
}

// Somebody who only watches gets no value, which is not the same as a lost fight. The key compared
// is that of the championship's state.
std::optional<bool> OwnResult(const AllstarBattleInfo& match, const MatchFight& fight) {
  const int64_t own = WorldStars::State().crossServRoleKey;
  if (own != KeyAt(match, 0) && own != KeyAt(match, 1)) return {};
  return fight.winner == own;
}

// Goes from the latest part of the championship back to the earliest and lets the first one decide
// whose stage has come and whose players are known. A stage whose list is still empty falls
// through to the part before it. The comparisons rely on the order of the values of `Stage`.
bool HasMatchesLeft() {
  const Stage stage = WorldStars::State().crtStatus;
  if (stage == Stage::CSASS_Championbattle_Over) return false;
  if (stage >= Stage::CSASS_Championbattle_Show && !WorldStars::GetPlayer2().empty())
    return WorldStars::IsChampionBattleHasMe();
  if (stage >= Stage::CSASS_Teambattle_Loot && !WorldStars::GetPlayer16().empty()) {
    // With two sides, `1 - winner` is the loser's. A match without a winner is not lost yet, so
    // the player stays in.
    const auto has_lost = [own = WorldStars::State().crossServRoleKey](const WorldMatch& match) {
      const auto winner = WinnerOf(*match);
      return winner && KeyAt(*match, 1 - *winner) == own;
    };
    // The semi-finals are left out of these checks, since their losers have one more match.
    return WorldStars::IsTeamBattleHasMe() && std::ranges::none_of(WorldStars::GetPlayer16(), has_lost) &&
           std::ranges::none_of(WorldStars::GetPlayer8(), has_lost) &&
           std::ranges::none_of(WorldStars::GetPlayer4(), has_lost);
  }
  // Until the contenders are known, nobody is told that he is out.
  const auto contenders = WorldStars::GetScoreBattlePlayers();
  const bool has_contenders = stage >= Stage::CSASS_Prebattle_Over && !ItemsOf(contenders).empty();
  return !has_contenders || WorldStars::SelfIsInScoreBattle();
}

// While the final is unknown or unfinished there is no winner, and the words are those for a
// player who is out.
std::string_view WordsAfterMatches() {
  const WorldMatch final = MatchOf(kFinalMatch);
  const auto winner = final ? WinnerOf(*final) : std::nullopt;
  const bool is_own = winner && KeyAt(*final, *winner) == WorldStars::State().crossServRoleKey;
  return is_own ? "interfaceId108" : "WorldStar_Out";
}

// Needs a match that isn't null, unlike `TreeMatchOf`.
DuelLine LineOf(const WorldMatch& match) {
  DuelLine line{.entry = match,
                .title = NameOf(*match),
                .winner = WinnerOf(*match),
                .hasReplay = !FightsOf(*match).empty()};
  const auto& players = ItemsOf(match->allStarRoleList);
  for (size_t side = 0; side < std::min(players.size(), line.players.size()); ++side) {
    // A key of 0 marks an empty place, which keeps the default look and no server.
    if (players[side]->roleKey == 0) continue;
    line.players[side] = PlayerLook::Of(*players[side]);
    line.players[side].vip = 0;  // the name needs the room
    line.servers[side] = MUtils::ServerIdFormatString(players[side]->serverId);
  }
  if (line.hasReplay) {
    const auto wins = WinsOf(*match);
    line.score = TextOf("Duel_Score", wins[0], wins[1]);
  }
  return line;
}

// A null match gives an empty place, so a bracket can be drawn before its later matches are known.
BracketMatch TreeMatchOf(const WorldMatch& match) {
  if (!match) return {};
  BracketMatch shown{.entry = match, .hasReplay = !FightsOf(*match).empty()};
  const auto& players = ItemsOf(match->allStarRoleList);
  for (size_t side = 0; side < std::min(players.size(), shown.players.size()); ++side)
    shown.players[side] = players[side];
  if (const auto winner = WinnerOf(*match))
    shown.winner = *winner == 0 ? BracketMatch::Winner::First : BracketMatch::Winner::Second;
  return shown;
}

std::optional<RoundState> RoundStateOf(Section section) {
  return section == Section::CSASSUI_Teambattle ? StateOf(WorldStars::GetPlayerTeamBattle())
                                                : StateOf(WorldStars::GetPlayerChampionBattle());
}

RoundWords WordsOf(Section section, Stage stage, const std::optional<RoundState>& state) {
  const auto both = [](std::string_view key) { return RoundWords{TextOf(key), TextOf(key)}; };
  const SectionTime time = TimeOf(section);
  // Tested before the comparisons below, which would otherwise choose the words for this stage.
  // `both` gives the same text twice, and `RoundClock::Redraw` then leaves the second one blank.
  if (stage == Stage::CSASS_Teambattle_Loot && section == Section::CSASSUI_Teambattle)
    return both("csaClickTips18");
  if (stage < time.shown) return both("interfaceId153");
  if (stage > time.fought) return both("interfaceId152");
  // A missing state searches for round 0 and finds no row. Past the next check the state is
  // therefore known to be set, and the lines below may read it.
  const auto row = std::ranges::find(kRoundRows, state ? state->round : 0, &RoundRow::round);
  if (row == std::end(kRoundRows)) return {};
  if (stage == Stage::CSASS_Championbattle && IsLastFight(*state))
    return {TextOf("csaClickTips50"), TextOf(row->next)};
  return {TextOf(state->progress == RoundState::kUnderWay ? row->fighting : row->waiting, state->fight),
          TextOf(row->next)};
}

// The first share is rounded to a tenth and the second is what remains: with 1 and 2 backers,
// 333.3 becomes 333, giving 33.3% and 66.7%. With no backers both sides get "0%", which also
// avoids a division by zero.
std::string SupportText(const List<int32_t>& bets, size_t side) {
  const double first = EntryAt(bets, 0), second = EntryAt(bets, 1);
  if (first + second < 1) return "0%";
  // Both together are always 100.
  const double share = std::nearbyint(first / (first + second) * 1000) / 10;
  return Format("{0:0.0}%", side == 0 ? share : 100 - share);
}

// Before the fights begin it asks for the stage that shows the matches; from then on, later stages
// included, for the one in which they are fought.
void AskForRounds(Section section) {
  const SectionTime time = TimeOf(section);
  WorldStars::RequestDataByStatus(WorldStars::State().crtStatus >= time.fought ? time.fought : time.shown);
}

// Looks through the lists in this order and returns the first match with the group's number.
WorldMatch MatchOf(int32_t group) {
  for (const auto& matches :
       {WorldStars::GetPlayer16(), WorldStars::GetPlayer8(), WorldStars::GetPlayer4(),
        WorldStars::GetPlayer2(), WorldStars::GetPlayer12(), WorldStars::GetPlayer34()}) {
    const auto match = FirstWhere(matches, [&](const auto& one) { return one->group == group; });
    if (match) return match;
  }
  return nullptr;
}

void RoundClock::Redraw() {
  const Stage stage = WorldStars::State().crtStatus;
  const Section shown =
      section == 0 ? WorldStars::GetUIStatus(stage) : static_cast<Section>(static_cast<int>(section));
  const auto state = RoundStateOf(shown);
  const RoundWords words = WordsOf(shown, stage, state);
  now_->SetText(words.now);
  part::ShowText(next_, {words.next == words.now ? "" : words.next});
  const SectionTime time = TimeOf(shown);
  const bool runs = state && (stage == time.shown || stage == time.fought);
  left_->SetActive(runs);
  // True from the start of the first fight and also in the pauses between later ones: fight 1 with
  // progress 1 gives false, fight 2 with progress 1 gives true.
  const bool has_begun = runs && (state->fight > 1 || state->progress == RoundState::kUnderWay);
  fight_->SetActive(has_begun && stage == time.fought);
  // Below this line the state is read without a test, which `runs` has made possible.
  if (!runs) return;
  const bool has_just_begun = state->fight == 1;
  banner_->SetText(TextOf(has_just_begun ? "csaClickTips68" : "csaClickTips69"));
  begins_->SetActive(has_just_begun);
  rages_->SetActive(!has_just_begun);
  UICountDownTimer& left = *left_->GetComponent<UICountDownTimer>();
  // No further fight is waited for in these two cases, so the clock counts to the end of the stage
  // instead.
  const bool to_end = stage == time.shown || IsLastFight(*state);
  left.StartCountDown(to_end ? state->stage_end : state->next_fight);
}

void OwnBlessings::Redraw() {
  const bool fights_on = HasMatchesLeft();
  bless_->SetActive(fights_on);
  if (!fights_on) return text_->SetText(TextOf(WordsAfterMatches()));
  const std::string first = WorldStars::GetCsaBuffShow(WorldStars::Buff1()),
                    second = WorldStars::GetCsaBuffShow(WorldStars::Buff2());
  // The line break is put in when both texts are there, so a single blessing leaves no empty line.
  text_->SetText(Join(first, first.empty() || second.empty() ? "" : "\n", second));
}

}  // namespace game::all_star

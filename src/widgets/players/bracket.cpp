/*
 * Draws a knock-out as columns of cells. Bracket::Show() gives each cell its match and the one its
 * winner goes on to; the cell fills its two seats and colours its lines by PathTo(). Columns and
 * cells are taken by index and those beyond the data are hidden, so Show() can be called again
 * with other rounds. Taps go the other way, from a seat or cell up to the callbacks of the Bracket
 * around it.
 */
#include "widgets/players/bracket.h"

#include "engine/scene/component_class.h"
#include "engine/ui/box.h"
#include "widgets/players/player_key.h"
#include "widgets/screen_fit.h"

namespace game {
namespace {

constexpr Color kOpen = Color::Hex(0xC9A971), kOn = Color::Hex(0xCB4630), kEnded = Color::Hex(0x5D4270);

const ComponentClass<BracketSeat, &BracketSeat::OnSeatClick> kSeatClass;
const ComponentClass<BracketCell, &BracketCell::OnReplayClick> kCellClass;
const ComponentClass<BracketColumn> kColumnClass;
const ComponentClass<Bracket> kBracketClass;

int64_t KeyOf(const Shared<MessageRecord>& player) { return player ? PlayerKeyOf(*player) : 0; }

Color ColorOf(BracketMatch::Path path) {
  if (path == BracketMatch::Path::Open) return kOpen;
  return path == BracketMatch::Path::GoesOn ? kOn : kEnded;
}

// The result is dereferenced, so seats and cells that can be tapped have to stand below a Bracket.
Bracket& Around(const Component& part) { return *part.node().GetComponentInParent<Bracket>(); }

}  // namespace

Shared<MessageRecord> BracketMatch::Best() const {
  // The comparison serves as the index: false is players[0], true is players[1].
  return winner == Winner::Open ? nullptr : players[winner == Winner::Second];
}

BracketMatch::Path BracketMatch::PathTo(const BracketMatch& next) const {
  if (!Best()) return Path::Open;
  // Compares keys, so two records of one player count as the same. While the next match is open,
  // the winner is still in.
  return !next.Best() || KeyOf(next.Best()) == KeyOf(Best()) ? Path::GoesOn : Path::Ended;
}

void BracketSeat::Seat(const Shared<MessageRecord>& player, std::optional<bool> won) {
  // A record whose key is 0 counts as an empty seat, just like null.
  who_ = KeyOf(player) != 0 ? player : nullptr;
  filled_->SetActive(who_ != nullptr);
  empty_->SetActive(!who_);
  // An undecided match passes no value for won, which neither lights this mark nor dims the seat.
  won_->SetActive(who_ && won == true);
  node().GetComponent<UIWidget>()->SetAlpha(won == false ? 0.6f : 1);
  if (!who_) return;
  PlayerLook look = PlayerLook::Of(*who_);
  look.clubFlag = {};  // leaves the line to the name; the player's card has it
  Show(look);
}

void BracketSeat::OnUpdate() {
  constexpr float kOnTablets = 1.25f;
  const bool is_tall = IsTallScreen();
  // fits_tall_ starts without a value, so the first update sets the size in any case; later ones
  // do so only when the screen changes its shape.
  if (fits_tall_ == is_tall) return;
  fits_tall_ = is_tall;
  const float zoom = is_tall ? kOnTablets : 1;
  node().GetComponent<UIWidget>()->Set("zoom", zoom);
  node().SetScale(zoom);
  labelName->Set("maxLines", is_tall ? 2 : int(lines_));
}

void BracketSeat::OnSeatClick() {
  if (who_) Around(*this).onPlayer(who_);
}

void BracketCell::Show(const BracketMatch& match, bool first_round, bool upper, const BracketMatch* next) {
  using enum BracketMatch::Winner;
  match_ = match;
  const bool decided = match.winner != Open;
  first_->Seat(match.players[0], decided ? std::optional(match.winner == First) : std::nullopt);
  second_->Seat(match.players[1], decided ? std::optional(match.winner == Second) : std::nullopt);
  replay_->SetActive(match.hasReplay);
  in_->node().SetActive(!first_round);
  in_->SetColor(match.players[0] || match.players[1] ? kOn : kOpen);
  // A final has no next match. The empty one in its place has no winner, so a decided final gets
  // the colour of GoesOn.
  const Color path = ColorOf(match.PathTo(next ? *next : BracketMatch()));
  for (UIWidget* line : {out_.Get(), down_.Get(), up_.Get()}) line->SetColor(path);
  down_->node().SetActive(next && upper);
  up_->node().SetActive(next && !upper);
}

void BracketCell::OnReplayClick() { Around(*this).onReplay(match_); }

void BracketColumn::Widen(bool has_players) {
  constexpr float kWithout = 0.4f;
  const float share = has_players ? 1 : kWithout;
  const auto widget = node().GetComponent<UIWidget>();
  if (widget->grow == share) return;
  widget->grow = share;
  // The box shares out the width among its columns, so the parent has to lay them out anew.
  node().Parent()->GetComponent<UIBox>()->Invalidate();
}

void Bracket::Show(const std::vector<BracketRound>& rounds) {
  for (size_t at = 0; at < rounds.size(); ++at) {
    BracketColumn& column = rounds_.At(at, sample_);
    column.node().SetActive(true);
    column.name->SetText(rounds[at].name);
    const auto& matches = rounds[at].matches;
    column.Widen(std::ranges::any_of(
        matches, [](const BracketMatch& match) { return match.players[0] || match.players[1]; }));
    for (size_t i = 0; i < matches.size(); ++i) {
      BracketCell& cell = column.matches.At(i, column.sample);
      cell.node().SetActive(true);
      // Two neighbours lead to one match: 4 and 5 both go to 4 / 2 = 5 / 2 = 2, with the even one
      // as the upper.
      const bool has_next = at + 1 < rounds.size() && i / 2 < rounds[at + 1].matches.size();
      cell.Show(matches[i], at == 0, i % 2 == 0, has_next ? &rounds[at + 1].matches[i / 2] : nullptr);
      if (onMatch) onMatch(matches[i], cell.node());
    }
    column.matches.HideFrom(matches.size());
  }
  rounds_.HideFrom(rounds.size());
  const bool has_final = !rounds.empty() && !rounds.back().matches.empty();
  // The first match of the last round is taken for the final; until it is decided, the seat stays
  // empty.
  best_->Seat(has_final ? rounds.back().matches.front().Best() : nullptr, {});
}

}  // namespace game

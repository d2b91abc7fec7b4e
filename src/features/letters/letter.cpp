/*
 * Builds a letter as data, without drawing it: table sentences are matched with the player's facts
 * by type, cut into words and facts, and placed in rows. `LinesOf` drives the text side, dropping
 * sentences that would say nothing, formatting the facts and splitting the rest into pieces.
 * `FlowOf` is separate, because it needs widths that are known only once the pieces have been
 * measured.
 */
#include "features/letters/letter.h"

#include <algorithm>

#include "core/numbers.h"
#include "core/split.h"
#include "data/lists.h"
#include "engine/draw/line_break.h"
#include "engine/text.h"
#include "shell/event_date.h"
#include "shell/texts.h"
#include "tables/rows/letters.h"
#include "tables/rows/waves.h"

// The letter that thanks a player, put together from sentences and the facts of his own time in the game.
namespace game::letters {
namespace {

constexpr int32_t kVip = 9;  // the type of the sentence about the VIP level

// `NextCharacter` shortens `text`, and the difference in size gives the bytes to copy. The look
// ahead works on a copy, so it consumes nothing. The end of the text always closes a word.
void AddWords(std::string_view text, std::vector<Piece>& pieces) {
  std::string word;
  while (!text.empty()) {
    const std::string_view rest = text;
    const char32_t character = NextCharacter(text);
    word += rest.substr(0, rest.size() - text.size());
    std::string_view ahead = text;
    if (!text.empty() && !CanBreakBetween(character, NextCharacter(ahead))) continue;
    pieces.push_back({std::exchange(word, "")});
  }
}

// A sentence without facts is kept. So is one with the facts "0" and "3", since only a full set of
// zeros counts as nothing.
bool SaysNothing(const LetterwordTemplateVO& row, const std::vector<std::string>& facts) {
  if (row.type == kVip && !facts.empty() && MUtils::PraseInt(facts.front()) < row.vipopen) return true;
  return !facts.empty() && std::ranges::all_of(facts, [](const auto& fact) { return fact == "0"; });
}

}  // namespace

std::vector<Piece> PiecesOf(std::string_view sentence, const std::vector<std::string>& facts) {
  std::vector<Piece> pieces;
  size_t next = 0;
  // Empty parts are kept so that a '#' at the start or next to another still takes its fact. Part
  // n is preceded by fact n - 1; a '#' beyond the last fact adds nothing.
  for (const std::string_view part : Split(sentence, '#', EmptyPieces::Kept)) {
    if (next > 0 && next <= facts.size()) pieces.push_back({facts[next - 1], true});
    AddWords(part, pieces);
    ++next;
  }
  return pieces;
}

// Only the first fact is rewritten. An unreadable date counts as 0, and a stage without a row
// keeps its number.
std::vector<std::string> FormatArgs(std::vector<std::string> facts, int32_t type) {
  constexpr int32_t kFirstDay = 0, kAnotherDay = 2, kStage = 6;
  if (facts.empty()) return facts;
  std::string& fact = facts.front();
  if (type == kFirstDay || type == kAnotherDay) {
    fact = DateText(ParseNumber<int64_t>(fact).value_or(0));
  } else if (type == kStage) {
    const auto wave = BattleNormalSetVODataCenter::GetTemplateVO(MUtils::PraseInt(fact), false);
    if (wave) fact = TextOf(wave->levelInfoName);
  } else if (type == kVip) {
    fact = TextOf("letterVip", fact);
  }
  return facts;
}

std::vector<Shared<LetterText>> LinesOf(const List<Shared<LetterBean>>& facts) {
  std::vector<Shared<LetterText>> lines;
  for (const LetterwordTemplateVO& row : LetterwordTemplateVODataCenter::All()) {
    const auto known = FirstWhere(facts, [&](const auto& fact) { return fact->type == row.type; });
    // Tested on the raw facts, because a "0" that has become a date or a text would no longer be
    // recognised.
    if (!known || SaysNothing(row, *known->param)) continue;
    const auto line = lines.emplace_back(MakeShared<LetterText>());
    line->row = &row;
    line->pieces = PiecesOf(TextOf(row.effectLangId), FormatArgs(*known->param, row.type));
  }
  // The `min` keeps the unsigned subtraction from wrapping: 5 lines start at 3, a single line at
  // 0.
  for (size_t i = lines.size() - std::min<size_t>(lines.size(), 2); i < lines.size(); ++i)
    lines[i]->rightAnthor = true;
  return lines;
}

Flow FlowOf(std::span<const float> widths, float room, float row_height) {
  Flow flow;
  float x = 0;
  for (const float width : widths) {
    // `x > 0` leaves a piece wider than the room on its own row instead of adding an empty one
    // before it. With room 100, widths 40, 50 and 30 land at 0, 40 and, one row down, 0.
    if (x > 0 && x + width > room) {
      x = 0;
      ++flow.rows;
    }
    flow.places.push_back({x, -row_height * static_cast<float>(flow.rows - 1)});
    x += width;
  }
  return flow;
}

}  // namespace game::letters

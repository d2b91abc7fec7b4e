#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "protocol/letter.h"

namespace game {
struct LetterwordTemplateVO;
}

// The letter that thanks a player: sentences of a table, into which the facts of his own time in the game are
// set.
namespace game::letters {

// A word of a sentence, or a fact that is set into it.
struct Piece {
  bool operator==(const Piece&) const = default;
  std::string text;
  bool is_fact = false;
};

struct LetterText : Record {
  Ptr<const LetterwordTemplateVO> row;
  std::vector<Piece> pieces;
  bool rightAnthor = false;  // the last two lines, which sign the letter
};

// A sentence with its facts in place of each '#'. Words keep the space behind them; a script without spaces
// may break anywhere.
std::vector<Piece> PiecesOf(std::string_view sentence, const std::vector<std::string>& facts);

// Facts as the letter tells them: dates, a stage's name, a VIP level. `type` is the sentence's.
std::vector<std::string> FormatArgs(std::vector<std::string> facts, int32_t type);

// What the server knows of the player, told in the order of the table. What would be nothing is left out.
std::vector<Shared<LetterText>> LinesOf(const List<Shared<LetterBean>>& facts);

// The upper left corners of pieces of these widths, and the number of rows that they take.
struct Flow {
  std::vector<Vec2> places;
  int32_t rows = 1;
};
Flow FlowOf(std::span<const float> widths, float room, float row_height);

}  // namespace game::letters

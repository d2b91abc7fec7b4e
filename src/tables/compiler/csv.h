#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace game {

// Lines of cells: "," between cells; a cell with "," or line ends stands in quotes, a quote in it twice. A
// quote that does not begin its cell is an ordinary character.
using CsvLine = std::vector<std::string>;

struct NumberedCsvLine {
  int number;  // where it begins in the text, from 1
  CsvLine cells;
};

// Both skip lines without any content, and throw GameError with the line of a broken quote.
std::vector<NumberedCsvLine> ReadNumberedCsv(std::string_view text);
std::vector<CsvLine> ReadCsv(std::string_view text);

std::string WriteCsv(const std::vector<CsvLine>& lines);

}  // namespace game

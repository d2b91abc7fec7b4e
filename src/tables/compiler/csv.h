#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace game {

// Lines of cells: "," between cells; a cell with ",", quotes or line ends stands in quotes, a quote in it
// twice.
using CsvLine = std::vector<std::string>;
std::vector<CsvLine> ReadCsv(std::string_view text);  // throws GameError where a quote is left open
std::string WriteCsv(const std::vector<CsvLine>& lines);

}  // namespace game

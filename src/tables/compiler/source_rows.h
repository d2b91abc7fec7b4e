#pragma once

#include <span>
#include <string>
#include <vector>

#include "tables/table.h"

namespace game {

// One CSV file of a table; `name` is what messages call it.
struct TableFile {
  std::string name;
  std::string csv;
};

struct SourceCell {
  const Column* column;
  std::string text;
  std::string place;  // "heroes/HeroTemplateVO.csv line 3"
};
// The cells that were written, in any order; the key is always among them.
using SourceRow = std::vector<SourceCell>;

const SourceCell* FindCell(const SourceRow& row, const Column& column);  // null where it was left out

// The rows of all files in order. Throws GameError with file and line.
std::vector<SourceRow> ReadSourceRows(const Table& table, std::span<const TableFile> files);

}  // namespace game

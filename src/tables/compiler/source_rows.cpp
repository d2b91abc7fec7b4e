/*
 * Reads the CSV files of one table into rows of cells that remember their column and their place.
 * A file lists its rows either across, one a line, or downwards, one column a line under the
 * header "column,value". Rows that lie across are appended file by file, while the downward files
 * together fill one row, which comes last. Faults stop the reading with the file and line.
 */
#include "tables/compiler/source_rows.h"

#include <algorithm>

#include "tables/compiler/csv.h"

namespace game {
namespace {

using Lines = std::span<const NumberedCsvLine>;

// Some columns are spelled with full-width digits, which nobody types.
std::string WithPlainDigits(std::string_view name) {
  constexpr std::string_view kWideLead = "\xEF\xBC";
  constexpr int kWideZero = 0x90;
  std::string plain;
  for (; !name.empty(); name.remove_prefix(1)) {
    // In UTF-8 a full-width digit has three bytes, the last from 0x90 for 0 to 0x99 for 9: a last
    // byte of 0x93 gives 3. The size test keeps name[2] inside the text.
    const int digit = name.size() > 2 ? static_cast<uint8_t>(name[2]) - kWideZero : -1;
    const bool wide = name.starts_with(kWideLead) && digit >= 0 && digit <= 9;
    plain += wide ? static_cast<char>('0' + digit) : name[0];
    // Drops two of the three bytes; the step of the loop drops the third.
    if (wide) name.remove_prefix(kWideLead.size());
  }
  return plain;
}

// The exact name wins, and the spelling with plain digits is tried after it. The result belongs to
// the table, so its address can stand for the column in cells and comparisons.
const Column& ColumnNamed(const Table& table, std::string_view name, std::string_view place) {
  if (const Column* column = table.FindColumn(name)) return *column;
  for (const Column& column : table.Columns()) {
    if (WithPlainDigits(column.name) == name) return column;
  }
  throw GameError(Join(place, ": ", table.Name(), " has no column ", name));
}

std::string PlaceOf(const TableFile& file, const NumberedCsvLine& line) {
  return Join(file.name, " line ", line.number);
}

std::vector<NumberedCsvLine> LinesOf(const TableFile& file) {
  std::vector<NumberedCsvLine> lines;
  try {
    lines = ReadNumberedCsv(file.csv);
  } catch (const GameError& error) {
    throw GameError(Join(file.name, " ", error.what()));
  }
  if (lines.empty()) throw GameError(Join(file.name, ": no line of column names"));
  for (const NumberedCsvLine& line : lines) {
    // Cells beyond the header would have no column, and ReadAcross indexes its columns by cell
    // without a further check. A shorter line is fine: the cells it lacks are left out of the row.
    if (line.cells.size() > lines[0].cells.size())
      throw GameError(Join(PlaceOf(file, line), ": too many cells"));
  }
  return lines;
}

// Expects a row with at least one cell, as row[0] gives the place for the message.
void RequireKey(const Table& table, const SourceRow& row) {
  const Column& key = table.Columns()[0];
  const SourceCell* cell = FindCell(row, key);
  if (!cell || cell->text.empty()) throw GameError(Join(row[0].place, ": the key ", key.name, " is missing"));
}

// A row a line, below the names of the columns.
void ReadAcross(const Table& table, const TableFile& file, Lines lines, std::vector<SourceRow>& rows) {
  const std::string header = PlaceOf(file, lines[0]);
  std::vector<const Column*> columns;
  for (const std::string& name : lines[0].cells) {
    const Column* column = &ColumnNamed(table, name, header);
    // Compares columns and not names, so the full-width and the plain spelling of one column also
    // count as two.
    if (std::ranges::count(columns, column)) throw GameError(Join(header, ": two columns ", name));
    columns.push_back(column);
  }
  for (const NumberedCsvLine& line : lines.subspan(1)) {
    const std::string place = PlaceOf(file, line);
    SourceRow& row = rows.emplace_back();
    for (size_t i = 0; i < line.cells.size(); ++i) row.push_back({columns[i], line.cells[i], place});
    RequireKey(table, row);
  }
}

// A column a line, all of one row.
void ReadDownwards(const Table& table, const TableFile& file, Lines lines, SourceRow& row) {
  for (const NumberedCsvLine& line : lines.subspan(1)) {
    const std::string place = PlaceOf(file, line);
    const Column& column = ColumnNamed(table, line.cells[0], place);
    // The row is shared by all downward files of the table, so the earlier cell may stand in
    // another file.
    if (const SourceCell* earlier = FindCell(row, column))
      throw GameError(Join(place, ": ", column.name, " is already set in ", earlier->place));
    row.push_back({&column, line.cells.size() > 1 ? line.cells[1] : "", place});
  }
}

}  // namespace

const SourceCell* FindCell(const SourceRow& row, const Column& column) {
  const auto found = std::ranges::find(row, &column, &SourceCell::column);
  return found == row.end() ? nullptr : &*found;
}

std::vector<SourceRow> ReadSourceRows(const Table& table, std::span<const TableFile> files) {
  std::vector<SourceRow> rows;
  SourceRow settings;
  for (const TableFile& file : files) {
    const auto lines = LinesOf(file);
    if (lines[0].cells == CsvLine{"column", "value"}) {
      ReadDownwards(table, file, lines, settings);
    } else {
      ReadAcross(table, file, lines, rows);
    }
  }
  // The key can stand in any of the downward files, so it is looked for after the last one.
  if (!settings.empty()) {
    RequireKey(table, settings);
    rows.push_back(std::move(settings));
  }
  return rows;
}

}  // namespace game

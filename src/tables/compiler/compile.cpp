/*
 * Packs CSV tables into bytes for the game and unpacks them again. Files are grouped by name, read
 * into source rows and encoded cell by cell in column order; a table unknown to FindTable takes
 * its columns from its own header line. Each cell is checked while it is written, and a bad one
 * ends the work with a GameError that names its place. CellText and AppendCell mirror each other,
 * so a new column type needs both.
 */
#include "tables/compiler/compile.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <fstream>
#include <iterator>

#include "core/split.h"
#include "engine/text.h"
#include "tables/arena.h"
#include "tables/compiler/csv.h"
#include "tables/compiler/source_rows.h"
#include "tables/text.h"

namespace game {
namespace {

// Tables in which several rows share an id on purpose; their readers scan them.
constexpr std::string_view kRepeating[] = {"WaveDialogueTemplateVO"};

// Writes the value as it lies in memory, so the reader must share the byte order and the size of
// T.
template <class T>
void Append(std::string& bytes, T value) {
  bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
}

void AppendText(std::string& bytes, std::string_view text) {
  size_t size = text.size();
  // The length goes first, seven bits a byte from the lowest up, with the high bit set while more
  // follow: 300 becomes AC 02, and anything below 128 takes one byte.
  for (; size >= 0x80; size >>= 7) bytes += static_cast<char>(size | 0x80);
  bytes += static_cast<char>(size);
  bytes += text;
}

template <class T>
void AppendNumber(std::string& bytes, std::string_view cell) {
  T value = 0;
  const auto [end, error] = std::from_chars(cell.data(), cell.data() + cell.size(), value);
  // An empty cell counts as 0. Otherwise the whole cell must be one number in range: "12a" stops
  // early, 3000000000 does not fit an int32_t, and from_chars would accept "inf" and "nan", which
  // isfinite turns away.
  if (!cell.empty() && (error != std::errc() || end != cell.data() + cell.size() || !std::isfinite(value))) {
    throw GameError(Join("\"", cell, "\" does not fit"));
  }
  Append(bytes, value);
}

// The list stays comma text in the bytes; parse only checks the pieces, and its numbers are
// dropped. Empty pieces are checked as well, but a wholly empty cell is an empty list.
void AppendList(std::string& bytes, std::string_view cell, auto parse) {
  if (!cell.empty()) {
    for (const std::string_view piece : Split(cell, ',', EmptyPieces::Kept)) {
      if (!parse(piece)) throw GameError(Join("\"", piece, "\" is no number"));
    }
  }
  AppendText(bytes, cell);
}

void AppendCell(std::string& bytes, ColumnType type, std::string_view cell) {
  switch (type) {
    case ColumnType::Int: return AppendNumber<int32_t>(bytes, cell);
    case ColumnType::Long: return AppendNumber<int64_t>(bytes, cell);
    case ColumnType::Float: return AppendNumber<float>(bytes, cell);
    case ColumnType::Double: return AppendNumber<double>(bytes, cell);
    case ColumnType::Bool:
      if (cell != "" && cell != "0" && cell != "1")
        throw GameError(Join("\"", cell, "\" is neither 0 nor 1"));
      return Append(bytes, cell == "1");
    case ColumnType::Ints: return AppendList(bytes, cell, ParseNumber<int32_t>);
    case ColumnType::Floats: return AppendList(bytes, cell, ParseNumber<float>);
    case ColumnType::Text:
    case ColumnType::Texts:
      // The cleaned copy serves only for comparison: a text that cleaning would change is refused,
      // not repaired. The arena has to outlive the comparison, as the copy may lie in it.
      if (Arena arena; CleanUtf8(cell, arena) != cell) throw GameError("the text is not UTF-8");
      return AppendText(bytes, cell);
  }
}

// The bytes are the row count as an int32_t and then the cells, with neither names nor separators.
// A reader therefore needs the same columns in the same order, and changing either makes older
// bytes unreadable.
std::string Encode(const Table& table, const std::vector<SourceRow>& rows) {
  std::string bytes;
  Append(bytes, static_cast<int32_t>(rows.size()));
  for (const SourceRow& row : rows) {
    for (const Column& column : table.Columns()) {
      const SourceCell* cell = FindCell(row, column);
      try {
        // A column that the row lacks is written like an empty cell: 0, false or an empty text.
        AppendCell(bytes, column.type, cell ? cell->text : std::string_view());
      } catch (const GameError& error) {
        throw GameError(Join(cell->place, ", ", column.name, ": ", error.what()));
      }
    }
  }
  return bytes;
}

void RefuseRepeatedIds(const Table& table, const std::vector<SourceRow>& rows) {
  std::map<int32_t, const SourceCell*> seen;
  for (const SourceRow& row : rows) {
    const SourceCell* key = FindCell(row, table.Columns()[0]);
    // Ids are compared as numbers. The map keeps the first cell of an id, so the message can name
    // both places.
    const auto [first, is_new] = seen.emplace(ParseNumber<int32_t>(key->text).value(), key);
    if (!is_new)
      throw GameError(Join(key->place, ": id ", key->text, " is already in ", first->second->place));
  }
}

template <class T>
std::string TextOf(T value) {
  char text[32];
  // Without a precision to_chars gives the shortest text that reads back as the same value, 0.1
  // for the float 0.1; 32 characters hold even the longest double.
  return {text, std::to_chars(text, std::end(text), value).ptr};
}

template <class T>
std::string TextOf(std::span<const T> list) {
  std::string text;
  for (const T& item : list) {
    // The first item is told by its address, not its value, so equal items still get their commas:
    // 5, 5 becomes "5,5".
    if (&item != list.data()) text += ',';
    if constexpr (std::is_arithmetic_v<T>) {
      text += TextOf(item);
    } else {
      text += item;
    }
  }
  return text;
}

std::string CellText(const Column& column, const void* row) {
  switch (column.type) {
    case ColumnType::Int: return TextOf(column.Get<int32_t>(row));
    case ColumnType::Long: return TextOf(column.Get<int64_t>(row));
    case ColumnType::Float: return TextOf(column.Get<float>(row));
    case ColumnType::Double: return TextOf(column.Get<double>(row));
    case ColumnType::Bool: return column.Get<bool>(row) ? "1" : "0";
    case ColumnType::Text: return std::string(column.Get<std::string_view>(row));
    case ColumnType::Ints: return TextOf(column.Get<std::span<const int32_t>>(row));
    case ColumnType::Floats: return TextOf(column.Get<std::span<const float>>(row));
    case ColumnType::Texts: return TextOf(column.Get<std::span<const std::string_view>>(row));
  }
  return {};
}

std::string ReadTableFile(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) throw GameError(Join("cannot read ", path.string()));
  return {std::istreambuf_iterator<char>(file), {}};
}

// The column of a header like "icon:string".
Column TypedColumn(std::string_view header, const std::string& file) {
  constexpr std::pair<std::string_view, ColumnType> kTypes[] = {
      {":int", ColumnType::Int},       {":long", ColumnType::Long}, {":float", ColumnType::Float},
      {":double", ColumnType::Double}, {":bool", ColumnType::Bool}, {":string", ColumnType::Text}};
  for (const auto& [suffix, type] : kTypes) {
    // The name keeps its suffix, since the files' headers carry it too. Only these six types can
    // be declared, so a header without one of the suffixes is refused.
    if (header.ends_with(suffix)) return {header, type, 0};
  }
  throw GameError(Join("no table for ", file));
}

// A table that only scripts read is in no list: its first line gives the columns their order and types.
std::string CompileScriptTable(const std::string& name, const std::vector<TableFile>& files) {
  // The header of the first file decides for all of them; FindTableFiles has sorted the paths, so
  // that choice does not depend on the folder's listing.
  const std::vector<CsvLine> lines = ReadCsv(files[0].csv);
  if (lines.empty()) throw GameError(Join("no table for ", files[0].name));
  std::vector<Column> columns;
  for (const std::string& header : lines[0]) columns.push_back(TypedColumn(header, files[0].name));
  const Table table(name, columns, 0);
  const std::vector<SourceRow> rows = ReadSourceRows(table, files);
  std::string bytes = Encode(table, rows);
  RefuseRepeatedIds(table, rows);
  return bytes;
}

}  // namespace

// The table's name stands in for a file name in messages. Unlike CompileTableFiles, this does not
// call RefuseRepeatedIds.
std::string CompileTable(const Table& table, std::string_view csv) {
  const TableFile file{std::string(table.Name()), std::string(csv)};
  return Encode(table, ReadSourceRows(table, {&file, 1}));
}

std::string DecompileTable(const Table& table, std::string_view bytes) {
  // The rows may point into the arena, so it must live until every cell has been copied into a
  // line.
  Arena arena;
  const Rows rows = table.Read(bytes, arena);
  std::vector<CsvLine> lines(1);
  for (const Column& column : table.Columns()) lines[0].emplace_back(column.name);
  for (size_t i = 0; i < rows.count; ++i) {
    CsvLine& line = lines.emplace_back();
    for (const Column& column : table.Columns()) line.push_back(CellText(column, table.RowAt(rows, i)));
  }
  return WriteCsv(lines);
}

std::map<std::string, TablePaths> FindTableFiles(const std::filesystem::path& folder) {
  std::map<std::string, TablePaths> tables;
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
    const std::string name = file.path().stem().string();
    // Spreadsheets and file managers leave files like ~$Name.csv and ._Name.csv.
    if (file.path().extension() != ".csv" || name.starts_with('.') || name.starts_with('~')) continue;
    // Files with the same name in different folders become parts of one table: a/Shop.csv and
    // b/Shop.csv both go under Shop.
    tables[name].push_back(file.path());
  }
  // The order in which a folder is listed is unspecified; sorting gives the same rows in the same
  // order on every machine.
  for (auto& [name, paths] : tables) std::ranges::sort(paths);
  return tables;
}

std::string CompileTableFiles(const TablePaths& paths) {
  // All paths must belong to one table, as the first alone gives the name; an empty list makes
  // at() throw.
  const std::string name = paths.at(0).stem().string();
  std::vector<TableFile> files;
  for (const auto& path : paths) files.push_back({path.string(), ReadTableFile(path)});
  const Table* table = FindTable(name);
  if (!table) return CompileScriptTable(name, files);
  const std::vector<SourceRow> rows = ReadSourceRows(*table, files);
  std::string bytes = Encode(*table, rows);
  if (!std::ranges::count(kRepeating, table->Name())) RefuseRepeatedIds(*table, rows);
  return bytes;
}

// The assets come out in order of name, as the map holds them. One bad table throws and leaves no
// assets at all.
std::vector<TableSource::Asset> CompileTables(const std::filesystem::path& folder) {
  std::vector<TableSource::Asset> assets;
  for (const auto& [name, paths] : FindTableFiles(folder)) assets.push_back({name, CompileTableFiles(paths)});
  return assets;
}

}  // namespace game

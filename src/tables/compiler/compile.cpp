#include "tables/compiler/compile.h"

#include <algorithm>
#include <charconv>
#include <fstream>
#include <iterator>

#include "tables/arena.h"
#include "tables/compiler/csv.h"

namespace game {
namespace {

template <class T>
void Append(std::string& bytes, T value) {
  bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
}

void AppendText(std::string& bytes, std::string_view text) {
  size_t size = text.size();
  for (; size >= 0x80; size >>= 7) bytes += static_cast<char>(size | 0x80);
  bytes += static_cast<char>(size);
  bytes += text;
}

template <class T>
void AppendNumber(std::string& bytes, std::string_view cell) {
  T value = 0;
  const auto [end, error] = std::from_chars(cell.data(), cell.data() + cell.size(), value);
  if (!cell.empty() && (error != std::errc() || end != cell.data() + cell.size())) {
    throw GameError(Join("\"", cell, "\" does not fit"));
  }
  Append(bytes, value);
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
    default: return AppendText(bytes, cell);
  }
}

template <class T>
std::string TextOf(T value) {
  char text[32];
  return {text, std::to_chars(text, std::end(text), value).ptr};
}

template <class T>
std::string TextOf(std::span<const T> list) {
  std::string text;
  for (const T& item : list) {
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

std::string ReadFile(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) throw GameError(Join("cannot read ", path.string()));
  return {std::istreambuf_iterator<char>(file), {}};
}

}  // namespace

std::string CompileTable(const Table& table, std::string_view csv) {
  const auto lines = ReadCsv(csv);
  if (lines.empty()) throw GameError(Join(table.Name(), ": no line of column names"));
  const CsvLine& names = lines.front();
  for (const std::string& name : names) {
    if (!table.FindColumn(name)) throw GameError(Join(table.Name(), " has no column ", name));
    if (std::ranges::count(names, name) > 1) throw GameError(Join(table.Name(), ": two columns ", name));
  }
  std::string bytes;
  Append(bytes, static_cast<int32_t>(lines.size() - 1));
  for (size_t row = 1; row < lines.size(); ++row) {
    const CsvLine& cells = lines[row];
    if (cells.size() > names.size()) throw GameError(Join(table.Name(), " row ", row, ": too many cells"));
    for (const Column& column : table.Columns()) {
      const auto at = static_cast<size_t>(std::ranges::find(names, column.name) - names.begin());
      try {
        AppendCell(bytes, column.type, at < cells.size() ? cells[at] : "");
      } catch (const GameError& error) {
        throw GameError(Join(table.Name(), " row ", row, ", ", column.name, ": ", error.what()));
      }
    }
  }
  Arena arena;
  table.Read(bytes, arena);  // finds lists that hold no numbers
  return bytes;
}

std::string DecompileTable(const Table& table, std::string_view bytes) {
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

std::vector<TableSource::Asset> CompileTables(const std::filesystem::path& folder) {
  std::vector<TableSource::Asset> assets;
  for (const auto& file : std::filesystem::directory_iterator(folder)) {
    if (file.path().extension() != ".csv") continue;
    const std::string name = file.path().stem().string();
    const Table* table = FindTable(name);
    if (!table) throw GameError(Join("no table for ", file.path().string()));
    assets.push_back({name, CompileTable(*table, ReadFile(file.path()))});
  }
  std::ranges::sort(assets, {}, &TableSource::Asset::name);
  return assets;
}

std::vector<std::string> LostIds() {
  std::vector<std::string> lost;
  for (const Table* table : AllTables()) {
    const Rows rows = table->Current();
    for (const Column& column : table->Columns()) {
      if (!column.target || !column.target->IsReady()) continue;
      for (size_t i = 0; i < rows.count; ++i) {
        const void* row = table->RowAt(rows, i);
        const auto ids = column.type == ColumnType::Ints
                             ? column.Get<std::span<const int32_t>>(row)
                             : std::span<const int32_t>(&column.Get<int32_t>(row), 1);
        for (const int32_t id : ids) {
          if (id <= 0 || column.target->Has(id)) continue;
          lost.push_back(Join(table->Name(), " row ", i + 1, ", ", column.name, ": no ",
                              column.target->Name(), " ", id));
        }
      }
    }
  }
  return lost;
}

}  // namespace game

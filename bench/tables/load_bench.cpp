#include <malloc.h>

#include <string>
#include <vector>

#include "ratio.h"
#include "tables/arena.h"
#include "tables/compiler/compile.h"

namespace game {
namespace {

constexpr int kRows = 100'000;

// A package with all tables, each with its share of the rows: numbers of all sizes, keys as texts, short
// lists.
const std::vector<std::string>& Package() {
  static const auto package = [] {
    std::vector<std::string> assets;
    const auto tables = AllTables();
    for (size_t t = 0; t < tables.size(); ++t) {
      std::string csv;
      for (const Column& column : tables[t]->Columns()) (csv += column.name) += ',';
      csv.back() = '\n';
      const size_t rows = kRows * (t + 1) / tables.size() - kRows * t / tables.size();
      for (size_t row = 1; row <= rows; ++row) {
        for (const Column& column : tables[t]->Columns()) {
          switch (column.type) {
            case ColumnType::Text: csv += Join("Id_", column.name, "_", row); break;
            case ColumnType::Ints: csv += "\"1001,1002,1003\""; break;
            case ColumnType::Floats: csv += "\"0,1.5,0\""; break;
            case ColumnType::Texts: csv += "\"first,second\""; break;
            default: csv += std::to_string(column.type == ColumnType::Bool ? 1 : row); break;
          }
          csv += ',';
        }
        csv.back() = '\n';
      }
      assets.push_back(CompileTable(*tables[t], csv));
    }
    return assets;
  }();
  return package;
}

// The game loads its tables once, into memory that it never had before. So large blocks go back to the system
// here instead of being handed out again.
const int kFreshMemory = mallopt(M_MMAP_THRESHOLD, 128 * 1024);

void CopyTheBytes(benchmark::State& state) {
  std::string all;
  for (const std::string& asset : Package()) all += asset;
  for (auto _ : state) {
    std::vector<char> copy(all.begin(), all.end());
    benchmark::DoNotOptimize(copy.data());
  }
  state.SetBytesProcessed(static_cast<int64_t>(all.size()) * state.iterations());
}

void LoadThePackage(benchmark::State& state) {
  const auto tables = AllTables();
  for (auto _ : state) {
    Arena arena;
    for (size_t t = 0; t < tables.size(); ++t) tables[t]->Init(tables[t]->Read(Package()[t], arena));
  }
}

const Ratio kLoad("load 602 tables, 100,000 rows", LoadThePackage, CopyTheBytes, 5);

}  // namespace
}  // namespace game

#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "tables/static_data_center.h"
#include "tables/table.h"

namespace game {

// Tables as people write them (see content/README.md): a CSV text whose first line names columns, in any
// order; a column that it lacks is 0 or empty in every row, and so is an empty cell. Faults throw GameError
// with file, line and column. This form keeps rows that repeat an id.
std::string CompileTable(const Table& table, std::string_view csv);
// The way back, with all columns.
std::string DecompileTable(const Table& table, std::string_view bytes);

// The files like heroes/HeroTemplateVO.csv below a folder, by table, each list in the order of its paths.
using TablePaths = std::vector<std::filesystem::path>;
std::map<std::string, TablePaths> FindTableFiles(const std::filesystem::path& folder);
// One table from all its files. Refuses an id that occurs twice, unless the table is meant to repeat them.
std::string CompileTableFiles(const TablePaths& paths);
// The assets of a table package from a folder, by name.
std::vector<TableSource::Asset> CompileTables(const std::filesystem::path& folder);

// Assets from memory, for loading them without a package.
class TableList : public TableSource {
 public:
  explicit TableList(std::vector<Asset> assets) : assets_(std::move(assets)) {}
  size_t Count() const override { return assets_.size(); }
  Asset Get(size_t index) override { return assets_[index]; }

 private:
  std::vector<Asset> assets_;
};

}  // namespace game

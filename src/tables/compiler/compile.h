#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "tables/static_data_center.h"
#include "tables/table.h"

namespace game {

// Tables as people write them: a CSV text whose first line names columns, in any order; a column that it
// lacks is 0 or empty in every row, and so is an empty cell. Faults throw GameError with table, row and
// column.
std::string CompileTable(const Table& table, std::string_view csv);
// The way back, with all columns.
std::string DecompileTable(const Table& table, std::string_view bytes);

// The assets of a table package from a folder of files like HeroTemplateVO.csv, by name.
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

// One line for each id in the loaded tables that leads nowhere, as the lists mark the columns that hold ids.
std::vector<std::string> LostIds();

}  // namespace game

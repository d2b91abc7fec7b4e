/*
 * Finds references in the loaded tables that lead nowhere, for ids and for text keys. Both public
 * functions share one walk over all tables, columns with a target and rows; they differ in the
 * targets they follow and in how they judge a value. The walk reads the current rows, so the
 * tables must be loaded first.
 */
#include "tables/compiler/marks.h"

#include "tables/derived.h"
#include "tables/rows/images.h"
#include "tables/text_key_mark.h"

namespace game {
namespace {

// The values of a cell, whether its column holds one or a list.
template <class T>
std::span<const T> ValuesOf(const Column& column, const void* row) {
  const bool is_list = column.type == ColumnType::Ints || column.type == ColumnType::Texts;
  return is_list ? column.Get<std::span<const T>>(row) : std::span(&column.Get<T>(row), 1);
}

// T must be the type of the values in the columns that follows() accepts: numbers for ids, string
// views for text keys. is_lost() gets the target too, since one call covers many targets.
template <class T>
std::vector<std::string> DeadEnds(auto follows, auto is_lost) {
  std::vector<std::string> lost;
  for (const Table* table : AllTables()) {
    const Rows rows = table->Current();
    for (const Column& column : table->Columns()) {
      if (!column.target || !follows(*column.target)) continue;
      for (size_t i = 0; i < rows.count; ++i) {
        const void* row = table->RowAt(rows, i);
        for (const T& value : ValuesOf<T>(column, row)) {
          if (!is_lost(*column.target, value)) continue;
          // A row is named by its first column, the key.
          lost.push_back(Join(table->Name(), " ", table->Columns()[0].Get<int32_t>(row), ", ", column.name,
                              ": no ", column.target->Name(), " ", value));
        }
      }
    }
  }
  return lost;
}

}  // namespace

std::vector<std::string> LostIds() {
  return DeadEnds<int32_t>([](const Table& target) { return &target != &kTextKeyMark; },
                           [](const Table& target, int32_t id) {
                             // The image tables share their ids and answer only together.
                             const bool is_image = &target == &IconImageData::table;
                             // An id of 0, as an empty cell gives, or below refers to nothing and
                             // is not reported.
                             return id > 0 &&
                                    !(is_image ? DerivedData().images.contains(id) : target.Has(id));
                           });
}

std::vector<std::string> LostTextKeys(const std::function<bool(std::string_view key)>& has_text) {
  return DeadEnds<std::string_view>(
      [](const Table& target) { return &target == &kTextKeyMark; },
      [&](const Table&, std::string_view key) { return !key.empty() && !has_text(key); });
}

}  // namespace game

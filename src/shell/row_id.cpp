/*
 * A row argument yields its table's first column, another value its int32 or 0.
 */
#include "shell/row_id.h"

#include "shell/script_entries.h"
#include "tables/table.h"

namespace game {

int32_t RowIdIn(const Value& value) {
  const auto row = value.Or(Shared<RowArgument>());
  return row ? row->table.Columns().front().Get<int32_t>(row->row) : value.Or(0);
}

}  // namespace game

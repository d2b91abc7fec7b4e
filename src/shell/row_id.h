#pragma once

#include <cstdint>

namespace game {

class Value;

// The id that a value is, or that of the table's row which it holds, as scripts have them. 0 without either.
int32_t RowIdIn(const Value& value);

}  // namespace game

#pragma once

#include <cstdint>

namespace game {

enum class DataType : int32_t;

// Sends the request that brings data of this type, for the few types that have one.
void RequestDataOf(DataType dataType);

}  // namespace game

#pragma once

#include <cstdint>

namespace game {

enum class EmDataType : int32_t;

// Sends the request that brings data of this type, for the few types that have one.
void RequestDataOf(EmDataType dataType);

}  // namespace game

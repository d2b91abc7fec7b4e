#pragma once

#include "enums/data_types.h"

namespace game {

// Sends the request that brings data of this type, for the few types that have one.
void RequestDataOf(EmDataType dataType);

}  // namespace game

#pragma once

#include <string_view>

#include "engine/base/value.h"
#include "protocol/record.h"

namespace game::scripting {

// A field of a message or record by its name. Lists are copied, their records shared.
Value GetField(const MessageRecord& record, std::string_view name);
// Numbers and texts only; false for other fields.
bool SetField(MessageRecord& record, std::string_view name, const Value& value);

}  // namespace game::scripting

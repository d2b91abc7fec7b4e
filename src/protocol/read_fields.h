#pragma once

#include <initializer_list>
#include <vector>

#include "protocol/record.h"

namespace game {

// Messages call the same thing by many names, such as "lv", "roleLv" and "level". These read the first of the
// named fields that the record has, whatever its width; without one it is 0 or empty. The text lives as long
// as the record.
using FieldNames = std::initializer_list<std::string_view>;
int64_t ReadNumber(const MessageRecord& record, FieldNames names);
std::string_view ReadText(const MessageRecord& record, FieldNames names);
std::vector<Shared<MessageRecord>> ReadRecords(const MessageRecord& record);  // of its own first list

}  // namespace game

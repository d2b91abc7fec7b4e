#pragma once

#include "net/wire.h"
#include "protocol/record.h"

namespace game {

// Fills a record from its place in a message. What cannot be read throws GameError naming message and field.
void ReadRecord(WireReader& from, const RecordType& type, MessageRecord& record);
void WriteRecord(WireWriter& to, const RecordType& type, const MessageRecord& record);
inline void WriteRecord(WireWriter& to, const MessageRecord& record) {
  WriteRecord(to, record.Type(), record);
}

// What a Deadline is on the wire and in scripts: the time left, in the field's unit.
int64_t TimeLeft(FieldKind kind, Deadline end);
Deadline EndOf(FieldKind kind, int64_t left);

// The value of an int32 field; `otherwise` if the message has no such field.
int32_t ReadInt(const MessageRecord& record, std::string_view field, int32_t otherwise);

// A list's count: none for a negative one, and never more than the bytes that are left can hold.
size_t ReadListCount(WireReader& from, size_t least_size);

}  // namespace game

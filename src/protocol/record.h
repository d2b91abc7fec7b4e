#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "core/deadline.h"
#include "engine/base/shared.h"

namespace game {

struct RecordType;

// A record, request or answer of the game server's protocol. Stores keep the very objects that were read, and
// later answers patch them. A copy shares the lists and records of its original.
class MessageRecord : public Record {
 public:
  virtual const RecordType& Type() const = 0;
};

// The bytes that may end a message; empty until some have come.
using OptionalData = Shared<List<uint8_t>>;

enum class FieldKind : uint8_t {
  UInt8,
  Int16,
  Int32,
  Int64,
  MillisecondsLeft,  // an int64; each of the three is held as a Deadline
  MillisecondsLeft32,
  SecondsLeft32,
  Text,
  Record,
  Int16List,
  Int32List,
  Int64List,
  TextList,
  RecordList,
  Optional,
};

struct FieldType {
  const char* name;
  const RecordType* record;  // of a record, or of a list's records
  uint16_t offset;
  uint16_t size_offset;  // where an optional block keeps its size
  FieldKind kind;
  uint8_t run;  // how many fields of this kind follow each other from here on, this one included
  bool secret;  // never written to a log
};

class WireReader;
class WireWriter;

// What the codec, the log and the receivers know of a class. Requests travel only, they have no objects.
struct RecordType {
  const char* name;
  int16_t id;  // 0: carried inside other messages
  const RecordType* base;
  std::span<const FieldType> fields;  // in wire order, behind those of the base
  uint32_t least_size;                // bytes on the wire, the base's included
  Shared<MessageRecord> (*make)() = nullptr;

  // For the places that hold a record by its own class.
  MessageRecord* (*get)(const void* shared) = nullptr;
  void (*read_list)(WireReader& from, void* list) = nullptr;
  void (*write_list)(WireWriter& to, const void* list) = nullptr;
  MessageRecord* (*item)(const void* list, size_t index) = nullptr;  // null behind the last
};

// A request or answer by its id or by its name, such as "GC_Join_Club"; null if no list has it.
Ptr<const RecordType> FindMessage(int16_t id);
Ptr<const RecordType> FindMessage(std::string_view name);

}  // namespace game

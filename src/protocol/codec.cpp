/*
 * Moves records between objects and the wire by walking their field descriptions and reaching into
 * the object at each offset. ReadRecord and WriteRecord hand the fields to PassField, whose Wire
 * type picks the reading or the writing overload, so one switch decides the wire form of a kind
 * for both directions. Nested records and record lists go through the function pointers of their
 * RecordType. The fields of a base come before those of the class itself.
 */
#include "protocol/codec.h"

#include <algorithm>
#include <limits>

namespace game {
namespace {

// Nothing checks T or the offset: both must fit the class that the field description was made for.
template <class T>
T& At(MessageRecord& record, size_t offset) {
  return *reinterpret_cast<T*>(reinterpret_cast<char*>(&record) + offset);
}
template <class T>
const T& At(const MessageRecord& record, size_t offset) {
  return At<const T>(const_cast<MessageRecord&>(record), offset);
}

// Each Pass reads from the wire or writes to it, so that both directions go through the one PassField.

template <class T>
void Pass(WireReader& from, T* numbers, size_t count) {
  // One call takes the bytes of the whole run, 12 for three int32 fields, and the numbers are read
  // from that piece.
  WireReader bytes(from.ReadBytes(count * sizeof(T)));
  for (size_t i = 0; i < count; ++i) numbers[i] = bytes.Read<T>();
}
template <class T>
void Pass(WireWriter& to, const T* numbers, size_t count) {
  for (size_t i = 0; i < count; ++i) to.Write<T>(numbers[i]);
}

void Pass(WireReader& from, std::string& text) { text = from.ReadText(); }
void Pass(WireWriter& to, const std::string& text) { to.WriteText(text); }

template <class T>
void PassLeft(WireReader& from, FieldKind kind, Deadline& end) {
  end = EndOf(kind, from.Read<T>());
}
template <class T>
void PassLeft(WireWriter& to, FieldKind kind, const Deadline& end) {
  // TimeLeft has capped the 32-bit kinds, so a far deadline does not wrap in this cast.
  to.Write<T>(static_cast<T>(TimeLeft(kind, end)));
}

template <class T>
void Pass(WireReader& from, Shared<List<T>>& list) {
  constexpr bool kText = std::is_same_v<T, std::string>;
  const size_t count = ReadListCount(from, kText ? sizeof(int32_t) : sizeof(T));
  if (!list) list = MakeShared<List<T>>();
  // Items are appended: a list of 2 that receives 3 more grows to 5 and is filled from index 2.
  // The pointer is taken after resize, which may move the storage.
  const size_t before = list->size();
  list->resize(before + count);
  T* items = list->data() + before;
  if constexpr (kText) {
    for (size_t i = 0; i < count; ++i) Pass(from, items[i]);
  } else {
    Pass(from, items, count);
  }
}
template <class T>
void Pass(WireWriter& to, const Shared<List<T>>& list) {
  // A missing list travels as count 0 and is read back as an empty one.
  to.Write<int32_t>(list ? static_cast<int32_t>(list->size()) : 0);
  if (!list) return;
  if constexpr (std::is_same_v<T, std::string>) {
    for (const std::string& text : *list) Pass(to, text);
  } else {
    Pass(to, list->data(), list->size());
  }
}

void PassRecord(WireReader& from, const RecordType& type, void* shared) {
  MessageRecord* part = type.get(shared);
  if (!part) ThrowNone(typeid(MessageRecord));
  ReadRecord(from, type, *part);
}
void PassRecord(WireWriter& to, const RecordType& type, const void* shared) {
  const MessageRecord* part = type.get(shared);
  if (!part) ThrowNone(typeid(MessageRecord));
  WriteRecord(to, type, *part);
}

void PassRecords(WireReader& from, const RecordType& type, void* list) { type.read_list(from, list); }
void PassRecords(WireWriter& to, const RecordType& type, const void* list) { type.write_list(to, list); }

void PassOptional(WireReader& from, int16_t& size, OptionalData& data) {
  size = from.Read<int16_t>();
  // Without a block, data stays as it was; only the size is overwritten.
  if (size <= 0) return;
  const ByteView bytes = from.ReadBytes(static_cast<size_t>(size));
  data = MakeShared<List<uint8_t>>(bytes.begin(), bytes.end());
}
void PassOptional(WireWriter& to, int16_t size, const OptionalData& data) {
  // Size and bytes must agree, or 0 is written: size 5 with 3 bytes of data would promise the
  // reader bytes that do not follow.
  const bool whole = size > 0 && data && data->size() == static_cast<size_t>(size);
  to.Write<int16_t>(whole ? size : 0);
  if (whole) to.WriteBytes(*data);
}

// Numbers of one kind that follow each other in the record pass together, as one `run`.
template <class Wire, class AnyRecord>
void PassField(Wire& wire, const FieldType& field, AnyRecord& record) {
  const size_t at = field.offset;
  switch (field.kind) {
    case FieldKind::UInt8: return Pass(wire, &At<uint8_t>(record, at), field.run);
    case FieldKind::Int16: return Pass(wire, &At<int16_t>(record, at), field.run);
    case FieldKind::Int32: return Pass(wire, &At<int32_t>(record, at), field.run);
    case FieldKind::Int64: return Pass(wire, &At<int64_t>(record, at), field.run);
    // From here on run is not used, so these kinds need a run of 1; a larger one would make the
    // loops in ReadRecord and WriteRecord step over fields.
    case FieldKind::MillisecondsLeft: return PassLeft<int64_t>(wire, field.kind, At<Deadline>(record, at));
    case FieldKind::MillisecondsLeft32:
    case FieldKind::SecondsLeft32: return PassLeft<int32_t>(wire, field.kind, At<Deadline>(record, at));
    case FieldKind::Text: return Pass(wire, At<std::string>(record, at));
    case FieldKind::Record: return PassRecord(wire, *field.record, &At<char>(record, at));
    case FieldKind::Int16List: return Pass(wire, At<Shared<List<int16_t>>>(record, at));
    case FieldKind::Int32List: return Pass(wire, At<Shared<List<int32_t>>>(record, at));
    case FieldKind::Int64List: return Pass(wire, At<Shared<List<int64_t>>>(record, at));
    case FieldKind::TextList: return Pass(wire, At<Shared<List<std::string>>>(record, at));
    case FieldKind::RecordList: return PassRecords(wire, *field.record, &At<char>(record, at));
    case FieldKind::Optional:
      return PassOptional(wire, At<int16_t>(record, field.size_offset), At<OptionalData>(record, at));
  }
}

}  // namespace

void ReadRecord(WireReader& from, const RecordType& type, MessageRecord& record) {
  if (type.base) ReadRecord(from, *type.base, record);
  const FieldType* field = type.fields.data();
  const FieldType* const end = field + type.fields.size();
  try {
    for (; field != end; field += field->run) PassField(from, *field, record);
  } catch (const GameError& error) {
    // Each nesting level puts its own name in front, so the text leads from the outer message down
    // to the field; in a run it names the first field.
    throw GameError(Join(type.name, ".", field->name, ": ", error.what()));
  }
}

void WriteRecord(WireWriter& to, const RecordType& type, const MessageRecord& record) {
  if (type.base) WriteRecord(to, *type.base, record);
  const FieldType* const end = type.fields.data() + type.fields.size();
  for (const FieldType* field = type.fields.data(); field != end; field += field->run) {
    PassField(to, *field, record);
  }
}

int64_t TimeLeft(FieldKind kind, Deadline end) {
  if (kind == FieldKind::MillisecondsLeft) return end.Left();
  const bool in_seconds = kind == FieldKind::SecondsLeft32;  // rounded up, so that 0 is the end
  // 1500 ms gives 1 + 1 = 2 seconds, and 1 ms still gives 1.
  const int64_t left = in_seconds ? end.Left() / 1000 + (end.Left() % 1000 > 0) : end.Left();
  return std::min<int64_t>(left, std::numeric_limits<int32_t>::max());
}

Deadline EndOf(FieldKind kind, int64_t left) {
  return Deadline::In(kind == FieldKind::SecondsLeft32 ? left * 1000 : left);
}

int32_t ReadInt(const MessageRecord& record, std::string_view name, int32_t otherwise) {
  for (const FieldType& field : record.Type().fields) {
    // Fields of the base are not searched, and a field of the right name but another kind is
    // passed over.
    if (field.kind == FieldKind::Int32 && field.name == name) return At<int32_t>(record, field.offset);
  }
  return otherwise;
}

size_t ReadListCount(WireReader& from, size_t least_size) {
  // The count is first read from a copy. A positive one is left in place for ReadCount, which
  // reads it again and holds it against least_size; otherwise the reader moves behind it.
  WireReader behind = from;
  if (behind.Read<int32_t>() > 0) return from.ReadCount(least_size);
  from = behind;
  return 0;
}

}  // namespace game

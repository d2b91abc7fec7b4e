#include "protocol/codec.h"

namespace game {
namespace {

template <class T>
T& At(MessageRecord& record, size_t offset) {
  return *reinterpret_cast<T*>(reinterpret_cast<char*>(&record) + offset);
}
template <class T>
const T& At(const MessageRecord& record, size_t offset) {
  return At<const T>(const_cast<MessageRecord&>(record), offset);
}

template <class T>
void ReadNumbers(WireReader& from, T* to, size_t count) {
  WireReader numbers(from.ReadBytes(count * sizeof(T)));
  for (size_t i = 0; i < count; ++i) to[i] = numbers.Read<T>();
}
template <class T>
void WriteNumbers(WireWriter& to, const T* from, size_t count) {
  for (size_t i = 0; i < count; ++i) to.Write<T>(from[i]);
}

template <class T>
void ReadNumberList(WireReader& from, Shared<List<T>>& list) {
  const size_t count = ReadListCount(from, sizeof(T));
  if (!list) list = MakeShared<List<T>>();
  const size_t before = list->size();
  list->resize(before + count);
  ReadNumbers(from, list->data() + before, count);
}
template <class T>
void WriteNumberList(WireWriter& to, const Shared<List<T>>& list) {
  to.Write<int32_t>(list ? static_cast<int32_t>(list->size()) : 0);
  if (list) WriteNumbers(to, list->data(), list->size());
}

void ReadTextList(WireReader& from, Shared<List<std::string>>& list) {
  const size_t count = ReadListCount(from, sizeof(int32_t));
  if (!list) list = MakeShared<List<std::string>>();
  for (size_t i = 0; i < count; ++i) list->emplace_back(from.ReadText());
}
void WriteTextList(WireWriter& to, const Shared<List<std::string>>& list) {
  to.Write<int32_t>(list ? static_cast<int32_t>(list->size()) : 0);
  if (list) {
    for (const std::string& text : *list) to.WriteText(text);
  }
}

void ReadOptional(WireReader& from, int16_t& size, OptionalData& data) {
  size = from.Read<int16_t>();
  if (size <= 0) return;
  const ByteView bytes = from.ReadBytes(static_cast<size_t>(size));
  data = MakeShared<List<uint8_t>>(bytes.begin(), bytes.end());
}
void WriteOptional(WireWriter& to, int16_t size, const OptionalData& data) {
  const bool whole = size > 0 && data && data->size() == static_cast<size_t>(size);
  to.Write<int16_t>(whole ? size : 0);
  if (whole) to.WriteBytes(*data);
}

void ReadField(WireReader& from, const FieldType& field, MessageRecord& record) {
  const size_t at = field.offset;
  switch (field.kind) {
    case FieldKind::UInt8: return ReadNumbers(from, &At<uint8_t>(record, at), field.run);
    case FieldKind::Int16: return ReadNumbers(from, &At<int16_t>(record, at), field.run);
    case FieldKind::Int32: return ReadNumbers(from, &At<int32_t>(record, at), field.run);
    case FieldKind::Int64: return ReadNumbers(from, &At<int64_t>(record, at), field.run);
    case FieldKind::Text: At<std::string>(record, at) = from.ReadText(); return;
    case FieldKind::Record: {
      MessageRecord* part = field.record->get(&At<char>(record, at));
      if (!part) ThrowNone(typeid(MessageRecord));
      return ReadRecord(from, *field.record, *part);
    }
    case FieldKind::Int16List: return ReadNumberList(from, At<Shared<List<int16_t>>>(record, at));
    case FieldKind::Int32List: return ReadNumberList(from, At<Shared<List<int32_t>>>(record, at));
    case FieldKind::Int64List: return ReadNumberList(from, At<Shared<List<int64_t>>>(record, at));
    case FieldKind::TextList: return ReadTextList(from, At<Shared<List<std::string>>>(record, at));
    case FieldKind::RecordList: return field.record->read_list(from, &At<char>(record, at));
    case FieldKind::Optional:
      return ReadOptional(from, At<int16_t>(record, field.size_offset), At<OptionalData>(record, at));
  }
}

void WriteField(WireWriter& to, const FieldType& field, const MessageRecord& record) {
  const size_t at = field.offset;
  switch (field.kind) {
    case FieldKind::UInt8: return WriteNumbers(to, &At<uint8_t>(record, at), field.run);
    case FieldKind::Int16: return WriteNumbers(to, &At<int16_t>(record, at), field.run);
    case FieldKind::Int32: return WriteNumbers(to, &At<int32_t>(record, at), field.run);
    case FieldKind::Int64: return WriteNumbers(to, &At<int64_t>(record, at), field.run);
    case FieldKind::Text: return to.WriteText(At<std::string>(record, at));
    case FieldKind::Record: {
      const MessageRecord* part = field.record->get(&At<char>(record, at));
      if (!part) ThrowNone(typeid(MessageRecord));
      return WriteRecord(to, *field.record, *part);
    }
    case FieldKind::Int16List: return WriteNumberList(to, At<Shared<List<int16_t>>>(record, at));
    case FieldKind::Int32List: return WriteNumberList(to, At<Shared<List<int32_t>>>(record, at));
    case FieldKind::Int64List: return WriteNumberList(to, At<Shared<List<int64_t>>>(record, at));
    case FieldKind::TextList: return WriteTextList(to, At<Shared<List<std::string>>>(record, at));
    case FieldKind::RecordList: return field.record->write_list(to, &At<char>(record, at));
    case FieldKind::Optional:
      return WriteOptional(to, At<int16_t>(record, field.size_offset), At<OptionalData>(record, at));
  }
}

}  // namespace

int32_t ReadInt(const MessageRecord& record, std::string_view name, int32_t otherwise) {
  for (const FieldType& field : record.Type().fields) {
    if (field.kind == FieldKind::Int32 && field.name == name) return At<int32_t>(record, field.offset);
  }
  return otherwise;
}

size_t ReadListCount(WireReader& from, size_t least_size) {
  WireReader behind = from;
  if (behind.Read<int32_t>() > 0) return from.ReadCount(least_size);
  from = behind;
  return 0;
}

void ReadRecord(WireReader& from, const RecordType& type, MessageRecord& record) {
  if (type.base) ReadRecord(from, *type.base, record);
  const FieldType* field = type.fields.data();
  const FieldType* const end = field + type.fields.size();
  try {
    for (; field != end; field += field->run) ReadField(from, *field, record);
  } catch (const GameError& error) {
    throw GameError(Join(type.name, ".", field->name, ": ", error.what()));
  }
}

void WriteRecord(WireWriter& to, const RecordType& type, const MessageRecord& record) {
  if (type.base) WriteRecord(to, *type.base, record);
  const FieldType* const end = type.fields.data() + type.fields.size();
  for (const FieldType* field = type.fields.data(); field != end; field += field->run) {
    WriteField(to, *field, record);
  }
}

}  // namespace game

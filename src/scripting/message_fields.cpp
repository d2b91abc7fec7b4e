/*
 * Reads and writes the fields of a message by name, from the field table of its record type. A
 * lookup turns the name into an entry with a kind and an offset, and the kind decides as which C++
 * type the bytes at that offset are seen. Reading converts the value found for scripts, and
 * writing converts the script's value back before storing it. An unknown name gives an empty value
 * when read and false when written.
 */
#include "scripting/message_fields.h"

#include "protocol/codec.h"
#include "scripting/binding.h"

namespace game::scripting {
namespace {

// Searches the type itself before its bases, so a derived record's field hides a base's field of
// the same name.
const FieldType* FindField(const RecordType& type, std::string_view name) {
  for (const RecordType* at = &type; at; at = at->base) {
    for (const FieldType& field : at->fields) {
      if (field.name == name) return &field;
    }
  }
  return nullptr;
}

// The offset counts bytes from the start of the MessageRecord, hence the step through std::byte. T
// has to match the field's kind, as nothing here checks it. Constness is cast away so that
// GetField and SetField can share this.
template <class T>
T& Place(const MessageRecord& record, const FieldType& field) {
  return *reinterpret_cast<T*>(reinterpret_cast<std::byte*>(const_cast<MessageRecord*>(&record)) +
                               field.offset);
}

template <class T>
Value ListField(const MessageRecord& record, const FieldType& field) {
  return ToScript(Place<Shared<List<T>>>(record, field));
}

// The items' C++ type is known to field.record alone, so they are fetched by index until it
// returns null: two records take calls with 0, 1 and 2.
Value RecordsField(const MessageRecord& record, const FieldType& field) {
  const auto list = MakeShared<List<Value>>();
  for (size_t i = 0; MessageRecord* item = field.record->item(&Place<std::byte>(record, field), i); ++i)
    list->emplace_back(Shared<MessageRecord>(item));
  return list;
}

}  // namespace

Value GetField(const MessageRecord& record, std::string_view name) {
  const FieldType* field = FindField(record.Type(), name);
  if (!field) return {};
  switch (field->kind) {
    case FieldKind::UInt8: return Place<uint8_t>(record, *field);
    case FieldKind::Int16: return Place<int16_t>(record, *field);
    case FieldKind::Int32: return Place<int32_t>(record, *field);
    case FieldKind::Int64: return Place<int64_t>(record, *field);
    // The record holds a Deadline, not a duration. TimeLeft gets the kind as well, since the kinds
    // differ in unit.
    case FieldKind::MillisecondsLeft: return TimeLeft(field->kind, Place<Deadline>(record, *field));
    case FieldKind::MillisecondsLeft32:
    case FieldKind::SecondsLeft32:
      return static_cast<int32_t>(TimeLeft(field->kind, Place<Deadline>(record, *field)));
    case FieldKind::Text: return Place<std::string>(record, *field);
    case FieldKind::Record:
      return Shared<MessageRecord>(field->record->get(&Place<std::byte>(record, *field)));
    case FieldKind::Int16List: return ListField<int16_t>(record, *field);
    case FieldKind::Int32List: return ListField<int32_t>(record, *field);
    case FieldKind::Int64List: return ListField<int64_t>(record, *field);
    case FieldKind::TextList: return ListField<std::string>(record, *field);
    case FieldKind::RecordList: return RecordsField(record, *field);
    // Stored as a list of bytes, so a script gets a list here and not a single value.
    case FieldKind::Optional: return ListField<uint8_t>(record, *field);
  }
  return {};
}

bool SetField(MessageRecord& record, std::string_view name, const Value& value) {
  const FieldType* field = FindField(record.Type(), name);
  if (!field) return false;
  // The argument only carries the type: set(int16_t()) converts with FromScript<int16_t> and
  // ignores the zero passed in.
  const auto set = [&]<class T>(T) {
    Place<T>(record, *field) = FromScript<T>::Get(value);
    return true;
  };
  switch (field->kind) {
    case FieldKind::UInt8: return set(uint8_t());
    case FieldKind::Int16: return set(int16_t());
    case FieldKind::Int32: return set(int32_t());
    case FieldKind::Int64: return set(int64_t());
    case FieldKind::MillisecondsLeft:
    case FieldKind::MillisecondsLeft32:
    case FieldKind::SecondsLeft32:
      // Scripts give the time left in the kind's unit, and EndOf makes it the Deadline that
      // GetField later reads through TimeLeft.
      Place<Deadline>(record, *field) = EndOf(field->kind, FromScript<int64_t>::Get(value));
      return true;
    case FieldKind::Text: return set(std::string());
    default: return false;
  }
}

}  // namespace game::scripting

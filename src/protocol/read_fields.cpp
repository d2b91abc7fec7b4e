/*
 * Reads values out of records by field name, without knowing the message's class. The order of
 * names outranks the class chain: the first name is sought in the class and all its bases before
 * the second is tried.
 */
#include "protocol/read_fields.h"

namespace game {
namespace {

Ptr<const FieldType> FindField(const MessageRecord& record, FieldNames names) {
  for (const std::string_view name : names) {
    for (const RecordType* type = &record.Type(); type; type = type->base) {
      for (const FieldType& field : type->fields) {
        if (field.name == name) return &field;
      }
    }
  }
  return nullptr;
}

template <class T>
const T& Read(const MessageRecord& record, const FieldType& field) {
  return *reinterpret_cast<const T*>(reinterpret_cast<const std::byte*>(&record) + field.offset);
}

}  // namespace

int64_t ReadNumber(const MessageRecord& record, FieldNames names) {
  const auto field = FindField(record, names);
  if (!field) return 0;
  switch (field->kind) {
    case FieldKind::UInt8: return Read<uint8_t>(record, *field);
    case FieldKind::Int16: return Read<int16_t>(record, *field);
    case FieldKind::Int32: return Read<int32_t>(record, *field);
    case FieldKind::Int64: return Read<int64_t>(record, *field);
    // The search ends with the first name found, so a field of another kind gives 0 even if a
    // later name would fit a number.
    default: return 0;
  }
}

std::string_view ReadText(const MessageRecord& record, FieldNames names) {
  const auto field = FindField(record, names);
  return field && field->kind == FieldKind::Text ? std::string_view(Read<std::string>(record, *field)) : "";
}

std::vector<Shared<MessageRecord>> ReadRecords(const MessageRecord& record) {
  std::vector<Shared<MessageRecord>> records;
  for (const FieldType& field : record.Type().fields) {
    if (field.kind != FieldKind::RecordList) continue;
    // The records' class is hidden behind item, so the list is passed as a bare address and read
    // until null: with two records, index 2 ends it.
    const void* list = &Read<std::byte>(record, field);
    while (MessageRecord* item = field.record->item(list, records.size())) records.emplace_back(item);
    break;
  }
  return records;
}

}  // namespace game

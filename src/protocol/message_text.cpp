/*
 * Prints a message from its wire bytes rather than from the object: the overload for a record
 * encodes it first, so both take the same path. Printer walks the fields in the codec's order, the
 * base's first, and appends to the caller's string. A GameError breaks off the walk, and
 * MessageText adds its text to what has been printed so far.
 */
#include "protocol/message_text.h"

#include "protocol/codec.h"

namespace game {
namespace {

class Printer {
 public:
  Printer(ByteView from, std::string& to) : from_(from), out_(to) {}

  void Print(const RecordType& type) {
    out_ += '{';
    PrintFields(type);
    out_ += '}';
  }

 private:
  void PrintFields(const RecordType& type) {
    if (type.base) PrintFields(*type.base);
    for (const FieldType& field : type.fields) {
      const size_t before = out_.size();
      // Only the first field behind a brace goes without a comma; a derived class's first field
      // gets one if its base printed any.
      if (out_.back() != '{') out_ += ", ";
      out_ += field.name;
      out_ += ": ";
      const size_t value = out_.size();
      try {
        PrintField(field);
      } catch (const GameError&) {
        // A secret may be half printed when reading fails, so it is cut off before the error goes
        // on.
        if (field.secret) out_.resize(value);
        throw;
      }
      // has_block_ keeps the result of the last optional field, so the kind is tested first. An
      // absent block takes its name and comma away again.
      if (field.kind == FieldKind::Optional && !has_block_) {
        out_.resize(before);
      } else if (field.secret) {
        out_.replace(value, out_.npos, "***");
      }
    }
  }

  void PrintField(const FieldType& field) {
    switch (field.kind) {
      case FieldKind::UInt8: return Add(from_.Read<uint8_t>());
      case FieldKind::Int16: return Add(from_.Read<int16_t>());
      case FieldKind::Int32:
      case FieldKind::MillisecondsLeft32:
      case FieldKind::SecondsLeft32: return Add(from_.Read<int32_t>());
      case FieldKind::Int64:
      case FieldKind::MillisecondsLeft: return Add(from_.Read<int64_t>());
      case FieldKind::Text: return Quote();
      case FieldKind::Record: return Print(*field.record);
      case FieldKind::Int16List: return PrintList(2, [this] { Add(from_.Read<int16_t>()); });
      case FieldKind::Int32List: return PrintList(4, [this] { Add(from_.Read<int32_t>()); });
      case FieldKind::Int64List: return PrintList(8, [this] { Add(from_.Read<int64_t>()); });
      case FieldKind::TextList: return PrintList(4, [this] { Quote(); });
      case FieldKind::RecordList: return PrintList(field.record->least_size, [&] { Print(*field.record); });
      case FieldKind::Optional: {
        const auto size = from_.Read<int16_t>();
        has_block_ = size > 0;
        // The bytes are not printed but must be consumed, or a field behind them would be read
        // from the wrong place.
        if (has_block_) from_.ReadBytes(static_cast<size_t>(size));
      }
    }
  }

  template <class PrintItem>
  void PrintList(size_t least_size, PrintItem print_item) {
    out_ += '[';
    const size_t count = ReadListCount(from_, least_size);
    for (size_t i = 0; i < count; ++i) {
      if (i) out_ += ", ";
      print_item();
    }
    out_ += ']';
  }
  void Add(int64_t number) { out_ += std::to_string(number); }
  void Quote() {
    out_ += '"';
    out_ += from_.ReadText();
    out_ += '"';
  }

  WireReader from_;
  std::string& out_;
  bool has_block_ = false;
};

}  // namespace

std::string MessageText(const RecordType& type, ByteView body) {
  std::string text = Join(type.name, ' ');
  try {
    Printer(body, text).Print(type);
  } catch (const GameError& error) {
    text += Join(" ... ", error.what());
  }
  return text;
}

std::string MessageText(const MessageRecord& record) {
  Bytes body;
  WireWriter to(body);
  WriteRecord(to, record);
  return MessageText(record.Type(), body);
}

}  // namespace game

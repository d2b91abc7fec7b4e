#include <gmock/gmock.h>

#include <algorithm>
#include <random>

#include "protocol/message_table.h"
#include "shell/texts.h"
#include "support/folders.h"
#include "support/stores.h"
#include "support/tables.h"

namespace game {
namespace {

// Writes any answer from its field list. Numbers are mostly small codes and keys of the sample tables, so
// that answers meet each other and their rows; a few are extreme.
class AnswerMaker {
 public:
  explicit AnswerMaker(uint32_t seed) : random_(seed) {
    for (const Table* table : AllTables()) {
      if (table->Current().count > 0) tables_.push_back(table);
    }
  }

  Bytes Make(const RecordType& type, bool filled) {
    Bytes bytes;
    WireWriter to(bytes);
    filled_ = filled;
    Write(to, type, 0);
    return bytes;
  }

 private:
  static constexpr int kMaxDepth = 4;

  size_t Below(size_t limit) { return random_() % limit; }

  template <class T>
  T Number() {
    if (!filled_) return 0;
    const size_t way = Below(20);
    if (way == 0) return Below(2) ? std::numeric_limits<T>::max() : std::numeric_limits<T>::min();
    if (way == 1) return static_cast<T>(-1);
    if (way < 12) return static_cast<T>(Below(4));
    const Table& table = *tables_[Below(tables_.size())];
    return static_cast<T>(
        table.Columns()[0].Get<int32_t>(table.RowAt(table.Current(), Below(table.Current().count))));
  }

  template <class T>
  void WriteNumber(WireWriter& to) {
    to.Write<T>(Number<T>());
  }

  void WriteText(WireWriter& to) {
    constexpr std::string_view kTexts[] = {"", "7", "1,2,3", "8|1001|2", "{0}{9", "[ff0000]Wick", "+08:00"};
    to.WriteText(filled_ ? kTexts[Below(std::size(kTexts))] : "");
  }

  void WriteItem(WireWriter& to, const FieldType& field, int depth) {
    using enum FieldKind;
    switch (field.kind) {
      case UInt8: return WriteNumber<uint8_t>(to);
      case Int16:
      case Int16List: return WriteNumber<int16_t>(to);
      case Int32:
      case Int32List: return WriteNumber<int32_t>(to);
      case Int64:
      case Int64List: return WriteNumber<int64_t>(to);
      case Text:
      case TextList: return WriteText(to);
      case Record:
      case RecordList: return Write(to, *field.record, depth + 1);
      case Optional: return to.Write<int16_t>(0);
    }
  }

  void Write(WireWriter& to, const RecordType& type, int depth) {
    if (type.base) Write(to, *type.base, depth);
    for (const FieldType& field : type.fields) {
      if (depth == 0 && field.name == std::string_view("feedback")) {
        to.Write<int32_t>(kSuccess);
      } else if (field.kind >= FieldKind::Int16List && field.kind <= FieldKind::RecordList) {
        const auto count = static_cast<int32_t>(filled_ && depth < kMaxDepth ? Below(4) + (depth == 0) : 0);
        to.Write<int32_t>(count);
        for (int32_t i = 0; i < count; ++i) WriteItem(to, field, depth);
      } else {
        WriteItem(to, field, depth);
      }
    }
  }

  std::mt19937 random_;
  std::vector<const Table*> tables_;
  bool filled_ = false;
};

struct EveryAnswerTest : testing::TestWithParam<uint32_t>, Stores {
  EveryAnswerTest() {
    static const auto tables = CompileTables(SourceFolder() + "/content/tables");
    LoadOnly(tables);
    ZururUzurezivoriz::Install("");
    SetLogListener([this](LogKind kind, std::string_view text) {
      if (kind == LogKind::Exception) failures.push_back(Join(current, ": ", text));
      unheard += text.starts_with("nothing listens to");
    });
  }
  ~EveryAnswerTest() override {
    SetLogListener({});
    ZururUzurezivoriz::Clear();
  }

  std::string current;
  std::vector<std::string> failures;
  size_t unheard = 0;
};

TEST_P(EveryAnswerTest, FilledOrEmptyInAnyOrderBreaksNoHandler) {
  // These two need a session, and have their tests with it.
  const std::string_view of_the_session[] = {"GC_Key", "GC_Aync_Request"};
  std::vector<std::pair<const RecordType*, bool>> order;
  for (const MessageTable* table : MessageTables()) {
    for (const AnswerType& answer : table->answers) {
      if (answer.route == AnswerRoute::None || std::ranges::count(of_the_session, answer.message->name))
        continue;
      for (const bool filled : {false, true, true, true}) order.emplace_back(answer.message, filled);
    }
  }
  std::mt19937 random(GetParam());
  std::ranges::shuffle(order, random);

  AnswerMaker maker(GetParam());
  for (const auto& [type, filled] : order) {
    current = Join(type->name, filled ? ", filled" : ", empty");
    const Bytes bytes = maker.Make(*type, filled);
    WireReader reader(bytes);
    Guarded("receiver", [&] { (*receivers.Find(type->id))(reader); });
    if (random() % 4 == 0) Frame(1);
    if (random() % 1000 == 0) LogOut();
  }
  Frames(3);
  EXPECT_THAT(failures, testing::IsEmpty());
  EXPECT_GT(order.size() - unheard, 400u) << "the handlers are not linked";
}

INSTANTIATE_TEST_SUITE_P(Seeds, EveryAnswerTest, testing::Range(1u, 9u));

}  // namespace
}  // namespace game

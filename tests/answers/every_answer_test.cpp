/*
 * Feeds generated answers to the receivers of the game and looks at what they leave behind.
 * AnswerMaker writes the bytes of an answer from its field list, and Feed() hands them to the
 * receiver of that type, while a log listener gathers exceptions and lines. WatchingServer shares
 * in the records of the answers, so that an owner count above its own betrays a handler that kept
 * one. The random choices come from fixed seeds, so a run can be repeated.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <map>
#include <random>
#include <set>
#include <unordered_map>

#include "enums/data_types.h"
#include "protocol/message_table.h"
#include "shell/texts.h"
#include "support/folders.h"
#include "support/lit_dots.h"
#include "support/stores.h"
#include "support/tables.h"

namespace game {
namespace {

constexpr int32_t kDataTypeLimit = 10000;  // above every DataType
constexpr int64_t kAnotherRole = 987'654'321;
constexpr int32_t kRefused = -1002;

// Writes any answer from its field list. Numbers are mostly small codes and keys of the sample tables, so
// that answers meet each other and their rows; a few are extreme.
class AnswerMaker {
 public:
  // Tables without rows are left out, because Number() takes a remainder by the row count, which
  // must not be 0.
  explicit AnswerMaker(uint32_t seed, int32_t feedback = kSuccess) : random_(seed), feedback_(feedback) {
    for (const Table* table : AllTables()) {
      if (table->Current().count > 0) tables_.push_back(table);
    }
  }

  // An answer that is not filled has zeros, empty texts and empty lists, apart from its feedback.
  // The flag is a member because the writers below read it at every depth, so it must be set
  // before Write().
  Bytes Make(const RecordType& type, bool filled) {
    Bytes bytes;
    WireWriter to(bytes);
    filled_ = filled;
    Write(to, type, 0);
    return bytes;
  }

 private:
  // From this depth on lists are written empty, which ends the growth of records that hold lists
  // of records. Single records are still followed.
  static constexpr int kMaxDepth = 4;

  size_t Below(size_t limit) { return random_() % limit; }

  template <class T>
  T Number() {
    if (!filled_) return 0;
    // Of 20 ways one gives a limit of the type, one gives -1 (255 for a uint8_t), ten give 0 to 3,
    // and the other eight give a key from a table.
    const size_t way = Below(20);
    if (way == 0) return Below(2) ? std::numeric_limits<T>::max() : std::numeric_limits<T>::min();
    if (way == 1) return static_cast<T>(-1);
    if (way < 12) return static_cast<T>(Below(4));
    const Table& table = *tables_[Below(tables_.size())];
    // The first column of a random row is read as 32 bits; the cast cuts it for narrower types.
    return static_cast<T>(
        table.Columns()[0].Get<int32_t>(table.RowAt(table.Current(), Below(table.Current().count))));
  }

  template <class T>
  void WriteNumber(WireWriter& to) {
    to.Write<T>(Number<T>());
  }

  void WriteText(WireWriter& to) {
    // Besides plain values there are lists with two kinds of separator and a placeholder that is
    // never closed, for handlers that parse their texts.
    constexpr std::string_view kTexts[] = {"", "7", "1,2,3", "8|1001|2", "{0}{9", "[ff0000]Wick", "+08:00"};
    to.WriteText(filled_ ? kTexts[Below(std::size(kTexts))] : "");
  }

  // Writes one value, or for a list kind one element; Write() has put the count before it.
  void WriteItem(WireWriter& to, const FieldType& field, int depth) {
    using enum FieldKind;
    switch (field.kind) {
      case UInt8: return WriteNumber<uint8_t>(to);
      case Int16:
      case Int16List: return WriteNumber<int16_t>(to);
      case Int32:
      case MillisecondsLeft32:
      case SecondsLeft32:
      case Int32List: return WriteNumber<int32_t>(to);
      case Int64:
      case MillisecondsLeft:
      case Int64List: return WriteNumber<int64_t>(to);
      case Text:
      case TextList: return WriteText(to);
      case Record:
      case RecordList: return Write(to, *field.record, depth + 1);
      case Optional: return to.Write<int16_t>(0);
    }
  }

  // The fields of the base go first and at the same depth, so that a feedback declared in a base
  // is still recognised. A feedback inside a nested record is an ordinary number.
  void Write(WireWriter& to, const RecordType& type, int depth) {
    if (type.base) Write(to, *type.base, depth);
    for (const FieldType& field : type.fields) {
      if (depth == 0 && field.name == std::string_view("feedback")) {
        to.Write<int32_t>(feedback_);
      } else if (field.kind >= FieldKind::Int16List && field.kind <= FieldKind::RecordList) {
        // At the top a filled list has 1 to 4 elements, so every list there is tried with content;
        // deeper ones have 0 to 3. The test above relies on the list kinds standing side by side
        // in FieldKind.
        const auto count = static_cast<int32_t>(filled_ && depth < kMaxDepth ? Below(4) + (depth == 0) : 0);
        to.Write<int32_t>(count);
        for (int32_t i = 0; i < count; ++i) WriteItem(to, field, depth);
      } else {
        WriteItem(to, field, depth);
      }
    }
  }

  std::mt19937 random_;
  int32_t feedback_;
  std::vector<const Table*> tables_;
  bool filled_ = false;
};

// Holds every answer and all records inside it, to see who else still does.
class WatchingServer : public Stores::Server {
 public:
  void ReceiveAnswer(const Shared<Record>& answer) override {
    const auto message = answer.As<MessageRecord>();
    Add(message.Get(), message->Type().name);
  }

  // Lets go of the records, and names those that have another owner.
  std::set<std::string> StillOwned() {
    while (std::erase_if(records_, [](const auto& entry) { return entry.first->Owners() == 1; })) continue;
    // One pass above may not be enough. An inner record that is visited before its outer one still
    // counts two owners, and falls to one when the outer one is erased, so the next pass gets it.
    // What is left now is owned elsewhere, or by a record that is.
    std::set<std::string> names;
    // The exchange empties the map, so a second call starts afresh.
    for (const auto& [record, answer] : std::exchange(records_, {}))
      names.insert(Join(record->Type().name, " of ", answer));
    return names;
  }

 private:
  // Enters the record and then, by recursion, those in its fields. A record that is already there
  // keeps the name of the answer it first came with.
  void Add(MessageRecord* record, const char* answer) {
    records_.emplace(record, answer);
    for (const RecordType* type = &record->Type(); type; type = type->base) {
      for (const FieldType& field : type->fields) {
        // Offsets count from the start of the whole record for inherited fields too, so only the
        // type climbs.
        const void* place = reinterpret_cast<const char*>(record) + field.offset;
        if (field.kind == FieldKind::Record) Add(field.record->get(place), answer);
        if (field.kind != FieldKind::RecordList) continue;
        // The list has ended when item() returns null.
        for (size_t i = 0; MessageRecord* item = field.record->item(place, i); ++i) Add(item, answer);
      }
    }
  }

  // The keys are owners themselves, which is why a count of 1 means that nobody else is left.
  std::unordered_map<Shared<MessageRecord>, const char*> records_;
};

std::vector<const RecordType*> RoutedAnswers() {
  // These two need a session, and have their tests with it.
  const std::string_view of_the_session[] = {"GC_Key", "GC_Aync_Request"};
  std::vector<const RecordType*> types;
  for (const MessageTable* table : MessageTables()) {
    for (const AnswerType& answer : table->answers) {
      if (answer.route != AnswerRoute::None && !std::ranges::count(of_the_session, answer.message->name))
        types.push_back(answer.message);
    }
  }
  return types;
}

// A message record whose type has a nonzero id is an "answer" whatever its class. Other records go
// by their class, and what is no record, text or bool counts as a number.
std::string KindOf(const Value& item) {
  if (const auto record = item.Or(Shared<Record>()))
    return record.Is<MessageRecord>() && record.As<MessageRecord>()->Type().id ? "answer"
                                                                               : typeid(*record).name();
  return item.Is<std::string>() ? "text" : item.Is<bool>() ? "truth" : "number";
}

// A text and two numbers give "text number number ". An empty payload gives an empty string, which
// is a kind of its own.
std::string KindsOf(const Args& payload) {
  std::string kinds;
  for (const Value& item : payload) kinds += KindOf(item) + " ";
  return kinds;
}

struct AnswersTest : testing::Test, Stores {
  AnswersTest() {
    // Compiled once for all tests of the program, but loaded anew for each.
    static const auto tables = CompileTables(SourceFolder() + "/content/tables");
    LoadOnly(tables);
    Localization::Install("");
    SetLogListener([this](LogKind kind, std::string_view text) {
      if (kind == LogKind::Exception) failures.push_back(Join(current, ": ", text));
      lines.emplace_back(text);
    });
  }
  // The listener holds a pointer to this fixture, so it has to go before the members do.
  ~AnswersTest() override {
    SetLogListener({});
    Localization::Clear();
  }

  void Feed(AnswerMaker& maker, const RecordType& type, bool filled) {
    // Set before the receiver runs, because the listener puts it in front of an exception to name
    // the answer at fault.
    current = Join(type.name, filled ? ", filled" : ", empty");
    const Bytes bytes = maker.Make(type, filled);
    WireReader reader(bytes);
    Guarded("receiver", [&] { (*receivers.Find(type.id))(reader); });
  }

  std::string current;
  std::vector<std::string> failures, lines;
};

TEST_F(AnswersTest, EveryRoutedAnswerHasExactlyOneHandler) {
  RegisterReceivers(receivers);  // again, now that the log is heard
  EXPECT_THAT(lines, testing::IsEmpty());

  AnswerMaker maker(1);
  std::vector<std::string> unheard;
  for (const RecordType* type : RoutedAnswers()) {
    lines.clear();
    Feed(maker, *type, false);
    // A missing handler shows only by this line in the log. If its wording changes, the test
    // passes without checking anything.
    if (std::ranges::count(lines, Join("nothing listens to ", type->name))) unheard.push_back(type->name);
  }
  // These two are handled by the guide's feature, which this program does not link.
  EXPECT_THAT(unheard, testing::IsSubsetOf({"GC_Load_Newguide", "GC_Sync_Newguide"}));
}

TEST_F(AnswersTest, NoHandlerKeepsAnythingOfARefusal) {
  LoadRole();
  WatchingServer server;
  AnswerMaker maker(1, kRefused);
  for (const RecordType* type : RoutedAnswers()) {
    // Reading a fresh record with -1 as the fallback finds the types that have a feedback; others
    // cannot carry a refusal.
    if (ReadInt(*type->make(), "feedback", -1) != -1) Feed(maker, *type, true);
  }
  // Some frames pass first, so that work which a handler put off is judged as well.
  Frames(3);
  EXPECT_THAT(failures, testing::IsEmpty());
  EXPECT_THAT(server.StillOwned(), testing::IsEmpty());
}

struct EveryAnswerTest : AnswersTest, testing::WithParamInterface<uint32_t> {
  // Each answer once empty and three times filled, in the order of the seed.
  void FeedAll(bool with_logouts) {
    std::vector<std::pair<const RecordType*, bool>> order;
    for (const RecordType* type : RoutedAnswers()) {
      for (const bool filled : {false, true, true, true}) order.emplace_back(type, filled);
    }
    std::mt19937 random(GetParam());
    std::ranges::shuffle(order, random);

    AnswerMaker maker(GetParam());
    for (const auto& [type, filled] : order) {
      Feed(maker, *type, filled);
      if (random() % 4 == 0) Frame(1);
      // The number is drawn even when logouts are not wanted, so a seed gives the same course of
      // answers and frames either way.
      if (random() % 1000 == 0 && with_logouts) LogOut();
    }
  }
};

TEST_P(EveryAnswerTest, FilledOrEmptyInAnyOrderBreaksNoHandler) {
  FeedAll(true);
  Frames(3);
  EXPECT_THAT(failures, testing::IsEmpty());
}

// A type has one kind of payload, or a method that listens to it fails at some of them. Answers count as one.
TEST_P(EveryAnswerTest, PublishesPayloadsOfOneKindForAType) {
  struct Listener : Object {
    void Hear(const Args& payload) { kinds.insert(KindsOf(payload)); }
    std::set<std::string> kinds;
  };
  // A map never moves its entries, so the addresses given to the subscriptions stay good while it
  // grows.
  std::map<DataType, Listener> listeners;
  for (int32_t type = 0; type < kDataTypeLimit; ++type) {
    if (NameOf(DataType{type}).empty()) continue;
    context.data.RequestData(DataType{type}, {&listeners[DataType{type}], &Listener::Hear}, false, false);
  }
  // A logout would end the subscriptions made above.
  FeedAll(false);
  Frames(3);
  // A type that was never published has no kinds and passes.
  for (const auto& [type, listener] : listeners)
    EXPECT_LE(listener.kinds.size(), 1u) << NameOf(type) << ": " << testing::PrintToString(listener.kinds);
}

// That no static holds plain values of a player is checked by tests/player_state.py.
TEST_P(EveryAnswerTest, LeavesNoRecordTimerPollOrDotAfterTheLogout) {
  using testing::IsEmpty;
  WatchingServer server;
  FeedAll(false);
  // Without a lit dot here, finding none after the logout would prove nothing.
  ASSERT_THAT(LitDots(), testing::Not(IsEmpty()));

  LogOut();
  // What was sent and logged up to the logout is thrown away, so anything found below came later.
  server.Take();
  messages.Take();
  messages.notices.clear();
  lines.clear();
  // The steps are 1, 4, 16 and so on up to 4^16, so 17 frames cover about 5.7e9 seconds.
  for (double seconds = 1; seconds < 1e10; seconds *= 4) Frame(seconds);  // beyond the longest count-down

  EXPECT_THAT(server.Take(), IsEmpty());
  EXPECT_THAT(messages.Take(), IsEmpty());
  EXPECT_THAT(lines, IsEmpty());
  EXPECT_THAT(LitDots(), IsEmpty());
  EXPECT_THAT(context.data.SubscribedTypes(), IsEmpty());
  for (int32_t type = 0; type < kDataTypeLimit; ++type)
    EXPECT_FALSE(context.data.HasReceived(DataType{type})) << NameOf(DataType{type}) << " was published";

  // The server's dot entries wait, unpublished, for the same role to come back.
  context.SetRole(0, kAnotherRole);
  EXPECT_THAT(server.StillOwned(), IsEmpty());
}

// The end of the range is left out: the seeds are 1 to 8.
INSTANTIATE_TEST_SUITE_P(Seeds, EveryAnswerTest, testing::Range(1u, 9u));

}  // namespace
}  // namespace game

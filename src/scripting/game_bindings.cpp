/*
 * Gives scripts their functions for everything beside the screens, as constant modules that
 * OpenBindings turns into global Lua tables. A script names a message, table or data type by text,
 * and the lookup here throws a GameError for an unknown name, so the code behind it works with a
 * found one. Message bodies cross as byte strings: a script can pack what it sends by the field
 * descriptions, while ReadAnswer unpacks bytes natively into a record. A receiver that a script
 * registers gives way to the former one when the script's domain is disposed of.
 */
#include "core/android_intraction.h"
#include "core/deadline.h"
#include "engine/format.h"
#include "enums/data_types.h"
#include "net/request_sink.h"
#include "protocol/codec.h"
#include "scripting/binding.h"
#include "scripting/script_host.h"
#include "shell/data_hub.h"
#include "shell/pop_tips.h"
#include "shell/server_errors.h"
#include "shell/texts.h"
#include "tables/static_data_center.h"
#include "tables/table.h"

// What scripts reach beside the screens: messages, tables, published data, texts and the phone.
namespace game::scripting {
namespace {

const RecordType& MessageNamed(const std::string& name) {
  const auto type = FindMessage(name);
  if (!type) throw GameError(Join("no message ", name));
  return *type;
}

// The end of the name of the prelude's writer for it; that of a list names its items.
std::string_view NameOf(FieldKind kind) {
  // Kinds that differ only in meaning share a writer: a time left in 32 bits is named like any
  // Int32, so a script hands over a plain integer for it.
  switch (kind) {
    case FieldKind::UInt8: return "Byte";
    case FieldKind::Int16: return "Short";
    case FieldKind::Int32:
    case FieldKind::MillisecondsLeft32:
    case FieldKind::SecondsLeft32: return "Int";
    case FieldKind::Int64:
    case FieldKind::MillisecondsLeft: return "Long";
    case FieldKind::Text: return "String";
    case FieldKind::Record: return "Record";
    case FieldKind::Int16List: return "ShortList";
    case FieldKind::Int32List: return "IntList";
    case FieldKind::Int64List: return "LongList";
    case FieldKind::TextList: return "StringList";
    case FieldKind::RecordList: return "RecordList";
    case FieldKind::Optional: return "Optional";
  }
  return "";
}

// For the prelude's writer: name, kind and, of records, their fields again.
Value DescribeFields(const RecordType& type) {
  // Fields of the base come first, at any depth of inheritance, because the recursion fills the
  // list before this type appends its own. A base with a and b and a type with c give a, b, c.
  // Each call makes new lists, so appending changes no description handed out before.
  const auto fields =
      type.base ? DescribeFields(*type.base).As<Shared<List<Value>>>() : MakeShared<List<Value>>();
  for (const FieldType& field : type.fields) {
    // Stays empty for a field without a record type, which the script sees as nil in the third
    // place of the entry.
    const Value inner = field.record ? DescribeFields(*field.record) : Value();
    fields->push_back(MakeShared<List<Value>>(Args{field.name, NameOf(field.kind), inner}));
  }
  return fields;
}

// Puts a script's function in the place of the receiver for this id until the domain is disposed
// of. The old receiver has to be looked up before Register replaces it, and restoring it keeps the
// table from calling into a Lua state that is gone.
void RegisterReceiver(int16_t id, const Callback<std::string_view>& receive) {
  ReceiverTable& receivers = ScriptHost::Current().Receivers();
  const AnswerReceiver* old = receivers.Find(id);
  ScriptDomain::Current().OnDispose([&receivers, id, old] { receivers.Restore(id, old); });
  receivers.Register(id, [receive](WireReader& payload) {
    // Takes all that is left of the payload undecoded. The text is a view of these bytes and not a
    // copy, so it is good only during the call.
    const ByteView bytes = payload.ReadBytes(payload.Left());
    receive({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
  });
}

// Shares the global table Host with kShellHost, kControllerHost and the Bind function, since
// OpenBindings adds to a table that already exists. Function names must differ across them, or the
// one set last wins.
const BoundModule kMessageHost(
    "Host", {{"MessageId", [](std::string name) { return MessageNamed(name).id; }},
             {"MessageFields", [](std::string name) { return DescribeFields(MessageNamed(name)); }},
             {"ReadAnswer",
              [](std::string name, std::string_view bytes) {
                const RecordType& type = MessageNamed(name);
                if (!type.make) throw GameError(Join(name, " is no answer"));
                const Shared<MessageRecord> answer = type.make();
                WireReader from(AsBytes(bytes));
                // Fills the new record in place. The script then holds the record itself and reads
                // its fields by name through GetMember.
                ReadRecord(from, type, *answer);
                return answer;
              }},
             {"NewTransaction", [](int16_t id) { return Requests().GenAsnycTransactionId(id); }},
             {"ReceiveFeedback",
              [](int32_t feedback, int32_t transaction) {
                // Transaction 0 stands for none; any other number also changes the order of the
                // arguments, as the transaction then goes first.
                if (transaction) {
                  Requests().ReceiveAsyncTransactionId(transaction, feedback);
                } else {
                  Requests().ReceiveFeedback(feedback);
                }
              }},
             {"SendPackage",
              [](int16_t id, std::string_view body, bool needWait, Callback<bool, int32_t> ended) {
                Requests().SendPackage(id, AsBytes(body), needWait, [ended](RequestEnd end) {
                  // The script learns whether the request ended as Done, and the feedback number
                  // that came with the end.
                  ended(end == RequestEnd::Done, end.feedback);
                });
              }},
             {"RegisterReceiver",
              [](int16_t id, Callback<std::string_view> receive) { RegisterReceiver(id, receive); }}});

Table& TableNamed(const std::string& name) {
  Table* table = FindTable(name);
  if (!table) throw GameError(Join("no table ", name));
  return *table;
}

// A table that a script reads by itself, and whose turn comes with the others.
class ScriptTableReader : public StaticDataCenterBase {
 public:
  explicit ScriptTableReader(Shared<ScriptValue> reader) : reader_(std::move(reader)) {}
  void Clear() override { reader_->CallMember("Clear"); }
  void Init() override { reader_->CallMember("Init"); }

 private:
  Shared<ScriptValue> reader_;
};

const BoundModule kTables("StaticDataCenter", {{"GetTemplateVO",
                                                [](std::string name, int32_t id, bool must) {
                                                  Table& table = TableNamed(name);
                                                  const void* row = table.Find(id, must);
                                                  // Pairs the row with its table, because the row
                                                  // alone is a bare pointer and columns are found by
                                                  // name in the table. Cells are read when the script
                                                  // asks for them, not here.
                                                  return row ? MakeShared<RowArgument>(table, row) : nullptr;
                                                }},
                                               {"GetAll",
                                                [](std::string name) {
                                                  const Table& table = TableNamed(name);
                                                  Args rows;
                                                  // Makes an object for each row at every call, so a
                                                  // script does better to keep the result than to ask
                                                  // again in a loop.
                                                  for (size_t i = 0; i < table.Current().count; ++i)
                                                    rows.emplace_back(MakeShared<RowArgument>(
                                                        table, table.RowAt(table.Current(), i)));
                                                  return rows;
                                                }},
                                               {"AddDataCenterIntoList", [](Shared<ScriptValue> reader) {
                                                  StaticDataCenterMgr::AddDataCenterIntoList(
                                                      MakeShared<ScriptTableReader>(reader));
                                                }}});

DataType DataTypeNamed(const std::string& name) {
  // Tries the numbers from 0 upwards and takes the first whose name fits, so an unknown name costs
  // 32,768 comparisons before it throws. The counter is wider than 16 bits because an int16_t
  // could never exceed INT16_MAX and the loop would not end.
  for (int32_t number = 0; number <= INT16_MAX; ++number) {
    if (NameOf(static_cast<DataType>(number)) == name) return static_cast<DataType>(number);
  }
  throw GameError(Join("no data type ", name));
}

const BoundModule kDataHub(
    "DynamicDataCenter",
    {{"ReceiveData",
      [](DataType type, Args payload) { DynamicDataCenter::Current().ReceiveData(type, payload); }},
     {"HasReceived", [](DataType type) { return DynamicDataCenter::Current().HasReceived(type); }}});

const BoundModule kShellHost(
    "Host", {{"DataType", [](std::string name) { return DataTypeNamed(name); }},
             {"Text",
              [](std::string key, Args args) {
                // Without arguments the text is returned as it stands and its placeholders are not
                // looked at.
                return args.empty()
                           ? TextOf(key)
                           : FormatList(TextOf(key), std::vector<FormatArg>(args.begin(), args.end()));
              }},
             {"TextOrItself",
              [](std::string text, Args args) {
                const std::string format = Localization::Get(text);
                // Formats even without arguments. If that fails, the unfilled text is the result,
                // so a text that was never meant as a format still comes out.
                return TryFormat(format, std::vector<FormatArg>(args.begin(), args.end())).value_or(format);
              }},
             {"Log", [](std::string_view text) { LogInfo(text); }},
             {"LogError", [](std::string_view text) { LogError(text); }},
             {"CallBuiltIn", [](std::string className, std::string method, Args args) {
                return ILRContext::CallBuiltIn(className, method, args);
              }}});

const BoundModule kToasts("UIPopTipsManager",
                          {{"PopText", [](std::string_view text) { UIPopTipsManager::PopText(text); }}});
const BoundModule kPhone("AndroidIntraction",
                         {{"GetCountryCode", [] { return AndroidIntraction::GetCountryCode(); }},
                          {"ShowTimer", [] { AndroidIntraction::ShowTimer(); }},
                          {"OpenwaibviewJump",
                           [](std::string url, int left, int top, int right, int bottom) {
                             return AndroidIntraction::OpenwaibviewJump(url, left, top, right, bottom);
                           }},
                          {"ClosewaibviewJump", [] { return AndroidIntraction::ClosewaibviewJump(); }},
                          {"ReturnwaibviewJump", [] { return AndroidIntraction::ReturnwaibviewJump(); }}});
const BoundModule kClock("SystemDataCenter", {{"GetServerTime", [] { return ServerNow(); }}});
const BoundModule kUtils("MUtils", {{"ShowGCMessageError",
                                     [](int32_t code) { return MUtils::ShowGCMessageError(code); }}});

}  // namespace
}  // namespace game::scripting

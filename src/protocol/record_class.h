#pragma once

#include <string_view>
#include <utility>

#include "net/request_sink.h"
#include "protocol/codec.h"
#include "protocol/input_lock.h"

// What the generated sources share; nothing else needs it.
namespace game {

// How the codec reaches a class through the places that hold it by its own type.
template <class T>
struct RecordClass {
  using Records = Shared<List<Shared<T>>>;

  static Shared<MessageRecord> Make() { return MakeShared<T>(); }
  static MessageRecord* Get(const void* shared) { return static_cast<const Shared<T>*>(shared)->Get(); }

  static void ReadList(WireReader& from, void* list) {
    Records& records = *static_cast<Records*>(list);
    const size_t count = ReadListCount(from, T::kType.least_size);
    if (!records) records = MakeShared<List<Shared<T>>>();
    records->reserve(records->size() + count);
    for (size_t i = 0; i < count; ++i) {
      records->push_back(MakeShared<T>());
      ReadRecord(from, T::kType, *records->back());
    }
  }
  static MessageRecord* Item(const void* list, size_t index) {
    const Records& records = *static_cast<const Records*>(list);
    return records && index < records->size() ? (*records)[index].Get() : nullptr;
  }
  static void WriteList(WireWriter& to, const void* list) {
    const Records& records = *static_cast<const Records*>(list);
    to.Write<int32_t>(records ? static_cast<int32_t>(records->size()) : 0);
    if (!records) return;
    for (const Shared<T>& record : *records) WriteRecord(to, T::kType, *record);
  }
};

// The fields of a request, by the types that its sender takes.
template <std::integral T>
void Put(WireWriter& to, T value) {
  to.Write<T>(value);
}
inline void Put(WireWriter& to, std::string_view text) { to.WriteText(text); }
inline void Put(WireWriter& to, const MessageRecord& record) { WriteRecord(to, record); }
template <class T>
void Put(WireWriter& to, const Shared<T>& record) {
  WriteRecord(to, *record);
}
template <class T>
void Put(WireWriter& to, const List<T>& list) {
  to.Write<int32_t>(static_cast<int32_t>(list.size()));
  for (const T& item : list) Put(to, item);
}

template <class... Fields>
void Send(int16_t id, bool needWait, RequestEnded ended, const Fields&... fields) {
  Bytes body;
  WireWriter to(body);
  (Put(to, fields), ...);
  to.Write<int16_t>(0);  // requests bring no optional block
  Requests().SendPackage(id, body, needWait, std::move(ended));
}

}  // namespace game

#pragma once

#include <string>
#include <unordered_map>

#include "engine/base/signal.h"
#include "engine/base/value.h"

namespace game {

// What an event is published with. Null and an empty list differ; the list itself is shared, never copied.
using Payload = Shared<List<Value>>;
template <class... Values>
Payload MakePayload(const Values&... values) {
  auto payload = MakeShared<List<Value>>();
  payload->reserve(sizeof...(values));
  (payload->emplace_back(values), ...);
  return payload;
}

// A bus by event names that remembers: for each name it keeps the last payload, and whoever subscribes later
// receives it at once.
class EventDispatcher {
 public:
  using DelegateFunc = Callback<const Payload&>;

  // RegisterEvent("SignInCanSign", {this, &Dot::HandleRedPoint}) calls the handler at once, with null if
  // nothing was published yet. A handler stands in a name's list once; subscribed again it moves to the end.
  void RegisterEvent(const std::string& eventType, const DelegateFunc& handler);
  void UnRegisterEvent(const std::string& eventType, const DelegateFunc& handler);

  void DispatchEvent(const std::string& eventType, Payload paras);

  Payload GetData(const std::string& eventType) const;
  bool HasData(const std::string& eventType) const { return dataDic_.contains(eventType); }
  // Replaces what is remembered, if anything is, and notifies nobody.
  void SetData(const std::string& eventType, Payload args);
  void DeleteKey(const std::string& eventType) { dataDic_.erase(eventType); }
  void ForgetPayloads() { dataDic_.clear(); }
  void Clear();  // the handlers too

 private:
  std::unordered_map<std::string, Signal<const Payload&>> delegateDic_;
  std::unordered_map<std::string, Payload> dataDic_;
};

}  // namespace game

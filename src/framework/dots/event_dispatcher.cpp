/*
 * Keeps handlers and last payloads in two separate maps by event name. A dispatch stores its
 * payload even when nobody listens, and removing handlers leaves it in place. A new handler gets
 * the stored payload at once, and the others are not called again.
 */
#include "framework/dots/event_dispatcher.h"

namespace game {

void EventDispatcher::RegisterEvent(const std::string& eventType, const DelegateFunc& handler) {
  if (eventType.empty() || !handler) return;
  auto& handlers = delegateDic_[eventType];
  handlers.Remove(handler);
  handlers.Add(handler);
  // A copy of the shared pointer, so the payload survives a handler that dispatches or clears the
  // same event.
  const Payload last = GetData(eventType);
  Guarded(eventType, [&] { handler(last); });
}

void EventDispatcher::UnRegisterEvent(const std::string& eventType, const DelegateFunc& handler) {
  const auto found = delegateDic_.find(eventType);
  if (found == delegateDic_.end()) return;
  found->second.Remove(handler);
  if (found->second.Empty()) delegateDic_.erase(found);
}

void EventDispatcher::DispatchEvent(const std::string& eventType, Payload paras) {
  if (eventType.empty()) return;
  // Stored before the handlers run, so that GetData gives them the new payload.
  dataDic_[eventType] = paras;
  const auto found = delegateDic_.find(eventType);
  if (found != delegateDic_.end()) found->second(paras);
}

Payload EventDispatcher::GetData(const std::string& eventType) const {
  const auto found = dataDic_.find(eventType);
  return found == dataDic_.end() ? nullptr : found->second;
}

void EventDispatcher::SetData(const std::string& eventType, Payload args) {
  const auto found = dataDic_.find(eventType);
  if (found != dataDic_.end()) found->second = std::move(args);
}

void EventDispatcher::Clear() {
  delegateDic_.clear();
  ForgetPayloads();
}

}  // namespace game

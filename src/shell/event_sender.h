#pragma once

#include "engine/base/signal.h"
#include "engine/base/value.h"

namespace game {

enum class EventTypeDefine : int32_t;

// The channel of task events.
struct EventSender {
  static void SendEvent(EventTypeDefine p_event, const Value& p_param) { onEvent(p_event, p_param); }
  static inline Signal<EventTypeDefine, const Value&> onEvent;
};

// Gets every event for as long as it lives.
class EventReceiver : public Object {
 public:
  EventReceiver() { Registe(); }
  void Registe() { EventSender::onEvent.AddOnce(this, &EventReceiver::OnEvent); }
  virtual void OnEvent(EventTypeDefine event, const Value& param) = 0;
};

}  // namespace game

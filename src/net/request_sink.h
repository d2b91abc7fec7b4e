#pragma once

#include <cstdint>
#include <functional>

#include "net/wire.h"

namespace game {

// How a request ended for its sender. Unanswered: the player is asked to reconnect; an answer may still come
// after that, so nobody should wait for it any longer.
enum class RequestEnd { Answered, Unanswered, Dropped };
using RequestEnded = std::function<void(RequestEnd)>;

// Where the senders write their requests. The session is the real one; tests plug a recording one.
class RequestSink {
 public:
  virtual ~RequestSink() = default;

  // `body` is everything behind the message id: the fields and the optional block. `needWait` shows the
  // loading indicator until the answer arrives. `ended` is called once, in a later frame; for an answered
  // request after its answers have been handled.
  virtual void SendPackage(int16_t id, ByteView body, bool needWait, RequestEnded ended) = 0;
  void SendPackage(int16_t id, ByteView body, bool needWait) { SendPackage(id, body, needWait, {}); }

  // A transaction is a request whose answer may come with the reply to another one; the session polls for it.
  virtual int32_t GenAsnycTransactionId(int16_t id) = 0;
  virtual void ReceiveAsyncTransactionId(int32_t transaction) = 0;
};

// The sink that all senders use: until one is plugged, requests are dropped. None takes it out again.
RequestSink& Requests();
void PlugRequests(RequestSink* sink);

}  // namespace game

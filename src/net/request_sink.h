#pragma once

#include <cstdint>

#include "engine/base/signal.h"
#include "engine/base/singular.h"
#include "net/wire.h"

namespace game {

// How a request ended for its sender. Unanswered: the player is asked to reconnect; an answer may still come
// after that, so nobody should wait for it any longer.
enum class RequestEnd { Answered, Unanswered, Dropped };
using RequestEnded = Callback<RequestEnd>;

// Where the senders write their requests. The session is the real one; tests make a recording one.
class RequestSink : public Singular<RequestSink> {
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

// The newest sink. Before there is a session, requests are dropped.
RequestSink& Requests();

}  // namespace game

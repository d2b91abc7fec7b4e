#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/signal.h"
#include "engine/base/singular.h"
#include "net/wire.h"

namespace game {

// How a request ended for its sender: `if (end == RequestEnd::Done)`.
struct RequestEnd {
  enum How {
    Done,
    Refused,     // the player has been told why
    Unanswered,  // the server has forgotten its transaction
    Dropped,     // with its login
    Unreadable,  // an answer could not be decoded, so nobody knows what the server did
  };
  How how;
  int32_t feedback = 0;                      // why it was refused, a code of the error table
  std::vector<Shared<Record>> answers = {};  // of those that the request's list names

  operator How() const { return how; }
};
using RequestEnded = Callback<RequestEnd>;

constexpr int32_t kSuccess = 1000;  // the feedback of every answer that is no refusal

// Where the senders write their requests. The session is the real one; tests make a recording one.
class RequestSink : public Singular<RequestSink> {
 public:
  virtual ~RequestSink() = default;

  // `body` is everything behind the message id: the fields and the optional block. `needWait` shows the
  // loading indicator until the answer arrives. `ended` is called once, after the sender has returned, and
  // for an answered request after its answers have been handled.
  virtual void SendPackage(int16_t id, ByteView body, bool needWait, RequestEnded ended) = 0;
  void SendPackage(int16_t id, ByteView body, bool needWait) { SendPackage(id, body, needWait, {}); }

  // A transaction is a request whose answer may come with the reply to another one; the session polls for it.
  // It is opened right before its request is sent.
  virtual int32_t GenAsnycTransactionId(int16_t id) = 0;
  virtual void ReceiveAsyncTransactionId(int32_t transaction, int32_t feedback) = 0;
  // What an answer without a transaction says of the request that it came with.
  virtual void ReceiveFeedback(int32_t feedback) = 0;
  // The decoded answer that the next of these two calls speaks of.
  virtual void ReceiveAnswer(const Shared<Record>& /*answer*/) {}

  // Keeps the token for as long as the result lives, or until the player is asked to reconnect.
  std::shared_ptr<const void> HoldWhileConnected(Shared<Record> token);

 protected:
  void ReleaseHeld();

 private:
  std::vector<std::weak_ptr<Shared<Record>>> held_;
};

// The newest sink. Before there is a session, requests are dropped.
RequestSink& Requests();

}  // namespace game

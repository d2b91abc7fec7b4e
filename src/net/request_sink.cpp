#include "net/request_sink.h"

namespace game {
namespace {

class NoSession : public RequestSink {
 public:
  void SendPackage(int16_t, ByteView, bool, RequestEnded) override {}
  int32_t GenAsnycTransactionId(int16_t) override { return 0; }
  void ReceiveAsyncTransactionId(int32_t, int32_t) override {}
  void ReceiveFeedback(int32_t) override {}
};

}  // namespace

RequestSink& Requests() {
  if (RequestSink::Exists()) return RequestSink::Current();
  static NoSession no_session;
  return no_session;
}

}  // namespace game

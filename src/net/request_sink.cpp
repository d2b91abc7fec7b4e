#include "net/request_sink.h"

namespace game {
namespace {

class NoSession : public RequestSink {
 public:
  void SendPackage(int16_t, ByteView, bool, RequestEnded) override {}
  int32_t GenAsnycTransactionId(int16_t) override { return 0; }
  void ReceiveAsyncTransactionId(int32_t) override {}
};

NoSession no_session;
RequestSink* plugged = &no_session;

}  // namespace

RequestSink& Requests() { return *plugged; }

void PlugRequests(RequestSink* sink) { plugged = sink ? sink : &no_session; }

}  // namespace game

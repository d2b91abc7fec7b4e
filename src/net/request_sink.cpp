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

std::shared_ptr<const void> RequestSink::HoldWhileConnected(Shared<Record> token) {
  std::erase_if(held_, [](const auto& held) { return held.expired(); });
  const auto held = std::make_shared<Shared<Record>>(std::move(token));
  held_.push_back(held);
  return held;
}

void RequestSink::ReleaseHeld() {
  for (const auto& held : std::exchange(held_, {})) {
    if (const auto token = held.lock()) *token = nullptr;
  }
}

RequestSink& Requests() {
  if (RequestSink::Exists()) return RequestSink::Current();
  static NoSession no_session;
  return no_session;
}

}  // namespace game

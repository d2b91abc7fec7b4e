#include "net/net_service.h"

#include <algorithm>
#include <array>

#include "net/compression.h"
#include "net/net_log.h"
#include "net/unasked_requests.h"

namespace game {
namespace {

constexpr int16_t kSerials = 10000;
constexpr int16_t kAcknowledge = 13000;
constexpr int16_t kLogOut = 13406;  // CG_Sys_Exit
constexpr int kFramesToShow = 3;    // from an answer until the screens have drawn it

// Requests that never show the loading indicator, whatever their sender asks.
constexpr std::array<int16_t, 7> noWaitingMsgs = {
    13609,  // CG_War_Hero_In
    13706,  // CG_WarDaily_Hero_In
    13708,  // CG_WarDaily_Show_Hero
    kLogOut,
    13404,  // CG_Sys_Backstage
    13301,  // CG_Refresh_SpecialPriceShop
    12200,  // CG_Sync_Newguide
};

}  // namespace

NetService::NetService(SessionPorts ports, const ReceiverTable& receivers, const TransformSettings& transform)
    : ports_(std::move(ports)),
      receivers_(receivers),
      transform_(transform),
      login_(std::make_shared<const int>()) {}

void NetService::Update() {
  calm_frames_ = IsUnderWay() ? 0 : std::min(calm_frames_ + 1, kFramesToShow);
  if (!SessionUi::Get().ReconnectPanelIsOpen()) {
    UpdateSendTimeout();
    UpdateSendPackage();
    UpdateShowLoadingUI();
    UpdateServerTime();
  }
  if (SessionUi::Get().ReconnectPanelIsOpen()) ReleaseHeld();  // the time-outs rest, so nothing would end
  if (CheckNetAvaliable()) AnalysisAllMsgs();
  TellEnded();
}

bool NetService::IsUnderWay() const {
  return !waitForSendQueue_.empty() || !waitForCallbackList_.empty() || !receivedMsgList_.empty() ||
         !asyncMarkList_.empty();
}
bool NetService::IsCalm() const { return !IsUnderWay() && calm_frames_ == kFramesToShow; }

void NetService::ClearAllData() {
  login_ = std::make_shared<const int>();
  for (const Request& request : waitForSendQueue_) End(request.sender, {RequestEnd::Dropped});
  for (const Request& request : waitForCallbackList_) End(request.sender, {RequestEnd::Dropped});
  for (const AnswerBlock& block : receivedMsgList_) End(block.request.sender, {RequestEnd::Dropped});
  for (const AsyncMsgMark& mark : asyncMarkList_) End(mark.sender, {RequestEnd::Dropped});
  waitForSendQueue_.clear();
  waitForCallbackList_.clear();
  receivedMsgList_.clear();
  requestBeanLst_.clear();
  asyncMarkList_.clear();
  next_serial_ = 0;
  askTimeAt_ = 0;
  transform_.Reset();
  SetUrl("");
}

void NetService::SendPackage(int16_t id, ByteView body, bool needWait, RequestEnded ended) {
  Request request;
  if (ended) request.sender = std::make_shared<RequestEnded>(std::move(ended));
  if (serverURL_.empty()) return End(request.sender, {RequestEnd::Dropped});
  if (!asyncMarkList_.empty() && asyncMarkList_.back().sendMsgId == id) {
    asyncMarkList_.back().sender = request.sender;
  }

  request.messageID = id;
  request.serialID = TakeSerial();
  request.msgNeedShowLoading =
      needWait && !UnaskedRequests::AreSent() && !std::ranges::count(noWaitingMsgs, id);
  WireWriter writer(request.bytes);
  writer.Write<int16_t>(request.serialID);
  writer.Write<int32_t>(uniqueId);
  writer.Write<int32_t>(static_cast<int32_t>(sizeof(int32_t) + sizeof(int16_t) + body.size()));
  writer.Write<int16_t>(id);
  writer.WriteBytes(body);
  if (!std::ranges::count(requestBeanLst_, request.serialID)) requestBeanLst_.push_back(request.serialID);

  const bool waits = !request.msgNeedShowLoading && id != kLogOut;  // after which the queue is dropped
  if (waits && !(waitForCallbackList_.empty() && waitForSendQueue_.empty())) {
    waitForSendQueue_.push_back(std::move(request));
    return;
  }
  if (request.msgNeedShowLoading) {
    if (waitForCallbackList_.size() > 3) {
      LogNet(NetLog::Warning, "requests under way: ", waitForCallbackList_.size());
    }
    if (isNetAvaliable_ && !SessionUi::Get().ReconnectPanelIsOpen()) SessionUi::Get().ShowFlower(true);
  }
  waitForCallbackList_.push_back(std::move(request));
  StartSendMessage(waitForCallbackList_.back());
}

// After a whole round a number may still belong to a request that waits.
int16_t NetService::TakeSerial() {
  const auto waits = [this](int16_t serial) {
    const auto has = [serial](const Request& request) { return request.serialID == serial; };
    return std::ranges::any_of(waitForCallbackList_, has) || std::ranges::any_of(waitForSendQueue_, has);
  };
  int16_t serial = next_serial_;
  for (int tries = 0; tries < kSerials && waits(serial); ++tries) serial = (serial + 1) % kSerials;
  next_serial_ = (serial + 1) % kSerials;
  return serial;
}

// A failure leaves the request in flight, so that the resend and the reconnect panel report it.
void NetService::StartSendMessage(Request& request) {
  request.sendRealtime = ports_.now();
  request.sendException = false;
  ++request.sendTimes;
  PostponeHeartbeat();
  if (serverURL_.empty()) return LogNet(NetLog::Error, "serverURL is null");
  Guarded("posting a request", [&] {
    Http::Current().Send(HttpRequest::Post(serverURL_, PacketOf(request), "application/json"),
                         [this, login = std::weak_ptr(login_)](const HttpReply& reply) {
                           if (!login.expired()) OnRequestFinished(reply);
                         });
  });
}

// The request, then the serials that the server has not confirmed yet.
std::string NetService::PacketOf(const Request& request) const {
  const bool resent = request.sendTimes > 1;
  const size_t serials = requestBeanLst_.size();
  Bytes packet;
  packet.reserve(request.bytes.size() + 12 + 2 * serials);
  WireWriter writer(packet);
  writer.WriteBytes(request.bytes);
  // How many bytes follow: the id, the serials with their count, and an optional part with its size, which
  // tells how often the request was sent if that was more than once.
  const size_t optional_size = resent ? sizeof(request.sendTimes) : 0;
  writer.Write<uint16_t>(static_cast<uint16_t>(8 + 2 * serials + optional_size));
  writer.Write<int16_t>(kAcknowledge);
  writer.Write<int32_t>(static_cast<int32_t>(serials));
  for (const int16_t serial : requestBeanLst_) writer.Write<int16_t>(serial);
  writer.Write<int16_t>(static_cast<int16_t>(optional_size));
  if (resent) writer.Write<int16_t>(request.sendTimes);

  if (NET_MESSAGE_COMPRESS) {
    const size_t size = packet.size();
    packet = Compress(packet);
    LogNet(NetLog::Detail, "packed, in bytes: ", size, "->", packet.size());
  }
  if (NET_MESSAGE_ENCODE) packet = transform_.Encode(packet, request.serialID);
  return {packet.begin(), packet.end()};
}

void NetService::UpdateShowLoadingUI() {
  if (std::ranges::any_of(waitForCallbackList_, &Request::sendException)) {
    SessionUi::Get().OpenReconnectPanel("NetworkDisConnected_ClickToConnect");
    return;
  }
  SessionUi::Get().ShowFlower(std::ranges::any_of(waitForCallbackList_, &Request::msgNeedShowLoading) ||
                              std::ranges::any_of(waitForSendQueue_, &Request::msgNeedShowLoading));
}

// Called at the end of a frame: senders finish what they do around the sending first.
void NetService::End(const Sender& sender, RequestEnd end) {
  if (sender && *sender) ended_.emplace_back(std::exchange(*sender, {}), std::move(end));
}

void NetService::NoteAnswer(RequestEnd& end, int32_t feedback) {
  if (answer_) end.answers.push_back(answer_);
  if (feedback == kSuccess) return;
  end.how = RequestEnd::Refused;
  end.feedback = feedback;
}

void NetService::TellEnded() {
  for (auto& [ended, how] : std::exchange(ended_, {})) {
    Guarded("end of a request", [&] { ended(how); });
  }
}

}  // namespace game

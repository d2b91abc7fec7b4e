#pragma once

#include <deque>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/http.h"
#include "net/packet_transform.h"
#include "net/receiver_table.h"
#include "net/request_sink.h"
#include "net/session_ports.h"

namespace game {

// The conversation with the game server: numbers requests, posts them, sends them again until they are
// answered, and hands each answer to its receiver. It knows bytes and message ids only.
class NetService : public RequestSink, public Singular<NetService> {
 public:
  using Singular<NetService>::Current;
  using Singular<NetService>::Exists;

  NetService(SessionPorts ports, const ReceiverTable& receivers, const TransformSettings& transform = {});

  // First thing in every frame.
  void Update();

  // The login flow gives the server's address (empty: no session), what the login check said, and the
  // parameters that the handshake's key answer brings.
  void SetUrl(std::string url);
  bool HasSession() const { return !serverURL_.empty(); }
  bool NET_MESSAGE_COMPRESS = true;
  bool NET_MESSAGE_ENCODE = true;
  int32_t uniqueId = 0;  // this login's id, in the header of every request
  void InitKey(const TransformParams& params) { transform_.Init(params); }

  // Whether an answer is still to come, or the screens have yet to show what the last one has brought.
  static bool IsAnswerDue() { return Exists() && !Current().IsCalm(); }

  // Log-out or another server: nothing of this login reaches the next one.
  void ClearAllData();

  using RequestSink::SendPackage;
  void SendPackage(int16_t id, ByteView body, bool needWait, RequestEnded ended) override;

  // The server has confirmed these serials; packets stop listing them.
  void RemoveRequestBeanFromList(const std::vector<int16_t>& serials);

  // The reconnect panel's retry.
  void ResendExceptionPackage();

  int32_t GenAsnycTransactionId(int16_t id) override;
  void ReceiveAsyncTransactionId(int32_t transaction, int32_t feedback) override;
  void ReceiveFeedback(int32_t feedback) override;
  void ReceiveAnswer(const Shared<Record>& answer) override { answer_ = answer; }

  // While a tag is registered, the server is polled for refreshes. A tag registered twice is held twice.
  void StartUpdateRefresh(std::string tag);
  void StopUpdateRefresh(const std::string& tag);

  // Plain web requests of the login and account screens: a form that is posted, which lifts the input blocker
  // at its end, and a page. The callback gets the answer's text, or null after a failure.
  using TextCallback = Callback<const std::string*>;
  void PostWebForm(const std::string& url, TextCallback callback, bool popErrorNotice = false,
                   const HttpFields& wwwForm = {});
  void GetWebPage(const std::string& url, TextCallback callback, double timeout = HttpRequest{}.timeout);

 private:
  static constexpr int16_t kTimeRequest = 13401;  // CG_Sys_GetTime

  // Whoever waits for a request's end; shared with its transaction, and empty once notified.
  using Sender = std::shared_ptr<RequestEnded>;

  struct Request {
    int16_t serialID = 0;
    int16_t messageID = 0;
    bool msgNeedShowLoading = false;
    bool sendException = false;  // no answer after the automatic resends
    int16_t sendTimes = 0;
    double sendRealtime = 0;
    Bytes bytes;
    Sender sender;
  };
  struct AnswerBlock {
    Request request;
    uint8_t count = 0;
    Bytes messages;
  };
  struct AsyncMsgMark {
    int32_t transactionId;
    int16_t sendMsgId;
    Sender sender;
  };

  bool IsUnderWay() const;
  bool IsCalm() const;

  // Sending.
  int16_t TakeSerial();
  void StartSendMessage(Request& request);
  std::string PacketOf(const Request& request) const;
  void UpdateShowLoadingUI();
  void End(const Sender& sender, RequestEnd end);
  void NoteAnswer(RequestEnd& end, int32_t feedback);
  void TellEnded();

  // Receiving.
  void OnRequestFinished(const HttpReply& reply);
  void ReceiveMsgFromServer(ByteView body);
  void ReadBlocks(ByteView data);
  void AnalysisAllMsgs();
  void AnalysisMsg(const AnswerBlock& block);

  // Timers.
  void UpdateSendTimeout();
  void UpdateSendPackage();
  void UpdateServerTime();  // asks for it at the login and now and then
  bool CheckNetAvaliable();
  void ShowNetInavaliable();
  void PostponeHeartbeat();
  bool SendHeartbeat();
  bool SendUpdateRefresh();
  void SendSecondRefresh();  // polls for the answers of open transactions
  void SendWithoutFields(int16_t id, bool needWait);

  SessionPorts ports_;
  const ReceiverTable& receivers_;
  PacketTransform transform_;

  std::string serverURL_;
  std::shared_ptr<const int> login_;  // made anew for each login: what holds it weakly ends with the login
  int16_t next_serial_ = 0;
  std::deque<Request> waitForSendQueue_;
  std::vector<Request> waitForCallbackList_;
  std::vector<int16_t> requestBeanLst_;  // posted, not yet confirmed by the server
  std::deque<AnswerBlock> receivedMsgList_;
  RequestEnd block_end_{RequestEnd::Done};  // of the request whose block is being handled
  Shared<Record> answer_;                   // being handled
  bool answer_is_own_ = false;              // of that request
  std::vector<std::pair<RequestEnded, RequestEnd>> ended_;
  int calm_frames_ = 0;  // since something was under way

  bool isNetAvaliable_ = false;
  double checkNetTimer_ = 0;
  double sendHeartbeatTime_ = 0;
  double askTimeAt_ = 0;  // 0: at once
  std::vector<std::string> updateTags_;
  double sendUpdateRefreshTime_ = 0;
  std::vector<AsyncMsgMark> asyncMarkList_;
  int32_t transctionIdGen_ = 0;
  int secondRefreshes_ = 0;  // polls since the last transaction was opened
  double secondRefreshTime_ = 0;
};

}  // namespace game

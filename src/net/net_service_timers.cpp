#include <algorithm>

#include "net/net_log.h"
#include "net/net_service.h"

namespace game {
namespace {

constexpr double SEND_MESSAGE_TIMEOUT = 5;
constexpr int kPostings = 3;
constexpr double HEARTBEAT_TIME = 300;
constexpr double kReachabilityInterval = 2;
constexpr double kUpdateRefreshInterval = 5;

// Each poll for open transactions comes this much later after the one before, up to 4 s.
constexpr double SECOND_REFRESH_INTERVAL = 0.2;
constexpr int kSecondRefreshes = 19;

constexpr int16_t CG_Second_Refresh = 13420;
constexpr int16_t CG_Update_Refresh = 13422;

}  // namespace

// The first posting waits 5 s, the second 10, the third 15; then the player is asked. His reconnecting posts
// it again, so its sender may still get the answer.
void NetService::UpdateSendTimeout() {
  const double now = ports_.now();
  for (Request& request : waitForCallbackList_) {
    if (now - request.sendRealtime <= SEND_MESSAGE_TIMEOUT * request.sendTimes) continue;
    if (request.sendTimes >= kPostings) {
      request.sendException = true;
      continue;
    }
    LogNet(NetLog::Warning, "request ", request.serialID, " is late and sent again: message ",
           request.messageID, ", postings so far: ", request.sendTimes);
    StartSendMessage(request);
    return;
  }
}

// Also those that are out of postings and would bring the dialog back the moment it closes.
void NetService::ResendExceptionPackage() {
  for (Request& request : waitForCallbackList_) {
    if (!request.sendException && request.sendTimes < kPostings) continue;
    LogNet(NetLog::Warning, "==>> request ", request.serialID, " is sent again: message ", request.messageID);
    StartSendMessage(request);
  }
}

void NetService::UpdateSendPackage() {
  if (waitForSendQueue_.empty()) {
    if (!SendHeartbeat() && !SendUpdateRefresh()) SendSecondRefresh();
  } else if (waitForCallbackList_.empty()) {
    waitForCallbackList_.push_back(std::move(waitForSendQueue_.front()));
    waitForSendQueue_.pop_front();
    StartSendMessage(waitForCallbackList_.back());
  }
}

void NetService::SetUrl(std::string url) {
  serverURL_ = std::move(url);
  if (serverURL_.empty()) {
    isNetAvaliable_ = false;
  } else {
    checkNetTimer_ = 0;
    CheckNetAvaliable();
  }
}

bool NetService::CheckNetAvaliable() {
  const double now = ports_.now();
  if (now < checkNetTimer_) return isNetAvaliable_;
  checkNetTimer_ = now + kReachabilityInterval;
  const bool reachable = ports_.has_network();
  if (isNetAvaliable_ && !reachable) {
    isNetAvaliable_ = false;
    ShowNetInavaliable();
  } else if (!isNetAvaliable_ && reachable && !serverURL_.empty()) {
    isNetAvaliable_ = true;
    PostponeHeartbeat();
  }
  return isNetAvaliable_;
}

// Comes back until there is a network again. In the game itself the reconnect panel tells the player.
void NetService::ShowNetInavaliable() {
  if (ports_.has_network() || !SessionUi::Get().InLoginScene()) return;
  SessionUi::Get().ShowNotice("NO_network", [this] { ShowNetInavaliable(); });
}

void NetService::PostponeHeartbeat() { sendHeartbeatTime_ = ports_.now() + HEARTBEAT_TIME; }

bool NetService::SendHeartbeat() {
  if (!isNetAvaliable_ || ports_.now() < sendHeartbeatTime_) return false;
  SendWithoutFields(kTimeRequest, false);
  return true;
}

void NetService::UpdateServerTime() {
  if (!isNetAvaliable_ || ports_.now() < askTimeAt_) return;
  SendWithoutFields(kTimeRequest, false);
  askTimeAt_ = ports_.now() + HEARTBEAT_TIME;
}

void NetService::StartUpdateRefresh(std::string tag) {
  updateTags_.push_back(std::move(tag));
  sendUpdateRefreshTime_ = ports_.now() + kUpdateRefreshInterval;
}

void NetService::StopUpdateRefresh(const std::string& tag) {
  LogNet(NetLog::Detail, "no more polling for ", tag);
  const auto found = std::ranges::find(updateTags_, tag);
  if (found == updateTags_.end()) return LogNet(NetLog::Error, "nothing polled for ", tag);
  updateTags_.erase(found);
}

bool NetService::SendUpdateRefresh() {
  if (!isNetAvaliable_ || updateTags_.empty() || ports_.now() < sendUpdateRefreshTime_) return false;
  LogNet(NetLog::Detail, "polling for refreshes");
  SendWithoutFields(CG_Update_Refresh, false);
  sendUpdateRefreshTime_ = ports_.now() + kUpdateRefreshInterval;
  return true;
}

int32_t NetService::GenAsnycTransactionId(int16_t id) {
  if (serverURL_.empty()) return ++transctionIdGen_;  // its request will be dropped
  asyncMarkList_.push_back({++transctionIdGen_, id, {}});
  secondRefreshes_ = 0;
  secondRefreshTime_ = ports_.now() + SECOND_REFRESH_INTERVAL;
  return transctionIdGen_;
}

void NetService::ReceiveAsyncTransactionId(int32_t transaction, int32_t feedback) {
  LogNet(NetLog::Detail, "the answer to transaction ", transaction);
  const auto found = std::ranges::find(asyncMarkList_, transaction, &AsyncMsgMark::transactionId);
  if (found == asyncMarkList_.end()) {
    return LogNet(NetLog::Error, "an answer to the unknown transaction ", transaction);
  }
  RequestEnd end{RequestEnd::Done};
  NoteAnswer(end, feedback);
  End(found->sender, std::move(end));
  asyncMarkList_.erase(found);
}

void NetService::SendSecondRefresh() {
  if (!isNetAvaliable_ || asyncMarkList_.empty() || ports_.now() < secondRefreshTime_) return;
  if (secondRefreshes_ == kSecondRefreshes) {
    for (const AsyncMsgMark& mark : asyncMarkList_) {
      LogNet(NetLog::Error, "transaction ", mark.transactionId, " of message ", mark.sendMsgId,
             " got no answer");
      End(mark.sender, {RequestEnd::Unanswered});
    }
    asyncMarkList_.clear();
    return;
  }
  ++secondRefreshes_;
  const double gap = SECOND_REFRESH_INTERVAL * (secondRefreshes_ + 1);
  secondRefreshTime_ = ports_.now() + gap;
  SendWithoutFields(CG_Second_Refresh, true);
  LogNet(NetLog::Info, "polling for transaction ", asyncMarkList_.front().transactionId,
         " and later ones; again in ", gap, " s");
}

void NetService::SendWithoutFields(int16_t id, bool needWait) {
  constexpr uint8_t kNoOptionalBlock[2] = {};
  SendPackage(id, kNoOptionalBlock, needWait);
}

}  // namespace game

/*
 * Writes what the messaging connection reports to the log and hands two events on. The loss of a
 * room goes to RtmTool, which plans the return, and a room's chat goes to ChatDataCenter.
 */
#include "core/kx_debug.h"
#include "data/chat/chat_data_center.h"
#include "data/chat/rtm_tool.h"
#include "engine/base/log.h"

namespace game {
namespace {

// Both tables are indexed by the enum's value, so their order must follow Kind and Scope, and a
// new enumerator needs an entry here.
constexpr std::string_view kPushKinds[] = {"message", "chat", "cmd", "file"};
// The trailing spaces let "room " and "chat" join into "room chat".
constexpr std::string_view kPushScopes[] = {"", "group ", "room ", "broadcast "};

}  // namespace

void RTMToolQuestProcessor::SessionClosed(int32_t errorCode) {
  LogInfo("Session closed by error code: ", errorCode);
}

// The answer is yes whatever the error or the count, so this side sets no limit to the attempts.
bool RTMToolQuestProcessor::ReloginWillStart(int32_t lastErrorCode, int32_t count) {
  LogInfo("Relogin will start. Last error code is ", lastErrorCode, ", total relogin count is ", count, ".");
  return true;
}

void RTMToolQuestProcessor::ReloginCompleted(bool success, bool retryAgain, int32_t errorCode,
                                             int32_t count) {
  if (success) return LogInfo("Relogin Completed. Relogin succeeded, total relogin count is ", count);
  LogInfo("Relogin Completed. Relogin failed, error code: ", errorCode, ", will", retryAgain ? "" : " not",
          " retry again. Total relogin count is ", count, ".");
}

void RTMToolQuestProcessor::Kickout() { LogInfo("Received kickout."); }

// The id goes along because RtmTool ignores the loss of a room it is no longer in.
void RTMToolQuestProcessor::KickoutRoom(int64_t roomId) {
  LogInfo("Kickout from room ", roomId);
  RtmTool::OnRoomLost(roomId);
}

void RTMToolQuestProcessor::Push(RTMMessage::Scope scope, const RTMMessage& message) {
  using enum RTMMessage::Scope;
  const std::string_view where = kPushScopes[static_cast<size_t>(scope)];
  KXDebug::LogClub(
      Join("Receive push ", where, kPushKinds[static_cast<size_t>(message.kind)], ": from ", message.fromUid,
           ", ", scope == Group || scope == Room ? Join("in ", where, message.toId, ", ") : "",
           "mid: ", message.messageId, ", attrs: ", message.attrs, ", message: ", message.stringMessage));
  if (scope == Room && message.kind == RTMMessage::Kind::Chat)
    ChatDataCenter::WorldOutContentFromSDK(message);
}

void ErrorRecorder::RecordError(std::string_view message, std::string_view exception) {
  // Without a message, the exception alone makes up the line.
  if (message.empty()) return LogInfo("Exception: ", exception);
  LogInfo("Error: ", message, exception.empty() ? "" : ", exception: ", exception);
}

}  // namespace game

/*
 * Runs two connections to the messaging service, one for translations and one for the room chat. A
 * token from the server creates a connection and logs it in, replacing the one before. For the
 * chat, a repeating check then enters, leaves or changes the room to match the running activity.
 * History and translations come back through callbacks bound to their connection and end up in
 * ChatDataCenter.
 */
#include "data/chat/rtm_tool.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/activities/activity_list.h"
#include "data/chat/chat_data_center.h"
#include "data/lists.h"
#include "data/login_timers.h"
#include "data/role/role_data_center.h"
#include "engine/base/log.h"
#include "enums/activities.h"
#include "protocol/answers.h"
#include "shell/texts.h"

namespace game {
namespace {

constexpr int32_t kRoomHistoryLength = 20;
constexpr size_t kMaxBadSenders = 100;
// Milliseconds, for the pauses that NextPause doubles.
constexpr int64_t kFirstRetryPause = 1000, kMaxRetryPause = 60'000;

constexpr std::pair<std::string_view, std::string_view> kTranslationCodes[] = {
    {"Arabic", "ar"},
    {"Dutch", "nl"},
    {"French", "fr"},
    {"German", "de"},
    {"Greek", "el"},
    {"Indonesian", "id"},
    {"Italian", "it"},
    {"Japanese", "ja"},
    {"Korean", "ko"},
    {"Norwegian", "no"},
    {"Polish", "pl"},
    {"Portuguese", "pt"},
    {"Russian", "ru"},
    {"Spanish", "es"},
    {"Swedish", "sv"},
    {"Thai", "th"},
    {"Turkish", "tr"},
    {"Vietnamese", "vi"},
    {"Chinese", "zh-CN"},
    {"ChineseSimplified", "zh-CN"},
    {"ChineseTraditional", "zh-TW"}};

// The object ends the callbacks of a connection that has been replaced.
struct RtmConnection : Object {
  std::unique_ptr<RTMClient> client;
  bool logged_in = false;
  int64_t room = 0;  // the one it is in

  // This body runs before the members are destroyed, so the client still exists here. A room other
  // than 0 implies that there is a client, since only an entry through it sets one.
  ~RtmConnection() {
    if (room != 0) client->LeaveRoom(room);
  }
};

struct RtmState {
  std::unique_ptr<RtmConnection> translation, chat;
  int64_t token_pause = kFirstRetryPause, room_pause = kFirstRetryPause;
  // The ids of lines whose translation is still awaited.
  std::vector<int32_t> translateList;
  std::vector<int64_t> dirtyDataList;
};
PerLogin<RtmState> rtm;

bool IsLoggedIn(const std::unique_ptr<RtmConnection>& connection) {
  return connection && connection->logged_in;
}

// Returns the pause to use now and stores the doubled one for the next failure: 1000, 2000, 4000
// and so on to 32000, then 60000 from there on.
int64_t NextPause(int64_t& pause) { return std::exchange(pause, std::min(pause * 2, kMaxRetryPause)); }

std::unique_ptr<RtmConnection>& ConnectionFor(RoomChatPort::Purpose purpose) {
  return purpose == RoomChatPort::Purpose::Chat ? rtm->chat : rtm->translation;
}

void KeepInRoom();
void CheckRoomAfter(int64_t pause) { StartLoginTimer("RtmRoom", pause, KeepInRoom); }

void ConnectRtm(RoomChatPort::Purpose purpose, const std::string& token) {
  auto& slot = ConnectionFor(purpose);
  // Replacing the object destroys the old connection, which leaves its room and silences its
  // callbacks.
  slot = std::make_unique<RtmConnection>();
  RtmConnection* connection = slot.get();
  connection->client = RoomChatPort::Get().CreateClient(purpose, RoleDataCenter::Info().roleKey);
  // Without a client the object stays in its slot but never counts as logged in.
  if (!connection->client) return;
  const auto done = [connection, purpose](int32_t code) {
    connection->logged_in = code == 0;
    if (code != 0) return LogWarning("The messaging service refused the login: ", code);
    if (purpose == RoomChatPort::Purpose::Chat) KeepInRoom();
  };
  // The lambda holds a bare pointer. That works because the callback is bound to the same object
  // and ends with it.
  connection->client->Login(token, {connection, done});
}

// Follows the activity from room to room.
void KeepInRoom() {
  // No timer is started here, so the checks stop until the next successful chat login calls this
  // again.
  if (!IsLoggedIn(rtm->chat)) return;
  RtmConnection& chat = *rtm->chat;
  const int64_t wanted = RtmTool::roomId();
  if (chat.room != 0 && chat.room != wanted) {
    // The room is set to 0 at once, and the channel is emptied because its lines belong to the
    // room just left.
    chat.client->LeaveRoom(std::exchange(chat.room, 0));
    ChatDataCenter::State().crossAllenseList.clear();
  }
  // This covers both being in the right room and having no activity, where both ids are 0.
  // EnterRoom is therefore never called with 0.
  if (chat.room == wanted) return CheckRoomAfter(kFirstRetryPause);
  const auto done = [&chat, wanted](int32_t code) {
    if (code == 0) {
      chat.room = wanted;
      rtm->room_pause = kFirstRetryPause;
      return CheckRoomAfter(kFirstRetryPause);
    }
    LogWarning("Room ", wanted, " was not entered: ", code);
    CheckRoomAfter(NextPause(rtm->room_pause));
  };
  // No check is scheduled while the answer is pending; the callback schedules the next one,
  // whether the entry succeeded or not.
  chat.client->EnterRoom(wanted, {&chat, done});
}

void GC_Client_GetToken(const Shared<GC_Client_GetToken_Msg>& msg) {
  RtmTool::ServerBackTranslate(msg->token);
}
void GC_Rtm_Chat_Token(const Shared<GC_Rtm_Chat_Token_Msg>& msg) { RtmTool::ServerBackChat(msg->token); }

const AnswerHandlers kTokenHandlers{GC_Client_GetToken, GC_Rtm_Chat_Token};

}  // namespace

void RtmTool::StartTranslateRtm() {
  if (!IsLoggedIn(rtm->translation)) SystemCGMessage::CG_Client_GetToken(false);
}

void RtmTool::StartChatRtm() {
  if (!IsLoggedIn(rtm->chat)) SystemCGMessage::CG_Rtm_Chat_Token(false);
}

void RtmTool::ServerBackTranslate(const std::string& token) {
  if (IsLoggedIn(rtm->translation)) return;
  if (!token.empty()) return ConnectRtm(RoomChatPort::Purpose::Translation, token);
  LogError("The translation token is empty");
  // An empty token leads to another request after a growing pause instead of a login.
  StartLoginTimer("RtmToken", NextPause(rtm->token_pause), StartTranslateRtm);
}

void RtmTool::ServerBackChat(const std::string& token) {
  if (!IsLoggedIn(rtm->chat)) ConnectRtm(RoomChatPort::Purpose::Chat, token);
}

int64_t RtmTool::roomId() {
  return ListedActivities::GetActivityIdByType(ActivityType::CrossAllianceActivity);
}

bool RtmTool::enterRoomFlag() { return rtm->chat && rtm->chat->room != 0; }

void RtmTool::OnRoomLost(int64_t room) {
  if (!enterRoomFlag() || rtm->chat->room != room) return;
  // With 0 here, the next check sees that the wanted room differs and enters it again.
  rtm->chat->room = 0;
  CheckRoomAfter(NextPause(rtm->room_pause));
}

void RtmTool::FetchRoomLines() {
  if (!enterRoomFlag()) return;
  RtmConnection& chat = *rtm->chat;
  // The room is captured by value, so that a history arriving after a change of room can be
  // recognised and dropped.
  const auto done = [&chat, room = chat.room](int32_t code, const std::vector<RTMMessage>& messages) {
    if (code != 0) return LogWarning("The history of room ", room, " was not fetched: ", code);
    if (chat.room == room) ChatDataCenter::SetRoomHistory(messages);
  };
  chat.client->FetchRoomChat(chat.room, kRoomHistoryLength, {&chat, done});
}

void RtmTool::TranslateHorn(const std::string& srcMessage, int32_t hornId, EmTalkMsgType talkType) {
  // Without a login the failure is reported before this method returns, and the id never enters
  // the list.
  if (!IsLoggedIn(rtm->translation)) return ChatDataCenter::SetTranslation(talkType, hornId, std::nullopt);
  rtm->translateList.push_back(hornId);
  // Capturing by value copies the source text, which the answer is compared with after the
  // caller's string may be gone.
  const auto done = [=](int32_t code, const std::string& text) {
    std::erase(rtm->translateList, hornId);
    if (code != 0) LogWarning("A line was not translated: ", code);
    // A text that comes back unchanged becomes "", the sign that the line needs no translation. An
    // error gives null instead, whatever the text.
    const std::string translation = text == srcMessage ? "" : text;
    ChatDataCenter::SetTranslation(talkType, hornId, code == 0 ? std::optional(translation) : std::nullopt);
  };
  rtm->translation->client->Translate(srcMessage, destLanguage(Localization::curLanguage()),
                                      {rtm->translation.get(), done});
}

bool RtmTool::IsTranslating(int32_t hornId) { return Contains(rtm->translateList, hornId); }

std::string_view RtmTool::destLanguage(std::string_view language) {
  for (const auto& [name, code] : kTranslationCodes) {
    if (name == language) return code;
  }
  return "en";
}

const std::vector<int64_t>& RtmTool::dirtyDataList() { return rtm->dirtyDataList; }

void RtmTool::NoteBadSender(int64_t uid) {
  auto& senders = rtm->dirtyDataList;
  // A sender already listed keeps his place. When a new one would be the 101st, the oldest entry
  // makes room.
  if (Contains(senders, uid)) return;
  if (senders.size() == kMaxBadSenders) senders.erase(senders.begin());
  senders.push_back(uid);
}

}  // namespace game

#pragma once

#include "data/chat/room_chat_port.h"

namespace game {

enum class EmTalkMsgType : int32_t;

// The game's two connections to the messaging service, for the cross-alliance room and for translations. Each
// logs in with a token of the game server and ends with the login.
class RtmTool {
 public:
  // Both ask for a token, unless they are logged in.
  static void StartTranslateRtm();
  static void StartChatRtm();
  static void ServerBackTranslate(const std::string& token);
  static void ServerBackChat(const std::string& token);

  static int64_t roomId();  // of the running activity, or 0
  static bool enterRoomFlag();
  static void OnRoomLost(int64_t room);
  // Fetches the room's last lines into the cross-alliance channel. Does nothing outside the room.
  static void FetchRoomLines();

  // The outcome goes to ChatDataCenter::SetTranslation.
  static void TranslateHorn(const std::string& srcMessage, int32_t hornId, EmTalkMsgType talkType);
  static bool IsTranslating(int32_t hornId);
  static std::string_view destLanguage(std::string_view language);  // the service's code for it

  // The latest senders of messages that could not be read.
  static const std::vector<int64_t>& dirtyDataList();
  static void NoteBadSender(int64_t uid);
};

}  // namespace game

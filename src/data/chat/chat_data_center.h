#pragma once

#include <optional>
#include <string>
#include <vector>

#include "protocol/system.h"

namespace game {

enum class EmTalkMsgType : int32_t;
struct RTMMessage;

// A line of the chat. Its channel and the row that shows it hold the same one.
struct WorldOutEx : Record {
  explicit WorldOutEx(Shared<WorldOut> line);

  EmTalkMsgType Channel() const { return EmTalkMsgType{_data->msgtype}; }
  bool IsMine() const;

  Shared<WorldOut> _data;
  int32_t worldOutId;                     // a serial number, by which a translation finds the line
  std::optional<std::string> translated;  // empty if it needs none
};
using ChatLines = std::vector<Shared<WorldOutEx>>;

// The server of a player in the alliances' chat room. His messages (WorldOut) and the profile that comes with
// them have no field for it, so `optionalSize` holds it there.
template <class Sender>
auto& RoomServer(Sender& sender) {
  return sender.optionalSize;
}

// The parameters of a line that is about this hero.
Shared<CommonParamBean> HeroShareParam(int64_t heroKey);

// The recent lines of the six channels, oldest first. Changes are published as UseHornContent.
class ChatDataCenter {
 public:
  static constexpr int32_t kChannels = 6;
  static constexpr int32_t kRoomProfile = 7;  // the kind of the profiles that come with a room's messages

  struct Data {
    ChatLines worldChatList, clubChatList, redPacketList, teamChatList, clubJoinList, crossAllenseList;
    int32_t freeChatTimes = 0;
    bool hasNewClubMsg = false;
    Shared<WorldOut> curPickingRedInfo;  // the line whose red packet is being opened
    int32_t worldOutCounter = 0;
  };
  static Data& State();
  static ChatLines& Lines(EmTalkMsgType channel);
  static void PickRedPacket(const Shared<WorldOut>& line) { State().curPickingRedInfo = line; }
  static void ReadClubMessages();

  static void WorldOutContent(const Shared<GC_WorldOut_Content_Msg>& msg);
  // A message of the cross-alliance room. One that cannot be read is logged and dropped.
  static void WorldOutContentFromSDK(const RTMMessage& rtmMessage);
  // The readable ones replace the channel's lines, unless there are none.
  static void SetRoomHistory(const std::vector<RTMMessage>& newestFirst);
  // Null stands for a failure, and "" for a line that needs no translation. Publishes
  // UseHornContentTranslated.
  static void SetTranslation(EmTalkMsgType channel, int32_t worldOutId, std::optional<std::string> text);

  static void ClubAdvertisment(int64_t clubId, std::string_view content, bool waits = true,
                               RequestEnded ended = {});
  static void ShareYuhun(int64_t yuhunKey, std::string_view content);
  static bool IsCrossAllianceChatOpen();

  // Polls for red packets and free horns from now until the login ends.
  static void RequestTimeEvent();
};

}  // namespace game

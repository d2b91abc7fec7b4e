#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/port.h"
#include "engine/base/signal.h"

// The outside service that holds the cross-alliance room and translates. Everything is asynchronous, and all
// callbacks come on the main thread. An error code of 0 is a success.
namespace game {

struct RTMMessage {
  enum class Kind { Message, Chat, Cmd, File };
  enum class Scope { Player, Group, Room, Broadcast };

  Kind kind = Kind::Chat;
  int64_t fromUid = 0;
  int64_t toId = 0;  // the room or group
  int64_t messageId = 0;
  std::string stringMessage = {};  // of a file, its address
  std::string attrs = {};
  int64_t modifiedTime = 0;
};

// What the service pushes. Only a room's chat and the loss of a room matter to the game; the rest is logged.
class RTMToolQuestProcessor {
 public:
  static void SessionClosed(int32_t errorCode);
  static bool ReloginWillStart(int32_t lastErrorCode, int32_t count);  // whether it may
  static void ReloginCompleted(bool success, bool retryAgain, int32_t errorCode, int32_t count);
  static void Kickout();
  static void KickoutRoom(int64_t roomId);
  static void Push(RTMMessage::Scope scope, const RTMMessage& message);
};

// Where the service reports its own troubles.
struct ErrorRecorder {
  static void RecordError(std::string_view message, std::string_view exception = {});
};

// One connection, which logs in again by itself. Destroying it closes it; no callback or push follows.
class RTMClient {
 public:
  using Done = Callback<int32_t>;
  virtual ~RTMClient() = default;

  virtual void Login(const std::string& token, Done done) = 0;
  virtual void EnterRoom(int64_t roomId, Done done) = 0;
  virtual void LeaveRoom(int64_t roomId) = 0;
  // Newest first.
  virtual void FetchRoomChat(int64_t roomId, int32_t count,
                             Callback<int32_t, const std::vector<RTMMessage>&> done) = 0;
  virtual void Translate(const std::string& text, std::string_view language,
                         Callback<int32_t, const std::string&> done) = 0;
};

class RoomChatPort : public Port<RoomChatPort> {
 public:
  enum class Purpose { Translation, Chat };
  // The endpoint and project of each purpose are the edition's settings. Null if it has none.
  virtual std::unique_ptr<RTMClient> CreateClient(Purpose, int64_t /*uid*/) { return nullptr; }
};

}  // namespace game

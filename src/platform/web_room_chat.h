#pragma once

#include "data/chat/room_chat_port.h"

namespace game {

// The messaging service of the plain edition: forms posted below the login centre's "room/". An edition with
// the client library of another service plugs its own port.
class WebRoomChat : public RoomChatPort {
 public:
  std::unique_ptr<RTMClient> CreateClient(Purpose purpose, int64_t uid) override;
};

}  // namespace game
